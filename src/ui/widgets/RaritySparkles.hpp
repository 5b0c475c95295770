#pragma once
#include "engine/scene/Component.hpp"

class CmpParticleEffect;
enum class eRarityType;

// Glints around what lies on this object, the more of them the rarer it is. Common things have none.
class RaritySparkles : public Component {
public:
    void Show(eRarityType rarity);
    void Hide();

    void OnDisabled() override { Hide(); }

private:
    Ref<CmpParticleEffect> effect;
};
