#pragma once
#include "ui/UIBase.hpp"
#include <array>

class ArenaDef;
class KivButton;
class Label;
class Sprite;

// The player's arena on the Home page: on the way to the next one a bar of trophies, before the first one the three
// training matches. It keeps showing what the player saw last until it is told to play what has happened since.
class CmpArenaCard : public BaseRefs {
public:
    void SetInitialArenaComponent();
    Routine UpdateArenaComponentCR();
    void OnLanguageChange();
    void RefreshArenaNewFlag();
    static std::string GetArenaTierDesc(const ArenaDef& arena);   // "Arena 3"

    void OnCreated() override;

    Ref<KivButton> ArenaBackground_KivButton;
    Ref<Transform> TrainingContainer_Transform, TrophyContainer_Transform, NewArenaContainer_Transform;
    Ref<Label> ArenaNameLabel_Label, LeagueLabel_Label, TrophyLabel_Label;
    Ref<Sprite> ArenaIcon_Sprite, TrophyFill_Sprite, TrainingBar1_Sprite, TrainingBar2_Sprite;
    Ref<Sprite> TrainingMatch1_Sprite, TrainingMatch2_Sprite, TrainingMatch3_Sprite;

private:
    struct Shown {
        int tier = 0, trainingWon = 0;
        int64_t trophies = 0;
    };
    struct TrainingMatch {
        Ref<Sprite> marker;
        Ref<Transform> check;
        Ref<Sprite> bar;   // to the next match; the last one has none
    };

    static Shown Current();
    void OnArenaClicked();
    void ShowArena(int tier);
    void ShowTrophies(int tier, int64_t trophies);
    Routine FlashTrainingMatchComponentCR(int index);
    Routine AdjustTrophyProgressBarCR(int tier, int64_t from, int64_t to);
    Routine VisuallySwitchToArenaTier(int tier, bool isRise);
    Routine ChangeTierCR(int64_t trophies, bool isRise);

    Shown shown;
    std::array<TrainingMatch, 3> trainingMatches;
};
