#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivHotGrid.hpp"
#include "ui/UIBase.hpp"

class ArenaDef;
class CardDef;
class Grid;
class KivButton;
class Label;
class Sprite;

// A row of the ladder: an arena, or the ribbon of a league.
class UIArenaSmallRefs : public BaseRefs, public ISvItem {
public:
    Ptr<ArenaDef> ArenaData;   // none for a ribbon
    Ref<KivButton> Arena_KivButton;

    void ShowLeague(const char* token);
    void ShowArena(const Ptr<ArenaDef>& arena);
    void Refresh();   // when its release has gone on
    void ShowHot();

    Ref<Transform> SvTrans() const override { return transform; }
    void SvReset() override {}

private:
    Ref<Transform> Split_Transform, Trophy_Transform, ArenaArrow_Transform, Ring_Transform;
    Ref<Label> SplitName_Label, LeagueName_Label, TrophyValue_Label;
    Ref<Sprite> ArenaIcon_Sprite, Arena_Sprite, Split_Sprite;
    int releaseState = 0;
};

// A card that is found in an arena.
class UIArenaCardRefs : public BaseRefs {
public:
    void Show(const Ptr<CardDef>& card);   // none hides it
    void Refresh();

private:
    Ptr<CardDef> CardData;
    int releaseState = 0;
};

// The page of one arena.
class UIArenaLargeRefs : public BaseRefs, public ISvItem {
public:
    Ptr<ArenaDef> ArenaData;
    Ref<Transform> Top_Transform;
    Ref<UIArenaCardRefs> HeroCard_UIArenaCardRefs;

    void ShowArena(const Ptr<ArenaDef>& arena);
    void Refresh();
    std::vector<Ref<UIArenaCardRefs>> TroopCards() const;

    Ref<Transform> SvTrans() const override { return transform; }
    void SvReset() override {}

private:
    Ref<Transform> Gains_Transform, Locks_Transform;
    Ref<Label> ArenaName_Label, ArenaAvailableIn_Label, LeagueName_Label, TrophyValue_Label, GoldValue_Label;
    Ref<Sprite> ArenaIcon_Sprite, LeagueIcon_Sprite, LeagueGlow_Sprite;
    Ref<Grid> TroopsGrid_Grid;
    int releaseState = 0;
};
