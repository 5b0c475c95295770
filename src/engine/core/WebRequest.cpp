/*
 * Runs HTTP requests on one shared curl multi handle, moved on by calls from the game's frames.
 * Get and Post build a Transfer and start it; MoveAll lets curl work and merely notes results, and
 * Deliver, once a frame, lets LookAt turn them into status, body or error. So a request does not
 * become done between two calls of Deliver. `running`, `multi` and `arrived` are shared without a
 * lock, so the calls belong on one thread.
 */
#include "engine/core/WebRequest.hpp"
#include "engine/core/Clock.hpp"
#include <chrono>
#include <curl/curl.h>

using std::chrono::steady_clock;

// Seconds of frames: a game that was paused or busy does not give up for that.
constexpr float CONNECT_SECONDS = 15;

constexpr long READ_SIZE = 512 << 10;   // curl reads once a call, and its own 16 KB a frame would be 1 MB/s
constexpr auto LONGEST_READ = std::chrono::milliseconds(2);   // in one frame
constexpr auto NEAR_BY = std::chrono::seconds(1);   // what takes longer to send is nothing to wait for
constexpr float HALF_WAY = 1 << 20;                 // bytes, for an answer that does not tell its size
constexpr long MOST_REDIRECTS = 5;

// curl keeps the addresses of this object, its error text and its body, so it must not move.
// WebRequest therefore holds it by pointer and can itself be moved.
struct WebRequest::Transfer {
    Transfer(const std::string& url, size_t maxBody);
    Transfer(const Transfer&) = delete;
    ~Transfer();

    void Start();
    void LookAt();   // once a frame
    void Finish();
    void Fail(std::string text);
    void Stop();
    bool IsSent() const;
    int64_t Info(CURLINFO what) const;

    static void MoveAll();
    // Never freed: anything may hold a transfer to the end.
    static inline auto& running = *new std::vector<Transfer*>;
    static inline CURLM* const multi = curl_multi_init();
    // Only its change matters: it tells MoveAll that another round may bring more.
    static inline int64_t arrived = 0;   // bytes, of all transfers

    CURL* const curl = curl_easy_init();
    curl_slist* headers = nullptr;
    char problem[CURL_ERROR_SIZE] = "";
    Bytes sent, received;
    const size_t maxBody;
    const steady_clock::time_point started = steady_clock::now();
    int64_t moved = 0;   // bytes there and back, at the last frame
    float silence = 0, longestSilence = LONGEST_SILENCE;
    std::optional<CURLcode> result;   // curl has finished; the game sees it with the next frame

    bool done = false, networkError = false;
    float progress = 0;
    int status = 0;
    std::string error;
    Bytes body;
};

// Headers count as arrived too, so MoveAll goes on when an answer has only begun. Any result but
// `size` would end the transfer.
static size_t TakeHeader(const char*, size_t, size_t size, void* arrived) {
    *static_cast<int64_t*>(arrived) += int64_t(size);
    return size;
}

WebRequest::Transfer::Transfer(const std::string& url, size_t maxBody) : maxBody(maxBody) {
    const auto takeBody = [](const char* bytes, size_t, size_t size, void* self) -> size_t {
        Transfer& t = *static_cast<Transfer*>(self);
        // `received` never exceeds maxBody, so the difference cannot wrap, as a sum with `size`
        // could. Finish knows this end by CURLE_WRITE_ERROR.
        if (size > t.maxBody - t.received.size()) return 0;   // ends the transfer
        t.received.insert(t.received.end(), bytes, bytes + size);
        arrived += int64_t(size);
        return size;
    };
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_PRIVATE, this);
    // The plus makes a plain function pointer of the lambda, which an option with variable
    // arguments needs.
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, +takeBody);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &arrived);
    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, problem);
    curl_easy_setopt(curl, CURLOPT_BUFFERSIZE, READ_SIZE);
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    // What was asked for in secret is not sent on in the clear.
    if (url.starts_with("https:")) curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, MOST_REDIRECTS);
    curl_easy_setopt(curl, CURLOPT_NOPROXY, "127.0.0.1,localhost");
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    // A dropped transfer leaves its name look-up to end alone, where it would wait for it.
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);
    // A name without a value takes out the header that curl would send by itself.
    headers = curl_slist_append(headers, "Accept:");
}

WebRequest::Transfer::~Transfer() {
    // The handle has to leave `multi` before it is freed, and the headers go last because the
    // handle still points to them.
    Stop();
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);
}

void WebRequest::Transfer::Start() {
    // Set here and not in the constructor, as Post adds to the list after that.
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
    running.push_back(this);
    curl_multi_add_handle(multi, curl);
    // Sends what it can at once instead of waiting for the next frame. Even a result that comes
    // now is seen only by LookAt.
    MoveAll();
}

void WebRequest::Transfer::Stop() {
    // Finish, Fail and the destructor all end here; once the transfer is out of the list, a
    // further call does nothing.
    if (std::erase(running, this)) curl_multi_remove_handle(multi, curl);
}

// Only for values that curl gives as curl_off_t. Those it gives as long, such as the header size,
// are asked for separately.
int64_t WebRequest::Transfer::Info(CURLINFO what) const {
    curl_off_t value = 0;
    curl_easy_getinfo(curl, what, &value);
    return value;
}

bool WebRequest::Transfer::IsSent() const {
    long requests = 0;
    curl_easy_getinfo(curl, CURLINFO_REQUEST_SIZE, &requests);
    // Sent also means finished, or given up on after a second. A Get has no body, so there it is
    // enough that the request itself went out.
    return result || steady_clock::now() - started > NEAR_BY ||
           (requests > 0 && Info(CURLINFO_SIZE_UPLOAD_T) == int64_t(sent.size()));
}

void WebRequest::Transfer::MoveAll() {
    const auto start = steady_clock::now();
    int64_t before;
    do {
        before = arrived;
        int count = 0;
        // Goes on as long as bytes come in, but no longer than LONGEST_READ, so that a fast
        // download does not hold up the frame. With a fixed step the time does not count.
        curl_multi_perform(multi, &count);
    } while (arrived != before && (Clock::IsFixedStep() || steady_clock::now() - start < LONGEST_READ));

    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // Just noted: finishing here would take handles out of `multi` while its messages are
        // read.
        transfer->result = message->data.result;
    }
}

void WebRequest::Transfer::LookAt() {
    if (result) return Finish();
    const int64_t got = Info(CURLINFO_SIZE_DOWNLOAD_T), size = Info(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T);
    // Without a known size the bar nears 1 ever more slowly: 1 MB shows 0.5, 3 MB shows 0.75.
    progress = size > 0 ? float(double(got) / double(size)) : float(got) / (float(got) + HALF_WAY);

    const bool connected = Info(CURLINFO_PRETRANSFER_TIME_T) > 0;
    long headerSize = 0;
    curl_easy_getinfo(curl, CURLINFO_HEADER_SIZE, &headerSize);
    // `connected` adds 1, so the connection itself counts as movement and the longer wait for
    // bytes begins at 0.
    const int64_t now = got + headerSize + Info(CURLINFO_SIZE_UPLOAD_T) + connected;
    // Stores the new sum and compares the old one with it. Any change starts the silence anew;
    // otherwise it grows by the length of this frame.
    silence = std::exchange(moved, now) == now ? silence + Clock::unscaledDt : 0;
    if (!connected && silence >= CONNECT_SECONDS) Fail("No connection in time");
    if (connected && silence >= longestSilence) Fail("No more bytes in time");
}

void WebRequest::Transfer::Finish() {
    if (*result == CURLE_WRITE_ERROR)
        return Fail("An answer of more than " + std::to_string(maxBody) + " bytes");
    // curl does not always fill in its own text, so the general one for the code stands in.
    if (*result != CURLE_OK) return Fail(*problem ? problem : curl_easy_strerror(*result));
    long code = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &code);
    status = int(code);
    // An HTTP error is still an answer: its body is kept and networkError stays false.
    if (status >= 400) error = "HTTP status " + std::to_string(status);
    body = std::move(received);
    progress = 1;
    done = true;
    Stop();
}

// Drops what has come so far, so Body stays empty after a failure.
void WebRequest::Transfer::Fail(std::string text) {
    error = std::move(text);
    received = {};
    networkError = done = true;
    Stop();
}

WebRequest::WebRequest(std::unique_ptr<Transfer> transfer) : transfer(std::move(transfer)) {}
// These stand here because Transfer must be complete where a unique_ptr to it is destroyed.
WebRequest::WebRequest(WebRequest&& other) noexcept = default;
WebRequest& WebRequest::operator=(WebRequest&& other) noexcept = default;
WebRequest::~WebRequest() = default;

WebRequest WebRequest::Get(const std::string& url, size_t maxBody) {
    auto transfer = std::make_unique<Transfer>(url, maxBody);
    transfer->Start();
    return WebRequest(std::move(transfer));
}

WebRequest WebRequest::Post(const std::string& url, Bytes body, const std::vector<std::string>& headers,
                            size_t maxBody, float longestSilence) {
    auto transfer = std::make_unique<Transfer>(url, maxBody);
    transfer->longestSilence = longestSilence;
    transfer->sent = std::move(body);
    // curl would add a type of its own, and ask before it sends a large body
    for (const char* none : {"Content-Type:", "Expect:"})
        transfer->headers = curl_slist_append(transfer->headers, none);
    for (const auto& header : headers)
        transfer->headers = curl_slist_append(transfer->headers, header.c_str());
    curl_easy_setopt(transfer->curl, CURLOPT_POST, 1L);
    curl_easy_setopt(transfer->curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer->sent.size()));
    // curl does not copy the body, so `sent` must stay as it is until the end. An empty one still
    // needs a pointer, as with null curl would ask a read function for the data.
    curl_easy_setopt(transfer->curl, CURLOPT_POSTFIELDS,
                     transfer->sent.empty() ? "" : AsText(transfer->sent).data());
    transfer->Start();
    return WebRequest(std::move(transfer));
}

bool WebRequest::IsDone() const { return transfer->done; }
float WebRequest::Progress() const { return transfer->progress; }
bool WebRequest::IsNetworkError() const { return transfer->networkError; }
bool WebRequest::IsTooLarge() const { return transfer->result == CURLE_WRITE_ERROR; }
bool WebRequest::IsHttpError() const { return transfer->status >= 400; }
const std::string& WebRequest::Error() const { return transfer->error; }
int WebRequest::Status() const { return transfer->status; }
const Bytes& WebRequest::Body() const { return transfer->body; }
// Leaves an empty body behind, so a second call gets nothing.
Bytes WebRequest::TakeBody() { return std::exchange(transfer->body, {}); }

void WebRequest::Deliver() {
    if (Transfer::running.empty()) return;
    Transfer::MoveAll();
    // Goes through a copy, as a transfer that finishes or fails takes itself out of `running`.
    for (Transfer* transfer : std::vector(Transfer::running)) transfer->LookAt();
}

// Sleeps until a connection has something to do or the time is over. What finishes here still
// needs Deliver before it shows as done.
void WebRequest::Wait(int milliseconds) {
    curl_multi_poll(Transfer::multi, nullptr, 0, milliseconds, nullptr);
    if (!Transfer::running.empty()) Transfer::MoveAll();
}

bool WebRequest::AreAllDone() { return Transfer::running.empty(); }

// True when no request is left that still has to go out, not when the answers are there.
bool WebRequest::Move() {
    if (Transfer::running.empty()) return true;
    Transfer::MoveAll();
    return std::all_of(Transfer::running.begin(), Transfer::running.end(),
                       [](auto* t) { return t->IsSent(); });
}
