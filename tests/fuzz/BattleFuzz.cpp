#include "engine/core/Random.hpp"
#include "tests/battle/Battle.hpp"

constexpr size_t STEP_BYTES = 8, CHANGES = 2;

// Of a match with riders, other forms, shots and spells, from its first moment to its end.
static std::vector<MatchUpdate> RecordSnapshots() {
    std::vector<MatchUpdate> snapshots;
    Match match(MatchOf({17, 23, 5, 41, 14}, 1));
    for (int step = 0; !match.result; ++step) {
        match.Step();
        if (step % 12 == 0 || match.result) Describe(match, 0, true, snapshots.emplace_back());
    }
    return snapshots;
}

// Random bytes would hardly ever get past the reader, so the input plays real snapshots in any order and spoils them. A
// step is: which one, how far its number is from the last, and twice a place with the byte that goes there.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Battle* const battle = new Battle;   // stays to the end, when the engine may be gone before it
    static const std::vector<MatchUpdate> snapshots = RecordSnapshots();
    Random::shared.Seed(1);
    battle->Begin(int(size % 2));
    uint64_t packetId = battle->update.packetId;
    for (; size >= STEP_BYTES; data += STEP_BYTES, size -= STEP_BYTES) {
        MatchUpdate snapshot = snapshots[data[0] * (snapshots.size() - 1) / 255];
        snapshot.packetId = packetId = packetId + data[1] % 32 - 4;
        Bytes& packet = battle->packet;
        snapshot.Write(packet);
        for (size_t i = 0; i < CHANGES; ++i) {
            const uint8_t* change = data + 2 + 3 * i;
            packet[size_t(change[0] << 8 | change[1]) % packet.size()] = change[2];
        }
        battle->game->OnNetPacket(packet);
        battle->Play(FRAMES_A_SNAPSHOT);
    }
    battle->game->Cleanup();
    battle->Run(1);
    return 0;
}
