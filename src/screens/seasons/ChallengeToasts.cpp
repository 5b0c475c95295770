/*
 * Collects finished season challenges from the player manager's event and shows them as toasts, a
 * new one each second. Update polls the queue, and one routine takes challenges from its front
 * until none are left, so those that arrive meanwhile join the same series. The subscription lasts
 * from OnCreated to the destructor.
 */
#include "screens/seasons/ChallengeToasts.hpp"
#include "account/PlayerManager.hpp"
#include "core/KivCR.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/GAME.hpp"
#include "ui/KivCmp.hpp"

KV_RECORD(CmpChallengeComplete, KivCmp, CmpChallengeComplete_Widget, TitleLabel_Label)
KV_RECORD(ChallengeToasts, Component)

constexpr float MOVE_SECONDS = 0.2f, STAY_SECONDS = 1, WAY = 150;

void CmpChallengeComplete::SetContent(const SeasonChallengeInst& challengeInst) {
    CmpChallengeComplete_Widget->SetAlpha(1);
    TitleLabel_Label->SetText(challengeInst.Name());
}

void ChallengeToasts::OnCreated() {
    PlayerManager::SeasonChallengeCompleted.Add(this, &ChallengeToasts::QueueCompletedChallenge);
}
ChallengeToasts::~ChallengeToasts() {
    PlayerManager::SeasonChallengeCompleted.Remove(this, &ChallengeToasts::QueueCompletedChallenge);
}

// Until the Events page opens, the player has heard of no challenge.
void ChallengeToasts::QueueCompletedChallenge(const Ptr<SeasonChallengeInst>& challenge) {
    if (PlayerManager::SeasonsAvailable()) queued.push_back(challenge);
}

void ChallengeToasts::CheckQueuedChallenges() {
    // ToastPause holds back only the start of a series; a running one goes on to its end.
    if (!queued.empty() && !showing && !ToastPause::IsOn())
        showing = StartRoutine(ShowCompletedChallengesCR());
}

static Routine LeaveCR(Ref<CmpChallengeComplete> toast, float drop) {
    // Slide and fade both take 0.2 seconds, so it is enough to wait for the fade.
    GAME::RunCR(KivCR::Move(toast->transform, Vec3(0), {0, -drop, 0}, MOVE_SECONDS));
    co_yield KivCR::FadeCR(toast->CmpChallengeComplete_Widget, 1, 0, MOVE_SECONDS);
    if (toast) toast->Destroy();
}

Routine ChallengeToasts::ShowCompletedChallengesCR() {
    Ref<CmpChallengeComplete> shown;
    while (!queued.empty()) {
        const auto toast = KivCmp::ObjFromPrefab<CmpChallengeComplete>(transform);
        toast->SetContent(*queued.front());
        queued.pop_front();
        GAME::RunCR(KivCR::Move(toast->transform, {0, WAY, 0}, Vec3(0), MOVE_SECONDS));
        if (shown) GAME::RunCR(LeaveCR(shown, WAY));
        // Counts from the start of the 0.2 second slide, so the toast rests for about 0.8 seconds.
        co_yield Seconds{STAY_SECONDS};
        shown = toast;
    }
    // With no successor to push it out, the last toast fades in place.
    if (shown) co_yield LeaveCR(shown, 0);
}
