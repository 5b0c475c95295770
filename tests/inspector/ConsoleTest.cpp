/*
 * Drives a started game through its inspector over real sockets and checks what comes back. Run
 * steps the game frame by frame while the desk collects datagrams and pings; Command, Inspect and
 * Edit send a request and run four frames for the answer. Datagrams pile up by kind until taken,
 * so a test empties a kind before it counts what follows. Edit finds its target by the ids and
 * member positions in a Node that Inspect returned.
 */
#include "Console.hpp"
#include "account/records/PlayerClientData.hpp"
#include "core/RoutineHost.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "devtools/inspector/KNetClient.hpp"
#include "engine/Engine.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "tests/app/StartedGame.hpp"
#include "tests/draw/Picture.hpp"
#include <doctest/doctest.h>
#include <thread>

using namespace console;

// The whole game, with a console that pings it.
struct InspectedGame {
    Console desk, local;   // nothing reaches the second: it only keeps its port from real consoles
    StartedGame game;
    bool pings = true, wantsUpdates = true;

    // The address and ports must be in the settings before Start. Any 61 frames in a row hold at
    // least two multiples of 30, so Run pings at least twice, and Logged then throws the start-up
    // lines away.
    InspectedGame() {
        Settings::Set("console", "127.0.0.1");
        Settings::Set("consolePort", std::to_string(desk.port));
        Settings::Set("consoleLocalPort", std::to_string(local.port));
        REQUIRE(game.Start());
        Run(61);
        Logged();
    }

    // Receives before it pings, since Send needs the address of the game's last datagram; the
    // Receive at the end fetches what the final frame sent. A ping's content is 2 when updates are
    // wanted and 0 when not.
    void Run(int frames = 4) {
        for (; frames > 0; --frames) {
            desk.Receive();
            if (pings && Clock::frame % 30 == 0) desk.Send(PING, {char(2 * wantsUpdates)});
            game.Frame();
        }
        desk.Receive();
    }
    std::string Logged() {
        return JoinString(desk.Take(LOG), "\n", [](Input line) { return line.Text(); });
    }
    std::string Command(const std::string& line) {
        // A command's length takes four bytes, not the two of Text16, but also counts one extra:
        // "echo" goes with 5.
        desk.Send(COMMAND, Raw(uint32_t(line.size() + 1)) + line);
        Run();
        return Logged();
    }
    Node Inspect(const std::string& arguments) {
        Command("inspect " + arguments);
        Input response = desk.Take(RESPONSE).at(0);
        const Node root = response.Value();
        CHECK(response.bytes.empty());
        return root;
    }
    // Behind an object that the game does not know.
    void Edit(const Node& object, const std::string& member, const std::string& value) {
        // Two entries, each an object id, a count of one, a member number and a value. Tag 22 has
        // no payload, so the real entry starts right behind it; the edit works only if the game
        // steps over the unknown id instead of giving up.
        desk.Send(UPDATE, U16(2) + U16(60000) + U16(1) + U16(0) + "\x16" + U16(object.id) + U16(1) +
                              U16(object.IndexOf(member)) + value);
        Run();
    }
};

TEST_CASE_FIXTURE(InspectedGame, "a console hears who the game is and what it logs, until it falls silent") {
    desk.Take(PING);
    desk.Send(ACK);
    desk.Send(INFO);
    Run(122);
    // Run itself pings four or five times in these 122 frames; the game must ping just twice.
    CHECK(desk.Take(PING).size() == 2);
    Input identity = desk.Take(ACK).at(0);
    const std::string name = identity.Text();
    CHECK((name.starts_with("Morvane ($") && desk.clientId == Hash(name) && identity.Text() == "Morvane"));
    identity.Text();
    CHECK(identity.Number<int32_t>() == getpid());
    CHECK(Contains(Logged(), "[Echo] Client: " + name + " Acknowledged: 127.0.0.1\n"));
    const std::string statistics = desk.Take(INFO).at(0).Text();
    CHECK((statistics.starts_with("FPS: 6") && Contains(statistics, "\n\nMEMORY                   SIZE")));

    Log::Info("#private");
    std::thread([] { Log::Warning("from afar"); }).join();
    Console stranger;
    // Same address but another port: its ACK must not be acknowledged. Logged was emptied above,
    // so older lines cannot disturb the check.
    stranger.game = desk.game;
    stranger.Send(ACK);
    Run();
    const std::string lines = Logged();
    CHECK((Contains(lines, "[Warning] from afar\n") && !Contains(lines, "private") &&
           !Contains(lines, "Acknowledged")));

    const auto link = KNetClient::Instance()->RemoteConnection;
    // The link outlives 200 frames without a ping but is lost soon after. The three pings in the
    // last 90 frames must not revive it; that takes switching the client off and on.
    pings = false;
    Run(200);
    CHECK(link->IsConnected());
    Run(45);
    desk.Take(PING);
    pings = true;
    Run(90);
    CHECK((!link->IsConnected() && desk.Take(PING).empty()));
    KNetClient::Instance()->SetEnabled(false);
    KNetClient::Instance()->SetEnabled(true);
    Run(1);
    CHECK(desk.Take(PING).size() == 1);
}

TEST_CASE_FIXTURE(InspectedGame,
                  "the player's record is watched and edited, and its secrets stay in the game") {
    const Node player = Inspect("")["ClientData"];
    const auto account = PlayerManager::playerData;
    CHECK((player.id == 3 && player.type == "PlayerClientData" &&
           player["playerCode"].content == account->playerCode));
    desk.Take(UPDATE);
    account->softCurrency = 4711;
    Run();
    const auto updates = desk.Take(UPDATE);
    REQUIRE(updates.size() == 1);
    // One change: object 3, the member's position, then tag 4 with eight bytes. Unlike an edit, it
    // has no count between id and member.
    CHECK(updates[0].bytes ==
          U16(1) + U16(3) + U16(player.IndexOf("softCurrency")) + "\4" + Raw<int64_t>(4711));

    Edit(player, "softCurrency", "\4" + Raw<int64_t>(99));
    Edit(player, "softCurrency", "\x0B" + Text16("many"));
    Edit(player, "softCurrency", "\x0F" + U16(0) + U16(0));   // a structure
    Edit(player, "softCurrency", "\4\1");                     // cut off
    // The first edit holds; the text, the structure and the cut-off number leave it alone. The
    // console's own edit is not sent back to it as an update.
    CHECK(account->softCurrency == 99);
    CHECK(desk.Take(UPDATE).empty());

    wantsUpdates = false;
    // 32 frames hold at least one ping, so the game hears that updates are unwanted before the
    // value changes.
    Run(32);
    account->softCurrency = 5;
    CHECK(Contains(Command("dump"), "softCurrency: 5\n"));
    CHECK(desk.Take(UPDATE).empty());
    Command("dump *");
    // Searching everything covers the inspection and the dumps as well as these lines, in which
    // *** replaces the secret.
    for (const std::string& secret : {account->authToken, account->clientWriteKeyEncoded,
                                      account->serverWriteKeyEncoded, KivPlatform::Instance().GetGuid()}) {
        Log::Info("careless " + secret);
        Run(1);
        CHECK(Contains(Logged(), "careless ***"));
        CHECK_FALSE(Contains(desk.everything, secret));
    }
    Log::Info("a list " + std::string(70000, '.'));   // longer than a datagram
    Run(1);
    CHECK(Contains(Logged(), "a list ..."));
}

TEST_CASE_FIXTURE(InspectedGame, "objects of the scene are edited, and may end while they are inspected") {
    const auto probe = CreateGo("Probe");
    const Node found = Inspect("\"probe\" scale|method");
    REQUIRE(found.children.size() == 2);
    const Node &object = found.children[0], &transform = found.children[1];
    CHECK((object.content == "Probe (SceneObject)" && transform.children.size() == 1));
    CHECK(probe->transform->Scale() == Vec3(1));
    // Tag 17 carries three floats; tag 22 on a method calls it.
    Edit(transform, "localScale", "\x11" + Raw(Vec3(2)));
    Edit(object, "Hide", "\x16");
    CHECK((probe->transform->Scale() == Vec3(2) && !probe->IsActive()));

    probe->DestroyNow();
    Edit(object, "Show", "\x16");
    // The root has id 2, and both its members, 0 and 1, are reported as tag 15 with id 0, a null:
    // object and transform ended together.
    CHECK(desk.Take(UPDATE).at(0).bytes ==
          U16(2) + U16(2) + U16(0) + "\x0F" + U16(0) + U16(2) + U16(1) + "\x0F" + U16(0));
    CHECK(Contains(Command("inspect *"), "fit no datagram"));

    Inspect("");
    // Taken before the command, because the client ends with it and the old handle then tests
    // false. Ids start over afterwards, so ClientData is 3 again.
    const auto before = KNetClient::Instance();
    Command("set");
    REQUIRE(game.UntilReady());
    Run(61);
    CHECK((!before && desk.Take(CLEAR).size() == 1));
    CHECK(Inspect("")["ClientData"].id == 3);
    RoutineHost::RunNextFrame([] { Morvane::instance->ReloadGame(); });
    Run();
    CHECK(game.UntilReady());
}

TEST_CASE_FIXTURE(InspectedGame, "commands") {
    const std::pair<const char*, const char*> answers[] = {
        {"ECHO a  b", "[Echo] a b\n"},
        {"echo", "[Echo] ...\n"},
        {"whois", "[Echo] Morvane ($"},
        {"call ?", "Callable functions (12)\nKNetCmd_Focus\n"},
        {"call Whois whois", "[Echo] Morvane ($"},
        {"query transform&playlabel", "[Query] (transform&playlabel) 1 Matches ("},
        {"dump transform&playlabel localscale",
         "[Dump] PlayLabel (Transform) {\n  localScale: (1, 1, 1)\n}\n"},
    };
    for (const auto& [line, answer] : answers) {
        const std::string logged = Command(line);
        CAPTURE(logged);
        CHECK(Contains(logged, answer));
    }
    const auto client = KNetClient::Instance();
    CHECK((client->GetCommandFunction("e")->name == "KNetCmd_Close" && !client->GetCommandFunction("xyz")));
    for (const char* idle : {"", "xyz", "focus", "pause", "unpause", "PLAY", "fetch", "mute", "refresh"})
        CHECK_FALSE(Contains(Command(idle), "[E"));
    Morvane::AddDebugLog("line");
    Command("clearu");
    CHECK(DebugLog::lines.empty());

    const auto label = GetComponentInChildRecursive<Label>(InnerScreenHome::instance->transform, "PlayLabel");
    const auto flashes = [&] { return label->PreHiColor || label->HighlightAmount() > 0; };
    // The negative check comes first, while nothing has flashed yet; "Flash" and "flash" do not do
    // the same.
    Command("call Flash");
    CHECK_FALSE(flashes());
    Command("call flash");
    CHECK(flashes());

    Camera::drawPanels = Panel::DrawAll;
    DrawScene(1280, 720);
    Command("screenshot");
    Input shot = desk.Take(TEXTURE).at(0);
    // The length counts the image alone: reading it takes its own four bytes off, and the rest
    // must match exactly.
    const int length = shot.Number<int32_t>();
    CHECK(length == int(shot.bytes.size()));
    const Image picture = Image::Decode(AsBytes(shot.bytes));
    CHECK(picture.width > 100);
    KeepPicture(picture, "console-screenshot");

    Command("stop");
    Engine::Quit(3);
    CHECK(Engine::QuitStatus() == 0);   // that of the first who asked
}

TEST_CASE("without an address there is no inspector") {
    StartedGame game;
    REQUIRE(game.Start());
    CHECK_FALSE(KNetClient::Instance());
    CHECK_FALSE(CreateGoWithMb<KNetClient>("Inspector")->RemoteConnection);
}
