#pragma once
#include "core/ShakeParams.hpp"
#include "engine/core/Ptr.hpp"
#include "ui/UIBase.hpp"
#include "ui/WidgetEffects.hpp"

class CmpAbilityButton;
class CmpArenaTitle;
class CmpCardButton;
class CmpSpinner;
class ConnectionState;
class EngineAvatar;
class Game;
class Label;
class ParticleSystem;
class SkeletonAnimation;
class UnitAvatar;
enum class eServerConnectionEvent;
enum class eSoundFXType;
struct RuvududoPlayerData;
namespace KV::Morvane::fb {
struct SummonTeamFighterResponse;
}

struct ScreenGameContent {
    Ptr<Game> game;
};

// Is shown for the whole of a battle. The widgets are those of BattleOverlay: this screen feeds them from the battle, and
// has the banners in the middle. What is static also serves the scripted battle, which has no screen.
class ScreenGame : public UIBase {
public:
    static inline Ref<ScreenGame> instance;   // while it is shown

    std::vector<Ref<CmpCardButton>> cardButtons;
    std::vector<Ref<CmpAbilityButton>> abilityButtons;
    float currentMana = 0;   // that is shown; 0 outside the fight
    bool ourEngineDied = false;
    bool shownIncreasedManaEffect = false;   // the battle sets it when its last round begins

    // Both begin by destroying what is in the list. The player has to outlast the buttons.
    static void CreateTeamFighterButtons(std::vector<Ref<CmpCardButton>>& list,
                                         const RuvududoPlayerData& player);
    static void CreateAbilityButtons(std::vector<Ref<CmpAbilityButton>>& list,
                                     const RuvududoPlayerData& player);
    void HandleSummonTeamFighterResponse(const KV::Morvane::fb::SummonTeamFighterResponse& answer);
    Ref<CmpCardButton> GetCardButton(int index) const;
    void UnQueueOtherCards(const CmpCardButton& thisCard);
    void CleanupButtons();
    void FadeInContainer(const Ref<Widget>& container, float seconds);

    // ScreenGameBars.cpp. They may be called without an overlay.
    static void UpdateManaSection(float dt, float currentMana, float maxMana, bool engineDied = false,
                                  float engineDeathWait = 0);
    static void RuvududoVisualUpdate(bool left, float health, float targetHealth,
                                     bool inHpFillEffect = false);
    static void EngineVisualUpdate(EngineAvatar& engine);
    static void RefreshTeamInfoSections(const Game& game);
    static void SetProfileIcons(const Game& game);
    static void SetHPBars(float value);
    static void SetBarParticles(bool left, float amount);
    static void SetParticleSystemColors(ParticleSystem& system, const ColorRange& start,
                                        const ColorRange& overLife);
    static void ShakeRuvududoHPBar(const UnitAvatar& hero, float impact);
    static void ShakeEngineHPBar(const UnitAvatar& engine, float impact);

    // ScreenGameSequences.cpp. What the screen starts ends with it.
    static Routine CameraPanCR();
    static Routine MoveEnginesInCR(std::vector<Ref<EngineAvatar>> engines);
    static Routine SpawnHeroesCR(std::vector<Ref<UnitAvatar>> heroes);
    void StartIntro();
    void ShowReadyFight() { StartRoutine(ShowReadyFightCR()); }
    void ShowOvertime() { StartRoutine(ShowOvertimeCR()); }
    void OnGameFinish(bool leftGame) { StartRoutine(OnGameFinishCR(leftGame)); }
    // `y` is how far above the middle; the sound comes as the words fade.
    Routine ShowCalloutCR(std::string text, float y = 0, eSoundFXType sound = {});
    Routine ShowStellarVictoryCR(std::string text, float y = 0, eSoundFXType sound = {});

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;
    Routine TransInCR() override;

private:
    // From the fall of the own castle on, in a match that goes on without it.
    struct EngineDeath {
        float wait = 1;   // seconds until it shows
        float shownFor = 0, pulseTime = 0, untilSpark = 0;
        float manaVelocity = 0;
        bool exploded = false;
    };

    void ShowWaitingText();
    void OnServerEvent(eServerConnectionEvent event, ConnectionState& from);
    void TickTimer();
    void TickEnginesAndMana(float dt);
    void TickEngineDeath(float dt);
    void TickButtons(float dt);
    void TickHeroes();

    Routine IntroAnimationCR();
    Routine FillBarsCR();
    void ShowHud();
    void CatchUpOnIntro();
    Routine ShowReadyFightCR();
    Routine ShowBannerCR(std::string text, float y, eSoundFXType sound);
    Routine ShowStarCR(std::string text, float y);
    Routine ShowOvertimeCR();
    void PlayBanner(const char* animation, float y, float labelY);
    Routine ShowStatusLabel(std::string text, eSoundFXType sound, float holdTime);
    Routine OnGameFinishCR(bool leftGame);

    ShakeParams onLowTimeShake;
    UIHighlightArgs onLowTimeHighlight, onLowTimeStarHighlight;
    Ref<SkeletonAnimation> Banner_SkeletonAnimation, StarBurst_SkeletonAnimation;
    Ref<Label> StatusLabel_Label;
    Ref<Transform> WaitingSpinnerContainer_Transform;

    Ptr<Game> game;
    Ref<CmpArenaTitle> cmpTitle;
    Ref<CmpSpinner> waitingSpinner;
    std::optional<EngineDeath> engineDeath;
    int lastGameTime = 0;   // whole seconds on the timer; 0: not yet seen in this phase
    size_t currentWaitingIndex = 0;
    bool introStarted = false;
    bool inHpFillEffect = false;   // until the intro has filled the bars they don't follow the battle
};
