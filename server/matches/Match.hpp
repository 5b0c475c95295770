#pragma once
#include "server/matches/Battlefield.hpp"
#include "server/matches/ChallengeTally.hpp"
#include "server/matches/MatchSetup.hpp"
#include <deque>

class ArenaDef;
class CardDef;
class ComputerPlayer;
struct MatchOutcome;
struct PlayerSpawnInfo;

struct CardSlot {
    MatchCard card;
    int useNumber = 0;    // changes with each card that comes into the slot
    float coolDown = 0;   // seconds until it can be used
    bool canUse = false, canQueue = false;
    bool bringsTroop = false;   // the card that was played from it, when the cooldown ends
};

struct AbilitySlot : UnitAbility {
    bool canUse = false;
};

// One player's part in a match.
struct MatchSide {
    MatchPlayer player;
    std::array<CardSlot, 3> cards;
    std::deque<MatchCard> nextCards;
    std::array<AbilitySlot, 3> abilities;
    float mana = 0;
    MatchCard lastCard;   // that some spells repeat
    int manaOfLastTroop = 0;
    int lives = 0;   // with the running one
    int deaths = 0;
    ChallengeTally tally;
    float respawnIn = 0;         // seconds
    float sinceCastleFell = 0;   // seconds

    // What the player wants: one a step, in this order. The last card may wait until it can be played.
    struct WantedCard {
        int slot = 0;
        Vec2 place{0};
    };
    std::vector<WantedCard> wantedCards;
    std::vector<int> wantedAbilities;   // slots
    int wantedEmote = -1;
    bool walks = false, aims = false;   // a new order for the hero

    // Of this step.
    struct Cast {
        Vec2 place{0};
        int spellDefId = 0;
    };
    std::vector<Cast> casts;
    int playedSlot = -1, emote = -1;
    bool saysMove = false, saysAttack = false;   // the hero answers such an order

    bool isReady = false;
};

struct MatchChange;

struct MatchResult {
    int winningTeam = -1;   // a draw
    bool timeLimitReached = false, reachedOvertime = false;
    DamageData killedBy;             // the deciding blow
    float seconds = 0;               // of play
    std::array<int, 2> trophies{};   // won or lost, by team; from the account store
};

// A match by the definitions, 20 steps a second. It knows no network: whoever runs it hands in what the players do, and
// tells them what it looks like after each step.
class Match {
public:
    static constexpr int STEPS_PER_SECOND = 20;

    explicit Match(const MatchSetup& setup);
    ~Match();

    void Step();

    // What players do. What makes no sense is ignored.
    void SetReady(int team, bool isReady = true);   // the computer plays for a player who is not
    void MoveHero(int team, Vec2 place);
    void ChooseTarget(int team, int unitId);
    void UseCard(int team, int slot, Vec2 place = Vec2(0));
    void UseAbility(int team, int slot);
    void ShowEmote(int team, int emoteDefId);
    void CloseTips();
    void GiveUp(int team);
    void Cancel() { Enter(eGameState::Ended); }   // without a result
    void Change(const MatchChange& change);       // at a developer's wish
    void SetRetaliates(int team, bool retaliates);

    eGameState Phase() const { return phase; }
    float PhaseSeconds() const { return phaseSeconds; }
    bool IsPlaying() const { return phase == eGameState::Match || phase == eGameState::Overtime; }
    bool IsOver() const { return phase == eGameState::Ended; }
    const MatchSetup& Setup() const { return setup; }
    const MatchSide& Side(int team) const { return sides[size_t(team)]; }
    bool HasRazedCastle(int team) const;       // the other one's, and the players have seen its end
    MatchOutcome OutcomeFor(int team) const;   // without a result yet: if that player leaves now
    const Battlefield& Field() const { return *field; }
    Battlefield& Field() { return *field; }

    std::optional<MatchResult> result;   // from the first step of PostMatch on

private:
    void Enter(eGameState phase);
    void PrepareSide(int team);
    void PlaceHero(int team);
    void StepPlaying();
    void StepSide(int team);
    void MarkUsableCards(int team);
    void PlayWantedCard(int team);
    void Play(int team, const CardDef& card, int level, Vec2 place);
    void UseWantedAbility(int team);
    void DealInto(CardSlot& slot, MatchSide& side);
    void CountDeaths();
    void CountBlows();
    std::optional<int> WinnerByCastle() const;   // once one has fallen, if that ends the match
    void Judge();
    void Finish(int winningTeam, bool timeLimitReached);
    bool TipsAreShown() const;
    const PlayerSpawnInfo& Spawn(int team) const;

    MatchSetup setup;
    Ptr<ArenaDef> arena;
    Ptr<BattleDefsFile> battleDefs;   // the server may load its definitions anew before the match is over
    const BattleDefsFile& rules;
    std::unique_ptr<Battlefield> field;
    std::array<MatchSide, 2> sides;
    std::vector<ComputerPlayer> computers;   // by team
    eGameState phase = eGameState::LoadingMatch;
    float phaseSeconds = 0;
    float manaPerSecond = 0, coolDownRate = 1;   // of the current round
    std::optional<bool> castleDecides;           // in place of the rule
    float playedSeconds = 0;
    DamageData lastBlow;
    std::vector<int> doomed;   // units that fall in the next step, whose snapshot then tells of it
};
