/*
 * Shows the state of a battle on the HUD and turns taps on it into calls on the running Game. Init
 * wires the buttons once and saves values that later calls need; SetUp then returns the widgets to
 * their starting state for a battle, beginning with Cleanup. After that, callers push in lives,
 * ranks, next card, ping and damage. Which side is the player's own is asked of LeftSide_HudSide,
 * so the sides must be set up before anything about emotes or muting.
 */
#include "battle_hud/BattleOverlay.hpp"
#include "account/PlayerManager.hpp"
#include "battle/Game.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/EmoteMenu.hpp"
#include "battle_hud/HudSide.hpp"
#include "battle_hud/ManaBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "battle_hud/TutorialTipBubbles.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/effects/UILiveEffect.hpp"

KV_RECORD(BattleOverlay, Component, LeftSide_HudSide, RightSide_HudSide, ManaSection_ManaBar,
          TutorialTips_TutorialTipBubbles, TeamFighters_Grid, Abilities_Grid, TimerLabel_KivLabel,
          TimerBacker_Sprite, FtueHeroPointer_Transform, HealthBars_Transform, Numbers_Transform,
          AbilityAnchor_Transform, TeamFighterAnchor_Transform, LeftEmotes_EmoteMenu, RightEmotes_EmoteMenu,
          LeaveTestDeckButton_KivButton, NextTeamFighterContainer_Transform, NextTeamFighterFrame_Sprite,
          NextTeamFighterSprite_Sprite, NextTeamFighterLabel_Label, DamageOverlayContainer_Widget,
          WirelessWarning_Widget, DamageOverlay_UILiveEffect, WirelessFreezeTexture_TextureWidget,
          ReconnectContainer_Transform, PingContainer_Transform, PingVal_Label, LossVal_Label,
          ServerName_Label, LeftScore_Label, RightScore_Label, ScoreDash_Label, CancelContainer_Widget,
          RespawningContainer_Widget, CancelLabel_Label, RespawningLabel_Label, IconTipDesc_Label,
          IconTipContainer_Transform)

constexpr float NEXT_CARD_WAIT = 0.25f;   // seconds

void BattleOverlay::Init() {
    instance = this;
    for (const auto& menu : {LeftEmotes_EmoteMenu, RightEmotes_EmoteMenu})
        menu->RuvududoEmoteButton_KivButton->clickCallback = [this] { EmoteMenuClick(); };
    // These are read before Cleanup below, which sets the damage to 0 and so writes 0 into both
    // speeds; read afterwards they would stay 0 for good.
    maxDamageAlphaPulse = DamageOverlay_UILiveEffect->alphaPulseSpeed;
    maxDamageColorPulse = DamageOverlay_UILiveEffect->colorPulseSpeed;
    nextTeamFighterIcons = NextTeamFighterContainer_Transform->object->GetComponentsInChildren<Widget>(true);
    LeaveTestDeckButton_KivButton->clickCallback = [this] { ClickedLeave(); };
    // Cleanup hides the spinner through ShowReconnecting, so it must exist by then.
    spinner = CmpSpinner::Spawn(ReconnectContainer_Transform);
    for (const auto& number : {TimerLabel_KivLabel, LeftScore_Label->GetComponent<KivLabel>(),
                               RightScore_Label->GetComponent<KivLabel>()})
        number->NeverUseDynamicFont();
    Cleanup();
}

void BattleOverlay::Tick() {
    const bool inPlay = ScreenGame::instance && ScreenGame::instance->hasFocus && Game::IsBeingFought();
    const bool warns = Game::TryShowConnectionWarning(WirelessWarning_Widget, wirelessAlphaV, inPlay);
    WirelessWarning_Widget->GetComponent<BoxCollider2D>()->SetEnabled(warns);
    TutorialTips_TutorialTipBubbles->Tick();
}

void BattleOverlay::SetUp(bool preferLeftSide, int maxMana) {
    Cleanup();
    // Each side learns whether it is the player's: with preferLeftSide false, left gets false and
    // right gets true. InitEmoteContainers reads this back, so it comes later.
    for (const bool left : {true, false}) Side(left).SetUp(left == preferLeftSide);
    ManaSection_ManaBar->SetUp(maxMana);
    InitEmoteContainers();
    TimerLabel_KivLabel->SetColor(eLabelColorType::White);
    TimerBacker_Sprite->SetColor(GameDefinition().normalTimerStar);
    WidgetEffects::ClearHighlight(TimerLabel_KivLabel->GetComponent<Label>());
    WidgetEffects::ClearHighlight(TimerBacker_Sprite);
    SetNextCardIcon(-1);
    ShowNextCardDead(false, Color::WHITE);
    for (const auto& anchor : {AbilityAnchor_Transform, TeamFighterAnchor_Transform})
        SetScale(anchor, PlayerManager::ButtonScale());
}

void BattleOverlay::Cleanup() {
    // Routines end first, so that none still waiting can show again what the lines below hide.
    StopRoutines();
    HidePrompts();
    TutorialTips_TutorialTipBubbles->HideAtOnce();
    SetDamageOverlayAmount(0);
    ShowLeaveTestDeckButton(false);
    ShowPing(false);
    ShowReconnecting(false);
    Hide(FtueHeroPointer_Transform);
}

HudSide& BattleOverlay::Side(bool left) const { return left ? *LeftSide_HudSide : *RightSide_HudSide; }

void BattleOverlay::SetKOS(int leftLives, int rightLives) {
    LeftSide_HudSide->SetLives(leftLives);
    RightSide_HudSide->SetLives(rightLives);
}

void BattleOverlay::SetCurrentRanks(int left, int right) {
    LeftSide_HudSide->SetCurrentRank(left);
    RightSide_HudSide->SetCurrentRank(right);
}

void BattleOverlay::TurnOnOvertimeEffect(bool on) {
    for (const bool left : {true, false}) Side(left).TurnOnOvertimeEffect(on);
}

void BattleOverlay::SetDamageOverlayAmount(float amount) {
    if (!instance) return;
    SetActiveTo(instance->DamageOverlayContainer_Widget, amount > 0);
    instance->DamageOverlayContainer_Widget->SetAlpha(amount);
    // The speeds are scaled from the saved maximum, not from the present value, or two calls with
    // 0.5 would leave a quarter.
    instance->DamageOverlay_UILiveEffect->alphaPulseSpeed = instance->maxDamageAlphaPulse * amount;
    instance->DamageOverlay_UILiveEffect->colorPulseSpeed = instance->maxDamageColorPulse * amount;
}

void BattleOverlay::ShowLeaveTestDeckButton(bool show) { SetActiveTo(LeaveTestDeckButton_KivButton, show); }

void BattleOverlay::ClickedLeave() {
    if (!Game::Running()) return;
    Game::instance->SendLeaveTestDeck();
    // Gone at once, so a second tap cannot send the request again.
    ShowLeaveTestDeckButton(false);
}

void BattleOverlay::VirtualCursorTap() {
    if (InputVirtualCursor* cursor = App::input->GetVirtualCursor(); cursor && cursor->IsVisible())
        cursor->SetFrame(0);
}

void BattleOverlay::ChangeNextCard(int cardDefId) {
    // The new id counts at once, though the picture follows after the wait, so
    // CurrentlyShowingNextCard already gives it. A change still waiting is dropped, and of two
    // quick ones only the last flashes.
    nextCardDefId = cardDefId;
    RoutineHost::StopCR(nextCardChangeCR);
    nextCardChangeCR = StartRoutine(ChangeNextCardCR(cardDefId));
}

Routine BattleOverlay::ChangeNextCardCR(int cardDefId) {
    co_yield Seconds{NEXT_CARD_WAIT};
    SetNextCardIcon(cardDefId);
    WidgetEffects::HighlightClick(nextTeamFighterIcons);
    KivCR::Pop(NextTeamFighterContainer_Transform, 0.1f, 0.2f);
}

// A waiting ChangeNextCardCR is not stopped here and would put in its own card later; in SetUp
// this cannot happen, because Cleanup has ended the routines. An id without a card hides the
// container.
void BattleOverlay::SetNextCardIcon(int cardDefId) {
    nextCardDefId = cardDefId;
    const auto card = KivDefinition::LookupDefinition<CardDef>(cardDefId);
    SetActiveTo(NextTeamFighterContainer_Transform, bool(card));
    NextTeamFighterSprite_Sprite->SetSprite(card ? card->IconName() : "");
    if (card) NextTeamFighterFrame_Sprite->SetSprite("Card_" + std::string(NameOf(card->rarity)));
    CmpCardButton::SetTooltip(card, NextTeamFighterFrame_Sprite->object, NextTeamFighterFrame_Sprite);
}

void BattleOverlay::ShowNextCardDead(bool dead, Color tint) {
    WidgetEffects::UseGreyScale(nextTeamFighterIcons, dead);
    NextTeamFighterSprite_Sprite->SetColor(tint);
    SetActiveTo(NextTeamFighterLabel_Label, !dead);
}

// The own portrait opens the emotes, the opponent's silences that player's.
void BattleOverlay::InitEmoteContainers() {
    const bool oursIsLeft = LeftSide_HudSide->IsOurs();
    LeftEmotes_EmoteMenu->SetUp(oursIsLeft);
    RightEmotes_EmoteMenu->SetUp(!oursIsLeft);
    ourEmoteMenu = oursIsLeft ? LeftEmotes_EmoteMenu : RightEmotes_EmoteMenu;
    // Side takes true for left, so Side(oursIsLeft) is the own side in both cases. Both portraits
    // get a new callback each time, which keeps them right when the sides change between battles.
    Side(oursIsLeft).Portrait_KivButton->clickCallback = [this] { EmoteMenuClick(); };
    HudSide& theirs = Side(!oursIsLeft);
    // The game is looked up at the tap, not held, because these callbacks stay in place between
    // battles.
    theirs.Portrait_KivButton->clickCallback = theirs.RuvududoMuteButton_KivButton->clickCallback = [] {
        if (Game* game = Game::Running()) game->ToggleEmoteMute();
    };
}

void BattleOverlay::EmoteMenuClick() {
    // Taps do nothing while a tutorial tip shows, nor before the first SetUp, when ourEmoteMenu is
    // still empty.
    if (TutorialTips_TutorialTipBubbles->IsShowing() || !ourEmoteMenu) return;
    ourEmoteMenu->Toggle();
    KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
}

void BattleOverlay::CloseEmoteMenu() {
    if (ourEmoteMenu) ourEmoteMenu->Close();
}

// This picks the opponent's side: with ours on the left it is Side(false), the right one.
void BattleOverlay::ShowMuted(bool muted) { Side(!LeftSide_HudSide->IsOurs()).ShowMuted(muted); }

void BattleOverlay::ShowPing(bool show) { SetActiveTo(PingContainer_Transform, show); }

void BattleOverlay::SetPing(int roundTripMs, float packetLoss, const std::string& serverName) {
    ServerName_Label->SetText(serverName);
    // The exchange stores the new reading and hands back the old one, so numbers and colours are
    // touched only on a change. shownPing starts at -1, which no real round trip has, so the first
    // reading gets through.
    if (const std::pair now(roundTripMs, packetLoss); std::exchange(shownPing, now) == now) return;
    const GameDef& tuning = GameDefinition();
    PingVal_Label->SetText(TextWith("ui_ping_val", "{VALUE}", std::to_string(roundTripMs)));
    // Divided as floats: 50 of 200 gives 0.25, where whole numbers would give 0.
    PingVal_Label->SetColor(tuning.pingPacketLossGrad.At(float(roundTripMs) / float(tuning.maxPing)));
    // A loss of 0.0234 becomes 23 per mille and is written as 2.3.
    const int permille = RoundToInt(packetLoss * 1000);
    LossVal_Label->SetText(
        TextWith("ui_loss_val", "{VALUE}", Localized(Formatted("{0}.{1}", permille / 10, permille % 10))));
    LossVal_Label->SetColor(tuning.pingPacketLossGrad.At(packetLoss));
}

void BattleOverlay::ShowReconnecting(bool show) {
    SetActiveTo(ReconnectContainer_Transform, show);
    spinner->SetActiveTo(show);
}

void BattleOverlay::ShowFreezeTexture(const Ptr<Texture>& picture) {
    WirelessFreezeTexture_TextureWidget->SetTexture(picture);
    // Cutting off the fraction and adding 1 covers at least the whole cachedSize: 1334.5 becomes
    // 1335.
    WirelessFreezeTexture_TextureWidget->SetSize(int(KivUI::cachedSize.x) + 1, int(KivUI::cachedSize.y) + 1);
    SetActiveTo(WirelessFreezeTexture_TextureWidget, bool(picture));
}
