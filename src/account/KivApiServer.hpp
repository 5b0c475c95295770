#pragma once
#include "account/records/ApiRecords.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Json.hpp"
#include <functional>

// What the application does about conditions that concern all of it.
class IKivApiServerCallbacks {
public:
    virtual ~IKivApiServerCallbacks() = default;
    virtual void VersionMismatchCallback(const std::string& version) = 0;
    virtual void ServerErrorCallback(const SpecialCaseServerResponse& specialResponse) = 0;
    virtual void InvalidSessionCallback() = 0;
    virtual void HighLoadCallback() = 0;
    virtual void InMaintenanceModeCallback() = 0;
    virtual void SetMaintenanceModeTime(int64_t maintenanceModeUnixStartTime) = 0;
    virtual void SetNewVersionTime(int64_t newVersionUnixStartTime) = 0;
    virtual void Banned(const std::string& playerCode) = 0;
    // Whether the player looks at a popup, and would not see what changes below it.
    virtual bool IsInPopup() = 0;
};

// The game's side of the account server: one request at a time, the others wait in line. It also keeps the server's
// clock, which every timer of the game reads.
class KivApiServer {
public:
    // How a request ended. Every one ends exactly once.
    struct Callbacks {
        // Gets the whole answer, also when it says "success": false.
        std::function<void(const std::string& answer)> complete;
        // Hears of each failed transfer; there are three attempts.
        std::function<void(const std::string& error)> error;
        // Without an answer: no transfer worked, nothing readable came, or the application took over. Release here
        // whatever waits for this request.
        std::function<void()> ended;
        // Gets the answer of a request that has ended without one, when the server still knows it. It comes before
        // the next request of the player.
        std::function<void(const std::string& answer)> late;
    };

    // While one of these lives, the game asks by itself: no tap waits for the answers. A request whose end nobody hears
    // of counts as such, too. Every answer brings in what a lost one has changed, and below an open popup nobody would
    // see that: who taps there again would pay twice. So these wait until the popup has closed, or the player's own
    // next request has got the lost answer.
    class ByItself {
    public:
        ByItself() { ++count; }
        ~ByItself() { --count; }
        ByItself(const ByItself&) = delete;

        static inline int count = 0;
    };

    static void Initialize(const std::string& url, const std::string& version,
                           IKivApiServerCallbacks* callbacks);
    static bool IsInitialized();

    static void SetPlayerIdAndToken(uint32_t playerId, const std::string& authToken);
    static uint32_t PlayerId();
    static const std::string& AuthToken();

    template <class R>
    static void SendRequest(const std::string& endpoint, Ptr<R> request, Callbacks callbacks) {
        Queue(endpoint, std::move(request), TypeOf<R>(), std::move(callbacks));
    }
    // The same with the answer read as its record; one that cannot be read ends the request without an answer.
    template <class Response, class R>
    static void SendRequest(const std::string& endpoint, Ptr<R> request,
                            std::function<void(Response&)> complete, std::function<void()> ended = nullptr,
                            std::function<void(Response&)> late = nullptr) {
        SendRequest(endpoint, std::move(request),
                    {Reading(std::move(complete)), nullptr, std::move(ended), Reading(std::move(late))});
    }

    static void CheckVersion(const std::string& platform,
                             std::function<void(const CheckVersionResponse&)> completeCallback,
                             std::function<void(const std::string&)> errorCallback,
                             std::function<void()> invalidPlatformCallback,
                             std::function<void()> ended = nullptr);

    // Where content is downloaded from: one address after the other.
    static void SetStaticUrls(const std::vector<std::string>& staticUrls);
    static std::string CurrentStaticDataUrl();
    static bool HasStaticURLS();
    static void ResetStaticURLIndex();
    static bool NextStaticURL();

    static int64_t CurrentUnixTime();
    static DateTime CurrentDateTime() { return DateTime::FromUnixSeconds(CurrentUnixTime()); }
    static int GetSecondsUntil(int64_t unixTimestamp);
    static TimeSpan GetTimeSpanUntil(int64_t unixTimestamp);   // negative once it has passed
    static TimeSpan GetTimeSpanLeft(DateTime end) { return GetTimeSpanUntil(end.UnixSeconds()); }
    // For scripts: as if that time had passed since the last answer.
    static void MoveClockBy(int64_t seconds);

    static size_t WaitingRequests();   // with the one in flight
    static bool HasUnanswered();       // a request that the server has yet to be asked about
    static void Tick();                // once a frame
    static void StaticCleanup();       // the game loads itself again: nobody waits for an answer any more

private:
    template <class Response>
    static std::function<void(const std::string&)> Reading(std::function<void(Response&)> take) {
        return [take = std::move(take)](const std::string& answer) {
            Response response;
            Json::Read(answer, response);
            if (take) take(response);
        };
    }
    static void Queue(std::string endpoint, std::shared_ptr<void> request, const TypeInfo& type,
                      Callbacks callbacks);
};
