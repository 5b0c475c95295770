/*
 * Fills one row of a leaderboard from an entry: rank, name, score, icon and profile picture. The
 * rank picks the colours, and the player's own row is brightened below the medals. SetContent
 * keeps the entry, because the tap handler set up at the first spawn reads it later to open the
 * right profile.
 */
#include "screens/social/CmpLeaderEntry.hpp"
#include "account/records/FriendRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ColorExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/App.hpp"
#include "platform/KivPlatform.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUITools.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/UITooltip.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(CmpLeaderEntry, KivCmp, Row_Widget, Backing_Sprite, ScoreIcon_Sprite, Picture_Sprite,
          PictureTexture_TextureWidget, Avatar_KivButton, RankLabel_Label, NameLabel_Label, ScoreLabel_Label)

constexpr int MEDALS = 3;
// Factor for both the background and the text outline.
constexpr float OWN_BRIGHTNESS = 1.7f;

Ref<CmpLeaderEntry> CmpLeaderEntry::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpLeaderEntry>(parent);
}

void CmpLeaderEntry::OnFirstSpawn() {
    // Reads _entry at the time of the tap, so a reused row opens the player it shows now;
    // SetContent has to come first.
    Avatar_KivButton->Subscribe([this] { App::ShowProfilePopup(_entry->playerId); },
                                int(eSoundFXType::UI_Click));
}

void CmpLeaderEntry::SetContent(const Ptr<LBEntry>& entry, bool ourEntry, std::string_view icon,
                                int iconWidth) {
    _entry = entry;
    // Ranks count from 1 and the colours from 0, so rank 1 asks for index 0.
    const LeaderboarColors& colors = *GameDefinition().GetLBColors(entry->rank - 1);
    // The player's own rank 3 keeps factor 1 and rank 4 gets 1.7; another player's rank 4 stays at
    // 1.
    const float brightness = ourEntry && entry->rank > MEDALS ? OWN_BRIGHTNESS : 1;
    Backing_Sprite->SetColor(Mult(colors.bgColor, brightness));
    for (const auto& label : {RankLabel_Label, NameLabel_Label, ScoreLabel_Label}) {
        WidgetEffects::ClearHighlight(label);   // which would bring back the colours of the last rank
        label->SetEffectColor(Mult(colors.outlineColor, brightness));
    }
    RankLabel_Label->SetNumber(entry->rank);
    NameLabel_Label->SetText(entry->name);
    ScoreLabel_Label->SetText(ToCommaString(entry->score));
    ScoreIcon_Sprite->SetSprite(icon);
    ScoreIcon_Sprite->SetSize(iconWidth, iconWidth);
    entry->SetProfileIcon(Picture_Sprite, PictureTexture_TextureWidget);
    // What follows only builds the tooltip.
    if (!KivPlatform::IsTooltipON()) return;
    // Opening brackets are replaced before the colour is put round the name: "[AB]Tom" becomes
    // "(AB]Tom" here, while the row itself shows the name unchanged.
    const std::string name = KivUITools::Colorize(Replaced(entry->name, "[", "("), Colors::HEX_Yellow);
    UITooltipReceiverEX::SetTooltipEX(Avatar_KivButton->object,
                                      TextWith("ui_tooltip_view_lb_profile", "{NAME}", name));
}
