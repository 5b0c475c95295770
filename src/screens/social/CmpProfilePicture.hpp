#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class PlayerProfileIconDef;
class Sprite;
class TextureWidget;
enum class eTimedReleaseState;

// A picture to choose. One that the player does not own says how to get it.
class CmpProfilePicture : public KivCmp {
public:
    using Callback = std::function<void(const Ptr<PlayerProfileIconDef>&)>;

    Ptr<PlayerProfileIconDef> iconDef;

    static Ref<CmpProfilePicture> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<PlayerProfileIconDef>& icon, Callback onClick);
    void ResetContent();
    void SetSelected(bool selected);
    void SetDepth(int depth);   // of the border; the picture lies above it
    void Tick(float dt);

protected:
    void OnFirstSpawn() override;

private:
    void Clicked();
    void Explain();
    void SetNotNew();

    Ref<KivButton> Avatar_KivButton;
    Ref<Sprite> Picture_Sprite;
    Ref<TextureWidget> PictureTexture_TextureWidget;
    Ref<Transform> Lock_Transform, Social_Transform, Selection_Transform, NewIconUnlocked_Transform;
    Callback clickCallback;
    bool owns = false;
    eTimedReleaseState _releaseState{};
};
