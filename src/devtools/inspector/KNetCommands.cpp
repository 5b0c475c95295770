#include "devtools/inspector/KNetCommands.hpp"
#include "app/Morvane.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "devtools/inspector/KNetClient.hpp"
#include "devtools/inspector/KNetDumper.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSocket.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Image.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/ui/Label.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "ui/WidgetEffects.hpp"

#define FUNCTION(name, ...) Method(#name, &KNetCommands::name __VA_OPT__(, ) __VA_ARGS__)

KV_RECORD(KNetCmdContext, void, Sender, Args)
KV_RECORD(KNetCommands, void)
KV_MEMBERS(KNetCommands, FUNCTION(KNetCmd_Screenshot), FUNCTION(KNetCmd_Focus, KNetFun()),
           FUNCTION(KNetCmd_Quit, KNetFun()), FUNCTION(KNetCmd_Close, KNetFun()),
           FUNCTION(KNetCmd_Stop, KNetFun()), FUNCTION(KNetCmd_Clsu, KNetFun()), FUNCTION(KNetCmd_Clearu),
           FUNCTION(KNetCmd_Pause, KNetFun()), FUNCTION(KNetCmd_Unpause, KNetFun()),
           FUNCTION(KNetCmd_Play, KNetFun()), FUNCTION(KNetCmd_Reset, KNetFun()),
           FUNCTION(KNetCmd_Fetch, KNetFun()), FUNCTION(KNetCmd_Echo), FUNCTION(KNetCmd_Dump),
           FUNCTION(KNetCmd_Whois, KNetFun()), FUNCTION(KNetCmd_Query), FUNCTION(KNetCmd_Inspect),
           FUNCTION(KNetCmd_Call), FUNCTION(KNetCmd_Mute), FUNCTION(KNetCmd_Refresh),
           FUNCTION(FlashTest1, KNetFun()), FUNCTION(FlashTest3, KNetFun()))

constexpr int SHOT_WIDTH = 640, SHOT_HEIGHT = 480;
constexpr size_t SHOT_ROOM = KNetSocket::LARGEST_DATAGRAM - 9;   // behind kind, client id and length
constexpr float FLASH_SECONDS = 0.1f;

// Empty for "*" and for one that was not given.
static std::string Argument(const KNetCmdContext& context, int index, bool withQuotes = false) {
    std::string word = ValueOrDefault(context.Args, index);
    if (!withQuotes) std::erase(word, '"');
    return word == "*" ? "" : word;
}

Ref<KNetClient> KNetCommands::Client() { return KNetClient::Instance(); }

Image KNetCommands::Resize(const Image& picture, int width, int height) {
    Image resized(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            std::memcpy(resized.At(x, y),
                        picture.At((2 * x + 1) * picture.width / (2 * width),
                                   (2 * y + 1) * picture.height / (2 * height)),
                        4);
    return resized;
}

static Bytes PngThatFits(const Image& screen) {
    for (double share = 1;;) {
        const int width = int(SHOT_WIDTH * share), height = int(SHOT_HEIGHT * share);
        Bytes png = KNetCommands::Resize(screen, width, height).ToPng();
        if (png.size() <= SHOT_ROOM) {
            if (share < 1)
                Log::Info(
                    Formatted("The screenshot is shrunk to {0} x {1} to fit a datagram", width, height));
            return png;
        }
        share *= 0.95 * std::sqrt(double(SHOT_ROOM) / double(png.size()));
    }
}

void KNetCommands::KNetCmd_Screenshot(const KNetCmdContext& context) {
    Client()->TakeScreenshot([sender = context.Sender](const Image& screen) {
        if (!screen) return Log::Warning("No screenshot: nothing has been drawn yet");
        const Bytes png = PngThatFits(screen);
        Client()->SendFun(*sender, KNetMessage::Texture, [&](BinaryWriter& writer) {
            writer.Write<int32_t>(int(png.size()));
            writer.WriteBytes(png);
        });
    });
}

void KNetCommands::KNetCmd_Quit() { Engine::Quit(); }
void KNetCommands::KNetCmd_Clsu() { Morvane::ResetLog(); }
void KNetCommands::KNetCmd_Reset() { KNetHelper::HardReset(Client()->object); }

void KNetHelper::HardReset(const Ref<SceneObject>& object) {
    if (!object) return;
    Ref(object)->DestroyNow();
    Morvane::instance ? Morvane::instance->ReloadGame() : SceneLoader::ReloadActive();
}

void KNetCommands::KNetCmd_Whois() {
    if (!Client()->GetClientName().empty()) Client()->echo(Client()->GetClientName());
}

void KNetCommands::KNetCmd_Echo(const KNetCmdContext& context) {
    Client()->echo(context.Args.empty() ? "..." : JoinString(context.Args, " "));
}

void KNetCommands::KNetCmd_Dump(const KNetCmdContext& context) {
    const auto send = [&](const KNetValue& target) {
        if (target) Client()->SendLog(*context.Sender, KNetDumper::Dump(target, Argument(context, 1)));
    };
    if (context.Args.empty()) return send(Client()->GetInspectObject());
    for (const Ref<Object>& object : KNetHelper::Grep(Argument(context, 0))) send(KNetValue::Of(object));
}

void KNetCommands::KNetCmd_Query(const KNetCmdContext& context) {
    Client()->SendLog(*context.Sender, KNetHelper::Query(Argument(context, 0, true)));
}

void KNetCommands::KNetCmd_Inspect(const KNetCmdContext& context) {
    const KNetValue target = context.Args.empty() ? Client()->GetInspectObject()
                                                  : KNetValue::Of(KNetHelper::Grep(Argument(context, 0)));
    const Ptr<KNetGraph> graph = target ? KNetHelper::Inspect(target, Argument(context, 1)) : nullptr;
    if (!graph) return;
    // The console's ids must stay those of the graph that it has: one that is dropped on the way is not taken over.
    if (!Client()->SendBytes(*context.Sender, KNetMessage::InspectResponse, graph->Buffer)) return;
    context.Sender->DirtyObjects.clear();
    context.Sender->InspectGraph = graph;
}

void KNetCommands::KNetCmd_Call(const KNetCmdContext& context) {
    const Ref<KNetClient> client = Client();
    const MemberList functions = client->GetCallableMethods();
    if (context.Args.empty() || context.Args[0] == "?") {
        return client->echo(functions.empty() ? "No [NetFun]ctions available to call!"
                                              : Formatted("Callable functions ({0})\n{1}\n", functions.size(),
                                                          JoinString(functions, "\n", &MemberInfo::name)));
    }
    MemberList chosen;
    for (const std::string& word : context.Args) {
        const bool isWhole = std::isupper(uint8_t(word[0]));
        AddRange(chosen, functions, [&](const MemberInfo* f) {
            return isWhole ? f->name == word : KNetHelper::Contains(f->name, word);
        });
    }
    KNetClient& caller = *client;   // its memory outlasts a reset, until the end of the frame
    for (const MemberInfo* function : chosen) {
        try {
            caller.StartIfRoutine(Invoke(*function, nullptr));
        } catch (const std::exception& error) {
            caller.fatal(Formatted("Error calling method {0}: {1}", function->name, error.what()));
        }
    }
}

void KNetCommands::FlashTest1() {
    WidgetEffects::HighlightClick(
        Ref<Widget>(GetComponentInChildRecursive<Label>(InnerScreenHome::instance->transform, "PlayLabel")));
}

static Routine FlashCR(int times) {
    for (int i = 0; i < times; ++i) {
        KNetCommands::FlashTest1();
        co_yield RealSeconds{FLASH_SECONDS};
    }
}

void KNetCommands::FlashTest3() { Morvane::instance->StartRoutine(FlashCR(3)); }
