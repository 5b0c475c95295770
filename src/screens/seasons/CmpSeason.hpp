#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpChallengeEntry;
class Grid;
class KivButton;
class Label;
class SeasonDef;
class Sprite;
struct SeasonChallengeInst;

// The season on the Home page. Its bars keep what the player saw last until they are told to count up.
class CmpSeason : public KivCmp {
public:
    bool willOpenSeasonPassOffers = false;

    static Ref<CmpSeason> Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpSeason>(parent); }
    // Whether the first stands above the second: those that lack the least lead.
    static bool SortPossibleChallenges(const Ptr<SeasonChallengeInst>& a, const Ptr<SeasonChallengeInst>& b);

    void Initialize();
    void Tick();
    void RecreateChallenges();
    void RefreshChallenges();
    Routine UpdateLevelBarsCR();
    Ref<Transform> SpTarget() const;   // the label of the bar that is shown

private:
    // That of the levels, or that of the overdrive, with what it shows.
    struct Bar {
        Ref<Transform> star;
        Ref<Label> levelLabel, pointsLabel;
        Ref<Sprite> fill;
        int level = 0, points = 0;
    };

    void OnFirstSpawn() override;
    void InitializeForNotUnlocked();
    void InitializeForCurrentSeason(bool keepsProgress);
    void InitializeForNextSeason();
    void ShowIcon(const Ptr<SeasonDef>& season);
    void ShowButton();
    bool ShowsOverdrive() const;
    int Required(const Bar& bar) const;
    void ShowBars();
    void TickForCurrentSeason();
    void TickForNextSeason();

    Routine CountCR(Bar* bar, int to);
    Routine LevelUpCR(Bar* bar);
    static Routine PlayLevelUpEffects(Vec3 position, Ref<Transform> starIconT, Ref<Transform> levelLabelT);

    bool CanNavigate() const;
    void GoToSeasons();
    void GoToSeasonsAndOpenSeasonPassPopup();
    Routine GoToSeasonsAndOpenSeasonPassPopupCR();

    Ref<Transform> SeasonActiveContainer_Transform, SeasonInactiveContainer_Transform, NoChallenges_Transform,
        NewSeasonInTitle_Transform, ProgressContainer_Transform, OverdriveContainer_Transform,
        ProgressStarIcon_Transform, OverdriveStarIcon_Transform;
    Ref<Grid> ChallengeGrid_Grid;
    Ref<Sprite> SeasonImage_Sprite, InactiveIcon_Sprite, ProgressBarFill_Sprite, OverdriveBarFill_Sprite;
    Ref<KivButton> SeasonImage_KivButton, ButtonBg_KivButton;
    Ref<Label> SeasonNameLabel_Label, SeasonEndTitleLabel_Label, SeasonInactiveLabel_Label,
        NewSeasonInTime_Label, ProgressLevelLabel_Label, ProgressBarLabel_Label, OverdriveLevelLabel_Label,
        OverdriveBarLabel_Label, ButtonLabel_Label;
    std::vector<Ref<CmpChallengeEntry>> _challengeCmps;
    Ptr<SeasonDef> shownSeason;   // none unless one runs
    Bar levelBar, overdriveBar;
    bool isCounting = false, wasAvailable = false;
    int64_t shownSecond = 0;
};
