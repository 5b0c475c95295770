/*
 * Checks a payload, then walks its tables in order and gives each to the callback registered for
 * its type, skipping types without a callback.
 */
#include "net/match/MessageHandler.hpp"
#include "engine/core/Log.hpp"

void MessageHandler::GetIncomingMessages(ByteView payload) const {
    const fb::NetMessage* message = payload.empty() ? nullptr : ReadNetMessage(payload);
    if (!message || !message->Message()) return;
    try {
        for (const fb::NetMessageTable* entry : *message->Message()) {
            const auto found = callbacks.find(entry->Data_type());
            if (found == callbacks.end() || !found->second || !entry->Data()) continue;
            const auto callback = found->second;   // it may well remove itself
            // The table lies inside the payload, so a callback that needs it later must copy it
            // with Keep.
            callback(entry->Data());
        }
    } catch (...) {
        Log::Exception(std::current_exception(), "A match message was not handled");
    }
}
