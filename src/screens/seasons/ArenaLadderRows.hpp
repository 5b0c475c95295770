#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivHotGrid.hpp"

class ArenaDef;
class CardDef;
class Grid;
class KivButton;
class Label;
class Sprite;
enum class eTimedReleaseState;

// What the rows of both of the ladder's lists have in common. The popup fills them.
class UIArenaRefs : public BaseRefs, public ISvItem {
public:
    Ptr<ArenaDef> ArenaData;             // none for a league's ribbon
    eTimedReleaseState ReleaseState{};   // as it is shown

    Ref<Transform> SvTrans() const override { return transform; }
    void SvReset() override {}
};

// A row of the ladder: an arena, or the ribbon of a league.
class UIArenaSmallRefs : public UIArenaRefs {
public:
    Ref<KivButton> ArenaButton_KivButton;
    Ref<Transform> Split_Transform, Trophy_Transform, ArenaArrow_Transform, Ring_Transform;
    Ref<Label> SplitName_Label, LeagueName_Label, TrophyValue_Label;
    Ref<Sprite> ArenaIcon_Sprite, ArenaButton_Sprite, Split_Sprite;
    Ref<Grid> Lines_Grid;
    Ref<Sprite> Climbed_Sprite, Pole_Sprite;   // lead to the row above
};

// A card that is found in an arena.
class UIArenaCardRefs : public BaseRefs {
public:
    Ptr<CardDef> CardData;
    eTimedReleaseState ReleaseState{};
    Ref<Transform> CardLock_Transform;
};

// The page of one arena.
class UIArenaLargeRefs : public UIArenaRefs {
public:
    void OnCreated() override;

    Ref<Transform> Top_Transform, Trophy_Transform, Gold_Transform, Locks_Transform;
    Ref<Label> ArenaName_Label, ArenaAvailableIn_Label, LeagueName_Label, TrophyValue_Label, GoldValue_Label;
    Ref<Sprite> ArenaIcon_Sprite, LeagueIcon_Sprite, LeagueGlow1_Sprite, LeagueGlow2_Sprite;
    Ref<Grid> TroopsGrid_Grid;
    Ref<UIArenaCardRefs> HeroCard_UIArenaCardRefs;
    std::vector<Ref<UIArenaCardRefs>> TroopCardRefs;
};
