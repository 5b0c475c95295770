/*
 * Turns a growing buffer of received bytes into one request at a time. Next runs Read, which goes
 * by stages from the head through a body of known length, or through chunks and their trailer, and
 * stops when bytes are lacking. What is read collects in request, while at marks the bytes used up
 * and searched how far a line end has been looked for, so that a call goes on where the last one
 * stopped. A step that gives a status refuses the request, and that refusal stays for good. After
 * Complete the buffer may hold further requests, so Next can be called again without new bytes.
 */
#include "server/http/HttpParser.hpp"
#include <charconv>

constexpr size_t MAX_HEADERS = 100;
constexpr size_t MAX_LINE = 1024;   // sizes of chunks and what may follow the last one

static bool IsNameCharacter(char c) {
    return std::isalnum(uint8_t(c)) || std::string_view("!#$%&'*+-.^_`|~").find(c) != std::string_view::npos;
}

static std::string_view Trim(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t')) text.remove_suffix(1);
    return text;
}

static std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = char(std::tolower(uint8_t(c)));
    return lower;
}

// The whole text has to be a number.
template <class T> static bool ReadNumber(std::string_view text, int base, T& number) {
    // from_chars stops at the first character that does not fit, so without the look at end "12x"
    // would pass as 12. It skips no spaces, and a value too large for T is an error.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    return error == std::errc() && end == text.data() + text.size();
}

static bool DecodePath(std::string_view text, std::string& path) {
    for (size_t i = 0; i < text.size(); ++i) {
        uint8_t c = uint8_t(text[i]);
        if (c == '%') {
            // Both digits have to be there and be hexadecimal: "%2F" gives a slash, while "%2" and
            // "%g1" are refused. Control characters are looked for after the decoding, so "%00"
            // fails as well.
            if (i + 2 >= text.size() || !ReadNumber(text.substr(i + 1, 2), 16, c)) return false;
            i += 2;
        }
        if (c < ' ' || c == 0x7f) return false;
        path += char(c);
    }
    return true;
}

eHttpRead HttpParser::Next(HttpRequest& complete) {
    if (refusedWith) return eHttpRead::Refused;
    const eHttpRead result = Read();
    // Read only moves at, because text still points into the buffer while it works; the used bytes
    // can go now. searched counts from the start of the buffer too and has to shrink with it, but
    // not below zero.
    bytes.erase(0, at);
    searched -= std::min(searched, at);
    at = 0;
    if (result == eHttpRead::Complete) {
        complete = std::exchange(request, {});
        // The whole body has come, so the client no longer waits for leave to send it.
        wishesToContinue = false;
    }
    return result;
}

eHttpRead HttpParser::Read() {
    std::string_view text;
    while (!refusedWith) {
        switch (stage) {
        case eStage::Head:
            while (bytes.compare(at, 2, "\r\n") == 0) at += 2;   // some clients end a body with an extra line
            if (!TakeUntil("\r\n\r\n", text)) {
                // An unfinished head may grow to MAX_HEAD bytes; without this limit a head that
                // never ends would fill the memory. One that arrives together with its end is
                // measured below.
                if (bytes.size() - at <= MAX_HEAD) return eHttpRead::NeedsMore;
                refusedWith = 431;
                break;
            }
            refusedWith = text.size() > MAX_HEAD ? 431 : ReadHead(text);
            break;

        case eStage::Body:
            TakeBody();
            if (bodyLeft > 0) return eHttpRead::NeedsMore;
            stage = eStage::Head;
            return eHttpRead::Complete;

        case eStage::Chunk:
            TakeBody();
            if (bodyLeft > 0) return eHttpRead::NeedsMore;
            stage = eStage::ChunkEnd;
            break;

        case eStage::ChunkSize:
        case eStage::ChunkEnd:
        case eStage::Trailer:
            if (!TakeUntil("\r\n", text)) {
                if (bytes.size() - at <= MAX_LINE) return eHttpRead::NeedsMore;
                refusedWith = 400;
                break;
            }
            if (stage == eStage::ChunkSize) {
                refusedWith = ReadChunkSize(text);
            } else if (stage == eStage::ChunkEnd) {
                // The data of a chunk is followed directly by a line end, so the text before that
                // end must be empty. Anything else means that the size did not fit the data.
                if (!text.empty()) refusedWith = 400;
                stage = eStage::ChunkSize;
            } else if (text.empty()) {
                // Lines of the trailer are dropped one by one until the empty one, which ends the
                // request.
                stage = eStage::Head;
                return eHttpRead::Complete;
            }
            break;
        }
    }
    return eHttpRead::Refused;
}

bool HttpParser::TakeUntil(std::string_view end, std::string_view& text) {
    const size_t found = bytes.find(end, std::max(at, searched));
    if (found == std::string::npos) {
        // The end may be split between two arrivals: of "\r\n\r\n" three bytes may be here
        // already, so the last three are searched again next time. The min keeps a shorter buffer
        // from giving a position below zero.
        searched = bytes.size() - std::min(bytes.size(), end.size() - 1);
        return false;
    }
    text = std::string_view(bytes).substr(at, found - at);
    at = searched = found + end.size();
    return true;
}

void HttpParser::TakeBody() {
    const size_t count = std::min(bodyLeft, bytes.size() - at);
    request.body.append(bytes, at, count);
    at += count;
    bodyLeft -= count;
}

int HttpParser::ReadHead(std::string_view head) {
    const size_t lineEnd = head.find("\r\n");
    const std::string_view line = head.substr(0, lineEnd);
    const size_t first = line.find(' '), last = line.rfind(' ');
    // With a single space one of the three parts is missing. A target that contains spaces passes
    // here, as only the first and last one count, and is refused by ReadTarget.
    if (first == std::string_view::npos || first == last) return 400;
    request.method = line.substr(0, first);
    request.target = line.substr(first + 1, last - first - 1);
    const std::string_view version = line.substr(last + 1);
    if (!version.starts_with("HTTP/")) return 400;
    if (version != "HTTP/1.1" && version != "HTTP/1.0") return 505;
    if (request.method != "GET" && request.method != "POST" && request.method != "HEAD") return 405;
    if (const int refusal = ReadTarget()) return refusal;

    // from stands on the line end before a header, hence the steps of 2. A head of only the
    // request line has no such end, and the loop does not run.
    for (size_t from = lineEnd; from != std::string_view::npos;) {
        const size_t end = head.find("\r\n", from + 2);
        const std::string_view header =
            head.substr(from + 2, end == std::string_view::npos ? end : end - from - 2);
        if (const int refusal = ReadHeader(header)) return refusal;
        from = end;
    }
    const std::string connection = ToLower(request.Header("connection"));
    const bool old = version == "HTTP/1.0";
    // HTTP/1.1 stays open unless the header says "close"; HTTP/1.0 closes unless it says
    // "keep-alive".
    request.keepAlive = connection.find(old ? "keep-alive" : "close") == std::string::npos ? !old : old;
    return ReadLength();
}

int HttpParser::ReadTarget() {
    const std::string_view target = request.target;
    if (!target.starts_with('/')) return 400;
    if (std::any_of(target.begin(), target.end(), [](char c) { return c <= ' ' || c == 0x7f; })) return 400;
    const size_t question = target.find('?');
    if (question != std::string_view::npos) request.query = target.substr(question + 1);
    return DecodePath(target.substr(0, question), request.path) ? 0 : 400;
}

int HttpParser::ReadHeader(std::string_view line) {
    const size_t colon = line.find(':');
    if (colon == 0 || colon == std::string_view::npos) return 400;
    const std::string_view name = line.substr(0, colon), value = Trim(line.substr(colon + 1));
    // The name is not trimmed, so "Host :" is refused for its space.
    if (!std::all_of(name.begin(), name.end(), IsNameCharacter)) return 400;
    if (std::any_of(value.begin(), value.end(), [](char c) { return uint8_t(c) < ' ' && c != '\t'; }))
        return 400;
    if (request.headers.size() == MAX_HEADERS) return 431;
    request.headers.emplace_back(ToLower(name), value);
    return 0;
}

int HttpParser::ReadLength() {
    bodyLeft = 0;
    stage = eStage::Body;
    bool hasLength = false;
    for (const auto& [name, value] : request.headers) {
        if (name != "content-length") continue;
        uint64_t length = 0;
        if (!ReadNumber(value, 10, length)) return 400;
        if (length > MAX_BODY) return 413;
        // The same length may be repeated, but two different ones leave open where the body ends.
        if (hasLength && length != bodyLeft) return 400;
        hasLength = true;
        bodyLeft = length;
    }
    if (const std::string coding = ToLower(request.Header("transfer-encoding")); !coding.empty()) {
        if (hasLength) return 400;
        if (coding != "chunked") return 501;
        stage = eStage::ChunkSize;
    }
    wishesToContinue = ToLower(request.Header("expect")) == "100-continue";
    return 0;
}

int HttpParser::ReadChunkSize(std::string_view line) {
    uint32_t size = 0;
    if (!ReadNumber(Trim(line.substr(0, line.find(';'))), 16, size)) return 400;
    // The limit is for all chunks together. The subtraction cannot wrap, because each chunk was
    // held against the same limit before it was added.
    if (size > MAX_BODY - request.body.size()) return 413;
    bodyLeft = size;
    // A chunk of size 0 has no data and is the last one.
    stage = size > 0 ? eStage::Chunk : eStage::Trailer;
    return 0;
}
