#pragma once
#include "engine/core/Math.hpp"
#include <array>
#include <string>

enum class eSoundFXType;

enum class TipType { Icon, Bubble, MiniLabel };

// One kind of hint in battle, with the clocks that decide when it shows. Times in seconds.
struct TipContent {
    int maskId = 0;   // its bit
    TipType type = TipType::Icon;
    eSoundFXType onShowSFX{}, onHideSFX{};
    Vec2 positionOffset{0};
    std::string iconName, descToken;
    float showTime = 0, hideTime = 0;
    float startDelay = 0;            // from the battle's start
    float nextShowTime = 0;          // from one showing to the next
    float conditionalShowTime = 0;   // for which its condition must hold, pauses left out
    float deathTime = -1;            // 0 or less: until the battle lets it go
    int trophyShowCutoff = -1;       // for players with fewer trophies; -1: for all

    float currentConditionalShowTime = 0, currentShowTimeDelay = 0;

    void ResetTimers();
    void ResetConditional() { currentConditionalShowTime = conditionalShowTime; }
    bool TickShow(float dt, bool conditionHolds);   // true when it should show now
};

struct InGameTipConfig {
    bool show = true;
    TipContent attack, fullMana, abilityReady, selectTarget, ultReady, dialog;

    std::array<TipContent*, 6> TotalTips() {
        return {&attack, &fullMana, &abilityReady, &selectTarget, &ultReady, &dialog};
    }
    void OnEnabled();   // numbers the kinds
    void ResetTimers();
};
