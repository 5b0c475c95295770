/*
 * Announces new daily challenges with their point and coin bonus, and asks the server to start
 * them when the player collects. The button and the back action both end in TryCollect; success
 * rebuilds the challenge lists on the home and events screens, sets isCollected and closes.
 * TransOutCR reads that flag to decide whether the rewards fly off before the window leaves. A
 * refusal sets hasFailed, which changes what the back action does.
 */
#include "screens/seasons/PopupSeasonDaily.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/NumberExtensions.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonSteps.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(SeasonDailyContent, void, challenges, newChallenge, newChallengeSpBonus, newChallengeCoinBonus)
KV_RECORD(PopupSeasonDaily, PopupWindow, RewardLabelChallengeCount_Label, RewardLabelChallenge_Label,
          RewardLabelGold_Label, RewardLabelSP_Label, RewardIconSP_Transform, RewardIconGold_Transform,
          RewardIconChallenge_Transform, CollectButton_KivButton)

void PopupSeasonDaily::SetContent(const UIContent& content) {
    // Without content of this type the earlier content stays in use.
    if (const auto given = content.As<SeasonDailyContent>()) currentContent = *given;
    isCollected = hasFailed = false;
    // With a new challenge to collect, a click beside the window does not close it.
    closeWithDim = !currentContent.newChallenge;
    const int count = int(currentContent.challenges.size());
    const bool areSeveral = count > 1;
    RewardLabelChallengeCount_Label->SetText(areSeveral ? "x" + ToCommaString(count) : "");
    RewardLabelChallenge_Label->SetText(
        KivLoc::GetText(areSeveral ? "ui_common_new_challenges" : "ui_common_new_challenge"));
    RewardLabelGold_Label->SetText("+" + ToCommaString(currentContent.newChallengeCoinBonus));
    RewardLabelSP_Label->SetText("+" + ToCommaString(currentContent.newChallengeSpBonus));
    CollectButton_KivButton->clickCallback = [this] { TryCollect(); };
}

void PopupSeasonDaily::Tick(float dt) {
    // hasFailed is cleared by SetContent alone, so after a refusal the back action is left to the
    // base class, while the button can still try again.
    if (!hasFailed && hasFocus && IsBackPressed()) TryCollect();
    PopupWindow::Tick(dt);
}

void PopupSeasonDaily::TryCollect() {
    KivAudio::PlaySound(eSoundFXType::ChestCollect);
    AskOnce(
        PlayerDataMediator::StartSeasonDailyChallenge,
        [this](const StartDailyChallengeResponse&) {
            InnerScreenHome::instance->seasonCmp->RecreateChallenges();
            InnerScreenEvents::instance->RecreateChallenges();
            // Must come before Close, since the way out reads it.
            isCollected = true;
            Close();
            CmpParticleEffect::Spawn(GameDefinition().legChestExplosion,
                                     Vec2(CollectButton_KivButton->transform->Position()));
        },
        [this] {
            hasFailed = true;
            App::TellThatItFailed(this);
        });
}

Routine PopupSeasonDaily::TransOutCR() {
    const bool flies = isCollected && currentContent.newChallenge;
    if (flies) {
        RestoreOverlay();
        // Captures the points by value and not the popup, which may be gone when they arrive.
        const auto arrived = [points = currentContent.newChallengeSpBonus] {
            ScreenMain::instance->RefreshNotifFlags();
            // A player who has left the home tab gets no update of the season display here.
            if (ScreenMain::instance->selected != eMainSelectionType::Home) return;
            SyncCmpSeason(points);
        };
        Rewards::SpawnVisualSP(RewardIconSP_Transform, currentContent.newChallengeSpBonus, arrived,
                               InnerScreenEvents::instance->GetSpTransformToFlyTo(), true);
        Rewards::SpawnVisualRewards(
            RewardInst{eRewardType::SoftCurrency, -1, currentContent.newChallengeCoinBonus},
            RewardIconGold_Transform);
        Rewards::SpawnVisualNewChallenge(RewardIconChallenge_Transform, 1, nullptr, {}, true);
        // Gives the flying rewards half a second's start on the window's own exit.
        co_yield Seconds{0.5f};
    }
    keepsOverlay = flies;   // it has it back already
    co_yield PopupWindow::TransOutCR();
    keepsOverlay = false;
}
