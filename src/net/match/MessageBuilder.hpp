#pragma once
#include "engine/core/Bytes.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Ptr.hpp"
#include "net/match/Messages.hpp"

namespace fb = KV::Morvane::fb;

// Makes one message of the match protocol:
//
//     MessageBuilder message;
//     connection.Send(message.Finish(fb::CreateNetMatchConnectionAcceptedDirect(message, "Ember")));
class MessageBuilder : public flatbuffers::FlatBufferBuilder {
public:
    static uint32_t GetMessageVersion() { return 1; }
    static uint64_t GetLocalTimeStamp() { return uint64_t(Clock::UnixSeconds()); }

    template <class Table> ByteView Finish(flatbuffers::Offset<Table> table) {
        return Finish(fb::NetMessageTypeTraits<Table>::enum_value, table.Union());
    }
    // For the types that travel without a table. Receivers skip all others that come without one.
    ByteView Finish(fb::NetMessageType type, flatbuffers::Offset<void> table = 0) {
        const auto entry = fb::CreateNetMessageTable(*this, type, table);
        const auto entries = CreateVector(&entry, 1);
        fb::FinishNetMessageBuffer(
            *this, fb::CreateNetMessage(*this, GetLocalTimeStamp(), GetMessageVersion(), entries));
        return {GetBufferPointer(), GetSize()};
    }
};

// None when the bytes are no such message. What it answers points into them.
inline const fb::NetMessage* ReadNetMessage(ByteView payload) {
    flatbuffers::Verifier verifier(payload.data(), payload.size());
    return fb::VerifyNetMessageBuffer(verifier) ? fb::GetNetMessage(payload.data()) : nullptr;
}

// A table that stays: it holds a copy of the message in which it came.
template <class Table> Ptr<const Table> Keep(const Table& table, ByteView payload) {
    const auto copy = std::make_shared<const Bytes>(payload.begin(), payload.end());
    const auto place = reinterpret_cast<const uint8_t*>(&table) - payload.data();
    return std::shared_ptr<const Table>(copy, reinterpret_cast<const Table*>(copy->data() + place));
}
