#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpChallengeEntry;
class KivButton;
class Label;
class SeasonDef;
class Sprite;

// The season on the Home page. Its bar keeps what the player saw last until it is told to count up.
class CmpSeason : public KivCmp {
public:
    bool willOpenSeasonPassOffers = false;

    void Initialize();
    void Tick();
    void RecreateChallenges();
    void RefreshChallenges();
    Routine UpdateLevelBarsCR();
    Ref<Transform> SpTarget() const;

private:
    // Below the last level that of the season, from there on that of the overdrive.
    struct Progress {
        bool isOverdrive = false;
        int level = 0, points = 0;
        auto operator<=>(const Progress&) const = default;
    };
    static Progress LiveProgress();

    void OnFirstSpawn() override;
    void ShowSeason();
    void ShowBar();
    int Required() const;
    Routine CountCR(int to);
    void GoToSeasons(bool openPassOffers);
    Routine OpenSeasonPassPopupCR();

    Ref<Transform> SeasonActiveContainer_Transform, SeasonInactiveContainer_Transform,
        ChallengeGrid_Transform, NoChallenges_Transform;
    Ref<Sprite> SeasonImage_Sprite, ProgressBarFill_Sprite, ProgressStarIcon_Sprite;
    Ref<KivButton> SeasonImage_KivButton, ButtonBg_KivButton;
    Ref<Label> SeasonNameLabel_Label, SeasonEndTitleLabel_Label, SeasonInactiveLabel_Label,
        ProgressLevelLabel_Label, ProgressBarLabel_Label, ButtonLabel_Label;
    std::vector<Ref<CmpChallengeEntry>> _challengeCmps;
    Ptr<SeasonDef> shownSeason;   // none unless one runs
    Progress shown;
    bool isCounting = false, wasAvailable = false;
    int64_t shownSecond = 0;
};
