#pragma once
#include "engine/core/Ptr.hpp"
#include <string>
#include <vector>

class KNetClient;
struct Image;
struct KNetConnection;

struct KNetCmdContext {
    Ptr<KNetConnection> Sender;
    std::vector<std::string> Args;   // the words behind the command
};

// What a console may type. A command is found by the end of its name, the first of the KV_MEMBERS line that fits:
// "set" runs Reset. SEARCH chooses objects by class and name, GREP their members; "*" stands for all.
struct KNetCommands final {
    KNetCommands() = delete;
    static Ref<KNetClient> Client();

    static void
    KNetCmd_Screenshot(const KNetCmdContext& context);   // 640 x 480, or as much of it as fits a datagram
    static void KNetCmd_Quit();
    static void KNetCmd_Close() { KNetCmd_Quit(); }
    static void KNetCmd_Stop() { KNetCmd_Quit(); }
    static void KNetCmd_Clsu();   // empties the game's debug log
    static void KNetCmd_Clearu() { KNetCmd_Clsu(); }
    static void KNetCmd_Reset();   // loads the game again
    static void KNetCmd_Whois();
    static void KNetCmd_Echo(const KNetCmdContext& context);      // WORD ...
    static void KNetCmd_Dump(const KNetCmdContext& context);      // [SEARCH [GREP]]
    static void KNetCmd_Query(const KNetCmdContext& context);     // [SEARCH]
    static void KNetCmd_Inspect(const KNetCmdContext& context);   // [SEARCH [GREP]]
    static void
    KNetCmd_Call(const KNetCmdContext& context);   // ?, or NAME ...: whole with a capital, else a part

    // Consoles send these to any program; a running game has nothing to do for them.
    static void KNetCmd_Focus() {}
    static void KNetCmd_Pause() {}
    static void KNetCmd_Unpause() {}
    static void KNetCmd_Play() {}
    static void KNetCmd_Fetch(const KNetCmdContext&) {}
    static void KNetCmd_Mute() {}
    static void KNetCmd_Refresh() {}

    // For "call": they flash the label of the Play button, once and three times.
    static void FlashTest1();
    static void FlashTest3();

    static Image Resize(const Image& picture, int width, int height);   // each pixel is the nearest one
};
