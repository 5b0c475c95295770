/*
 * Shows a card slot of the hand and carries its card from tap to replacement. Tick copies the
 * shared slot data into the look and plays a queued card once it becomes usable. Summon sends a
 * troop or an unaimed spell at once, or starts aiming, after which SendCastSpell sends the place.
 * A positive answer starts SummonCR, which counts down, shrinks the card, waits for a new use
 * number and slides in the next card. The animation state keeps Tick and Summon out of its way
 * meanwhile.
 */
#include "battle_hud/CmpCardButton.hpp"
#include "account/PlayerManager.hpp"
#include "battle/Game.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SpellDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UICamera.hpp"
#include "net/match/Messages.hpp"
#include "platform/KivPlatform.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Colors.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UITooltip.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(CmpCardButton, HudButton, IconBorder_Sprite, Sprite_Sprite, SpriteDim_Sprite, ManaIcon_Sprite,
          ArchetypeIcon_Sprite, IconBorder_KivButton, MoveContainer_Transform, CancelIcon_Transform,
          ManaContainer_Widget, ManaUseContainer_Widget, ManaReqLabel_Label, CountDownLabel_Label,
          ManaUseLabel_Label, ManaReqLabel_KivLabel, ReadyAnim_SkeletonAnimation, TapAnim_SkeletonAnimation)

constexpr Vec3 LIFT{0, 50, 0};   // while its place is chosen
constexpr float LIFT_SECONDS = 0.1f;
constexpr Vec3 FROM_BELOW{0, -300, 0};
constexpr float CHANGE_SECONDS = 0.2f;   // for the old card to shrink, and for the new one to come
constexpr Vec3 MANA_USE_RISE{0, 200, 0};
constexpr float MANA_USE_SECONDS = 0.5f;   // it rises for so long, then stays for as long
constexpr float LONGEST_ANSWER = 1;        // seconds; then a tap counts again
constexpr Vec2 TOOLTIP_OFFSET{0, 0.166f};

void CmpCardButton::OnFirstSpawn() {
    // SpriteDim_Sprite is among them, which is why ShowEngineDead has to take the grey off it
    // again.
    iconEffects = {Sprite_Sprite, SpriteDim_Sprite, ManaIcon_Sprite, ManaReqLabel_Label,
                   ArchetypeIcon_Sprite};
}

void CmpCardButton::SetContent(const RuvududoPlayerData& player, const Ptr<MorvaneCardButtonData>& data,
                               int slot) {
    Initialize(
        IconBorder_KivButton, [this] { Summon(); }, "Card", data->slotIndex);
    // The address is kept and the slot data is shared; both are read on later ticks.
    playerData = &player;
    buttonData = data;
    // Aiming goes by this index, while orders to the server use the one inside the data.
    slotIndex = slot;
    // A card that is usable from the start thus counts as newly ready on the first Tick and gets
    // its sound and flash.
    summonEnabled = earlyEnabled = false;
    // Undoes ShowEngineDead, as do the mana alpha and the dim colour below.
    button->boxCollider->SetEnabled(true);
    ManaUseContainer_Widget->SetAlpha(0);
    ManaContainer_Widget->SetAlpha(1);
    SpriteDim_Sprite->SetColor(Colors::cooldownGray);
    SpriteDim_Sprite->SetFillAmount(1);
    ::Hide(CancelIcon_Transform);
    ::Hide(ReadyAnim_SkeletonAnimation);
    // Comes after the fields above, which it reads, and before ShowCost, which needs the card
    // definition.
    UpdateSpritesAndSetDefs();
    ShowCost(false);
}

// Takes the card that lies in the slot now.
void CmpCardButton::UpdateSpritesAndSetDefs() {
    // What the player wanted was about the card before.
    if (Game::instance && Game::instance->usingTargettedSpellButtonIndex == slotIndex)
        Game::instance->CancelTargettedSpell();
    // Uses up a press that began on the old card, so that letting go doesn't play the new one.
    if (UICamera::Touch().pressed == button->object) UICamera::UseTouch();
    queuedForSummon = firedOffCardPoof = false;
    awaitsAnswer = 0;
    // Tick and SummonCR compare this with the shared number to notice a new deal, even when the
    // same card comes again.
    cachedUseNumber = buttonData->useNumber;
    cardDef = KivDefinition::LookupDefinition<CardDef>(buttonData->cardDefId);
    const bool isSpell = cardDef && cardDef->IsSpellCard();
    // Null stands for a troop card, here and in PlayedSpell.
    spellDef = isSpell ? KivDefinition::LookupDefinition<SpellDef>(cardDef->typeDefId) : nullptr;
    // Without a definition the slot shows its lock, and the method returns before the definition
    // is used.
    SetActiveTo(MoveContainer_Transform, bool(cardDef));
    ShowLock(!cardDef);
    SetTooltip(cardDef, button->object, Sprite_Sprite);
    ::Hide(CountDownLabel_Label);
    if (!cardDef) return;
    ShowPicture();
    Sprite_Sprite->SetColor(Colors::NORMAL_COLOR);
    IconBorder_Sprite->SetSprite("Card_" + std::string(NameOf(cardDef->rarity)));
    ArchetypeIcon_Sprite->SetSprite(GetSmallIcon(cardDef->archetype));
    ::Show(ManaContainer_Widget);
    ::Show(ArchetypeIcon_Sprite);
}

void CmpCardButton::ShowPicture() {
    // Remembered so that Tick can redraw when another card has been played, since a repeating
    // spell wears the picture of that card.
    shownLastCard = playerData->lastCardUsedDefId;
    const auto repeated = RepeatedCard();
    Sprite_Sprite->SetSprite((repeated ? repeated : cardDef)->IconName());
}

// None for other cards than a spell that repeats, and before the first card was played.
Ptr<CardDef> CmpCardButton::RepeatedCard() const {
    if (!spellDef || !spellDef->availabilityBasedOnPrevCard || playerData->lastCardUsedDefId == 0)
        return nullptr;
    return KivDefinition::LookupDefinition<CardDef>(playerData->lastCardUsedDefId);
}

// What the card does when it is played now.
Ptr<SpellDef> CmpCardButton::PlayedSpell() const {
    const auto repeated = RepeatedCard();
    // When the last card was a troop, the repeating spell falls back to its own definition. For a
    // troop card the result is null, which Summon takes as an order for a troop.
    return repeated && repeated->IsSpellCard()
               ? KivDefinition::LookupDefinition<SpellDef>(repeated->typeDefId)
               : spellDef;
}

// Worked out on each call because it can depend on the last troop played. Needs a card definition.
int CmpCardButton::FullManaCost() const { return cardDef->GetFullManaCost(playerData->manaOfLastTroopCard); }

static float CurrentMana() {
    if (TutorialManager::InScriptedBattle()) return TutorialManager::Instance()->currentMana;
    return ScreenGame::instance ? ScreenGame::instance->currentMana : 0;
}

void CmpCardButton::Tick(float dt) {
    // The old card keeps its look until SummonCR changes it. SlidingIn isn't held back, because
    // SummonCR itself calls Tick then.
    if (animationState == eAnimationState::Countdown || animationState == eAnimationState::Shrinking) return;
    awaitsAnswer -= dt;
    // No answer to a tap has come before it: the room had announced another hand.
    const bool isOtherCard = cardDef ? cardDef->id != buttonData->cardDefId : buttonData->canUse;
    // An empty slot has no id to compare, so there a usable slot is the sign of a new card. If
    // card 7 follows card 7, the ids agree and the use number tells them apart.
    if (isOtherCard || cachedUseNumber != buttonData->useNumber) UpdateSpritesAndSetDefs();
    // Taken after the card may have changed; the old value shows below whether the card has just
    // become usable or unusable.
    const bool wasEnabled = std::exchange(summonEnabled, buttonData->canUse);
    earlyEnabled = buttonData->canQueue;
    InputCmp.Tick(dt);
    // The flags and the input are already up to date here, but the look of a dead engine must not
    // be painted over.
    if (!cardDef || (ScreenGame::instance && ScreenGame::instance->ourEngineDied)) return;

    if (shownLastCard != playerData->lastCardUsedDefId) ShowPicture();
    const int cost = FullManaCost();
    // The missing share of the mana: with 3 of 4 it is 1 - 0.75 = 0.25, and with 6 of 4 it is
    // clamped to 0. A free card skips the division by zero. In a scripted battle the picture is
    // dark until the card is usable.
    const float manaRatio = TutorialManager::InScriptedBattle() ? 1
                            : cost > 0                          ? Clamp01(1 - CurrentMana() / float(cost))
                                                                : 0;
    SpriteDim_Sprite->SetFillAmount(summonEnabled ? 0 : manaRatio);
    ShowCost(summonEnabled);
    // SetActiveTo reports a change, so the loop is started once and not again on every tick.
    if (SetActiveTo(ReadyAnim_SkeletonAnimation, summonEnabled) && summonEnabled)
        ReadyAnim_SkeletonAnimation->State().Set(0, "ReadyTeamFighter", true);
    if (summonEnabled && !wasEnabled) {
        KivAudio::PlaySound(eSoundFXType::TroopButtonReady);
        KivCR::Pop(transform, 0.1f, 0.1f);
        WidgetEffects::HighlightClick(iconEffects);
        TryShowCardPoof();
    }
    if (wasEnabled && !summonEnabled && TutorialManager::InNewFTUE()) TutorialShowPointer(false);
    // Plays the queued card on the first tick that allows it, through the same checks as a tap.
    if (summonEnabled && queuedForSummon) Summon();
}

void CmpCardButton::ShowCost(bool usable) {
    WidgetEffects::UseGreyScale(iconEffects, !usable);
    if (cardDef) ManaReqLabel_Label->SetNumber(FullManaCost());
    const auto color = usable ? eLabelColorType::White : eLabelColorType::NotEnoughManaColor;
    // Tick calls this constantly; the label is restyled just when its colour differs.
    if (ManaReqLabel_KivLabel->style.colorId != int(color))
        ManaReqLabel_KivLabel->SetColorAndStroke(color,
                                                 usable ? eLabelStrokeType::Purple : eLabelStrokeType::Grey);
}

void CmpCardButton::TryShowCardPoof() {
    // The exchange stands last, so the one chance per card isn't used up while the card is still
    // unusable.
    if (!summonEnabled || !cardDef || std::exchange(firedOffCardPoof, true)) return;
    if (cardDef->rarity == eRarityType::Legendary)
        CmpParticleEffect::Spawn(GameDefinition().legCardToUsePoof, Vec2(transform->Position()));
}

void CmpCardButton::ShowEngineDead(Color tint, float manaAlpha) {
    queuedForSummon = false;
    // Greys the dim sprite too, so the next line has to follow and not precede it.
    WidgetEffects::UseGreyScale(iconEffects, true);
    WidgetEffects::UseGreyScale(SpriteDim_Sprite, false);   // which would take its tint away
    SpriteDim_Sprite->SetFillAmount(1);
    SpriteDim_Sprite->SetColor(tint);
    ManaContainer_Widget->SetAlpha(manaAlpha);
    button->boxCollider->SetEnabled(false);
    ::Hide(ReadyAnim_SkeletonAnimation);
}

// An order names only the slot: a second one, sent before the answer to the first, would play the next card.
void CmpCardButton::Summon() {
    // A tap is dropped during the whole change of cards, while an order awaits its answer, in an
    // empty slot and after the end of the game.
    if (animationState != eAnimationState::None || awaitsAnswer > 0 || !cardDef || !Game::instance ||
        Game::instance->IsGameOver())
        return;
    if (!summonEnabled) KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
    // A card that may be queued goes on from here, though the negative sound has been played for
    // it as well.
    if (!summonEnabled && !earlyEnabled) return;
    // The latest choice counts: another card neither waits for its mana nor for a place any longer.
    Game& game = *Game::instance;
    // Read before the cancel, which ends the aiming and would lose the answer.
    const bool wasAiming = game.usingTargettedSpellButtonIndex == slotIndex;
    game.CancelTargettedSpell();
    if (ScreenGame::instance) ScreenGame::instance->UnQueueOtherCards(*this);
    // Queues a card that isn't usable yet, and clears the flag when Tick or a tap plays it.
    queuedForSummon = !summonEnabled;
    if (queuedForSummon) return;
    const auto spell = PlayedSpell();
    if (!spell) {
        KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
        game.SendSummonData(buttonData->slotIndex);
        // Blocks further taps until the answer starts the countdown, or for one second if none
        // does.
        awaitsAnswer = LONGEST_ANSWER;
    } else if (!spell->targetable) {
        // A spell without a target needs no place, so zero is sent.
        SendCastSpell(Vec3(0));
    } else if (wasAiming) {
        // The second tap on an aimed card takes it back; the cancel above has already done so.
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
    } else {
        KivAudio::PlaySound(eSoundFXType::UI_Click);
        // Nothing is sent yet. The order leaves with SendCastSpell once there is a place, so no
        // answer is awaited here.
        game.CastingTargettedSpell(slotIndex, *spell);
    }
}

void CmpCardButton::SendCastSpell(Vec3 position) {
    KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
    Game::instance->SendSpellData(buttonData->slotIndex, position);
    awaitsAnswer = LONGEST_ANSWER;
    // The order is out, so the aiming ends and the card can sink back.
    Game::instance->CancelTargettedSpell();
}

void CmpCardButton::ShowAiming(bool aims) {
    // Goes on just when the state changes, so repeated calls don't restart the move.
    if (!SetActiveTo(CancelIcon_Transform, aims)) return;
    RoutineHost::StopCR(spellMoveCR);
    const Ref<Transform>& card = MoveContainer_Transform;
    // Starts from where the card is now, so turning back halfway doesn't make it jump.
    spellMoveCR =
        RoutineHost::StartCR(KivCR::Move(card, card->LocalPosition(), aims ? LIFT : Vec3(0), LIFT_SECONDS));
}

void CmpCardButton::HandleSummonTeamFighterResponse(
    const KV::Morvane::fb::SummonTeamFighterResponse& answer) {
    // An answer for another slot is ignored. A refusal changes nothing here: the card stays, and
    // the wait for an answer runs out by itself.
    if (int(answer.Index()) != buttonData->slotIndex || !answer.Summoned() || !cardDef) return;
    StartSummon(cardDef->castTime);
    TutorialShowPointer(false);
    currentTutorialTipTimer = 0;
    ++currentTutorialUseCount;
}

void CmpCardButton::StartSummon(float summonTime) {
    // The old routine may have left the card shrunken or halfway up, and the new one expects it at
    // rest.
    if (summonCR) Reset(MoveContainer_Transform);   // the last one was cut short
    RoutineHost::StopCR(summonCR);
    RoutineHost::StopCR(manaUseCR);
    // The cost is taken now, while the slot still holds the card being played.
    manaUseCR = RoutineHost::StartCR(ShowManaUseCR(FullManaCost()));
    summonCR = RoutineHost::StartCR(SummonCR(summonTime));
    TapAnim_SkeletonAnimation->State().Set(0, "TapTeamFighter", false);
}

Routine CmpCardButton::SummonCR(float summonTime) {
    const Ref<Transform> card = MoveContainer_Transform;
    animationState = eAnimationState::Countdown;
    WidgetEffects::UseGreyScale(iconEffects, false);
    Sprite_Sprite->SetColor(Colors::DISABLED_COLOR);
    KivCR::Pop(transform, 0.1f, 0.2f);
    ::Hide(ManaContainer_Widget);
    ::Hide(ArchetypeIcon_Sprite);
    ::Hide(ReadyAnim_SkeletonAnimation);
    ::Show(CountDownLabel_Label);
    // With 1.5 of 2 seconds left the shade covers 0.75 and the label reads 2. A summon time of
    // zero skips the loop, and with it the division.
    for (float left = summonTime; left > 0; left -= RoutineHost::dt) {
        SpriteDim_Sprite->SetFillAmount(left / summonTime);
        CountDownLabel_Label->SetNumber(int(std::ceil(left)));
        co_yield NextFrame{};
    }

    animationState = eAnimationState::Shrinking;
    ::Hide(CountDownLabel_Label);
    co_yield KivCR::Scale(card, Vec3(1), Vec3(0), CHANGE_SECONDS);
    // The card waits at size zero, so the change of picture isn't seen. A scripted battle goes on
    // at once.
    while (!TutorialManager::InScriptedBattle() && cachedUseNumber == buttonData->useNumber)
        co_yield NextFrame{};   // until the server has dealt the next one

    // Set before Tick below, which would return at once in the Shrinking state. Summon still
    // refuses taps in this state.
    animationState = eAnimationState::SlidingIn;
    UpdateSpritesAndSetDefs();
    // The card stays unusable until TutorialActivate.
    if (TutorialManager::InScriptedBattle()) buttonData->canUse = false;
    // Brings shade, cost and ready light up to date before the card gets its size back; zero lets
    // no time pass.
    Tick(0);
    ResetScale(card);
    co_yield KivCR::Move(card, FROM_BELOW, Vec3(0), CHANGE_SECONDS, KivUI::curves().hugeOverShoot);
    // If the old and the new card are both usable, Tick sees no change and gives no poof, so it is
    // asked for here. The flag prevents a second one.
    TryShowCardPoof();
    // Last, because from here on taps count again.
    animationState = eAnimationState::None;
}

Routine CmpCardButton::ShowManaUseCR(int manaAmount) {
    ManaUseLabel_Label->SetText("-" + std::to_string(manaAmount));
    ManaUseContainer_Widget->SetAlpha(1);
    // Starting from zero also brings back a number that an earlier, stopped run left higher up.
    // Rise, rest and fade take 0.5 + 0.5 + 0.2 = 1.2 seconds.
    co_yield KivCR::Move(ManaUseContainer_Widget->transform, Vec3(0), MANA_USE_RISE, MANA_USE_SECONDS,
                         KivUI::curves().reallyFastToSlow);
    co_yield Seconds{MANA_USE_SECONDS};
    co_yield KivCR::FadeCR(ManaUseContainer_Widget, 1, 0, CHANGE_SECONDS);
}

void CmpCardButton::Cleanup() {
    ReadyAnim_SkeletonAnimation->State().SetEmpty(0);
    HudButton::Cleanup();
}

void CmpCardButton::Destroy() {
    // Stopped first, so that none of them moves the card after the reset below.
    for (RoutineHandle* routine : {&summonCR, &spellMoveCR, &manaUseCR}) RoutineHost::StopCR(*routine);
    cachedUseNumber = -1;
    // A stopped SummonCR can't set this any more, and a state left at Countdown would freeze Tick
    // when the button is used again.
    animationState = eAnimationState::None;
    Reset(MoveContainer_Transform);
    HudButton::Destroy();
}

void CmpCardButton::SetTooltip(const Ptr<CardDef>& card, const Ref<SceneObject>& target,
                               const Ref<Widget>& icon) {
    if (!KivPlatform::IsTooltipON() || !target || !icon) return;
    // Clears the text of the card that was there before.
    if (!card) return UITooltipReceiverEX::SetTooltipEX(target, std::string(), false);
    UITooltipContent content{.Type = eTooltipType::HudAbility, .Title = card->Name(), .Desc = card->Desc()};
    // A troop shows its archetype and rounded stats in place of the description that a spell
    // keeps.
    if (!card->IsSpellCard()) {
        const CardStats stats = PlayerManager::GetCardStats(*card);
        content.Type = eTooltipType::HudUnit;
        content.Desc = LocalizedName(card->archetype);
        content.DescIcon = GetSmallIcon(card->archetype);
        content.Stat1 = ToCommaString(RoundToInt(stats.dps));
        content.Stat2 = ToCommaString(RoundToInt(stats.hp));
    }
    content.WorldOffset = TOOLTIP_OFFSET;
    HudButton::SetTooltip(target, icon, std::move(content));
}

void CmpCardButton::TutorialActivate() { buttonData->canUse = true; }

void CmpCardButton::TutorialClick(float tutorialSummonTime) {
    button->ButtonBulge();
    KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
    // Goes past the checks in Summon and sends no order: the tutorial decides when the card is
    // played and how long it counts down.
    StartSummon(tutorialSummonTime);
}

void CmpCardButton::SetFtueTipData(const TutorialBattleTips& tipData) {
    // A tip for another card leaves an earlier one in place. The address is kept, so the data has
    // to live on.
    if (tipData.cardDefId != buttonData->cardDefId) return;
    tutorialTipData = &tipData;
    currentTutorialTipTimer = 0;
    currentTutorialUseCount = 0;
}

void CmpCardButton::TickFtue(float dt) {
    // Once the limit is reached this returns at once, so the pointer is asked for a single time
    // until an answered summon or new tip data resets the timer.
    if (!tutorialTipData || currentTutorialUseCount >= tutorialTipData->cardNumUses || !summonEnabled ||
        summonCR || currentTutorialTipTimer >= tutorialTipData->cardSummonTimeLimit)
        return;
    // Counts just while the card is usable and no summon runs: with a limit of 4, four such
    // seconds bring the pointer.
    currentTutorialTipTimer += dt;
    if (currentTutorialTipTimer >= tutorialTipData->cardSummonTimeLimit) TutorialShowPointer(true);
}
