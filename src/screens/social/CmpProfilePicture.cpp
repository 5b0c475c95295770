/*
 * Shows a profile picture to choose, in a look that depends on ownership and on its timed release.
 * SetContent stores the definition and callback, and ResetContent works out both states and
 * redraws. Tick repeats that when the release state changes. Clicked uses the stored states to
 * choose the picture, start the Facebook link or explain why it can't be had yet, and it clears
 * the mark of a new picture.
 */
#include "screens/social/CmpProfilePicture.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/social/PopupPlayerProfile.hpp"
#include "screens/social/SocialAccount.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUITools.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/UITooltip.hpp"

KV_RECORD(CmpProfilePicture, KivCmp, Avatar_KivButton, Picture_Sprite, PictureTexture_TextureWidget,
          Lock_Transform, Social_Transform, Selection_Transform, NewIconUnlocked_Transform)

constexpr int MYSTERY_TEXT_DEPTH = 1000;

using enum eTimedReleaseState;

Ref<CmpProfilePicture> CmpProfilePicture::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpProfilePicture>(parent);
}

void CmpProfilePicture::OnFirstSpawn() {
    Avatar_KivButton->clickCallback = [this] { Clicked(); };
}

void CmpProfilePicture::SetContent(const Ptr<PlayerProfileIconDef>& icon, Callback onClick) {
    iconDef = icon;
    clickCallback = std::move(onClick);
    ResetContent();
}

void CmpProfilePicture::ResetContent() {
    owns = iconDef->PlayerOwns();
    _releaseState = iconDef->CurrentReleaseState(UtcNow());
    // A Facebook icon is plain in any state. For the others, an owned icon in the Mystery state is
    // still shown, an owned but Locked one is greyed, and an unowned Mystery one is hidden.
    const bool isPlain = iconDef->IsFacebookIcon() || (owns && _releaseState != Locked);
    const bool isHidden = !isPlain && _releaseState == Mystery;
    ProfilePicture::Show(*iconDef, Picture_Sprite, PictureTexture_TextureWidget,
                         PlayerManager::playerData->facebookData->facebookId);
    // Has to follow Show, which is given the same sprite for the real picture.
    if (isHidden) Picture_Sprite->SetSprite(PlayerProfileIconDef::MYSTERY_PROFILE_ICON_SPRITENAME);
    // The mystery sprite keeps its full colour; grey is for pictures that are recognisable but
    // can't be used.
    Picture_Sprite->SetColor(isPlain || isHidden ? Color::WHITE : Colors::DISABLED_COLOR);
    SetActiveTo(Lock_Transform, _releaseState == Locked);
    SetActiveTo(Social_Transform, iconDef->IsFacebookIcon());
    Avatar_KivButton->playSoundDirectFromCode = !owns;
    if (KivPlatform::IsTooltipON()) {
        const Color rarity = GameDefinition().GetRarityColor(iconDef->rarity);
        UITooltipReceiverEX::SetTooltipEX(
            Avatar_KivButton->object, KivUITools::Colorize(iconDef->Name(), rarity) + "\n" + iconDef->Desc());
    }
    // New means owned but not yet in this device's list, which SetNotNew extends.
    SetActiveTo(NewIconUnlocked_Transform,
                owns && !Contains(PlayerManager::persistentDeviceData->currentIcons, iconDef->id));
    // A reset takes the selection away, so SetSelected has to come after SetContent.
    SetSelected(false);
}

void CmpProfilePicture::SetSelected(bool selected) { SetActiveTo(Selection_Transform, selected); }

void CmpProfilePicture::SetDepth(int depth) {
    Avatar_KivButton->GetComponent<Sprite>()->SetDepth(depth);
    Picture_Sprite->SetDepth(depth + 1);
}

void CmpProfilePicture::Tick(float) {
    // ResetContent stores the new state, so a change causes one redraw and not one in each frame.
    // SetContent must have run before the first Tick.
    if (iconDef->CurrentReleaseState(UtcNow()) != _releaseState) ResetContent();
}

void CmpProfilePicture::Clicked() {
    // An unowned picture never reaches the callback. Facebook icons pass, since the next test
    // deals with their account.
    if (!owns && !iconDef->IsFacebookIcon()) return Explain();
    KivAudio::PlaySound(eSoundFXType::UI_Click);
    // Without a linked account the tap goes to the account switch and does not choose the picture.
    if (iconDef->IsFacebookIcon() && !PlayerManager::FacebookLinked())
        ToggleSocialAccount([self = Ref(this)] {
            // The answer may come after this picture is gone, so the reference is tested first.
            if (self) self->ResetContent();
        });
    else
        SafeInvoke(clickCallback, iconDef);
    // The visible mark is the condition, so a second tap does not add the same id to the list
    // again.
    if (NewIconUnlocked_Transform->object->IsActive()) SetNotNew();
}

void CmpProfilePicture::Explain() {
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    ScreenOverlay& overlay = *ScreenOverlay::instance;
    // Tested first, so that a mystery picture gives away neither its unlock text nor its date.
    if (_releaseState == Mystery)
        return overlay.ShowScrollingText(KivLoc::GetText("ui_common_coming_soon"), transform->Position(),
                                         {.depth = MYSTERY_TEXT_DEPTH});
    // Released but not owned: the text tells how to get it. Only the Locked state goes on to the
    // availability text and shakes the lock, which is shown in that state alone.
    if (_releaseState != Locked)
        return overlay.ShowScrollingText(iconDef->LockedText(), transform->Position());
    overlay.ShowScrollingText(iconDef->AvailableInString(), transform->Position());
    GAME::Shake(Lock_Transform, GameDefinition().lockedShake);
}

void CmpProfilePicture::SetNotNew() {
    SetActiveTo(NewIconUnlocked_Transform, false);
    // The id is added and saved before the two refreshes, so they run against the updated list.
    PlayerManager::persistentDeviceData->currentIcons.push_back(iconDef->id);
    PlayerManager::persistentDeviceData->Save();
    ScreenMain::instance->RefreshNotifFlags();
    PopupPlayerProfile::instance->RefreshNewIcon();
}
