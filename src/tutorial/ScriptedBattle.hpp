#pragma once
#include "net/match/MatchUpdate.hpp"
#include "tutorial/TutorialManager.hpp"

class CmpAbilityButton;
class CmpCardButton;
class EngineAvatar;
class Game;
class KivButton;
class TutorialUnit;
class UnitAvatar;
struct ProcessedSkelEventData;

// A lesson on a battlefield without a server: nothing is simulated, the script performs every step, blow and fall. Only
// play scripts start it.
class ScriptedBattle : public TutorialManager {
public:
    static bool HasItsContent();   // else it says what is missing
    Routine StartCR(bool fromHelpMenu);

private:
    static constexpr int HERO = 0, ENGINE = 0, TROOP = 21;   // definitions of units
    static constexpr int HERO_ATTACK = 47, PIERCE = 60, TROOP_ATTACK = 64, JOUST = 7;   // and of abilities

    // ScriptedBattleStage.cpp
    void CreateAndLoadData();
    Ref<UnitAvatar> CreateUnit(uint32_t unitId, int team, UnitType type, int defId, Vec3 position);
    void CreateTrooper();
    void TickScriptedBattle(float dt);
    void TickFlow(float dt) override { TickScriptedBattle(dt); }
    void CleanupScriptedBattle();

    // ScriptedBattle.cpp
    Routine SkipCR();
    Routine MainTutorialCR(bool fromHelpMenu);
    Routine EntranceCR();
    Routine FirstDummyCR();
    Routine SecondDummyCR();
    Routine TroopCR();
    Routine JoustCR();
    Routine FirstChestCR();
    Routine OfferAbilityCR(size_t slot, std::string report);
    Routine SpawnDummyCR(Vec3 place, float health, eUnitFacingDirection facing, const char* idleAnimation);
    Routine RemoveDummyCR();
    Routine AttackTutorialUnitCR(Ref<UnitAvatar> source, int abilityId, int limit);
    Routine WaitForAnimationFinishedCR(Ref<UnitAvatar> unit, eRiridArivationType animation,
                                       eUnitFacingDirection facing, std::function<void()> onBlow = nullptr);
    void HandleAnimationEvent(const ProcessedSkelEventData& event);
    void Hurt(float damage);

    Ptr<Game> _game;
    Ref<EngineAvatar> _ourEngine, _enemyEngine;
    Ref<UnitAvatar> _ourHero, _ourTrooper;
    Ref<TutorialUnit> _targetUnit, _enemyRuvududo;   // one stands on the field at a time
    std::vector<Ref<CmpAbilityButton>> _abilityButtons;
    std::vector<Ref<CmpCardButton>> _teamFighterButtons;
    std::function<void()> _onBlow;   // of the animation that is waited for
    bool _animationFinished = false, _shouldGainMana = false;
};
