/*
 * Checks that what the player sees agrees in time with what the match does, for each listed
 * ability and spell and from both sides. A Rehearsal sets up a match of idle units; its Step moves
 * match and battle on together and notes in works whether anything happened. The test compares the
 * first such step with the one in which IsSeen finds the expected picture, then waits for quiet
 * and compares the effects with those from before. One Battle serves all cases and begins a new
 * game for each.
 */
#include "definitions/AbilityDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/scene/SceneObject.hpp"
#include "tests/battle/Battle.hpp"
#include "tests/draw/Picture.hpp"
#include <doctest/doctest.h>
#include <set>

namespace {

constexpr int OURS = 1;   // the team on the left
constexpr int CASTLE = 43, TIGER = 21, TURTLE = 1, CRAB = 7;

// A match as its player sees it, in which nobody does anything unless told to. One side's hero stands between a
// friend and three enemies, all of them wounded.
class Rehearsal {
public:
    Rehearsal(Battle& battle, int team, int heroCard, int spellCard)
        : match(Setup(team, heroCard, spellCard)), battle(battle) {
        battle.Begin(OURS);
        for (const int each : {0, 1}) match.SetReady(each);
        while (!match.IsPlaying()) match.Step();
        // The scene is laid out for the left side. For the other team ahead is -1 and x is
        // mirrored, so an enemy meant for 0.7 stands at -0.7.
        Battlefield& field = match.Field();
        const float ahead = team == OURS ? 1 : -1;
        hero = field.FindOf(team, UnitType::Ruvududo);
        hero->position = {-0.9f * ahead, -0.4f};
        field.FindOf(1 - team, UnitType::Ruvududo)->position = {4 * ahead, 2.2f};
        const auto add = [&](int troop, int of, Vec2 place) {
            field.Summon(KivDefinition::LookupDefinition<TeamFighterDef>(troop), 5, of,
                         place * Vec2(ahead, 1));
        };
        add(TIGER, team, {-1.6f, -2});
        add(TIGER, 1 - team, {0.7f, -0.4f});
        add(TURTLE, 1 - team, {2.1f, -0.6f});
        add(CRAB, 1 - team, {0.2f, 1.5f});
        // An endless busy keeps the units from acting on their own, and 4500 of 5000 health leaves
        // room for healing. The hero's own list of abilities is emptied too; the test takes the
        // one it uses from the match's Side.
        for (const auto& unit : field.Units()) {
            unit->busy = HUGE_VALF;
            unit->abilities.clear();
            unit->statuses.clear();
            unit->retaliates = false;
            unit->health = (unit->maxHealth = 5000) - 500;
            unit->sinceHurt = -100;   // and stays so
        }
        for (const auto& unit : field.Units()) unit->age = 0;   // the game has not heard of them yet
        for (int step = 0; step < 50; ++step) Step();           // until the dust of their coming has settled
    }

    // Units that have just come, or whose busy has run down to about one step of 0.05 s, are made
    // busy for ever again. Otherwise a newcomer, or a hero done with his ability, could start to
    // fight and blur the result. A status sets works for as long as it lasts, not just when it
    // begins.
    void Step() {
        const size_t before = match.Field().Units().size();
        battle.Follow(match);
        works = match.Field().Units().size() > before;
        for (const auto& unit : match.Field().Units()) {
            works |= unit->damageTaken > 0 || unit->healed > 0 || !unit->statuses.empty();
            if (unit->age < 0.1f || unit->busy < 0.06f) unit->busy = HUGE_VALF;
        }
    }

    Match match;
    MatchUnit* hero = nullptr;
    bool works = false;   // in this step somebody was hurt or healed, had a status, or has come

private:
    // Both sides get the same single card, so it has index 0 whichever team plays it.
    static MatchSetup Setup(int team, int heroCard, int spellCard) {
        MatchSetup setup{.arenaId = 1};
        for (const int each : {0, 1})
            setup.players[size_t(each)] = {.id = uint32_t(each) + 1,
                                           .hero = {each == team ? heroCard : 4},
                                           .engine = {CASTLE},
                                           .deck = {{spellCard}}};
        return setup;
    }

    Battle& battle;
};

// Looks at active roots alone: an effect that is switched off or hangs below another object is
// passed over.
template <class Action> void ForEachEffect(const Action& action) {
    for (SceneObject* root : Scene::Active().Roots())
        if (const auto effect = root->GetComponent<KSpawnRefs>(); effect && root->IsActive()) action(*effect);
}

// A multiset, so that two effects of one name do not pass for one.
std::multiset<std::string> Effects() {
    std::multiset<std::string> names;
    ForEachEffect([&](KSpawnRefs& effect) { names.insert(effect.object->name); });
    return names;
}

// In an effect of that side; the spark that comes with every blow does not count.
bool IsSeen(const std::string& picture, bool isOurs) {
    bool seen = false;
    ForEachEffect([&](KSpawnRefs& effect) {
        for (const auto& part : effect.riridArivs) {
            const Skeleton& skeleton = part.part->skeleton->GetSkeleton();
            const SkeletonData& data = skeleton.Data();
            if (data.name.starts_with("HitSpark") ||
                data.name.find(isOurs ? "_Blue" : "_Red") == std::string::npos)
                continue;
            // The pose holds the values of all bones first and those of the slots after them. The
            // + 3 picks the fourth value of a slot, which must exceed 0.5 for the picture to count
            // as seen.
            for (size_t slot = 0; slot < data.slots.size(); ++slot)
                seen |=
                    data.slots[slot].name == picture &&
                    skeleton.pose[data.bones.size() * Skeleton::PER_BONE + slot * Skeleton::PER_SLOT + 3] >
                        0.5f;
        }
    });
    return seen;
}

// Six moments side by side, for whoever wants to look.
struct Strip {
    static constexpr int WIDTH = 512, HEIGHT = 288;
    // Steps after the hit; one picture comes before it.
    static constexpr int MOMENTS[] = {1, 4, 9, 16, 30};

    // The test adds at most six pictures, one at a fixed step and five counted from the hit, which
    // is all the image has room for. Without SHOTS nothing is drawn.
    void Add() {
        if (!std::getenv("SHOTS")) return;
        const Image picture = DrawScene(WIDTH, HEIGHT);
        for (int y = 0; y < HEIGHT; ++y)
            std::copy_n(picture.At(0, y), WIDTH * 4, image.At(pictures * WIDTH, y));
        ++pictures;
    }
    Image image{6 * WIDTH, HEIGHT};
    int pictures = 0;
};

}   // namespace

TEST_CASE("every ability and spell shows its hit when it works, and leaves nothing behind") {
    constexpr int SPELL = -1, MOST_APART = 3, UNTIL_GONE = 100, LONGEST = 200;   // steps of 0.05 s
    struct Case {
        const char* name;
        int card, slot;      // a hero and which of his abilities, or a spell
        const char* shows;   // the picture of its hit
    };
    const Case cases[] = {{"Needlework", 0, 0, "Needle"},
                          {"Pirouette", 0, 1, "GoldCrescent"},
                          {"FullTilt", 0, 2, "Comet"},
                          {"Surprise", 1, 0, "PinkSlit"},
                          {"SmokeBreak", 1, 1, "InkCloud"},
                          {"ThousandCuts", 1, 2, "PinkCrescent"},
                          {"Skewer", 2, 0, "Burst"},
                          {"WakeUpCall", 2, 1, "Horn"},
                          {"ArrowWeather", 2, 2, "LongArrow"},
                          {"QuickBite", 3, 0, "Fangs"},
                          {"Lullaby", 3, 1, "Note"},
                          {"NightVisit", 3, 2, "NightBat"},
                          {"DoorPolicy", 4, 0, "Shield"},
                          {"OverMyShield", 4, 1, "Dome"},
                          {"ClosingTime", 4, 2, "Cracks"},
                          {"WrongSpell", 8, 0, "FireBurst"},
                          {"RightSpell", 8, 1, "Plus"},
                          {"AllTheSpells", 8, 2, "Zigzag"},
                          {"BridgeToll", 9, 0, "Coin"},
                          {"SecondBreakfast", 9, 1, "Drumstick"},
                          {"BigFeet", 9, 2, "Foot"},
                          {"Boomerhammer", 10, 0, "Burst"},
                          {"RoyalSpeech", 10, 1, "Megaphone"},
                          {"CallTheGuard", 10, 2, "Pillar"},
                          {"BrightIdea", 31, SPELL, "Zigzag"},
                          {"SnowDay", 21, SPELL, "Icicle"},
                          {"FallingStar", 33, SPELL, "GoldBurst"},
                          {"SpringCleaning", 34, SPELL, "Funnel"},
                          {"Parcel", 35, SPELL, "Burst"},
                          {"Campfire", 41, SPELL, "Fire"},
                          {"GroupHug", 42, SPELL, "BigHeart"}};
    Battle battle;
    for (const Case& c : cases) {
        for (const int team : {OURS, 1 - OURS}) {
            const std::string name = c.name + std::string(team == OURS ? "-ours" : "-theirs");
            INFO(name);
            // A spell is cast beside hero 0; a hero's ability comes with card 41 as a deck that
            // nobody plays.
            Rehearsal stage(battle, team, c.slot == SPELL ? 0 : c.card, c.slot == SPELL ? c.card : 41);
            // Taken after the 50 steps in the constructor, so that effects of the units' arrival
            // are not counted.
            const auto before = Effects();
            if (c.slot == SPELL)
                stage.match.UseCard(team, 0, {team == OURS ? 0.4f : -0.4f, -0.3f});
            else
                REQUIRE(
                    stage.match.Field().Use(*stage.hero, stage.match.Side(team).abilities[size_t(c.slot)]));

            Strip strip;
            std::optional<int> worked, shown;
            // Each step that works moves end, so the loop stops after 100 quiet steps: with the
            // last result at step 20 it runs through step 119. Something that never ceases fails
            // at LONGEST. If nothing works at all, end stays 0 and REQUIRE(worked) reports it
            // after 100 steps.
            for (int step = 0, end = 0; step < end + UNTIL_GONE; ++step) {
                stage.Step();
                if (stage.works) end = step;
                if (stage.works && !worked) worked = step;
                REQUIRE(end < LONGEST);
                if (!shown && IsSeen(c.shows, team == OURS)) shown = step;
                if (step == (c.slot == SPELL ? 9 : 4) ||
                    (worked && std::ranges::count(Strip::MOMENTS, step - *worked)))
                    strip.Add();
            }
            KeepPicture(strip.image, name.c_str());
            REQUIRE(worked);
            REQUIRE(shown);
            // Either may come first; what counts is the distance, at most 0.15 s.
            CHECK(std::abs(*shown - *worked) <= MOST_APART);
            CHECK(Effects() == before);
        }
    }
}
