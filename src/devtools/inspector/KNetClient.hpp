#pragma once
#include "core/IntMap.hpp"
#include "devtools/inspector/KNetConnection.hpp"
#include "engine/scene/Component.hpp"

struct BinaryWriter;
struct Image;
enum class eLogLevel;

// The game's end of the developers' console. While it is enabled it keeps a link to the machine that the setting
// "console" names, and one to a console on the device itself; without that setting it opens nothing.
class KNetClient : public Component, public KNetReceiver {
public:
    static Ref<KNetClient> Instance();   // none when no scene has one

    // The settings console, consolePort and consoleLocalPort.
    static const std::string& RemoteIP();
    static int RemotePort();
    static int LocalPort();

    Ptr<KNetConnection> RemoteConnection,
        LocalConnection;               // the second is none when both would be one address
    int FrameCount = 0, LastFPS = 0;   // in this second so far, and in the last whole one
    float FrameTimer = 0;

    // What does not fit into a datagram is dropped with a warning, and answers false; no other failure is reported.
    bool SendFun(const KNetConnection& link, KNetMessage kind,
                 const std::function<void(BinaryWriter&)>& write);
    bool SendBytes(const KNetConnection& link, KNetMessage kind, ByteView bytes);
    void SendMessage(const KNetConnection& link, KNetMessage kind) { SendBytes(link, kind, {}); }
    void SendString(const KNetConnection& link, KNetMessage kind, std::string text);   // without the secrets
    void SendLog(const KNetConnection& link, const std::string& text);                 // unless it is empty
    void SendLogToAll(const std::string& text);
    void SendACK(const KNetConnection& link);
    void SendClientStats(const KNetConnection& link) override;

    // Error lines, which reach the consoles as all lines do.
    virtual void Assert(bool condition, const std::string& message);
    virtual void echo(const std::string& message);
    virtual void fatal(const std::string& message);

    virtual KNetValue GetInspectObject();   // of commands that name none
    virtual const TypeList& GetCallableTypes();
    MemberList GetCallableMethods();   // static, without parameters, and marked KNetFun
    const MemberInfo* GetCommandFunction(const std::string& name);   // the first whose name ends so
    void HandleConsoleCommand(const Ptr<KNetConnection>& link, std::string_view line) override;
    void StartIfRoutine(const Value& resultOfCall) override;
    void TakeScreenshot(std::function<void(const Image&)> callback);   // at the end of the frame

    virtual int GetClientId();
    virtual const std::string& GetClientName();   // Morvane ($device/platform)
    virtual std::string GetCompanyName();
    virtual std::string GetGameName();
    virtual std::string GetUserName();
    virtual std::string GetPlatformName();
    static int GetProcessId();
    virtual void GetStatsOutput(std::string& text);

    void Tick(float dt);
    void OnEnabled() override;
    void OnDisabled() override;
    void Update() override;

protected:
    virtual std::vector<std::string> GetSecrets();   // texts that no line may carry to a console
    virtual void OnEngineLog(const std::string& message, const std::string& stackTrace, eLogLevel level);
    void Acknowledge(const KNetConnection& link) override;

private:
    std::array<Ptr<KNetConnection>, 2> Links() const { return {RemoteConnection, LocalConnection}; }
    void TickConnection(const Ptr<KNetConnection>& link, float dt);
    void WriteMessageHeader(BinaryWriter& writer, KNetMessage kind);
    void GetFPSOutput(std::string& text) const;
    static void GetMemoryOutput(std::string& text);

    static inline Ref<KNetClient> InstanceValue;
    StringMap<const MemberInfo*> CmdFunctionLookup;
    int CachedClientId = 0;
    std::string CachedClientName;
    int logHook = 0;
};
