#pragma once
#include "engine/core/DateTime.hpp"
#include "net/match/MatchEnums.hpp"
#include <array>
#include <cstdint>
#include <string>
#include <vector>

class Random;
struct PlayerClientData;

// A card on its way into a match.
struct MatchCard {
    static constexpr int NONE = 255;   // no card has this number

    int cardDefId = NONE;
    int level = 1;

    explicit operator bool() const { return cardDefId != NONE; }
};

struct MatchPlayer {
    uint32_t id = 0;   // of the account; a computer opponent has none of its own
    std::string name;
    ePlayerType type = ePlayerType::Player;
    MatchCard hero, engine;
    int heroSkinDefId = -1;
    std::vector<MatchCard> deck;   // troops and spells, without empty places
    int tier = 0;                  // arena
    int trainingBattlesWon = 0;
    int64_t trophies = 0;
    int profileIconId = 0;
    std::string facebookId;   // whose picture one of the icons shows
    uint32_t level = 1;
    std::vector<int> emotes;   // that the account has
    bool retaliates = true;    // the hero fights back without being told to

    struct Staged {   // by a developer: see MatchStaging
        int lives = 0;
        float health = 1, castle = 1;
        bool idle = false, autoplay = false, keepsOrder = false;
    } staged = {};

    static MatchPlayer From(const PlayerClientData& account);   // with the current deck
    // For practice: with the deck of that index, or for -1 with a surprise from the player's own cards.
    static MatchPlayer ToPractise(const PlayerClientData& account, int deckIndex);
    // About as strong as that player, with cards that are out by then.
    static MatchPlayer Computer(const MatchPlayer& opponent, DateTime now, Random& random);
};

struct MatchSetup {
    // In the arena that both have reached.
    static MatchSetup Between(const MatchPlayer& player, const MatchPlayer& opponent, uint32_t seed);

    int arenaId = 0;
    eGameMode mode = eGameMode::Regular;
    uint32_t seed = 0;                    // the same match again for the same seed and the same inputs
    std::array<MatchPlayer, 2> players;   // by team
    float length = 0;
    bool plenty = false;   // both staged by a developer

    // Friends meet with cards of the same levels.
    void EqualiseLevels();
};
