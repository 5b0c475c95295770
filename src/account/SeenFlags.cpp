/*
 * Holds the seen tips as bits of one 64-bit mask, which is changed locally and sent to the server
 * as a whole.
 */
#include "account/SeenFlags.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/PlayerServiceRecords.hpp"

bool SeenFlags::HasSeen(SeenFlag flags) {
    // With only bit 0 held, asking for bits 0 and 1 compares 1 with 3 and gives false. None is
    // always seen.
    return (uint64_t(currentFlags) & uint64_t(flags)) == uint64_t(flags);
}

void SeenFlags::SetSeenFlag(SeenFlag flags, bool enable, bool sendInUpdateToServer) {
    // Clearing the bits first serves both cases: enabling puts them back, disabling leaves them
    // out.
    const uint64_t others = uint64_t(currentFlags) & ~uint64_t(flags);
    currentFlags = SeenFlag(enable ? others | uint64_t(flags) : others);
    if (sendInUpdateToServer) SendInCurrentFlags();
}

void SeenFlags::SendInCurrentFlags() {
    const auto request = Ptr<UpdateSeenFlagsRequest>::Make();
    // The cast keeps the bits; with bit 63 set the number sent is negative.
    request->seenFlags = int64_t(currentFlags);
    KivApiServer::SendRequest("player/updateSeenFlags", request, {});
}
