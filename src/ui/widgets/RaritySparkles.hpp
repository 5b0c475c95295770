#pragma once
#include "engine/scene/Component.hpp"
#include <functional>
#include <optional>

class CmpParticleEffect;
enum class eRarityType;

// Glints around what lies on this object, the more of them the rarer it is. Common things have none.
class RaritySparkles : public Component {
public:
    // `isVisible` is asked every frame.
    void Show(eRarityType rarity, std::function<bool()> isVisible = nullptr, float scale = 1);
    void Hide();

    // While this object is hidden they cost nothing, and they come back with it.
    void OnEnabled() override { Begin(); }
    void OnDisabled() override { End(); }

private:
    void Begin();
    void End();

    std::optional<eRarityType> shownRarity;
    std::function<bool()> isVisible;
    float scale = 1;
    Ref<CmpParticleEffect> effect;
};
