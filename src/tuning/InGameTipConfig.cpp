/*
 * Decides when a battle hint is due: its delay runs down first, then the time for which its
 * condition has held, and a showing rearms both. ResetTimers must come before the first tick,
 * since clocks left at 0 make a hint due at once.
 */
#include "tuning/InGameTipConfig.hpp"
#include "content/audio/SoundTypes.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(TipType, Icon, Bubble, MiniLabel)
KV_RECORD(TipContent, void, type, onShowSFX, onHideSFX, positionOffset, iconName, descToken, showTime,
          hideTime, startDelay, nextShowTime, conditionalShowTime, deathTime, trophyShowCutoff)
KV_RECORD(InGameTipConfig, void, show, attack, fullMana, abilityReady, selectTarget, ultReady, dialog)

void TipContent::ResetTimers() {
    currentShowTimeDelay = startDelay;
    ResetConditional();
}

bool TipContent::TickShow(float dt, bool conditionHolds) {
    // With a conditionalShowTime of 0 the hint shows as the delay ends, condition or not.
    if (currentShowTimeDelay > 0)
        currentShowTimeDelay -= dt;
    else if (currentConditionalShowTime > 0 && conditionHolds)
        currentConditionalShowTime -= dt;
    if (currentShowTimeDelay > 0 || currentConditionalShowTime > 0) return false;
    currentShowTimeDelay = nextShowTime;
    ResetConditional();
    return true;
}

void InGameTipConfig::OnEnabled() {
    int bit = 1;
    for (TipContent* tip : TotalTips()) tip->maskId = std::exchange(bit, bit * 2);
}

void InGameTipConfig::ResetTimers() {
    for (TipContent* tip : TotalTips()) tip->ResetTimers();
}
