#pragma once
#include <optional>
#include <vector>

struct MatchSetup;

// How a developer wants the next match, for a script or a picture. What is left out stays as it would have been.
struct MatchStaging {
    int team = 0;   // of the player who searches
    int arena = -1;
    int hero = -1, theirHero = -1;   // cards, like the decks, whose first three are in hand
    std::vector<int> deck, theirDeck;
    int level = 0, theirLevel = 0;   // of all cards
    int lives = 0, theirLives = 0;
    float health = 1, theirHealth = 1;   // shares of what heroes have when they come
    float castle = 1, theirCastle = 1;
    float length = 0;        // seconds that are left when it begins
    bool idle = false;       // the opponent does nothing, and its hero does not fight back
    bool autoplay = false;   // the computer plays for the player
    bool plenty = false;     // mana stays full, and abilities come back within two seconds

    void ApplyTo(MatchSetup& setup) const;
};

// The same for a match that is being played. What is negative stays.
struct MatchChange {
    float timeLeft = -1;                 // seconds, of the match or its overtime
    std::optional<bool> castleDecides;   // whether a fallen castle ends the match
    float silence = -1;                  // seconds in which it goes on, but nobody is told
    int team = 0;                        // that the rest is about
    int lives = -1;
    float health = -1, castle = -1;   // shares; at 0 the hero or castle falls
};
