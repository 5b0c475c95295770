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
};

// The game's side of the account server: one request at a time, the others wait in line. It also keeps the server's
// clock, which every timer of the game reads.
class KivApiServer {
public:
    // How a request ended. Every one ends once: when it is known what became of it. After three attempts without an
    // answer the server is asked about that, and gets nothing else until it has said so, or the game loads itself again.
    struct Callbacks {
        // Gets the whole answer, also when it says "success": false.
        std::function<void(const std::string& answer)> complete;
        // Hears of each failed transfer.
        std::function<void(const std::string& error)> error;
        // It was not carried out. Release here whatever waits for this request. Without it nobody waits: the request is
        // sent once more, and counts as refused when that is not carried out either. What the server cannot tell of ends
        // without a word.
        std::function<void()> ended;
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
    // The same with the answer read as its record.
    template <class Response, class R> static void SendRequest(const std::string& endpoint, Ptr<R> request,
                                                               std::function<void(Response&)> complete,
                                                               std::function<void()> ended = nullptr) {
        const auto read = [complete = std::move(complete)](const std::string& answer) {
            Response response;
            Json::Read(answer, response);
            if (complete) complete(response);
        };
        SendRequest(endpoint, std::move(request), {read, nullptr, std::move(ended)});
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

    // Whether a request of that kind waits or is in flight.
    template <class R> static bool Holds() { return Holds(TypeOf<R>()); }
    static size_t WaitingRequests();   // with the one in flight
    static bool IsSilent();            // for some seconds all have waited for one answer
    static bool CannotTell();   // it speaks, but not of a request that somebody waits for: only a login does
    static void Tick();         // once a frame
    static void StaticCleanup();   // the game loads itself again: nobody waits for an answer any more

private:
    static bool Holds(const TypeInfo& request);
    static void Queue(std::string endpoint, std::shared_ptr<void> request, const TypeInfo& type,
                      Callbacks callbacks);
};
