#pragma once
#include "engine/scene/Component.hpp"
#include <string>

enum class eKivLocLanguage : int;

enum class eTimeFormat {
    Clock,       // 3 days, 5:05:03, 5:07
    Condensed,   // 5m 7s, 2h 01m
    Largest,     // 3d
};

// Writes the time that is left on the label of this object, once for each whole second.
class CountdownLabel : public Component {
public:
    eTimeFormat format = eTimeFormat::Clock;
    std::string token;   // a text with the placeholder; empty: the time alone
    std::string placeholder = "{TIME}";
    std::string expiredToken;   // shown at the end; empty: goes on with a time of 0

    void CountTo(int64_t unixTime, std::function<void()> onExpired = nullptr);   // by the server's clock
    void Count(std::function<int()> secondsLeft, std::function<void()> onExpired = nullptr);   // by any other

    void Update() override;

private:
    std::string TextFor(int seconds) const;

    std::function<int()> secondsLeft;
    std::function<void()> onExpired;
    int shown = -1;
    eKivLocLanguage shownIn{};
    bool expired = false;
};
