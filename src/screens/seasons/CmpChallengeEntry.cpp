/*
 * Fills a challenge row and handles taps on it. Refresh writes the challenge into the widgets of
 * all three states and then switches on the fitting one. A tap opens the info popup while the goal
 * is unmet, or asks the server side for the points once the challenge is ready. Collecting marks
 * the Events page as in transition, and the answer's effects wait until the hub is free.
 */
#include "screens/seasons/CmpChallengeEntry.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/records/SeasonRecords.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/PopupSeasonChallengeInfo.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(CmpChallengeEntry, KivCmp, ClickOverlay_KivButton, InProgressState_Transform,
          CollectState_Transform, CompletedState_Transform, NewLabel_Transform, InProgressTitleLabel_Label,
          CollectTitleLabel_Label, CompletedTitleLabel_Label, InProgressTokenAmountLabel_Label,
          CollectTokenAmountLabel_Label, CompletedTokenAmount_Label, InProgressFillLabel_Label,
          CollectFillLabel_Label, InProgressFill_Sprite)

Ref<CmpChallengeEntry> CmpChallengeEntry::Spawn(const Ref<Transform>& parent,
                                                const Ptr<SeasonChallengeInst>& challenge) {
    const auto entry = ObjFromPrefab<CmpChallengeEntry>(parent);
    entry->transform->SetLocalScale(Vec3(1));
    // Must be set before Refresh, which reads the challenge through it.
    entry->inst = challenge;
    entry->Refresh();
    return entry;
}

void CmpChallengeEntry::OnFirstSpawn() {
    SetDepthOffset(300);
    // Set once for the life of the row. It reads inst at the time of the tap, so a reused row acts
    // for the challenge it holds by then. A challenge that has met its goal but is not ready, such
    // as a collected one, ignores the tap.
    ClickOverlay_KivButton->clickCallback = [this] {
        if (inst->progress < inst->goal)
            ShowInfo();
        else if (inst->IsReady())
            Collect();
    };
}

void CmpChallengeEntry::Refresh() {
    const Ptr<SeasonChallengeDef> def = inst->Def();
    const std::string name = def->Name(), points = ToCommaString(def->spReward),
                      progress = ToCommaString(inst->progress) + "/" + ToCommaString(inst->goal);
    for (const auto& title : {InProgressTitleLabel_Label, CollectTitleLabel_Label, CompletedTitleLabel_Label})
        title->SetText(name);
    InProgressTokenAmountLabel_Label->SetText("+" + points);
    CompletedTokenAmount_Label->SetText("+" + points);
    CollectTokenAmountLabel_Label->SetText(points);
    InProgressFillLabel_Label->SetText(progress);
    CollectFillLabel_Label->SetText(progress);
    InProgressFill_Sprite->SetFillAmount(KivMath::Share(float(inst->progress), 0, float(inst->goal)));
    SetActiveTo(NewLabel_Transform, inst->IsNew());
    // In progress is what remains when the challenge is neither collected nor ready.
    SetActiveTo(InProgressState_Transform, !inst->collected && !inst->IsReady());
    SetActiveTo(CollectState_Transform, inst->IsReady());
    SetActiveTo(CompletedState_Transform, inst->collected);
}

void CmpChallengeEntry::ClearNewFlag() {
    inst->ClearNew();
    SetActiveTo(NewLabel_Transform, false);
}

void CmpChallengeEntry::ShowInfo() {
    ClearNewFlag();
    KivAudio::PlaySound(eSoundFXType::UI_SwipeQuick);
    KivUI::Queue<PopupSeasonChallengeInfo>(SeasonChallengeContent{inst});
}

void CmpChallengeEntry::Collect() {
    const auto page = InnerScreenEvents::instance;
    // A second tap during a running request ends here, before it changes anything, because the
    // flag is set below and stays on until release.
    if (page->inSomeSortOfTransition) return;
    ClearNewFlag();
    page->InSomeTransition(true);
    // Read once and kept, so that release takes down the shield only if this call asked for it,
    // even when the player has changed tabs in the meantime.
    const bool holdsPage = ScreenMain::instance->selected == eMainSelectionType::Events;
    if (holdsPage) ScreenOverlay::instance->ShowPurchasingClickShieldSoon();
    const auto release = [page, holdsPage] {
        if (holdsPage) ScreenOverlay::instance->ShowPurchasingClickShield(false);
        if (page) page->InSomeTransition(false);
    };
    // The challenge is captured apart from the row, since the row's inst can change before the
    // answer arrives.
    PlayerDataMediator::CollectSeasonChallenge(
        inst->schemaId,
        [self = Ref(this), challenge = inst, page, release](const CollectSeasonChallengeResponse& answer) {
            if (!page) return;
            if (answer.seasonNotActive) {
                // Shown only once the hub is free, while the page is released at once.
                WhenHubIsFree([] {
                    App::QueuePopupDialogue(OkMessage("ui_collect_challenge_season_over_title",
                                                      "ui_collect_challenge_season_over_desc"));
                });
                return release();
            }
            release();
            // The points are copied out of the answer, as this part may run after the callback has
            // returned.
            WhenHubIsFree([self, challenge, page, points = answer.spGained] {
                // Rows are pooled: by now this one may show another challenge.
                const bool isShown =
                    self && self->inst == challenge && self->sceneObject->IsActiveInHierarchy();
                if (isShown) self->Refresh();
                // If the row no longer shows this challenge, the page gets the UI camera's
                // transform as the place instead, and still learns of the points.
                page->OnChallengeCollected(isShown ? self->transform : KivUI::uiCameraT, points);
            });
        },
        [release] {
            release();
            App::TellThatItFailed();
        });
}
