/*
 * Plays the tutorial battle as a chain of coroutines, where each co_yield waits for the step it
 * names. StartCR picks the short or the full path, and MainTutorialCR runs the scenes in order.
 * The scenes share helpers that walk, point, strike and spawn, and _targetUnit links them:
 * SpawnDummyCR sets it, Hurt lowers its health, and RemoveDummyCR empties it before the next one
 * spawns. CreateAndLoadData must run before any step that uses _game or _ourHero, and
 * CleanupScriptedBattle only after the last of them.
 */
#include "tutorial/ScriptedBattle.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle/KSpawner.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivLogger.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/core/Assets.hpp"
#include "engine/scene/Template.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "tutorial/Pointing.hpp"
#include "tutorial/TutorialUnit.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUICoordinates.hpp"

// On the ground.
constexpr Vec3 FIRST_WALK{0, 0, -2.5f}, FIRST_DUMMY{-2.5f, 0, 2.5f}, SECOND_DUMMY{2.5f, 0, -2.5f},
    TRAINING_HERO{-2.5f, 0, 1.5f};
// BESIDE keeps an attacker one unit from its target along x: FIRST_DUMMY + BESIDE is (-1.5, 0,
// 2.5). BODY lifts the tap area 0.7 above the feet.
constexpr Vec3 BESIDE{1, 0, 0}, BODY{0, 0.7f, 0};
constexpr float FIRST_DUMMY_HEALTH = 150, SECOND_DUMMY_HEALTH = 250, TRAINING_HERO_HEALTH = 234;
constexpr float WALK_FACTOR = 1.4f, JOUST_SPEED = 24;
constexpr float PAUSE = 0.5f, FADE_SECONDS = 0.5f, VICTORY_SECONDS = 2;
constexpr Vec2 GROUND_AREA{225}, BUTTON_AREA{200};   // units of the interface
constexpr float NO_TROOP_IN_SIGHT = 9999;            // seconds
constexpr int NO_LIMIT = -1, FAKE_CHEST_DEF = 8;

using enum eRiridArivationType;
using enum eUnitFacingDirection;

static void Report(const std::string& text) { TutorialManager::UpdateScriptedBattleStep(text); }

// Dereferences without a test, so pass only ids that HasItsContent has looked up.
static const AbilityDef& Ability(int id) { return *KivDefinition::LookupDefinition<AbilityDef>(id); }

// Keeps the current facing, so going idle after a walk or a blow does not turn the unit round.
static void Play(UnitAvatar& unit, eRiridArivationType animation) {
    unit.SetAnimation(animation, 0, 1, unit.FacingDirection(), true);
}

static Routine FadeWhiteCR(float from, float to) {
    return ScreenOverlay::instance->FadeOverlayCR(Color::WHITE, from, to, FADE_SECONDS);
}

// The place is captured by value because this function returns before the routine has run. It is
// projected inside the lambda, when the wait asks for it, not once beforehand.
static Routine OfferGroundCR(Vec3 place) {
    return ScreenOverlay::instance->WaitForAreaTapCR(
        [place] { return OnOverlay(KivUICoordinates::WorldToUI(place)); }, GROUND_AREA);
}

static Routine OfferButtonCR(const HudButton& button) { return PointAtCR(button.Button(), BUTTON_AREA); }

static Routine MoveUnitToPositionCR(Ref<UnitAvatar> unit, Vec3 target, float speed,
                                    eRiridArivationType animation) {
    const Vec3 way = target - unit->place.position;
    // A way without any x part counts as Left.
    unit->SetAnimation(animation, 0, 1, way.x <= 0 ? Left : Right, true);
    unit->place.destination = target;
    // Counts down the distance instead of reading the unit's position, so the walk ends on time
    // whatever the unit's own tick does. A way of length 0 skips the loop, which keeps normalize
    // from dividing by zero.
    for (float left = glm::length(way); left > 0; left -= RoutineHost::dt * speed) {
        unit->place.velocity = glm::normalize(way) * speed;
        co_yield NextFrame{};
    }
    // Whole frames seldom add up to the exact distance, so the unit is placed on the target
    // itself, from where the next walk is measured.
    unit->place.Begin(target);
}

// The factor quickens the unit's own speed: 2 becomes 2.8. Idle is played here because
// MoveUnitToPositionCR leaves its animation running, which the joust relies on.
static Routine WalkCR(Ref<UnitAvatar> unit, Vec3 target) {
    co_yield MoveUnitToPositionCR(unit, target, unit->unitDef->GetAttribVal(Attrib::Speed, 1) * WALK_FACTOR,
                                  Move);
    Play(*unit, Idle);
}

// The check comes before anything is shown, since later steps look up definitions and index
// buttons without testing them.
void TutorialManager::StartScriptedBattle(bool fromHelpMenu) {
    if (!ScriptedBattle::HasItsContent()) return;
    const auto flow = std::make_shared<ScriptedBattle>();
    Start(flow, flow->StartCR(fromHelpMenu));
}

Routine ScriptedBattle::StartCR(bool fromHelpMenu) {
    _activeTutorial = TutorialType::ScriptedBattle;
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    // Read once, so the choice made in PopupTutorialSkip must have arrived by now; a later change
    // does not alter this run.
    if (skippedTutorial)
        co_yield SkipCR();
    else
        co_yield MainTutorialCR(fromHelpMenu);
    EndOfTutorial();
    ScreenMain::ShowMainHudElements();
}

Routine ScriptedBattle::SkipCR() {
    // The transition is waited out so that PressPlayCR starts on a main screen at rest.
    Morvane::instance->ShowMainScreen(eMainSelectionType::Home, true);
    while (!ScreenMain::instance->NOT_IN_TRANSITION()) co_yield NextFrame{};
    co_yield PressPlayCR(DefManager::globalGameDefs->tutorialFlags.forceVeteranBattleClick);
}

Routine ScriptedBattle::MainTutorialCR(bool fromHelpMenu) {
    co_yield EntranceCR();
    co_yield FirstDummyCR();
    co_yield SecondDummyCR();
    co_yield TroopCR();
    co_yield JoustCR();

    co_yield SayCR("tutorial_dialog_7", eSoundFXType::ArenaMaster_Dialog_7, false);
    Report("dialog group 7 done");
    GAME::ShowOverlayBits(OverlayElementType::None);
    // The white cover must be complete before the battle is torn down and the home screen shown,
    // or the player would see the swap.
    co_yield FadeWhiteCR(0, 1);
    Report("account creation slideout shown");
    CleanupScriptedBattle();
    Morvane::instance->ShowMainScreen(eMainSelectionType::Home, true);
    // A replay ends on the home screen without the fake chest, the play button or the finish log.
    // It has to lift the white itself, which FirstChestCR does on the other path.
    if (fromHelpMenu) {
        co_yield FadeWhiteCR(1, 0);
        co_return;
    }
    co_yield FirstChestCR();
    co_yield PressPlayCR(true);
    LogFinishedScriptedTutorial();
}

Routine ScriptedBattle::EntranceCR() {
    co_yield FadeWhiteCR(0, 1);
    Report("screen faded to white");
    // Sets _game, _ourHero and the buttons in one go, without a yield, so everything below may use
    // them.
    CreateAndLoadData();
    Report("loaded/created all the necessary assets");
    GAME::ShowOverlayBits(OverlayElementType::None);
    KivAudio::PlayMusic(KivDefinition::LookupDefinition<ArenaDef>(ArenaDef::TRAINING_ARENA_ID)->musicTrack);
    co_yield ScreenGame::CameraPanCR();
    Report("battle camera pan down complete");
    co_yield ScreenGame::MoveEnginesInCR(_game->engines);
    const std::vector heroes{_ourHero};
    co_yield ScreenGame::SpawnHeroesCR(heroes);
    Report("heroes spawned in");

    co_yield SayCR("tutorial_dialog_1", eSoundFXType::ArenaMaster_Dialog_1);
    Report("first dialog group complete (3 dialogs)");
    co_yield OfferGroundCR(FIRST_WALK);
    Report("clicked to move to first point (top center of arena)");
    MatchEvaluator::Report(MatchEvaluationAction::Moved, 1);
    co_yield WalkCR(_ourHero, FIRST_WALK);
    Report("hero reached top center of arena");
}

Routine ScriptedBattle::FirstDummyCR() {
    co_yield SpawnDummyCR(FIRST_DUMMY, FIRST_DUMMY_HEALTH, Right, "Idle");
    co_yield SayCR("tutorial_dialog_2", eSoundFXType::ArenaMaster_Dialog_2);
    Report("end of dialog group 2 (the one after the first target dummy spawns)");
    co_yield OfferGroundCR(FIRST_DUMMY + BODY);
    Report("tapped to attack the target dummy");
    _targetUnit->ShowSelectionMarker(true);
    // Coming from (0, 0, -2.5) the way's x is -1.5, so the hero ends up facing Left, towards the
    // dummy. The attack keeps that facing.
    co_yield WalkCR(_ourHero, FIRST_DUMMY + BESIDE);
    Report("hero reached the target dummy");
    // Without a limit the last blow also starts the fall, which RemoveDummyCR then waits for.
    co_yield AttackTutorialUnitCR(_ourHero, HERO_ATTACK, NO_LIMIT);
    co_yield RemoveDummyCR();
    Report("first target dummy died");
}

Routine ScriptedBattle::SecondDummyCR() {
    co_yield SpawnDummyCR(SECOND_DUMMY, SECOND_DUMMY_HEALTH, Left, "Idle");
    co_yield SayCR("tutorial_dialog_3", eSoundFXType::ArenaMaster_Dialog_3);
    Report("end of dialog group 3 (the one after the second target dummy spawns)");
    co_yield OfferGroundCR(SECOND_DUMMY + BODY);
    Report("tapped to attack the 2nd dummy");
    _targetUnit->ShowSelectionMarker(true);
    // This dummy is approached from its other side: the hero goes from x -1.5 to 1.5 and so
    // arrives facing Right, towards it.
    co_yield WalkCR(_ourHero, SECOND_DUMMY - BESIDE);
    Report("hero reached the 2nd dummy");
    // Two blows and no fall, so the dummy is still there for the ability.
    co_yield AttackTutorialUnitCR(_ourHero, HERO_ATTACK, 2);
    Report("hero did 2 attacks");

    co_yield SayCR("tutorial_dialog_4", eSoundFXType::ArenaMaster_Dialog_4);
    Report("dialog group 4 ended (mentioning to use a skill to kill off the dummy)");
    GAME::ShowOverlayBits(OverlayElementType::abilities);
    co_yield OfferAbilityCR(0, "tapped Pierce ability");
    // Hurt shows the ability's defined damage, then the health is set to 0 regardless, so the
    // dummy falls even if that damage would not have been enough.
    const auto pierce = [this] {
        Hurt(Ability(PIERCE).growthValues[0].value);
        _targetUnit->health = 0;
        _targetUnit->PlayDeathAnimationAndEffects("Death");
    };
    co_yield WaitForAnimationFinishedCR(_ourHero, Ability1_Start, _ourHero->FacingDirection(), pierce);
    Play(*_ourHero, Idle);
    co_yield RemoveDummyCR();
    Report("2nd target dummy dead");
}

Routine ScriptedBattle::TroopCR() {
    co_yield SpawnDummyCR(TRAINING_HERO, TRAINING_HERO_HEALTH, Right, "IdleRuvududo");
    // A second reference for the opponent's health bar, which TickScriptedBattle shows as full
    // until this is set.
    _enemyRuvududo = _targetUnit;
    co_yield SayCR("tutorial_dialog_5", eSoundFXType::ArenaMaster_Dialog_5);
    Report("dialog group 5 done (mentioning about hero units and summon trooper)");
    GAME::ShowOverlayBits(OverlayElementType::abilities | OverlayElementType::teamFighters);
    const Ref<CmpCardButton> card = _teamFighterButtons[0];
    co_yield Seconds{PAUSE};
    card->TutorialActivate();
    co_yield Seconds{PAUSE};
    co_yield OfferButtonCR(*card);

    // The wait for the troop lasts exactly as long as the castle's doors take to open.
    float summonTime = _ourEngine->GetAnimationLength(EngineDoorsOpen);
    card->TutorialClick(summonTime);
    // The script empties the mana instead of charging the card's cost, and from here
    // TickScriptedBattle refills it.
    currentMana = 0;
    _shouldGainMana = true;
    Report("tapped on the trooper card");
    // No simulation counts down to the spawn, so the castle is given the remaining time each
    // frame.
    for (; summonTime > 0; summonTime -= RoutineHost::dt) {
        _ourEngine->TutorialSetTimeUntilNextSpawn(summonTime);
        co_yield NextFrame{};
    }
    // Pushes the next spawn out of reach, so the countdown does not stay near zero after the troop
    // has come.
    _ourEngine->TutorialSetTimeUntilNextSpawn(NO_TROOP_IN_SIGHT);
    CreateTrooper();
    Report("our trooper spawned");
    co_yield WalkCR(_ourTrooper, TRAINING_HERO + BESIDE);
    Report("our trooper reached tutorial hero");
    // The limit leaves the opponent standing for the joust, even if two blows use up its health.
    co_yield AttackTutorialUnitCR(_ourTrooper, TROOP_ATTACK, 2);
}

Routine ScriptedBattle::JoustCR() {
    co_yield SayCR("tutorial_dialog_6", eSoundFXType::ArenaMaster_Dialog_6);
    Report("dialog group 6 done (mentioning to use the ultimate ability to kill hero)");
    co_yield OfferAbilityCR(2, "tapped joust ability button");
    co_yield WaitForAnimationFinishedCR(_ourHero, Ability3_Start, Left);
    // From (1.5, 0, -2.5) to (-2, 0, 1.5) is about 5.3 units, so at a speed of 24 the charge takes
    // about 0.22 seconds.
    co_yield MoveUnitToPositionCR(_ourHero, TRAINING_HERO + BESIDE / 2.0f, JOUST_SPEED, Ability3_Idle);
    Play(*_ourHero, Ability3_End);
    KSpawner::Spawn(eSpawnType::Smoke_Death_Blue, {}, {.atPos = TRAINING_HERO});
    Hurt(Ability(JOUST).growthValues[0].value);
    _game->HideUIAndSetTimeScale();
    // The fall is played whatever health is left after Hurt.
    _targetUnit->PlayDeathAnimationAndEffects("DeathRuvududo");
    co_yield _game->PlayLastKOZoomInEffect(TRAINING_HERO, 1);
    Report("last KO camera zoom effect done");
    _game->PlayVictoryAnimation(*_ourHero);
    _game->PlayVictoryAnimation(*_ourTrooper);
    co_yield Seconds{VICTORY_SECONDS};
    // Removal is left until after the zoom and the victory poses, so the fallen unit stays in view
    // meanwhile.
    co_yield RemoveDummyCR();
    Report("tutorial hero dead");
}

// The chest is only shown: the server never hears of it.
Routine ScriptedBattle::FirstChestCR() {
    const Ref<InnerScreenHome> home = InnerScreenHome::instance;
    // Replaces the player's whole chest list in memory with this single chest, whose id lets the
    // search below find its slot.
    PlayerManager::playerData->chests = {
        Ptr<ChestInst>::Make(ChestInst{FAKE_CHEST_ID, FAKE_CHEST_DEF, 0, 1, 1})};
    home->UpdateChests(0, false);
    co_yield FadeWhiteCR(1, 0);
    Report("fade overlay hidden showing the main screen with a chest");
    const std::vector<DialogData> lines{{"tutorial_dialog_8_1", eSoundFXType::ArenaMaster_Dialog_8},
                                        {"tutorial_dialog_8_2"}};
    co_yield WaitForDialogCR(lines);
    Report("tutorial dialog group 8_1 done (mentioning to open a chest)");
    ScreenMain::instance->EnableScrolling(false);
    const auto slot = std::ranges::find_if(home->chestSlots,
                                           [](auto& s) { return s->chest && s->chest->id == FAKE_CHEST_ID; });
    // If no slot holds the chest, the pointing is passed over, since there would be nothing to
    // tap, and the dialog goes on.
    if (slot != home->chestSlots.end()) co_yield PointAtCR((*slot)->CollectButtonBg_KivButton);
    Report("player tapped on the fake chest");
    Report("fake chest reward sequence done");
    // The number told to the player follows the data: with four tutorial chests, {AMOUNT} becomes
    // 4.
    const std::string amount = std::to_string(DefManager::chestDataFile->tutorialChestDefs.size());
    const std::vector<DialogData> goal{{.text = TextWith("tutorial_dialog_9", "{AMOUNT}", amount)}};
    co_yield WaitForDialogCR(goal);
    Report("complete training battles dialog done");
}

// The report is taken by value so that it lives in the coroutine's frame until the tap. The slot
// must be below the number of ability buttons; the scenes use 0 and 2.
Routine ScriptedBattle::OfferAbilityCR(size_t slot, std::string report) {
    const Ref<CmpAbilityButton> button = _abilityButtons[slot];
    co_yield Seconds{PAUSE};
    button->TutorialActivate();
    co_yield Seconds{PAUSE};
    co_yield OfferButtonCR(*button);
    Report(report);
    button->TutorialClicked();
    co_yield Seconds{PAUSE};
}

// Not a coroutine itself: _targetUnit is set as soon as this is called, and only the spawn
// animation is left to wait for. It overwrites the member, so an earlier dummy must have been
// removed.
Routine ScriptedBattle::SpawnDummyCR(Vec3 place, float health, eUnitFacingDirection facing,
                                     const char* idleAnimation) {
    _targetUnit = Assets::Load<Template>("Units/TutorialUnit")->Instantiate()->GetComponent<TutorialUnit>();
    _targetUnit->transform->SetPosition(place);
    _targetUnit->SetContent(health, health, facing, idleAnimation);
    return _targetUnit->SpawnAnimationCR();
}

// Waits until the fall is over, so a death animation must have been started, or this never ends.
Routine ScriptedBattle::RemoveDummyCR() {
    while (!_targetUnit->deathComplete) co_yield NextFrame{};
    // The member is emptied before the object is destroyed, so the tick's test of _targetUnit
    // skips it from then on.
    std::exchange(_targetUnit, {})->object->Destroy();
}

// Only attacks without a limit end in a fall: the others leave that to the ability that is being taught.
Routine ScriptedBattle::AttackTutorialUnitCR(Ref<UnitAvatar> source, int abilityId, int limit) {
    // Damage comes from the attacker's Power; abilityId supplies only the cooldown.
    const float power = source->unitDef->GetAttribVal(Attrib::Power, 1);
    const auto blow = [this, power, limit] {
        Hurt(power);
        if (limit == NO_LIMIT && _targetUnit->health <= 0) _targetUnit->PlayDeathAnimationAndEffects("Death");
    };
    // NO_LIMIT is -1, which a count from 0 never meets, so only the health ends the loop. With a
    // Power of 40, 150 health goes 110, 70, 30, -10: four blows.
    for (int attacks = 0; attacks != limit && _targetUnit->health > 0; ++attacks) {
        co_yield WaitForAnimationFinishedCR(source, Attack, source->FacingDirection(), blow);
        Play(*source, Idle);
        // The cooldown runs from the start of one blow to the start of the next: with 1.5 seconds
        // and an attack of 0.6, the idle wait is 0.9. It also follows the last blow.
        co_yield Seconds{Ability(abilityId).coolDown - source->GetAnimationLength(Attack)};
    }
}

Routine ScriptedBattle::WaitForAnimationFinishedCR(Ref<UnitAvatar> unit, eRiridArivationType animation,
                                                   eUnitFacingDirection facing,
                                                   std::function<void()> onBlow) {
    // The flag is still true from the previous wait and must be cleared first. Flag and callback
    // are shared members, so only one such wait may run at a time.
    _animationFinished = false;
    // The default of nullptr also clears the previous callback, so the start of the joust does not
    // repeat an earlier blow.
    _onBlow = std::move(onBlow);
    // Added before the animation starts, so that none of its events is missed, and removed
    // afterwards, or the next blow would be handled twice.
    unit->AddAnimationEventHandler(this, &ScriptedBattle::HandleAnimationEvent);
    unit->SetAnimation(animation, 0, 1, facing, true);
    while (!_animationFinished) co_yield NextFrame{};
    unit->RemoveAnimationEventHandler(this, &ScriptedBattle::HandleAnimationEvent);
}

// An ability strikes at its Cast.
void ScriptedBattle::HandleAnimationEvent(const ProcessedSkelEventData& event) {
    using Type = eRiridArivationEventType;
    if (event.eventType == Type::Finished) _animationFinished = true;
    if ((event.eventType == Type::Attack || event.eventType == Type::Cast) && _onBlow) _onBlow();
}

// Only lowers the number, which may go below 0, and shows it. Starting the fall is left to the
// callers.
void ScriptedBattle::Hurt(float damage) {
    _targetUnit->health -= damage;
    GAME::DamageNumber(_targetUnit->transform, damage, Color::BLACK, 0);
    KivAudio::PlaySound(eSoundFXType::TakeDamageDummy);
}
