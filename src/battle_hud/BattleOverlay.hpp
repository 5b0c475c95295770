#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include <deque>
#include <string>

class CmpSpinner;
class EmoteMenu;
class Grid;
class HudSide;
class KivButton;
class KivLabel;
class Label;
class ManaBar;
class Sprite;
class Texture;
class TextureWidget;
class TutorialTipBubbles;
class UILiveEffect;
class Widget;

struct BattleTipData {
    std::string text;
    float displayTime = 0;   // seconds
};

// The part of the overlay that belongs to battles. Its mask shows and hides the widgets; ScreenGame, or the scripted
// battle, fills them. They stay in place between battles.
class BattleOverlay : public Component {
public:
    static inline Ref<BattleOverlay> instance;

    // Parents below the rest of the HUD; none without an overlay.
    static Ref<Transform> HealthBars() { return instance ? instance->HealthBars_Transform : nullptr; }
    static Ref<Transform> Numbers() { return instance ? instance->Numbers_Transform : nullptr; }
    static Ref<Transform> Center() { return instance ? instance->transform : nullptr; }

    Ref<HudSide> LeftSide_HudSide, RightSide_HudSide;
    Ref<ManaBar> ManaSection_ManaBar;
    Ref<TutorialTipBubbles> TutorialTips_TutorialTipBubbles;
    Ref<Grid> TeamFighters_Grid, Abilities_Grid;
    Ref<KivLabel> TimerLabel_KivLabel;
    Ref<Sprite> TimerBacker_Sprite;
    Ref<Transform> FtueHeroPointer_Transform;

    void Init();   // once, when all its parts exist
    void Tick();
    void SetUp(bool preferLeftSide, int maxMana);   // everything as at the start of a battle
    void Cleanup();                                 // ends and hides what the mask does not take away

    HudSide& Side(bool left) const;
    void SetKOS(int leftLives, int rightLives);
    void SetCurrentRanks(int left, int right);
    void TurnOnOvertimeEffect(bool on);
    static void SetDamageOverlayAmount(float amount);   // red edges, 0 to 1
    void ShowLeaveTestDeckButton(bool show);
    static void VirtualCursorTap();

    void ChangeNextCard(int cardDefId);   // after a moment, with a flash
    void SetNextCardIcon(int cardDefId);
    int CurrentlyShowingNextCard() const { return nextCardDefId; }
    void ShowNextCardDead(bool dead, Color tint);

    void CloseEmoteMenu();
    void ShowMuted(bool muted);

    // A bad or lost connection.
    void ShowPing(bool show);
    void SetPing(int roundTripMs, float packetLoss, const std::string& serverName);
    void ShowReconnecting(bool show);
    void ShowFreezeTexture(const Ptr<Texture>& picture);   // none takes it away

    // BattleOverlayPrompts.cpp
    void ShowScore(int left, int right);
    void HideScore();
    void UseChooseTargetLabel(bool enable);
    void UseRespawnTimerLabel(float seconds, int dots);
    void HideMessages();   // which are true only while the fight lasts
    void QueueBattleTip(BattleTipData tip);

private:
    void InitEmoteContainers();
    void EmoteMenuClick();
    void ClickedLeave();
    Routine ChangeNextCardCR(int cardDefId);

    void HidePrompts();
    Routine ShowScoreCR(bool leftFirst);
    Routine RespawnTimerCR(float seconds, int dots);
    Routine ShowBattleTipsCR();

    Ref<Transform> HealthBars_Transform, Numbers_Transform, AbilityAnchor_Transform,
        TeamFighterAnchor_Transform;
    Ref<EmoteMenu> LeftEmotes_EmoteMenu, RightEmotes_EmoteMenu, ourEmoteMenu;
    Ref<KivButton> LeaveTestDeckButton_KivButton;
    Ref<Transform> NextTeamFighterContainer_Transform;
    Ref<Sprite> NextTeamFighterFrame_Sprite, NextTeamFighterSprite_Sprite;
    Ref<Label> NextTeamFighterLabel_Label;
    Ref<Widget> DamageOverlayContainer_Widget, WirelessWarning_Widget;
    Ref<UILiveEffect> DamageOverlay_UILiveEffect;
    Ref<TextureWidget> WirelessFreezeTexture_TextureWidget;
    Ref<Transform> ReconnectContainer_Transform, PingContainer_Transform;
    Ref<Label> PingVal_Label, LossVal_Label, ServerName_Label;
    Ref<Label> LeftScore_Label, RightScore_Label, ScoreDash_Label;
    Ref<Widget> CancelContainer_Widget, RespawningContainer_Widget;
    Ref<Label> CancelLabel_Label, RespawningLabel_Label, IconTipDesc_Label;
    Ref<Transform> IconTipContainer_Transform;

    Ref<CmpSpinner> spinner;
    std::vector<Ref<Widget>> nextTeamFighterIcons;
    int nextCardDefId = -1, leftScore = 0;
    std::pair<int, float> shownPing{-1, 0};
    float maxDamageAlphaPulse = 0, maxDamageColorPulse = 0;
    float wirelessAlphaV = 0;
    std::deque<BattleTipData> battleTips;
    std::vector<RoutineHandle> showingScoreCR;
    RoutineHandle nextCardChangeCR, showingChooseCR, respawningInCR, showingBattleTipCR;
};

// The number of a countdown, and how many dots follow it as its second goes by.
std::pair<int, int> RespawnCount(float timeLeft, int dots);
