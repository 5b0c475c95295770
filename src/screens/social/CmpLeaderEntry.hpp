#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;
class TextureWidget;
struct LBEntry;

// A place of a leaderboard, in the colours of its rank. A tap on the picture shows the player.
class CmpLeaderEntry : public KivCmp {
public:
    Ref<Widget> Row_Widget;

    static Ref<CmpLeaderEntry> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<LBEntry>& entry, bool ourEntry, std::string_view icon = "MainMenu_Trophy_Small",
                    int iconWidth = 58);

protected:
    void OnFirstSpawn() override;

private:
    Ref<Sprite> Backing_Sprite, ScoreIcon_Sprite, Picture_Sprite;
    Ref<TextureWidget> PictureTexture_TextureWidget;
    Ref<KivButton> Avatar_KivButton;
    Ref<Label> RankLabel_Label, NameLabel_Label, ScoreLabel_Label;
    Ptr<LBEntry> _entry;
};
