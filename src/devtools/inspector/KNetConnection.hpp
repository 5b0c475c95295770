#pragma once
#include "devtools/inspector/KNetGraph.hpp"

class BinaryReader;
class KNetSocket;

// The first byte of every datagram. Those of the client go on with its id.
enum class KNetMessage : uint8_t {
    None,
    Log,
    InfoUpdate,
    CMD,
    Ping,
    ACK,
    InspectRequest,
    InspectResponse,
    InspectUpdate,
    InspectClear,
    Texture
};

struct KNetDirtyChild {
    const KNetObject* DirtyObject;   // of the link's graph, until that is replaced
    int DirtyChildIndex;
};

// The link to one console.
struct KNetConnection {
    static constexpr float TIMEOUT_WAIT = 4;   // seconds of life that each ping of the console gives

    float Ping = 0;      // seconds until our next one
    float Timeout = 0;   // seconds of life; 0 before the console is heard, and once it has fallen silent
    Ptr<KNetSocket> Socket;
    std::string IP;
    int Port = 0;
    bool IsInspected = false;   // the console wants to hear of changes
    Ptr<KNetGraph> InspectGraph;
    std::vector<KNetDirtyChild> DirtyObjects;

    static Ptr<KNetConnection> New(const std::string& ip, int port);
    bool IsConnected() const { return Timeout > 0; }
    bool IsDirty() const { return !DirtyObjects.empty(); }
    const std::vector<KNetDirtyChild>&
    GetDirtyObjects();       // looks for changes now; objects that are gone have none
    Bytes GetDirtyBytes();   // the same as the content of an InspectUpdate; empty without any
    void SyncVariables();
    std::string ToString() const { return IP + ":" + std::to_string(Port); }
};

// Reads what a console sends, and hands on what only the client can do.
class KNetReceiver {
public:
    virtual ~KNetReceiver() = default;
    // Throws std::runtime_error where the datagram stops making sense. Objects that were edited by then stay so.
    void HandleConsoleMessage(const Ptr<KNetConnection>& link, ByteView datagram);

    virtual void OnVariableChanged(const KNetObject&, const KNetVar&) {}   // after each edit

protected:
    virtual void SendClientStats(const KNetConnection& link) = 0;
    virtual void Acknowledge(const KNetConnection& link) = 0;
    virtual void HandleConsoleCommand(const Ptr<KNetConnection>& link, std::string_view line) = 0;
    virtual void StartIfRoutine(const Value& resultOfCall) = 0;

private:
    void ApplyEdits(KNetGraph& graph, BinaryReader& reader);
};
