#pragma once
#include "engine/core/Bytes.hpp"
#include <array>
#include <optional>

using PacketKey = std::array<uint8_t, 32>;

enum class ePacketKind : uint8_t { Message = 1, Snapshot = 2 };

// How packets travel between games and match servers: sealed, after a head that tells the kind and the sender's
// sequence. No two packets under one key may have the same sequence.
struct MatchPacket {
    static constexpr std::string_view VERSION = "KAVROv1.0.4";          // of the protocol
    static constexpr size_t MOST_SENT = 65520, MOST_RECEIVED = 65536;   // bytes of payload
    static const PacketKey INITIAL_KEY;   // until both sides know the player's own keys

    // Both write to `buffer`, whose memory serves again, and throw CipherError for what cannot be sealed or opened.
    static ByteView Seal(ePacketKind kind, uint64_t sequence, ByteView payload, const PacketKey& key,
                         Bytes& buffer);
    struct Opened {
        ePacketKind kind;
        uint64_t sequence;
        ByteView payload;   // never empty
    };
    // None for what is not of this form.
    static std::optional<Opened> Open(ByteView packet, const PacketKey& key, Bytes& buffer);

    // The first packet of every visit. It has a form of its own, and proves that the game holds the initial key.
    static Bytes ConnectionRequest(uint64_t expiry, const PacketKey& key = INITIAL_KEY);   // unix seconds
    static bool LooksLikeConnectionRequest(ByteView packet) { return !packet.empty() && packet[0] == 0; }
    static bool IsConnectionRequest(ByteView packet, uint64_t now, const PacketKey& key = INITIAL_KEY);
};
