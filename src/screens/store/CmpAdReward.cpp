/*
 * Draws one step of the video reward ladder by comparing its index with the player's, and can draw
 * attention to the current step after a pause. SetContent sets each visible part anew, so a tile
 * can be given another step.
 */
#include "screens/store/CmpAdReward.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"

KV_RECORD(CmpAdReward, KivCmp, CheckIcon_Transform, AmountLabel_Label, Icon_Sprite, Ground_Sprite,
          Highlight_Transform)

constexpr float CURRENT_SCALE = 1.5f;
constexpr float GATHER_DELAY = 2;   // seconds: the step before has paid by then
constexpr Color PAID_GROUND{0.55f, 0.5f, 0.72f, 1};

void CmpAdReward::SetContent(const AdRewardContent& content, int index, int playersCurrentIndex,
                             bool showGatherEffect) {
    // With the player at 2, step 1 is paid and shows a check but no amount, step 2 is highlighted
    // at scale 1.5, and step 3 shows its amount at normal size.
    const bool achieved = index < playersCurrentIndex;
    isCurrentIndex = index == playersCurrentIndex;
    // The amount depends on the player's arena tier as well as on the content.
    const int amount =
        DefManager::shopDefsFile->rewardedAdsConfig.GetGrowthValue(content, PlayerManager::ArenaTier());
    AmountLabel_Label->SetText(achieved ? "" : ToCommaString(amount));
    Ground_Sprite->SetColor(achieved ? PAID_GROUND : Colors::NORMAL_COLOR);
    Icon_Sprite->SetSprite(IconName(content.currency));
    Icon_Sprite->SetColor(achieved ? Colors::DISABLED_COLOR : Colors::NORMAL_COLOR);
    SetScale(Icon_Sprite->transform, isCurrentIndex ? CURRENT_SCALE : 1);
    SetActiveTo(CheckIcon_Transform, achieved);
    SetActiveTo(Highlight_Transform, isCurrentIndex);
    if (!isCurrentIndex || !showGatherEffect) return;
    // Two seconds on, the tile may be gone or may show another step, so both are tested when the
    // effect is due, not when it is planned.
    const auto gather = [self = Ref(this)] {
        if (self && self->isCurrentIndex) self->GatherEffect();
    };
    RoutineHost::DelayedFunction(gather, GATHER_DELAY);
}

void CmpAdReward::GatherEffect() {
    KivCR::Pop(transform, 0.2f, 0.2f);
    FlashAll(transform, GameDefinition().fullFlashHighlight);
}
