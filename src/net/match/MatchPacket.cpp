/*
 * Seals payloads into packets and opens them again. Seal writes one byte with the kind and the
 * size of the sequence, the sequence itself in as few bytes as it needs, then the sealed payload;
 * Open takes these apart in the same order. The nonce comes from the sequence alone, so the head
 * has to be read before the rest can be opened. A connection request begins with a zero byte,
 * which Seal never writes, and its filler is sealed under the zero nonce.
 */
#include "net/match/MatchPacket.hpp"
#include "engine/core/Cipher.hpp"
#include <algorithm>

static_assert(sizeof(INITIAL_PACKET_KEY) == sizeof(PacketKey) + 1, "The initial packet key has 32 characters");

const PacketKey MatchPacket::INITIAL_KEY = [] {
    PacketKey key;
    std::copy_n(INITIAL_PACKET_KEY, key.size(), key.begin());
    return key;
}();

using Nonce = std::array<uint8_t, Cipher::SEAL_NONCE>;

constexpr size_t EXPIRY_SIZE = 8, FILLER_SIZE = 1008;
// 2 + 11 + 8 = 21 bytes stand before the sealed filler.
constexpr size_t REQUEST_HEAD = 2 + MatchPacket::VERSION.size() + EXPIRY_SIZE;
constexpr size_t REQUEST_SIZE = REQUEST_HEAD + FILLER_SIZE + Cipher::SEAL_TAG;

static void PutLittleEndian(uint64_t value, std::span<uint8_t> out) {
    for (uint8_t& byte : out) {
        byte = uint8_t(value);
        value >>= 8;
    }
}

static uint64_t LittleEndian(ByteView bytes) {
    uint64_t value = 0;
    // From the highest byte down: the bytes 2C 01 give 1, then 1 * 256 + 44 = 300. No bytes give
    // 0.
    for (size_t i = std::min<size_t>(bytes.size(), 8); i-- > 0;) value = value << 8 | bytes[i];
    return value;
}

static Nonce NonceOf(uint64_t sequence) {
    Nonce nonce{};
    PutLittleEndian(sequence, std::span(nonce).subspan(4));
    return nonce;
}

ByteView MatchPacket::Seal(ePacketKind kind, uint64_t sequence, ByteView payload, const PacketKey& key, Bytes& buffer) {
    if (payload.size() > MOST_SENT) throw CipherError("A payload of " + std::to_string(payload.size()) + " bytes");
    // Zero still takes one byte. Sequence 300 takes two, so a Snapshot with it begins with 2 << 4
    // | 2 = 34.
    size_t sequenceSize = 1;
    while (sequenceSize < 8 && sequence >> (8 * sequenceSize)) ++sequenceSize;
    const size_t head = 1 + sequenceSize;
    buffer.resize(head + payload.size() + Cipher::SEAL_TAG);
    buffer[0] = uint8_t(sequenceSize << 4 | size_t(kind));
    PutLittleEndian(sequence, std::span(buffer).subspan(1, sequenceSize));
    Cipher::Seal(payload, {}, NonceOf(sequence), key, std::span(buffer).subspan(head));
    return buffer;
}

std::optional<MatchPacket::Opened> MatchPacket::Open(ByteView packet, const PacketKey& key, Bytes& buffer) {
    if (packet.empty() || packet[0] == 0) return {};
    const size_t sequenceSize = packet[0] >> 4;
    if (sequenceSize > 8 || packet.size() < 1 + sequenceSize) return {};
    const uint64_t sequence = LittleEndian(packet.subspan(1, sequenceSize));
    const ByteView sealed = packet.subspan(1 + sequenceSize);
    if (sealed.size() > MOST_RECEIVED + Cipher::SEAL_TAG)
        throw CipherError("A packet of " + std::to_string(sealed.size()) + " bytes");
    buffer.resize(sealed.size());
    const size_t size = Cipher::Open(sealed, {}, NonceOf(sequence), key, buffer);
    // An empty payload counts as none, which keeps Opened::payload from ever being empty.
    if (size == 0) return {};
    return Opened{ePacketKind(packet[0] & 15), sequence, ByteView(buffer).first(size)};
}

Bytes MatchPacket::ConnectionRequest(uint64_t expiry, const PacketKey& key) {
    Bytes request(REQUEST_SIZE);
    std::copy(VERSION.begin(), VERSION.end(), request.begin() + 2);
    PutLittleEndian(expiry, std::span(request).subspan(REQUEST_HEAD - EXPIRY_SIZE, EXPIRY_SIZE));
    const std::array<uint8_t, FILLER_SIZE> filler{};
    // Version and expiry travel in the open but are sealed along with the filler: a request whose
    // expiry was changed no longer opens.
    const ByteView also = ByteView(request).subspan(2, REQUEST_HEAD - 2);
    Cipher::Seal(filler, also, Nonce{}, key, std::span(request).subspan(REQUEST_HEAD));
    return request;
}

bool MatchPacket::IsConnectionRequest(ByteView packet, uint64_t now, const PacketKey& key) {
    if (packet.size() != REQUEST_SIZE || packet[0] != 0) return false;
    if (AsText(packet.subspan(2, VERSION.size())) != VERSION) return false;
    if (LittleEndian(packet.subspan(REQUEST_HEAD - EXPIRY_SIZE, EXPIRY_SIZE)) < now) return false;
    try {
        // The opened filler is thrown away; that Cipher::Open does not throw is the whole answer.
        std::array<uint8_t, FILLER_SIZE + Cipher::SEAL_TAG> filler;
        Cipher::Open(packet.subspan(REQUEST_HEAD), packet.subspan(2, REQUEST_HEAD - 2), Nonce{}, key, filler);
        return true;
    } catch (const CipherError&) {
        return false;
    }
}
