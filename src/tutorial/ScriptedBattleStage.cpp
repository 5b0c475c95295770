// The match that the scripted battle is played on.
#include "app/Morvane.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "core/KivLogger.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "hub/ScreenMain.hpp"
#include "net/match/MessageBuilder.hpp"
#include "tutorial/ScreenTutorial.hpp"
#include "tutorial/ScriptedBattle.hpp"
#include "tutorial/TutorialUnit.hpp"
#include "ui/KivUI.hpp"

// The first three equipped cards, 26, 41 and 42, also fill the card buttons.
constexpr int HERO_CARD = 0, ENGINE_CARD = 43, EQUIPPED_CARDS[] = {26, 41, 42, 5, 6, 7};
constexpr size_t BUTTONS = 3;   // of cards, and of abilities
constexpr int OPPONENT_ICON = 7;
constexpr float FIRST_MANA = 2;

template <class T> static bool Exists(int id) { return KivDefinition::LookupDefinition<T>(id) != nullptr; }

// A missing hero gives an empty list, which HasItsContent rejects by its size. The order matters:
// it decides the button slots, and the script offers slots 0 and 2.
static std::vector<int> AbilitiesWithButtons(int heroId) {
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(heroId);
    if (!hero) return {};
    std::vector<int> ids;
    for (const auto& ability : hero->AbilitiesWithButtons()) ids.push_back(ability->id);
    return ids;
}

// Null if the arena or the side is missing. Otherwise it points into the arena's own list, so the
// caller does not own it. HasItsContent checks both sides, which lets the stage dereference the
// result directly.
static const PlayerSpawnInfo* SpawnInfoOf(int team) {
    const auto arena = KivDefinition::LookupDefinition<ArenaDef>(ArenaDef::TRAINING_ARENA_ID);
    if (!arena) return nullptr;
    const auto found = std::ranges::find(arena->spawnInfo, team, &PlayerSpawnInfo::teamId);
    return found == arena->spawnInfo.end() ? nullptr : &*found;
}

// The second coordinate of the plane becomes depth, not height: (3, -4) turns into (3, 0, -4).
static Vec3 OnGround(Vec2 place) { return {place.x, 0, place.y}; }

static auto CreateFakeCard(MessageBuilder& message, int id) { return fb::CreateCardInst(message, id, 1, 0); }

static auto CreateFakeEquippedCards(MessageBuilder& message) {
    std::vector<flatbuffers::Offset<fb::CardInst>> cards;
    for (const int id : EQUIPPED_CARDS) cards.push_back(CreateFakeCard(message, id));
    return message.CreateVector(cards);
}

static auto CreateFakeCardButtonsData(MessageBuilder& message) {
    std::vector<flatbuffers::Offset<fb::CardButtonData>> buttons;
    for (size_t slot = 0; slot < BUTTONS; ++slot)
        buttons.push_back(fb::CreateCardButtonData(message, int8_t(slot), EQUIPPED_CARDS[slot]));
    return message.CreateVector(buttons);
}

// Reads the ids at 0 to BUTTONS - 1 without a test, so the list must hold at least three.
static auto CreateFakeAbilityButtonsData(MessageBuilder& message, const std::vector<int>& abilityIds) {
    std::vector<flatbuffers::Offset<fb::AbilityButtonData>> buttons;
    for (size_t slot = 0; slot < BUTTONS; ++slot)
        buttons.push_back(fb::CreateAbilityButtonData(message, int8_t(slot), abilityIds[slot]));
    return message.CreateVector(buttons);
}

static auto CreateFakePlayerData(MessageBuilder& message, int team, const char* nameToken, int profileIconId,
                                 const std::vector<int>& abilityIds) {
    // A flatbuffer table can't be built while another is open, so the name, the cards and the
    // lists are all created before the PlayerDataBuilder below.
    const auto name = message.CreateString(KivLoc::GetText(nameToken));
    const auto hero = CreateFakeCard(message, HERO_CARD), engine = CreateFakeCard(message, ENGINE_CARD);
    const auto equippedList = CreateFakeEquippedCards(message);
    const auto cardList = CreateFakeCardButtonsData(message);
    const auto abilityList = CreateFakeAbilityButtonsData(message, abilityIds);
    fb::PlayerDataBuilder data(message);
    // The team doubles as the player id, which stays unique because each side has one player.
    data.add_Id(uint32_t(team));
    data.add_Team(int8_t(team));
    data.add_Name(name);
    data.add_HeroCardInst(hero);
    data.add_HeroSkinDefId(-1);
    data.add_EngineCardInst(engine);
    data.add_EquippedCards(equippedList);
    data.add_ProfileIconId(profileIconId);
    data.add_PlayerLevel(1);
    data.add_PlayerType(fb::ePlayerType::Player);
    data.add_CardButtons(cardList);
    data.add_AbilityButtons(abilityList);
    return data.Finish();
}

// From a join answer as a game server would send it.
static Ptr<Game> CreateFakeGame(const std::vector<int>& abilityIds) {
    MessageBuilder message;
    const auto players = message.CreateVector(
        std::vector{CreateFakePlayerData(message, 0, "ui_common_player", 0, abilityIds),
                    CreateFakePlayerData(message, 1, "ui_common_training_hero", OPPONENT_ICON, abilityIds)});
    const auto room = fb::CreateRoomData(message, ArenaDef::TRAINING_ARENA_ID, fb::eGameMode::Regular);
    const auto answer =
        fb::CreateNetMultiJoinRoomResponse(message, fb::CreateGameData(message, room, players), 0);
    // The pointer looks into the buffer of message, which is gone once this function returns, so
    // it is good only for the duration of this call.
    return Game::Create(nullptr, *flatbuffers::GetTemporaryPointer(message, answer));
}

bool ScriptedBattle::HasItsContent() {
    // The script reads growthValues[0] of Pierce and Joust, so an empty list counts as missing.
    // The plain attacks need only their cooldown and so only have to exist.
    const auto hasDamage = [](int id) {
        return Exists<AbilityDef>(id) &&
               !KivDefinition::LookupDefinition<AbilityDef>(id)->growthValues.empty();
    };
    // All conditions are evaluated before the loop, so each must stand a missing definition by
    // itself: hasDamage tests that the ability exists before it reads its values.
    const std::pair<const char*, bool> needs[] = {
        {"three abilities of its hero", AbilitiesWithButtons(HERO).size() >= BUTTONS},
        {"its attacks", Exists<AbilityDef>(HERO_ATTACK) && Exists<AbilityDef>(TROOP_ATTACK) &&
                            hasDamage(PIERCE) && hasDamage(JOUST)},
        {"its cards", Exists<CardDef>(HERO_CARD) && Exists<CardDef>(ENGINE_CARD) &&
                          std::ranges::all_of(EQUIPPED_CARDS, Exists<CardDef>)},
        {"its castle and troop", Exists<EngineDef>(ENGINE) && Exists<TeamFighterDef>(TROOP)},
        {"an arena with both sides", SpawnInfoOf(0) && SpawnInfoOf(1)}};
    // Stops at the first lack, so the log names one at a time in the order of the list.
    for (const auto& [what, isThere] : needs) {
        if (isThere) continue;
        KivLogger::LogError("The scripted battle lacks {0}: it does not start", what);
        return false;
    }
    return true;
}

void ScriptedBattle::CreateAndLoadData() {
    KivUI::Show<ScreenTutorial>({}, {.clearStack = true});
    if (ScreenMain::instance) ScreenMain::instance->ShowManagementArenaAndUnits(false);
    // Everything below works on _game, CreateUnit included, so it comes before the units and
    // buttons.
    _game = CreateFakeGame(AbilitiesWithButtons(HERO));
    _game->Load();
    _game->gameState = eGameState::IntroAnimation;
    // Unit ids are handed out by hand and must differ: the castles take 0 and 1, the hero 2 and
    // the later trooper 3.
    CreateUnit(0, 0, UnitType::Engine, ENGINE, OnGround(SpawnInfoOf(0)->enginePosition));
    CreateUnit(1, 1, UnitType::Engine, ENGINE, OnGround(SpawnInfoOf(1)->enginePosition));
    // Read only after both castles have been created.
    _ourEngine = _game->currentEngineAvatar;
    _enemyEngine = _game->opponentEngineAvatar;
    _ourHero = CreateUnit(2, 0, UnitType::Ruvududo, HERO, OnGround(SpawnInfoOf(0)->ruvududoPosition));

    BattleOverlay::instance->SetUp(true, int(_game->myPlayerData.maxMana));
    ScreenGame::CreateAbilityButtons(_abilityButtons, _game->myPlayerData);
    ScreenGame::CreateTeamFighterButtons(_teamFighterButtons, _game->myPlayerData);
    for (const auto& button : _abilityButtons) button->TutorialInitialize();
    for (const auto& button : _teamFighterButtons) button->TutorialInitialize();
    // Stays at 2 until the trooper card is tapped, because _shouldGainMana is still false.
    currentMana = FIRST_MANA;
    ScreenGame::SetProfileIcons(*_game);
}

static MatchUpdate::Unit CreateFakeUnitUpdate(uint32_t unitId, int team, UnitType type, int defId,
                                              Vec3 position) {
    MatchUpdate::Unit unit;
    unit.unitId = unitId;
    unit.teamId = team;
    unit.unitType = type;
    unit.unitDefID = defId;
    // The destination equals the position, so the unit starts out standing still.
    unit.position = unit.moveDestination = position;
    unit.visible = true;
    unit.facing = team == 0 ? eUnitFacingDirection::Left : eUnitFacingDirection::Right;
    const bool isEngine = type == UnitType::Engine;
    // Castles get their defined health at level 1. The hero and the trooper get a full bar of 1
    // out of 1, as the script takes health only from _targetUnit.
    unit.curHealth = unit.maxHealth =
        isEngine ? UnitAvatar::DefinitionOf(unit)->GetAttribVal(Attrib::Health, 1) : 1;
    unit.animationId = isEngine ? eRiridArivationType::EngineDoorsCloseIdle : eRiridArivationType::Idle;
    unit.animationSpeed = 1;
    unit.timeUntilNextSpawn = -1;
    return unit;
}

Ref<UnitAvatar> ScriptedBattle::CreateUnit(uint32_t unitId, int team, UnitType type, int defId,
                                           Vec3 position) {
    return _game->CreateUnit(CreateFakeUnitUpdate(unitId, team, type, defId, position), 0);
}

// Takes only x from the arena's start position and sets z to 0. WalkCR then leads the trooper from
// there to its opponent.
void ScriptedBattle::CreateTrooper() {
    _ourTrooper =
        CreateUnit(3, 0, UnitType::TeamFighter, TROOP, {SpawnInfoOf(0)->highestTrooperStartPosition.x, 0, 0});
}

void ScriptedBattle::TickScriptedBattle(float dt) {
    // This one test covers the castles and the hero too: CreateAndLoadData sets them in the same
    // call as _game, and CleanupScriptedBattle empties _game, while the flow itself goes on to the
    // chest.
    if (!_game) return;
    _game->Tick(dt);
    for (const auto& unit : {_ourHero, _ourTrooper}) {
        // The trooper is empty until TroopCR creates it.
        if (!unit) continue;
        unit->Tick(dt);
        unit->TickAnimation(dt);
    }
    for (const auto& engine : {_ourEngine, _enemyEngine}) {
        engine->Tick(dt);
        ScreenGame::EngineVisualUpdate(*engine);
    }
    _ourEngine->TutorialTick(dt);
    for (const auto& button : _abilityButtons) button->Tick(dt);
    for (const auto& button : _teamFighterButtons) button->Tick(dt);
    if (_targetUnit) _targetUnit->Tick(dt);

    ScreenGame::RefreshTeamInfoSections(*_game);
    ScreenGame::RuvududoVisualUpdate(true, _ourHero->healthPercent, 1);
    // The plain dummies do not move the opponent's bar: it stays at 1 until the training hero has
    // spawned.
    ScreenGame::RuvududoVisualUpdate(false, _enemyRuvududo ? _enemyRuvududo->hpPercent : 1, 1);
    const float maxMana = _game->myPlayerData.maxMana;
    ScreenGame::UpdateManaSection(dt, currentMana, maxMana);
    const auto& rounds = DefManager::battleDefsFile->roundData;
    // Uses the rate of the first round throughout and stops at the maximum: at 0.5 per second, 4
    // seconds after the card is tapped the mana is 2. Without any round data it does not grow.
    if (_shouldGainMana && !rounds.empty())
        currentMana = std::min(currentMana + dt * rounds[0].manaPerSecond, maxMana);
}

void ScriptedBattle::CleanupScriptedBattle() {
    KivCmp::CleanupKivCmpList(_abilityButtons);
    KivCmp::CleanupKivCmpList(_teamFighterButtons);
    BattleOverlay::instance->Cleanup();
    // From here TickScriptedBattle returns at once, so the later scenes on the home screen no
    // longer touch the buttons and units of the battle.
    _game = nullptr;
    Morvane::instance->CleanupGame();
}
