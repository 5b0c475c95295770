#include "devtools/inspector/KNetConnection.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSerializer.hpp"
#include "devtools/inspector/KNetSocket.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KNetConnection, void, Ping, Timeout, Socket, IP, Port, IsInspected, InspectGraph)

Ptr<KNetConnection> KNetConnection::New(const std::string& ip, int port) {
    return Ptr<KNetConnection>::Make(
        KNetConnection{.Socket = KNetSocket::ClientUDP(ip, port), .IP = ip, .Port = port});
}

const std::vector<KNetDirtyChild>& KNetConnection::GetDirtyObjects() {
    if (!InspectGraph) return DirtyObjects;
    DirtyObjects.clear();
    for (const auto& [id, object] : *InspectGraph) {
        // Entries that a list has lost went with the news of its length.
        const size_t count = !object.Value           ? 0
                             : object.Value.IsList() ? size_t(object.Value.Count())
                                                     : SIZE_MAX;
        for (size_t i = 0; i < std::min(count, object.Variables.size()); ++i)
            if (!KNetValue::AreEqual(object.Variables[i].LastValue,
                                     object.Variables[i].GetValue(object.Value)))
                DirtyObjects.push_back({&object, int(i)});
    }
    return DirtyObjects;
}

Bytes KNetConnection::GetDirtyBytes() {
    if (GetDirtyObjects().empty()) return {};
    BinaryWriter writer;
    KNetSerializer serializer;
    writer.Write<uint16_t>(KNetHelper::TruncateSafeU16(std::ssize(DirtyObjects)));
    for (const auto [object, index] : DirtyObjects) {
        const KNetVar& variable = object->Variables[size_t(index)];
        writer.Write<uint16_t>(uint16_t(object->Id));
        writer.Write<uint16_t>(uint16_t(index));
        serializer.Serialize(writer, variable.Info.MetaType, variable.GetValue(object->Value));
    }
    return std::move(writer.bytes);
}

void KNetConnection::SyncVariables() {
    if (InspectGraph) InspectGraph->SyncVariables();
}

void KNetReceiver::HandleConsoleMessage(const Ptr<KNetConnection>& link, ByteView datagram) {
    BinaryReader reader(datagram);
    switch (reader.Read<KNetMessage>()) {
    case KNetMessage::InfoUpdate: return SendClientStats(*link);
    case KNetMessage::ACK: return Acknowledge(*link);
    case KNetMessage::CMD: return HandleConsoleCommand(link, KNetHelper::ReadString32(reader).value_or(""));
    case KNetMessage::Ping:
        link->IsInspected = reader.ReadBool();
        link->Timeout = KNetConnection::TIMEOUT_WAIT;
        return;
    case KNetMessage::InspectUpdate:
        if (const Ptr<KNetGraph> graph = link->InspectGraph) ApplyEdits(*graph, reader);
        return;
    default: return;
    }
}

// Grouped by object; nothing of an object is changed before all of its values are read.
void KNetReceiver::ApplyEdits(KNetGraph& graph, BinaryReader& reader) {
    KNetSerializer serializer;
    for (int objects = reader.Read<uint16_t>(); objects > 0; --objects) {
        KNetObject* object = graph.GetObjectById(reader.Read<uint16_t>());
        std::vector<std::pair<KNetVar*, Value>> edits;
        for (int values = reader.Read<uint16_t>(); values > 0; --values) {
            const int index = reader.Read<uint16_t>();
            Value value;
            if (!serializer.Deserialize(reader, value)) return;
            if (!object || !InBounds(object->Variables, index)) continue;
            edits.emplace_back(&object->Variables[size_t(index)], value).first->Info.ExpectNoStructure(value);
        }
        for (const auto& [variable, value] : edits) {
            if (variable->Info.IsMethod())
                StartIfRoutine(variable->Invoke(object->Value));
            else
                variable->SetValue(object->Value, value);
            OnVariableChanged(*object, *variable);
        }
    }
}
