#pragma once
#include "net/match/MessageBuilder.hpp"
#include <functional>
#include <unordered_map>

// Hands the tables of received messages to whoever registered for their type.
class MessageHandler {
public:
    // The first registration of a type stays until it is removed. Without a callback it only keeps others out.
    template <class Table> void RegisterMessage(std::function<void(const Table&)> callback) {
        const fb::NetMessageType type = fb::NetMessageTypeTraits<Table>::enum_value;
        std::function<void(const void*)> untyped;
        if (callback)
            untyped = [callback = std::move(callback)](const void* table) { callback(*static_cast<const Table*>(table)); };
        callbacks.try_emplace(type, std::move(untyped));
    }
    template <class Table, class Owner> void RegisterMessage(Owner* owner, void (Owner::*operation)(const Table&)) {
        RegisterMessage<Table>([owner, operation](const Table& table) { (owner->*operation)(table); });
    }
    void UnRegisterMessage(fb::NetMessageType type) { callbacks.erase(type); }

    // In their order. An error ends the rest of this payload, and so do bytes that are no message.
    void GetIncomingMessages(ByteView payload) const;

private:
    std::unordered_map<fb::NetMessageType, std::function<void(const void*)>> callbacks;
};
