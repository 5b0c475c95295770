#pragma once
#include "engine/scene/Component.hpp"
#include <functional>

class CmpParticleEffect;
enum class eRarityType;

// Glints around what lies on this object, the more of them the rarer it is. Common things have none.
class RaritySparkles : public Component {
public:
    void Show(eRarityType rarity, std::function<bool()> isVisible = nullptr);   // asked every frame
    void Hide();

    void OnDisabled() override { Hide(); }

private:
    Ref<CmpParticleEffect> effect;
};
