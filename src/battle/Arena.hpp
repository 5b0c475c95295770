#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"

class ArenaDef;
class Light;
class SpellDef;

// The battlefield: its look, its size, and the planes that touches are cast against. Its ground is x to the right and z
// away from whoever looks at it; SetFlip turns it for those who look from the other side.
class Arena : public Component {
public:
    Ptr<ArenaDef> arenaDef;
    Vec2 globalDimensions{0};   // of the field: x and z
    Ref<Light> light;           // may be none

    void SetContent(const Ptr<ArenaDef>& def);
    void SetFlip(bool visuallyFlipped);

    // One of the two planes is there at a time: the field, or the part of it where a spell may go.
    void EnableSpellCollider(bool enable);
    void SetupSpellGroundCollider(const SpellDef& spell);
    const Bounds& GetSpellBounds() const { return currentSpellBounds; }   // its y is the ground's z

    Vec3 KeepRadiallyBound(Vec3 position, float radius) const;
    void Cleanup();

private:
    Ref<Transform> SpellPlane_Transform, GroundPlane_Transform;
    Bounds currentSpellBounds;
};
