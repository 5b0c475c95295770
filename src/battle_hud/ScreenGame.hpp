#pragma once
#include "ui/UIBase.hpp"

class CmpAbilityButton;
class CmpCardButton;
class CmpEmoteButton;
class KivButton;
class Label;
class Sprite;
class UnitAvatar;
struct RuvududoPlayerData;
namespace KV::Morvane::fb {
struct SummonTeamFighterResponse;
}

// Everything around the field while a battle is played, and the words in its middle. The player's own side is on the left
// unless it is wanted otherwise.
class ScreenGame : public UIBase {
public:
    static inline Ref<ScreenGame> instance;

    Ref<Transform> HealthBars() const { return Numbers_Transform; }
    void UnQueueCards();
    void HandleSummonTeamFighterResponse(const KV::Morvane::fb::SummonTeamFighterResponse& answer);
    static void ShakeHPBar(const UnitAvatar& unit, float damage);   // of heroes, at the top

    // What the battle shows as it goes on.
    void StartIntro();
    void ShowReadyFight();
    void ShowOvertime();
    void HideControls() { MoveControls(false); }
    void OnGameFinish();
    Routine ShowCalloutCR(std::string text);

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void Cleanup() override;
    Routine TransInCR() override;

    Ref<Transform> Numbers_Transform, Cards_Transform, Abilities_Transform, EmoteMenu_Transform;
    Ref<Transform> LeftInfo_Transform, RightInfo_Transform, Timer_Transform, AbilityAnchor_Transform,
        TeamFighterAnchor_Transform;
    Ref<KivButton> EmoteButton_KivButton, MuteButton_KivButton;
    Ref<Label> LeftName_Label, RightName_Label, LeftLevel_Label, RightLevel_Label, TimerLabel_Label,
        ManaLabel_Label, StatusLabel_Label, RespawnLabel_Label;
    Ref<Sprite> LeftPortrait_Sprite, RightPortrait_Sprite, LeftIcon_Sprite, RightIcon_Sprite,
        LeftBehind_Sprite, RightBehind_Sprite, LeftHealth_Sprite, RightHealth_Sprite, ManaFill_Sprite,
        ManaBehind_Sprite, NextCard_Sprite, MuteIcon_Sprite, TimerStar_Sprite;
    Ref<Sprite> LeftHeart1_Sprite, LeftHeart2_Sprite, LeftHeart3_Sprite, RightHeart1_Sprite,
        RightHeart2_Sprite, RightHeart3_Sprite;

private:
    struct Side {
        Ref<Transform> info;
        Ref<Label> name, level;
        Ref<Sprite> portrait, icon, behind, health;
        std::array<Ref<Sprite>, 3> hearts;
        int lives = 0;   // shown
        float behindVelocity = 0;
        bool isOurs = false;
    };
    void ShowPlayer(Side& side);
    void TickSide(Side& side);
    void TickMana();
    void TickTimer();
    void TickRespawn();
    void MoveControls(bool in);
    Routine IntroAnimationCR();
    Routine ReadyFightCR();

    Side left, right;
    std::vector<Ref<CmpCardButton>> cards;
    std::vector<Ref<CmpAbilityButton>> abilities;
    std::vector<Ref<CmpEmoteButton>> emotes;
    std::vector<RoutineHandle> controlMoves;
    int lastWholeMana = 0, lastGameTime = 0;
    float manaVelocity = 0;
};
