/*
 * Holds sealed match packets and connection requests to known hex strings, then checks what is
 * refused. CountingKey supplies the right key, INITIAL_KEY the wrong one. Open refuses in two ways
 * that callers must tell apart: an empty result for bytes that have not the form of a match
 * packet, and a CipherError for a packet whose seal does not hold.
 */
#include "net/match/MatchPacket.hpp"
#include "engine/core/Cipher.hpp"
#include "tests/match/Hex.hpp"
#include <doctest/doctest.h>

static PacketKey CountingKey() {
    PacketKey key;
    for (size_t i = 0; i < key.size(); ++i) key[i] = uint8_t(i);
    return key;
}

TEST_CASE("match packets keep their form") {
    struct Case {
        uint64_t sequence;
        const char* packet;
    };
    // 256 is the smallest sequence that needs a second byte, so the two cases differ in the length
    // of the number.
    const Case cases[] = {
        {1, "1101fe3590b7d678b38ec9c2919152113b437f019c"},
        {256, "2100019de39a9f89fa56bed850ea34f256d87b960363"},
    };
    Bytes buffer, opened;
    for (const Case& c : cases) {
        const ByteView packet =
            MatchPacket::Seal(ePacketKind::Message, c.sequence, AsBytes("abc"), CountingKey(), buffer);
        CHECK(ToHex(packet) == c.packet);
        const auto back = MatchPacket::Open(packet, CountingKey(), opened);
        REQUIRE(back);
        CHECK(back->kind == ePacketKind::Message);
        CHECK(back->sequence == c.sequence);
        CHECK(AsText(back->payload) == "abc");
    }
}

TEST_CASE("packets of another form are no match packets, damaged ones do not open") {
    Bytes buffer, opened;
    // These must give an empty result; a CipherError here would fail the test as well.
    for (const char* packet : {"", "00", "0000", "21ff", "91ffffffffffffffffff00"}) {
        INFO(std::string(packet));
        CHECK_FALSE(MatchPacket::Open(FromHex(packet), CountingKey(), opened));
    }
    Bytes packet(FromHex("1101fe3590b7d678b38ec9c2919152113b437f019c"));
    for (uint8_t& byte : packet) {
        if (&byte == packet.data()) continue;   // the kind is not under the seal
        // Flips one bit and restores it below, so that exactly one byte is wrong at a time.
        byte ^= 1;
        CHECK_THROWS_AS(MatchPacket::Open(packet, CountingKey(), opened), CipherError);
        byte ^= 1;
    }
    CHECK_THROWS_AS(MatchPacket::Open(packet, MatchPacket::INITIAL_KEY, opened), CipherError);
    CHECK_THROWS_AS(MatchPacket::Open(Bytes(70000, 0x11), CountingKey(), opened), CipherError);
    // One byte over the limit is refused by Seal itself, before anything could be sent.
    CHECK_THROWS_AS(
        MatchPacket::Seal(ePacketKind::Message, 1, Bytes(MatchPacket::MOST_SENT + 1), CountingKey(), buffer),
        CipherError);
}

TEST_CASE("a connection request proves the key until it expires") {
    constexpr uint64_t EXPIRY = 1700000005;
    Bytes request = MatchPacket::ConnectionRequest(EXPIRY, CountingKey());
    REQUIRE(request.size() == 1045);
    CHECK(ToHex(ByteView(request).first(37)) ==
          "00004b4156524f76312e302e3405f153650000000018b84231ade6a6d113615c61af434e27");
    CHECK(ToHex(ByteView(request).last(16)) == "96f83599a75b20ce88a8239829cfd7d5");
    // The second argument is the time at which the request is judged: it still holds in the very
    // second of its expiry, but not one second later.
    CHECK(MatchPacket::IsConnectionRequest(request, EXPIRY, CountingKey()));
    CHECK_FALSE(MatchPacket::IsConnectionRequest(request, EXPIRY + 1, CountingKey()));
    CHECK_FALSE(MatchPacket::IsConnectionRequest(request, EXPIRY, MatchPacket::INITIAL_KEY));
    request[13] ^= 0x80;   // a later expiry
    CHECK_FALSE(MatchPacket::IsConnectionRequest(request, EXPIRY, CountingKey()));
}
