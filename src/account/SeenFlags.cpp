#include "account/SeenFlags.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/PlayerServiceRecords.hpp"

bool SeenFlags::HasSeen(eSeenFlag flags) {
    return (uint64_t(currentFlags) & uint64_t(flags)) == uint64_t(flags);
}

void SeenFlags::SetSeenFlag(eSeenFlag flags, bool enable, bool sendInUpdateToServer) {
    const uint64_t others = uint64_t(currentFlags) & ~uint64_t(flags);
    currentFlags = eSeenFlag(enable ? others | uint64_t(flags) : others);
    if (sendInUpdateToServer) SendInCurrentFlags();
}

void SeenFlags::SendInCurrentFlags() {
    const auto request = Ptr<UpdateSeenFlagsRequest>::Make();
    request->seenFlags = int64_t(currentFlags);
    KivApiServer::SendRequest("player/updateSeenFlags", request, {});
}
