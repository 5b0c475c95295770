#pragma once
#include "engine/core/Bytes.hpp"
#include <memory>
#include <string>

// One HTTP transfer. It moves on by itself, but what can be read here changes only when a frame starts.
// Dropping it ends it at once.
class WebRequest {
public:
    static constexpr size_t MAX_BODY = 256 << 20;
    static constexpr float LONGEST_SILENCE = 40;   // seconds between two bytes

    WebRequest(WebRequest&& other) noexcept;
    WebRequest& operator=(WebRequest&& other) noexcept;
    ~WebRequest();

    static WebRequest Get(const std::string& url, size_t maxBody = MAX_BODY);
    // Headers like "Content-Type: application/json"; no others are sent but those that HTTP needs.
    static WebRequest Post(const std::string& url, Bytes body, const std::vector<std::string>& headers,
                           size_t maxBody = MAX_BODY, float longestSilence = LONGEST_SILENCE);

    bool IsDone() const;
    float Progress() const;             // 0 to 1, and more with every byte that arrives
    bool IsNetworkError() const;        // no whole answer came, or none in time
    bool IsTooLarge() const;            // which is a network error, too
    bool IsHttpError() const;           // the answer has a status of 400 or more
    const std::string& Error() const;   // says which; empty when all went well
    int Status() const;                 // 0 without an answer
    const Bytes& Body() const;          // empty until done, and after a network error
    Bytes TakeBody();

    // For the frame loop: the start of a frame, where results become visible,
    static void Deliver();
    // its idle time, which ends early when something arrives,
    static void Wait(int milliseconds);
    // and a look in between, which never waits. True when no request is still on its way to a server near by.
    static bool Move();
    static bool AreAllDone();

private:
    struct Transfer;
    explicit WebRequest(std::unique_ptr<Transfer> transfer);
    std::unique_ptr<Transfer> transfer;
};
