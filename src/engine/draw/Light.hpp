#pragma once
#include "engine/draw/Lighting.hpp"
#include "engine/scene/Component.hpp"

enum class eLightKind { Spot, Point };

// Shines on meshes and sprites whose material has the keyword _LIT.
class Light : public Component {
public:
    eLightKind kind = eLightKind::Point;
    Color color;
    float intensity = 1, range = 10;
    float spotAngle = 30;   // degrees, of the whole cone

    // The scene's ambient light and fog, and the first lights on those layers.
    static Lighting Falling(uint32_t layerMask);
    static inline Lighting scene;   // ambient light and fog; its sources are not used

    void OnEnabled() override;
    void OnDisabled() override;
};
