/*
 * Toggles the Facebook link and judges the outcome by comparing the linked state before and after.
 */
#include "screens/social/SocialAccount.hpp"
#include "account/PlayerManager.hpp"
#include "hub/HubState.hpp"
#include "screens/social/FriendMessages.hpp"
#include "ui/KivUI.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/popups/PopupDialogue.hpp"

void ToggleSocialAccount(std::function<void()> onFinished) {
    static std::weak_ptr<void> running;   // lives as long as the completion below
    if (!running.expired()) return onFinished();
    const auto wasLinked = std::make_shared<bool>(PlayerManager::FacebookLinked());
    // wasLinked doubles as the mark of a running call: once the completion that holds it is
    // destroyed, running expires by itself and needs no reset.
    running = wasLinked;
    PlayerManager::ToggleFacebook(
        [wasLinked, onFinished = std::move(onFinished), popup = KivUI::GetTopElement()] {
            onFinished();
            if (!PlayerManager::playerData) return;   // the game loads itself again
            // A changed state means success in either direction. Still unlinked gives the link
            // error, still linked the one for no answer.
            if (PlayerManager::FacebookLinked() != *wasLinked) return ProfilePicture::OnChanged();
            WhenFreeOn(popup, [token = *wasLinked ? "ui_social_no_answer" : "ui_facebook_link_failed"] {
                KivUI::Show<PopupDialogue>(ErrorMessage(token));
            });
        });
}
