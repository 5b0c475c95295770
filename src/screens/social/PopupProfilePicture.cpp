/*
 * Shows the icons on offer as tiles and sends the chosen one to the server. Init builds the tiles,
 * which also selects the icon in use, and then draws the preview. A tap moves currentSelection and
 * the marks on the tiles, nothing more. The button sends the selection, and on success
 * ProfilePicture::OnChanged makes this popup redraw its preview along with the other listeners.
 */
#include "screens/social/PopupProfilePicture.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/social/CmpProfilePicture.hpp"
#include "screens/team/KSecrets.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(PopupProfilePicture, PopupWindow, Picture_Sprite, PictureTexture_TextureWidget, List_ScrollView,
          Tiles_Grid, DragArea_Widget, DragArea_BoxCollider2D, ChangeButton_KivButton)

static bool IsOffered(const PlayerProfileIconDef& icon) {
    // These two tests come before ownership, so a disabled icon is left out even for a player who
    // owns it.
    if (!icon.enabled || (icon.IsFacebookIcon() && !KivPlatform::Instance().SupportsFacebook())) return false;
    const bool isSecret = icon.unlockType == ePlayerProfileUnlockType::Rewarded && !icon.showIfUnowned;
    // Owning an icon outweighs both secrecy and dates: an owned one stays after its time is over,
    // while one that isn't owned must be available now and not secret.
    return icon.PlayerOwns() || (!isSecret && !icon.IsNotAvailable(UtcNow()));
}

void PopupProfilePicture::OnCreated() {
    ChangeButton_KivButton->clickCallback = [this] { ChangeToCurrentSelection(); };
    List_ScrollView->SetSpringDrag();
    ProfilePicture::OnChanged.Add(this, &PopupProfilePicture::ShowPreview);
}

void PopupProfilePicture::OnDestroyed() {
    // The event was given this popup's address in OnCreated. Left in place, it would call into a
    // destroyed object at the next change.
    ProfilePicture::OnChanged.Remove(this, &PopupProfilePicture::ShowPreview);
    PopupWindow::OnDestroyed();
}

void PopupProfilePicture::Init() {
    PopupWindow::Init();
    Refresh();
    ShowPreview();
}

void PopupProfilePicture::Tick(float dt) {
    PopupWindow::Tick(dt);
    for (const auto& tile : profilePictures) tile->Tick(dt);
}

void PopupProfilePicture::Refresh() {
    // The old tiles go first, because the loop below appends to the same list.
    KivCmp::CleanupKivCmpList(profilePictures);
    WidgetExtensions::BeforePopulate(List_ScrollView, DragArea_Widget, DragArea_BoxCollider2D);
    auto icons = KivDefinition::GetDefs<PlayerProfileIconDef>();
    std::erase_if(icons, [](auto& icon) { return !IsOffered(*icon); });
    // Stable, so icons with equal sortId keep the order of the definitions: 3, 1, 3 becomes 1, 3,
    // 3 with the first 3 still ahead.
    std::ranges::stable_sort(icons, {}, [](auto& icon) { return icon->sortId; });
    for (const auto& icon : icons) {
        profilePictures.push_back(CmpProfilePicture::Spawn(Tiles_Grid->transform));
        profilePictures.back()->SetContent(icon, [this](auto& chosen) { ChooseProfilePicture(chosen); });
        // Has to follow push_back: the choice marks tiles that are already in the list, and this
        // icon's own tile must be among them.
        if (icon->id == PlayerManager::ProfileIconId()) ChooseProfilePicture(icon);
    }
    WidgetExtensions::AfterPopulate(List_ScrollView, Tiles_Grid, DragArea_Widget, DragArea_BoxCollider2D);
}

void PopupProfilePicture::ShowPreview() {
    PlayerManager::SetPlayerProfileIcon(Picture_Sprite, PictureTexture_TextureWidget);
}

void PopupProfilePicture::ChooseProfilePicture(const Ptr<PlayerProfileIconDef>& icon) {
    currentSelection = icon;
    for (const auto& tile : profilePictures) tile->SetSelected(tile->iconDef->id == icon->id);
}

void PopupProfilePicture::ChangeToCurrentSelection() {
    // Without a selection, or with the icon already in use, no request goes out.
    if (!currentSelection || currentSelection->id == PlayerManager::ProfileIconId()) return;
    const auto change = [id = currentSelection->id](auto then, auto otherwise) {
        const auto show = [then](ChangeProfileIconIdResponse&) {
            // The preview is redrawn before then() reports success, so the picture that flashes is
            // the new one.
            ProfilePicture::OnChanged();
            KSecrets::Tick(eSecretType::ProfileIcon);
            then();
        };
        Ask<ChangeProfileIconIdResponse>("player/changeProfileIcon", With<ChangeProfileIconIdRequest>(id),
                                         show, otherwise);
    };
    AskOnce(change, [this] { GAME::FlashAndPop(Picture_Sprite); });
}
