#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "content/GameRes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Utf8.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/scene/Component.hpp"
#include <deque>

constexpr double RETRY_PAUSES[] = {0.5, 2};   // seconds before the second and the third attempt
constexpr double QUESTION_PAUSE = 2;    // seconds before the server is asked again what became of a request
constexpr double SILENCE = 4;           // seconds without an answer, however many attempts these were
constexpr float LONGEST_SILENCE = 12;   // seconds; giving up costs nothing, for the server can be asked
constexpr size_t LAST_RETRY = std::size(RETRY_PAUSES) + 1;   // once the server was asked
constexpr size_t MOST_WORDS = 3;   // of the server that do not tell what became of a request
constexpr size_t LARGEST_ANSWER = 16 << 20;

// Values that never stand in a log or a report.
constexpr const char* CREDENTIALS[] = {
    "authToken", "guid",      "googlePlayId", "gameCenterId",          "facebookIdentifier",
    "json",      "signature", "payload",      "clientWriteKeyEncoded", "serverWriteKeyEncoded"};

struct QueuedRequest {
    std::string url;   // with the endpoint
    std::string function;
    std::shared_ptr<void> record;
    const TypeInfo* type;
    KivApiServer::Callbacks callbacks;
    size_t retryCount = 0;
    int firstId = 0;                      // of its first attempt
    std::vector<std::string> logs = {};   // errors of failed attempts

    bool IsOfPlayer() const { return type->IsA(TypeOf<AuthenticatedServerRequest>()); }
    bool IsQuestion() const { return type == &TypeOf<LostAnswerRequest>(); }
    // Of a request of the player.
    AuthenticatedServerRequest& Identity() const {
        return *static_cast<AuthenticatedServerRequest*>(record.get());
    }
};

static std::deque<QueuedRequest> waiting;
static std::optional<QueuedRequest> current;
static std::optional<WebRequest> transfer;
static double nextAttemptAt = 0;   // on the clock of this process
// No attempt brought an answer. The server is asked what became of it, and gets nothing else until it has said so.
static std::optional<QueuedRequest> unanswered;
static size_t idleWords = 0;    // of the server, about that one
static double askedSince = 0;   // what is under way; on the clock of this process
static bool initialized = false;
static int currentRequestId = 0;
static uint32_t playerId = 0;
static std::string authToken, rootGatewayUrl, gameGatewayUrl, version;
static std::vector<std::string> staticUrls;
static size_t staticUrlIndex = 0;
static IKivApiServerCallbacks* application = nullptr;
static int64_t lastServerTime = 0;
static double lastServerTimeSeen = 0;   // on the clock of this process, which outlives a reload

void KivApiServer::Initialize(const std::string& url, const std::string& apiVersion,
                              IKivApiServerCallbacks* callbacks) {
    application = callbacks;
    rootGatewayUrl = url;
    version = apiVersion;
    gameGatewayUrl = url + "/v" + apiVersion;
    waiting.clear();
    unanswered.reset();
    initialized = true;
}

bool KivApiServer::IsInitialized() { return initialized; }

void KivApiServer::StaticCleanup() {
    waiting.clear();
    unanswered.reset();
    current.reset();
    transfer.reset();
    application = nullptr;
}

void KivApiServer::SetPlayerIdAndToken(uint32_t id, const std::string& token) {
    playerId = id;
    authToken = token;
    unanswered.reset();   // the login has told what became of it
}
uint32_t KivApiServer::PlayerId() { return playerId; }
const std::string& KivApiServer::AuthToken() { return authToken; }

void KivApiServer::Queue(std::string endpoint, std::shared_ptr<void> request, const TypeInfo& type,
                         Callbacks callbacks) {
    if (endpoint.ends_with('/')) endpoint.pop_back();
    waiting.push_back({gameGatewayUrl + "/" + endpoint, std::string(GetPostfix(endpoint, "/")),
                       std::move(request), &type, std::move(callbacks)});
}

void KivApiServer::CheckVersion(const std::string& platform,
                                std::function<void(const CheckVersionResponse&)> completeCallback,
                                std::function<void(const std::string&)> errorCallback,
                                std::function<void()> invalidPlatformCallback, std::function<void()> ended) {
    const auto request = Ptr<VersionCheckRequest>::Make();
    request->platform = platform;
    const auto complete = [completeCallback = std::move(completeCallback),
                           invalidPlatformCallback = std::move(invalidPlatformCallback),
                           ended](const std::string& answer) {
        CheckVersionResponse response;
        Json::Read(answer, response);
        GameRes::InitializeStaticFileInfo(response.staticData);
        if (response.invalidPlatform)
            SafeInvoke(invalidPlatformCallback);
        else if (response.success)
            SafeInvoke(completeCallback, response);
        else
            SafeInvoke(ended);
    };
    waiting.push_back({rootGatewayUrl + "/version2.php",
                       "",
                       request,
                       &TypeOf<VersionCheckRequest>(),
                       {complete, std::move(errorCallback), std::move(ended)}});
}

// Built anew for each attempt: it carries the newest token.
static std::string Body(QueuedRequest& request) {
    auto& base = *static_cast<BaseServerRequest*>(request.record.get());
    base.requestId = ++currentRequestId;
    if (request.retryCount == 0) request.firstId = base.requestId;
    base.version = version;
    base.function = request.function;
    if (request.IsOfPlayer()) {
        request.Identity().playerId = playerId;
        request.Identity().authToken = authToken;
    }
    return Json::Write(request.record.get(), *request.type);
}

// The server reads seven bits: every other character travels as a question mark.
static Bytes AsAscii(std::string_view text) {
    Bytes bytes;
    bytes.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t character = Utf8::Next(text, at);
        bytes.push_back(uint8_t(character < 0x80 ? character : U'?'));
    }
    return bytes;
}

// The request as text, with every credential's value left out.
static std::string Blanked(std::string json) {
    for (const char* name : CREDENTIALS) {
        const std::string key = "\"" + std::string(name) + "\":\"";
        for (size_t at = json.find(key); at != json.npos; at = json.find(key, at + key.size())) {
            size_t end = at + key.size();
            while (end < json.size() && json[end] != '"') end += json[end] == '\\' ? 2 : 1;
            json.erase(at + key.size(), end - at - key.size());
        }
    }
    return json;
}

// Whether the application takes over: then nobody else hears of the answer.
static bool IsSpecialCase(const SpecialCaseServerResponse& special) {
    if (!application)
        return special.inMaintenance || special.highLoad || special.versionMismatch || special.error;
    if (special.inMaintenance)
        application->InMaintenanceModeCallback();
    else if (special.highLoad)
        application->HighLoadCallback();
    else if (special.versionMismatch)
        application->VersionMismatchCallback(special.currentServerVersion);
    else if (special.error)
        application->ServerErrorCallback(special);
    else if (special.invalidSession)
        application->InvalidSessionCallback();
    else if (special.banned)
        application->Banned(special.bannedPlayerCode);
    else
        return false;
    return true;
}

static void TakeCommonFields(const BaseServerResponse& response) {
    lastServerTime = response.serverTime;
    lastServerTimeSeen = Clock::realtime;
    if (!response.newAuthToken.empty()) authToken = response.newAuthToken;
    if (!application) return;
    if (response.maintenanceStartUnixTime != -1)
        application->SetMaintenanceModeTime(response.maintenanceStartUnixTime);
    if (response.newVersionStartUnixTime != -1)
        application->SetNewVersionTime(response.newVersionStartUnixTime);
}

static void EndWithoutAnswer(QueuedRequest request) {
    if (!request.IsOfPlayer()) return SafeInvoke(request.callbacks.ended);
    unanswered = std::move(request);
    idleWords = 0;
}

// An answer that was too large comes as an empty one.
static void Process(QueuedRequest request, const std::string& answer) {
    if (answer.empty() && !request.callbacks.complete) return;   // nobody reads it
    BaseServerResponse response;
    if (answer.empty() || !Json::Read(answer, response)) {
        Log::Warning("Nothing readable came from " + request.url);
        return EndWithoutAnswer(std::move(request));
    }
    SpecialCaseServerResponse special;
    Json::Read(answer, special);
    if (IsSpecialCase(special)) {
        // The first attempt has changed nothing then; an earlier one may have.
        const bool isKnown = request.retryCount == 0 && request.callbacks.ended;
        return isKnown ? request.callbacks.ended() : EndWithoutAnswer(std::move(request));
    }
    TakeCommonFields(response);
    SafeInvoke(request.callbacks.complete, answer);
    // A server that does not know attempts apart refuses what it has carried out already.
    if (!response.success && request.retryCount > 0 && request.IsOfPlayer() &&
        request.function != "checkMatchResults")
        PlayerDataMediator::CheckMatchResults(nullptr);
}

static void ProcessError(QueuedRequest request, const std::string& error) {
    if (request.callbacks.error)
        request.callbacks.error(error);
    else
        request.logs.push_back(error);
    if (request.retryCount < std::size(RETRY_PAUSES)) {
        nextAttemptAt = Clock::realtime + RETRY_PAUSES[request.retryCount++];
        waiting.push_front(std::move(request));
        return;
    }
    std::string text =
        "Url: " + request.url + "\nRequestData: " + Blanked(Json::Write(request.record.get(), *request.type));
    for (size_t i = 0; i < request.logs.size(); ++i)
        text += "\nAttempt " + std::to_string(i) + " error: " + request.logs[i];
    // A report that cannot be sent is not reported again.
    const bool isReported = request.function != "logError" && request.function != "logMemoryWarning";
    isReported ? Log::Error(text) : Log::Warning(text);
    EndWithoutAnswer(std::move(request));
}

static QueuedRequest QuestionAbout(const QueuedRequest& lost) {
    const auto question = Ptr<LostAnswerRequest>::Make();
    question->lostId = lost.firstId;
    return {gameGatewayUrl + "/player/lostAnswer", "lostAnswer", question, &TypeOf<LostAnswerRequest>(), {}};
}

// What was carried out ends as if nothing had happened. What was not, and nobody waits for, is sent once more: what always
// fails must not hold up the others.
static void Resolve(const LostAnswerResponse& found) {
    QueuedRequest lost = *std::exchange(unanswered, std::nullopt);
    if (found.wasCarriedOut) return SafeInvoke(lost.callbacks.complete, found.answer);
    if (lost.callbacks.ended) return lost.callbacks.ended();
    if (std::exchange(lost.retryCount, LAST_RETRY) != LAST_RETRY) return waiting.push_front(std::move(lost));
    if (found.success) SafeInvoke(lost.callbacks.complete, "{}");   // refused: else nobody knows
}

// It is asked again until the server tells. One that speaks and does not tell cannot: then the player may load the game
// again, and what nobody waits for is sent once more or given up. A condition that will pass is no such word.
static void TakeWord(const WebRequest& word) {
    const std::string text(word.IsHttpError() ? "" : AsText(word.Body()));
    SpecialCaseServerResponse special;
    Json::Read(text, special);
    const bool isCondition = IsSpecialCase(special);
    LostAnswerResponse found;
    if (!isCondition && Json::Read(text, found) && found.success) return Resolve(found);
    nextAttemptAt = Clock::realtime + QUESTION_PAUSE;
    const bool isSilent = word.IsNetworkError() && !word.IsTooLarge();
    if (isSilent || (isCondition && !special.error)) return;
    ++idleWords;
    if (KivApiServer::CannotTell() && !unanswered->callbacks.ended) Resolve({});
}

size_t KivApiServer::WaitingRequests() { return waiting.size() + (current || unanswered ? 1 : 0); }
bool KivApiServer::Holds(const TypeInfo& type) {
    const auto isOne = [&](const QueuedRequest& request) { return request.type == &type; };
    return std::ranges::any_of(waiting, isOne) || (current && isOne(*current)) ||
           (unanswered && isOne(*unanswered));
}
bool KivApiServer::IsSilent() { return Clock::realtime > askedSince + SILENCE; }
bool KivApiServer::CannotTell() { return unanswered && idleWords >= MOST_WORDS; }

void KivApiServer::Tick() {
    if (transfer && transfer->IsDone()) {
        const WebRequest done = std::move(*transfer);
        QueuedRequest request = std::move(*current);
        transfer.reset();
        current.reset();
        // A callback that throws must not hold up the requests behind it.
        Guarded("An answer of the account server", [&] {
            if (request.IsQuestion())
                TakeWord(done);
            else if (!done.Error().empty() && !done.IsTooLarge())
                ProcessError(std::move(request), done.Error());
            else
                Process(std::move(request), std::string(AsText(done.Body())));
        });
    }
    if (current) return;
    if (!unanswered && (waiting.empty() || waiting.front().retryCount == 0)) askedSince = Clock::realtime;
    if (WaitingRequests() == 0 || Clock::realtime < nextAttemptAt) return;
    if (unanswered) {
        current = QuestionAbout(*unanswered);
    } else {
        current = std::move(waiting.front());
        waiting.pop_front();
    }
    const std::string body = Body(*current);
    std::vector<std::string> headers = {"Content-Type: application/json"};
    // Maybe only the answer was lost: what the player pays for must not happen twice. Before a login there is nobody
    // whose requests could be told apart.
    if (current->retryCount > 0 && current->IsOfPlayer())
        headers.push_back("Idempotency-Key: " + std::to_string(current->firstId));
    transfer = WebRequest::Post(current->url, AsAscii(body), headers, LARGEST_ANSWER, LONGEST_SILENCE);
}

void KivApiServer::SetStaticUrls(const std::vector<std::string>& urls) {
    staticUrls.clear();
    for (const std::string& url : urls) staticUrls.push_back(url + "/v" + version);
}
bool KivApiServer::HasStaticURLS() { return staticUrlIndex < staticUrls.size(); }
std::string KivApiServer::CurrentStaticDataUrl() { return HasStaticURLS() ? staticUrls[staticUrlIndex] : ""; }
void KivApiServer::ResetStaticURLIndex() { staticUrlIndex = 0; }
bool KivApiServer::NextStaticURL() {
    if (staticUrls.empty()) return false;
    ++staticUrlIndex;
    return HasStaticURLS();
}

int64_t KivApiServer::CurrentUnixTime() {
    return lastServerTime + int64_t(Clock::realtime - lastServerTimeSeen);
}
// A time that was never set lies more seconds back than an int holds.
int KivApiServer::GetSecondsUntil(int64_t unixTimestamp) {
    return int(std::clamp<int64_t>(unixTimestamp - CurrentUnixTime(), INT32_MIN, INT32_MAX));
}
TimeSpan KivApiServer::GetTimeSpanUntil(int64_t unixTimestamp) {
    return TimeSpan::FromSeconds(unixTimestamp - CurrentUnixTime());
}
void KivApiServer::MoveClockBy(int64_t seconds) { lastServerTime += seconds; }
