#pragma once
#include "engine/core/Bytes.hpp"
#include "engine/core/UniqueFd.hpp"
#include <chrono>
#include <deque>
#include <memory>
#include <sys/socket.h>

// Stands between a game and a match server of this machine, and treats their datagrams badly.
class BadRoad {
public:
    BadRoad(int family, uint16_t server);   // AF_INET6: for games that know the server by an IPv6 address

    // As the setting says, `--set road=20,100,150,50`: one datagram in 20 is lost and one in 100 damaged, all of them
    // travel for 150 ms, and one in 50 comes again, then half of it, then noise. None without the setting.
    // It follows when the setting changes, as by the script command `road`.
    static std::unique_ptr<BadRoad> FromSettings(uint16_t server);

    void Step();   // often
    uint16_t Port() const { return port; }

    int lost = 0, damaged = 0, repeated = 0;   // one in so many; 0: none
    std::chrono::milliseconds delay{0};

private:
    using Time = std::chrono::steady_clock;
    struct Datagram {
        Time::time_point due;
        bool toServer;
        Bytes bytes;
    };
    void ReadSetting();
    void Take(const UniqueFd& from, bool toServer);

    UniqueFd outside, inside;
    uint16_t port = 0;
    sockaddr_storage game{};
    socklen_t gameSize = 0;
    std::deque<Datagram> held;
    int count = 0;
    bool followsSetting = false;
};
