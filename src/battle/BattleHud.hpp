#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Routine.hpp"
#include "net/match/MatchEnums.hpp"
#include <optional>

class CmpEmote;
class CmpHpBar;
class Transform;
class UnitAvatar;
namespace KV::Morvane::fb {
struct SummonTeamFighterResponse;
}

// What a battle asks of the battle screen and the overlay. A lesson has no such screen and a test neither of them: then
// nothing happens, and nothing is waited for.
struct BattleHud {
    static void OnPhase(eGameState phase, eGameMode mode);   // as it begins
    static void OnLastRound();                               // more mana from now on; told once
    static Routine ShowCalloutCR(const char* token);
    static Routine ShowStellarVictoryCR();
    static void OnGameFinish(bool leftGame);
    static void HideButtons();   // for the last blow
    static void CleanupButtons();

    static void OnSummonAnswer(const KV::Morvane::fb::SummonTeamFighterResponse& answer);
    static void CastSpell(int slot, Vec3 place);   // by the card that is being aimed
    static void ShowAiming(int slot);              // -1: none is

    static Ref<CmpHpBar> SpawnHpBar(UnitAvatar& unit);
    static void ShowSelected(CmpHpBar& bar, bool selected);
    static void ShakeHPBar(UnitAvatar& unit, float impact);   // of a hero or castle; 0 to 1
    static void SetBarParticles(bool left, float amount);
    static void DamageNumber(const UnitAvatar& unit, float amount);
    static void HealNumber(const UnitAvatar& unit, float amount);
    static void ManaNumber(const UnitAvatar& unit, float amount);

    static void SetKOS(int leftLives, int rightLives);   // with the score
    static void ShowRespawnTimer(float seconds);
    static Ref<Transform> Portrait(bool left);   // where crowns fly

    static Ref<CmpEmote> SpawnEmote();
    static void CloseEmoteMenu();
    static bool ShowsTutorialTips();
    static void ShowMuted(bool muted);

    // Where tips point, in the interface's world.
    static std::optional<Vec3> ManaPlace();
    static std::optional<Vec3> ReadyAbilityPlace();   // the last one that can be used
};
