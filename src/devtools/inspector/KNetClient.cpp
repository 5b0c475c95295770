/*
 * Links the game to developers' consoles over datagrams: it sends log lines, pings, statistics and
 * changes of the inspected object, and runs the commands that come back. OnEnabled opens the links
 * and hooks the log, Tick drives each link once a frame, and OnDisabled undoes both. Outgoing
 * messages are all built in SendFun, which writes the header and checks the size; texts pass
 * through SendString first, where secrets are blotted out. Incoming commands are looked up by name
 * among the members of KNetCommands and invoked through reflection.
 */
#include "devtools/inspector/KNetClient.hpp"
#include "core/KivGameSettings.hpp"
#include "core/KivLogger.hpp"
#include "core/StringExtensions.hpp"
#include "devtools/inspector/KNetCommands.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSocket.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Scene.hpp"
#include <climits>

KV_RECORD(KNetClient, Component, FrameCount, LastFPS, FrameTimer, RemoteConnection, LocalConnection,
          CachedClientId, CachedClientName)

constexpr float PING_SECONDS = 1;
constexpr std::string_view COMMAND_PREFIX = "KNetCmd_";

Ref<KNetClient> KNetClient::Instance() {
    // The search asks further roots only while nothing is found; after that the loops run through
    // without effect and the kept value is returned.
    for (const auto& scene : Scene::All())
        for (const SceneObject* root : scene->Roots())
            if (!InstanceValue) InstanceValue = root->GetComponentInChildren<KNetClient>();
    return InstanceValue;
}

const std::string& KNetClient::RemoteIP() { return Settings::Get("console"); }
int KNetClient::RemotePort() { return SafeParseInt(Settings::Get("consolePort", "666")); }
int KNetClient::LocalPort() { return SafeParseInt(Settings::Get("consoleLocalPort", "665")); }

void KNetClient::OnEnabled() {
    // Links of an earlier time are dropped first, so that none remains if the setting is now
    // empty. In that case the log is not hooked either.
    RemoteConnection = LocalConnection = nullptr;
    if (RemoteIP().empty()) return;
    RemoteConnection = KNetConnection::New(RemoteIP(), RemotePort());
    // When the console's address is this machine's own, the remote link already leads there, and a
    // second one would carry every log line twice.
    if (const std::string own = KNetHelper::GetMachineIP(); own != RemoteIP())
        LocalConnection = KNetConnection::New(own, LocalPort());
    for (const auto& link : Links())
        if (link && !link->Socket->LastError.empty())
            KivLogger::LogWarning("No link to the console at {0}: {1}", *link, link->Socket->LastError);
    // Lines of other threads wait in the log's own queue until the next frame.
    logHook = Log::AddMainThreadHook(
        [self = Ref(this)](eLogLevel level, const std::string& text, const std::string& stack) {
            // The hook holds a Ref, and lines are passed on only while it still leads to a client.
            if (self) self->OnEngineLog(text, stack, level);
        });
}

void KNetClient::OnDisabled() {
    for (const auto& link : {LocalConnection, RemoteConnection}) {
        if (!link || !link->Socket) continue;
        // Must go out before the socket closes; it is the last message on this link.
        SendMessage(*link, KNetMessage::InspectClear);
        link->Socket->Close();
    }
    Log::RemoveHook(logHook);
}

void KNetClient::Update() { Tick(Clock::unscaledDt); }

void KNetClient::Tick(float dt) {
    ++FrameCount;
    if ((FrameTimer += dt) > 1) {
        // One second is taken off instead of starting from zero, so the excess counts for the next
        // one: 1.01 leaves 0.01.
        FrameTimer -= 1;
        LastFPS = std::exchange(FrameCount, 0);
    }
    for (const auto& link : Links())
        if (link && link->Socket) TickConnection(link, dt);
}

void KNetClient::TickConnection(const Ptr<KNetConnection>& link, float dt) {
    // Counts down and sends a ping about once a second, whether or not the link is connected.
    if ((link->Ping -= dt) < 0) {
        link->Ping = PING_SECONDS;
        SendMessage(*link, KNetMessage::Ping);
    }
    // Time runs out only on a connected link. Inspection ends together with the connection, so the
    // step below asks for no changes of this link any more.
    if (link->IsConnected() && (link->Timeout -= dt) <= 0) {
        link->Timeout = 0;
        link->IsInspected = false;
        link->Socket->Close();
        Log::Error("NOT INSPECTING ANYMORE");
    }
    // Changes are gathered only for a link that is connected and inspects something; the empty
    // bytes otherwise skip the sending.
    if (const Bytes changes = link->IsConnected() && link->IsInspected ? link->GetDirtyBytes() : Bytes();
        !changes.empty()) {
        SendBytes(*link, KNetMessage::InspectUpdate, changes);
        link->SyncVariables();   // before the console's message: what that changes is news in the next frame
    }
    if (const ByteView datagram = link->Socket->TickUDP(); !datagram.empty())
        HandleConsoleMessage(link, datagram);
}

void KNetClient::WriteMessageHeader(BinaryWriter& writer, KNetMessage kind) {
    // The kind and then the client id open each message, and what the caller writes follows them.
    writer.Write<KNetMessage>(kind);
    writer.Write<int32_t>(GetClientId());
}

bool KNetClient::SendFun(const KNetConnection& link, KNetMessage kind,
                         const std::function<void(BinaryWriter&)>& write) {
    BinaryWriter writer;
    WriteMessageHeader(writer, kind);
    // The writer already holds the header, so the callback adds only the content. The size is
    // known only afterwards, which is why the check comes last. A link without a socket still
    // answers true, since the answer speaks of size alone.
    write(writer);
    const bool fits = writer.bytes.size() <= KNetSocket::LARGEST_DATAGRAM;
    if (!fits)
        KivLogger::LogWarning(
            "A message of kind {0} to the console is dropped: its {1} bytes fit no datagram", int(kind),
            writer.bytes.size());
    else if (link.Socket)
        link.Socket->Send(writer.bytes);
    return fits;
}

bool KNetClient::SendBytes(const KNetConnection& link, KNetMessage kind, ByteView bytes) {
    return SendFun(link, kind, [&](BinaryWriter& writer) { writer.WriteBytes(bytes); });
}

void KNetClient::SendString(const KNetConnection& link, KNetMessage kind, std::string text) {
    constexpr size_t HEAD = 7;   // kind, client id and length
    // Secrets go before the text is cut. The other way round, a cut through the middle of a secret
    // would leave its first half in the text, where it no longer matches. The cut leaves room for
    // the head: a limit of 1000 bytes would leave 993 for the text.
    for (const std::string& secret : GetSecrets()) text = Replaced(std::move(text), secret, "***");
    // The end of a long list goes: that of a query begins with the largest objects.
    text.resize(std::min(text.size(), KNetSocket::LARGEST_DATAGRAM - HEAD));
    SendFun(link, kind, [&](BinaryWriter& writer) { KNetHelper::WriteString16(writer, text); });
}

void KNetClient::SendLog(const KNetConnection& link, const std::string& text) {
    if (!text.empty()) SendString(link, KNetMessage::Log, text);
}

void KNetClient::SendLogToAll(const std::string& text) {
    for (const auto& link : Links())
        if (link) SendLog(*link, text);
}

void KNetClient::SendACK(const KNetConnection& link) {
    SendFun(link, KNetMessage::ACK, [&](BinaryWriter& writer) {
        // The reader has to take the fields in this order: client, game and company name, each
        // with its length, then the process id.
        for (const std::string& text : {GetClientName(), GetGameName(), GetCompanyName()})
            KNetHelper::WriteString16(writer, text);
        writer.Write<int32_t>(GetProcessId());
    });
}

void KNetClient::Acknowledge(const KNetConnection& link) {
    SendACK(link);
    // The echo is an error line, so through the log hook it reaches the consoles as well.
    echo("Client: " + GetClientName() + " Acknowledged: " + link.IP);
}

void KNetClient::SendClientStats(const KNetConnection& link) {
    std::string text;
    GetStatsOutput(text);
    if (!text.empty()) SendString(link, KNetMessage::InfoUpdate, text);
}

std::vector<std::string> KNetClient::GetSecrets() {
    // SendString replaces each of these texts with stars. A derived client extends the list and
    // should keep what this one returns.
    const CipherSettings& cipher = CipherSettings::OF_THIS_BUILD;
    return {std::string(cipher.phrase), std::string(cipher.salt), std::string(cipher.vector),
            KivGameSettings::Android_DefaultKeystorePassword(),
            KivGameSettings::Android_DefaultKeyAliasPassword()};
}

void KNetClient::OnEngineLog(const std::string& message, const std::string& stackTrace, eLogLevel level) {
    // A leading # keeps a line away from the consoles.
    if (message.empty() || message.starts_with('#')) return;
    if (level == eLogLevel::Info) return SendLogToAll(message);
    const std::string kind = Formatted("[{0}] ", level == eLogLevel::Assertion ? "Assert" : NameOf(level));
    // Lines that already begin with a bracket keep their own mark: "[Echo] hi" stays as it is,
    // while a failed assertion "x" becomes "[Assert] x". The stack follows on the next line; plain
    // information above goes without it.
    SendLogToAll((message.starts_with('[') ? "" : kind) + message + "\n" + stackTrace);
}

void KNetClient::Assert(bool condition, const std::string& message) {
    if (!condition) Log::Error("[Assert] " + message);
}

void KNetClient::echo(const std::string& message) { Log::Error("[Echo] " + message); }
void KNetClient::fatal(const std::string& message) { Log::Error("[Fatal] " + message); }

KNetValue KNetClient::GetInspectObject() { return KNetValue::Of(Ref(this)); }
const TypeList& KNetClient::GetCallableTypes() { return KNetTypeCache::GetRuntimeTypes(); }

MemberList KNetClient::GetCallableMethods() {
    const auto isCallable = [](const MemberInfo* m) {
        return m->invoke && m->parameters.empty() && KNetHelper::IsNetFun(*m);
    };
    MemberList methods;
    // Only what a type declares itself is taken, so an inherited method is not listed again for
    // each derived type. Types without a description are skipped.
    for (const TypeInfo* type : GetCallableTypes())
        if (type->describe)
            AddRange(methods, GetTypeMembers(*type, KivBindingFlags::StaticAnyDeclaredOnly), isCallable);
    return methods;
}

const MemberInfo* KNetClient::GetCommandFunction(const std::string& name) {
    // Each name is searched for once. A miss is remembered too, as null, so a wrong name costs no
    // second search.
    const auto [entry, isNew] = CmdFunctionLookup.try_emplace(name);
    if (isNew) {
        entry->second = FindElement(CachedGetMembers(TypeOf<KNetCommands>()), [&](const MemberInfo* m) {
            // The end of the name is enough, in upper or lower case: KNetCmd_Abc is found by "abc"
            // and also by "bc". Among several the first member wins, so a short name depends on
            // their order.
            return m->name.starts_with(COMMAND_PREFIX) && UpperCase(m->name).ends_with(UpperCase(name));
        });
    }
    return entry->second;
}

void KNetClient::HandleConsoleCommand(const Ptr<KNetConnection>& link, std::string_view line) {
    KNetCmdContext context{link};
    for (const std::string_view word : SplitAt(Trimmed(line), ' ')) context.Args.emplace_back(Trimmed(word));
    if (context.Args.empty()) return;
    // Takes the name out of the list, so the command finds only its own arguments in the context.
    // A name that matches nothing is passed over in silence.
    const std::string name = Dequeue(context.Args);
    const MemberInfo* command = GetCommandFunction(name);
    if (!command) return;
    const Value argument = Value::Of(context);
    const auto& parameters = command->parameters;
    // A command takes either nothing or the context alone. The span's length is the number of
    // parameters, so the same call passes no argument or one.
    if (parameters.empty() || (parameters.size() == 1 && &parameters[0].type() == argument.Type()))
        command->invoke(nullptr, {&argument, parameters.size()});
    else
        Log::Error("Invalid command function signature: " + name);
}

void KNetClient::StartIfRoutine(const Value& resultOfCall) {
    // Results of other types are left alone here.
    if (const Routine* routine = resultOfCall.GetIf<Routine>()) StartRoutine(*routine);
}

// Takes the callback by value, because the routine goes on after the caller has returned and a
// reference could then lead nowhere.
static Routine ScreenshotCR(std::function<void(const Image&)> callback) {
    co_yield EndOfFrame{};
    callback(Screen::Capture());
}

void KNetClient::TakeScreenshot(std::function<void(const Image&)> callback) {
    StartRoutine(ScreenshotCR(std::move(callback)));
}

int KNetClient::GetClientId() {
    // Zero stands for not yet calculated. The id comes from the client's name, so it is the same
    // in each run as long as game, device and platform names are.
    return CachedClientId != 0 ? CachedClientId : CachedClientId = KNetHelper::StringHash(GetClientName());
}

const std::string& KNetClient::GetClientName() {
    if (CachedClientName.empty())
        CachedClientName = Formatted("{0} (${1}/{2})", GetGameName(), GetUserName(), GetPlatformName());
    return CachedClientName;
}

std::string KNetClient::GetCompanyName() { return "Kivell"; }
std::string KNetClient::GetGameName() { return KivGameSettings::Instance().GameName; }
int KNetClient::GetProcessId() { return getpid(); }

std::string KNetClient::GetUserName() {
    // The user's name is that of the host. The extra byte stays zero, so the text ends even if a
    // long name fills the rest.
    char name[HOST_NAME_MAX + 1] = {};
    gethostname(name, HOST_NAME_MAX);
    return name;
}

std::string KNetClient::GetPlatformName() {
    if (Device::System() == eSystem::Desktop) return "Linux";
    return (Device::System() == eSystem::Android ? "Android:" : "IPhone:") + Device::Model();
}

void KNetClient::GetStatsOutput(std::string& text) {
    GetFPSOutput(text);
    GetMemoryOutput(text);
}

void KNetClient::GetFPSOutput(std::string& text) const { text += Formatted("{0} {1}\n\n", "FPS:", LastFPS); }

void KNetClient::GetMemoryOutput(std::string& text) {
    const auto row = [&](const char* label, const std::string& size) {
        // Both columns are filled up to 24 characters on the right, so the sizes stand below each
        // other.
        text += Formatted("{0,-24} {1,-24}\n", label, size);
    };
    const KivUtils::MemoryUse use = KivUtils::GetMemoryUse();
    row("MEMORY", "SIZE");
    row("Total allocated", KNetHelper::GetSizeText(use.allocated));
    row("Total reserved", KNetHelper::GetSizeText(use.reserved));
    row("Heap used", KNetHelper::GetSizeText(use.heapUsed));
    row("Heap size", KNetHelper::GetSizeText(use.heapSize));
}
