/*
 * Declares a scrolling picker with a preview, a grid of tiles and one button that acts on the
 * selection. It takes no content from its caller but fills itself in Init.
 */
#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/popups/PopupWindow.hpp"

class BoxCollider2D;
class CmpProfilePicture;
class CmpSpinner;
class Grid;
class PlayerProfileIconDef;
class ScrollView;
class TextureWidget;

// The pictures that can stand for the player: a tap selects one, the button makes it theirs.
class PopupProfilePicture : public PopupWindow {
public:
    void OnCreated() override;
    void OnDestroyed() override;
    void Init() override;
    void Tick(float dt) override;

private:
    void Refresh();
    void ShowPreview();
    void ChooseProfilePicture(const Ptr<PlayerProfileIconDef>& icon);
    void ChangeToCurrentSelection();

    Ref<Sprite> Picture_Sprite;
    Ref<TextureWidget> PictureTexture_TextureWidget;
    Ref<ScrollView> List_ScrollView;
    Ref<Grid> Tiles_Grid;
    Ref<Widget> DragArea_Widget;
    Ref<BoxCollider2D> DragArea_BoxCollider2D;
    Ref<KivButton> ChangeButton_KivButton;
    // The popup passes Tick on to each of these itself.
    std::vector<Ref<CmpProfilePicture>> profilePictures;
    // Empty until an icon is chosen, and the button does nothing while it is.
    Ptr<PlayerProfileIconDef> currentSelection;
};
