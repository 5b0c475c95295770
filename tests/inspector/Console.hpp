/*
 * Plays the developers' end of the wire over UDP on the loopback address. Receive empties the
 * socket, strips the kind byte and the four-byte client id from each datagram and files the rest
 * by kind; Take hands a kind over as Inputs, whose reading methods consume the bytes from the
 * front. Send goes to whoever sent last, so it needs a Receive first, or a game address set by
 * hand. Numbers travel in the machine's own byte order.
 */
#pragma once
#include <arpa/inet.h>
#include <cstring>
#include <stdexcept>
#include <string>
#include <unistd.h>
#include <utility>
#include <vector>

// The developers' side, written from the formats alone: it shares no code with the game's.
namespace console {

enum Kind { LOG = 1, INFO, COMMAND, PING, ACK, RESPONSE = 7, UPDATE, CLEAR, TEXTURE };

template <class T> std::string Raw(T value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }
inline std::string U16(size_t number) { return Raw(uint16_t(number)); }
// The count is one more than the bytes, so 0 stays free for no text: "" starts with 1, "Bob" with
// 4.
inline std::string Text16(const std::string& text) { return U16(text.size() + 1) + text; }
// Unsigned, so that a long text wraps instead of overflowing: "ab" gives 97 * 31 + 98 = 3105.
inline int Hash(const std::string& ascii) {
    uint32_t hash = 0;
    for (const char c : ascii) hash = hash * 31 + uint32_t(c);
    return int(hash);
}

struct Node {
    int tag = 0, id = 0;
    std::string name, type, content;   // of an object its text, of a number its bytes
    std::vector<Node> children;

    // The position found here is the member number by which edits and updates name it.
    size_t IndexOf(const std::string& member) const {
        for (size_t i = 0; i < children.size(); ++i)
            if (children[i].name == member) return i;
        throw std::runtime_error("No member " + member);
    }
    const Node& operator[](const std::string& member) const { return children[IndexOf(member)]; }
};

struct Input {
    std::string bytes;
    int lastId = 0;

    std::string Take(size_t count) {
        if (count > bytes.size()) throw std::runtime_error("The datagram is too short");
        const std::string taken = bytes.substr(0, count);
        bytes.erase(0, count);
        return taken;
    }
    template <class T> T Number() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    std::string Text() { return Take(size_t(std::max(Number<uint16_t>() - 1, 0))); }

    // Reads a tag, then its payload: a text, a fixed number of bytes from SIZES (tag 17 takes 12),
    // or for tags 13 to 15 an id and perhaps a body with nested values.
    Node Value() {
        constexpr size_t SIZES[] = {0, 1, 2, 4,  8,  2,  4,  8,  4, 8, 1, 0,  0, 0,
                                    0, 0, 8, 12, 16, 16, 64, 16, 0, 8, 8, 24, 24};
        Node node{Number<uint8_t>()};
        if (node.tag < 1 || node.tag > 26) throw std::runtime_error("Unknown tag");
        if (node.tag < 13 || node.tag > 15)
            return node.content = node.tag == 11 || node.tag == 12 ? Text() : Take(SIZES[node.tag]), node;
        if ((node.id = Number<uint16_t>()) <= lastId) return node;   // none, or one that came before
        // Set before the children are read, since ids rise in the order in which bodies start; a
        // child that names its parent then counts as known.
        lastId = node.id;
        const int count = Number<uint16_t>();
        Number<int32_t>();
        node.type = Text();
        if (node.tag == 15) node.content = Text();
        for (int i = 0; i < count; ++i) {
            const std::string name = node.tag == 15 ? Text() : "";
            node.children.push_back(Value());
            node.children.back().name = name;
        }
        return node;
    }
};

class Console {
public:
    // Port 0 lets the system pick a free one, which getsockname then reads back.
    Console() {
        sockaddr_in own{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof own;
        if (bind(handle, Address(own), size) || getsockname(handle, Address(own), &size))
            throw std::runtime_error("No socket");
        port = ntohs(own.sin_port);
    }
    ~Console() { close(handle); }
    Console(const Console&) = delete;

    void Send(Kind kind, const std::string& content = "") {
        const std::string datagram = char(kind) + content;
        sendto(handle, datagram.data(), datagram.size(), 0, Address(game), sizeof game);
    }
    void Receive() {
        static char buffer[65536];
        socklen_t size = sizeof game;
        // The socket does not block, so recvfrom returns -1 once nothing waits, and the loop ends.
        for (long length; (length = recvfrom(handle, buffer, sizeof buffer, 0, Address(game), &size)) > 0;) {
            Input datagram{{buffer, size_t(length)}};
            everything += datagram.bytes;
            auto& ofKind = received[datagram.Number<uint8_t>()];
            clientId = datagram.Number<int32_t>();
            ofKind.push_back(datagram);
        }
    }
    std::vector<Input> Take(Kind kind) { return std::exchange(received[kind], {}); }

    int port = 0, clientId = 0;
    sockaddr_in game{};   // whoever sent last
    std::string everything;

private:
    static sockaddr* Address(sockaddr_in& address) { return reinterpret_cast<sockaddr*>(&address); }
    const int handle = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    std::vector<Input> received[TEXTURE + 1];
};

}   // namespace console
