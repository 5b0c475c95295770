/*
 * Fills a banner with a friend's icon and name and passes a tap on its button to the social page.
 * The callback is wired once and reads friendData at the time of the tap, so SetContent can give
 * the same banner to another challenger.
 */
#include "screens/social/CmpFriendChallengeRequest.hpp"
#include "account/records/FriendRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/social/InnerScreenSocial.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(CmpFriendChallengeRequest, KivCmp, Banner_Widget, Picture_Sprite, ChallengeLabel_Label,
          BannerAcceptButton_KivButton)

Ref<CmpFriendChallengeRequest> CmpFriendChallengeRequest::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpFriendChallengeRequest>(parent);
}

void CmpFriendChallengeRequest::OnFirstSpawn() {
    BannerAcceptButton_KivButton->clickCallback = [this] {
        InnerScreenSocial::instance->AcceptChallengeFrom(friendData->id);
    };
}

void CmpFriendChallengeRequest::SetContent(const Ptr<FriendData>& challenger) {
    friendData = challenger;
    // The alpha and the accept button are put back here, because both can be changed from outside
    // between two uses.
    Banner_Widget->SetAlpha(1);
    const auto icon = KivDefinition::LookupDefinition<PlayerProfileIconDef>(challenger->profileIconId);
    // An icon id without a definition shows the mystery icon.
    Picture_Sprite->SetSprite(icon ? icon->SpriteName()
                                   : PlayerProfileIconDef::MYSTERY_PROFILE_ICON_SPRITENAME);
    ChallengeLabel_Label->SetText(
        TextWith("ui_challenge_slideout_message", "{PLAYERNAME}", challenger->name));
    ShowAcceptButton(true);
}

void CmpFriendChallengeRequest::ShowAcceptButton(bool show) {
    SetActiveTo(BannerAcceptButton_KivButton, show);
}
