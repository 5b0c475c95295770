/*
 * Runs the client's battle on snapshots made within the test. Create builds the answer to joining
 * a room and makes the Game from it; Deliver writes an update into a packet and hands it over like
 * one from the network. Follow ties this to a real Match: it steps the match, describes it into
 * update, sends that and lets frames pass. Begin comes before each new match, as it replaces both
 * the game and the update.
 */
#pragma once
#include "app/Morvane.hpp"
#include "battle/CmpTip.hpp"
#include "battle/Game.hpp"
#include "net/match/MessageBuilder.hpp"
#include "server/matches/Match.hpp"
#include "server/matches/MatchSnapshot.hpp"
#include "tests/battle/BattleField.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

// At 60 frames a second this is 0.05 s, one step of a match.
constexpr int FRAMES_A_SNAPSHOT = 3;

// The computer on both sides, with the same cards.
inline MatchSetup MatchOf(std::vector<int> deck, int hero = 0) {
    MatchSetup setup{.arenaId = 1, .seed = 1};
    for (const uint32_t team : {0u, 1u}) {
        MatchPlayer& player = setup.players[team];
        player = {
            .id = team + 1, .type = ePlayerType::AI, .hero = {hero, 1}, .engine = {43, 1}, .trophies = 3000};
        for (const int card : deck) player.deck.push_back({card, 1});
    }
    return setup;
}

// A battle without connection, account and battle screen. Snapshots come from the test.
struct Battle : BattleField {
    Battle() {
        arena->Cleanup();
        KivUI::Init(KivUI::CurrentSettings(), camera);
        Morvane::mainCamSettings = KivCamSettings::Get(*camera);
        Begin();
    }
    // Game::instance is already null while Cleanup runs; BattleField's own destructor follows
    // after this one.
    ~Battle() { std::exchange(Game::instance, nullptr)->Cleanup(); }

    void Begin(int team = 0) {
        game = Create(team);
        game->Load();
        update = {.packetId = 65000, .gameState = eGameState::Match};   // soon the numbers begin anew
    }
    // FlatBuffers wants inner tables finished before outer ones begin, hence the players first.
    // The temporary pointer leads into the buffer of message, which lives until Game::Create has
    // returned.
    static Ptr<Game> Create(int team) {
        MessageBuilder message;
        const auto player = [&](int of) {
            fb::PlayerDataBuilder data(message);
            data.add_Id(uint32_t(of + 1));
            data.add_Team(int8_t(of));
            return data.Finish();
        };
        const auto players = message.CreateVector(std::vector{player(team), player(1 - team)});
        const auto data = fb::CreateGameData(message, fb::CreateRoomData(message, 1), players);
        const auto answer = fb::CreateNetMultiJoinRoomResponse(message, data, 20);
        return Game::Create(nullptr, *flatbuffers::GetTemporaryPointer(message, answer));
    }
    void Play(int frames) {
        for (; frames > 0; --frames) {
            Run(1);
            game->Tick(Clock::dt);
            KSpawner::Tick(Clock::dt, Clock::unscaledDt);
            CmpTip::TickCurrent(Clock::dt);
        }
    }
    void Deliver(const MatchUpdate& snapshot) {
        snapshot.Write(packet);
        game->OnNetPacket(packet);
    }
    void Send(int snapshots = 1) {
        for (; snapshots > 0; --snapshots) {
            // Each snapshot gets the next number, even if nothing else in update has changed.
            ++update.packetId;
            Deliver(update);
            Play(FRAMES_A_SNAPSHOT);
        }
    }
    void Follow(Match& match) {
        match.Step();
        Describe(match, game->OurTeamId(), !match.IsPlaying(), update);
        Send();
    }
    template <class T> static size_t Shown() {
        size_t count = 0;
        for (const auto& root : Scene::Active().Roots()) count += root->GetComponentsInChildren<T>().size();
        return count;
    }

    Ptr<Game> game;
    MatchUpdate update;
    Bytes packet;
};
