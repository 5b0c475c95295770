/*
 * Carries the player's requests about name, settings, tutorial, profiles, reports and linked
 * accounts to the server, and brings the outcome back through the callers' callbacks. The account
 * is changed here only by a new name and by an unlinked Facebook account, both when the answer
 * arrives. A shared flag, inViewPlayerProfileRequest, lets one profile request run at a time.
 */
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "platform/KivPlatform.hpp"

// Frees both one-at-a-time markers. One left set by an unanswered request would block profile
// views or chest actions from then on.
void PlayerDataMediator::StaticCleanup() {
    inViewPlayerProfileRequest = false;
    curChestServerAction = eChestServerAction::None;
}

void PlayerDataMediator::ChangeName(const std::string& newName, Callback<const ChangeNameResponse&> callback,
                                    Callback<> otherwise) {
    const auto takeName = [newName](ChangeNameResponse& answer) {
        // An answer may come through and still carry an errorToken; the name then stays as it was,
        // and the callback can read the token.
        if (answer.errorToken.empty()) PlayerManager::playerData->name = newName;
    };
    Ask<ChangeNameResponse>("player/changeName", With<ChangeNameRequest>(newName), std::move(callback),
                            std::move(otherwise), takeName);
}

void PlayerDataMediator::SetSettingValue(std::vector<Ptr<SettingsInst>> settings) {
    // Both handlers are null: the caller is not told whether the values were stored.
    Ask<SetSettingValueResponse>("player/setSettingValue", With<SetSettingValueRequest>(std::move(settings)),
                                 nullptr, nullptr);
}

void PlayerDataMediator::SkipTutorial(int64_t tutorialId, Callback<> callback, Callback<> otherwise) {
    Ask<BaseServerResponse>(
        "player/skipTutorial", With<SkipTutorialRequest>(tutorialId),
        [callback](auto&) { SafeInvoke(callback); }, std::move(otherwise));
}

void PlayerDataMediator::ViewPlayerProfile(uint32_t otherPlayerId, Callback<Ptr<PlayerProfileData>> onFound) {
    // A call made while a profile is on its way is dropped, and its onFound is never called.
    if (std::exchange(inViewPlayerProfileRequest, true)) return;
    const auto finish = [onFound](const Ptr<PlayerProfileData>& profile) {
        // Cleared before onFound runs, so that callback may ask for the next profile. A failure
        // arrives as nullptr.
        inViewPlayerProfileRequest = false;
        SafeInvoke(onFound, profile);
    };
    Ask<ViewPlayerProfileResponse>(
        "player/viewPlayer", With<ViewPlayerProfileRequest>(otherPlayerId),
        [finish](auto& answer) { finish(answer.profileData); }, [finish] { finish(nullptr); });
}

void PlayerDataMediator::ReportPlayer(uint32_t otherPlayerId, eReportReason reason, Callback<bool> callback) {
    Ask<BaseServerResponse>(
        "player/reportPlayer", With<ReportPlayerRequest>(otherPlayerId, reason),
        [callback](auto&) { SafeInvoke(callback, true); }, [callback] { SafeInvoke(callback, false); });
}

void PlayerDataMediator::SocialFollow(eSocialMediaPlatform platform,
                                      Callback<const SocialFollowResponse&> callback, Callback<> otherwise) {
    Ask<SocialFollowResponse>("player/followSocial", With<SocialFollowRequest>(platform), std::move(callback),
                              std::move(otherwise));
}

void PlayerDataMediator::LinkFacebookAccount(Callback<bool, bool, const PlayerFacebookLink&> onFinished,
                                             const std::string& facebookId) {
    const auto refuse = [onFinished] { SafeInvoke(onFinished, false, false, PlayerFacebookLink()); };
    // Without an id nothing is sent, and onFinished runs before this method returns.
    if (facebookId.empty()) return refuse();
    AskForAnswer<LinkFacebookResponse>(
        "player/linkFacebookAccount",
        With<LinkFacebookRequest>(KivPlatform::Instance().GetGuid(), facebookId),
        [onFinished](LinkFacebookResponse& answer) {
            // facebookLink is dereferenced for refusals too, so it must be set in every answer.
            SafeInvoke(onFinished, answer.success, answer.platformIdInUse, *answer.facebookLink);
        },
        refuse);
}

void PlayerDataMediator::UnlinkFacebookAccount(Callback<bool> onFinished) {
    // The link is read at once to fill the request. The last handler below later blanks the record
    // in place, so facebookData keeps pointing to the same, now empty, object.
    const PlayerFacebookLink& link = *PlayerManager::playerData->facebookData;
    Ask<BaseServerResponse>(
        "player/unlinkFacebookAccount", With<FacebookUnlinkAccountRequest>(link.guid, link.facebookId),
        [onFinished](auto&) { SafeInvoke(onFinished, true); },
        [onFinished] { SafeInvoke(onFinished, false); },
        [](auto&) { *PlayerManager::playerData->facebookData = {}; });
}
