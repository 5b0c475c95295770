#include "engine/core/Cipher.hpp"
#include "net/match/MatchPacket.hpp"
#include "net/match/MatchUpdate.hpp"
#include "net/match/MessageHandler.hpp"

// Reads what any stranger can send to a game or a server. The first byte chooses how deep it gets.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Bytes buffer, written;
    static MatchUpdate update;
    static const MessageHandler handler = [] {
        MessageHandler all;
        all.RegisterMessage<fb::NetMultiJoinRoomResponse>([](const fb::NetMultiJoinRoomResponse& answer) {
            const fb::GameData* game = answer.GameData();
            if (!game || !game->PlayerData()) return;
            for (const fb::PlayerData* player : *game->PlayerData()) {
                if (player->Name()) buffer.assign(player->Name()->begin(), player->Name()->end());
            }
        });
        return all;
    }();
    if (size == 0) return 0;
    // A copy of its own: reading past its end is found, and it lies as a received packet does.
    const Bytes input(data + 1, data + size);
    switch (data[0] % 3) {
    case 0:
        try {
            MatchPacket::IsConnectionRequest(input, 0);
            MatchPacket::Open(input, MatchPacket::INITIAL_KEY, buffer);
        } catch (const CipherError&) {
        }
        break;
    case 1: handler.GetIncomingMessages(input); break;
    case 2:
        if (update.Read(input)) update.Write(written);
        break;
    }
    return 0;
}
