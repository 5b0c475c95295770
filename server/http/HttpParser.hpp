#pragma once
#include "server/http/HttpMessage.hpp"

enum class eHttpRead { NeedsMore, Complete, Refused };

// Cuts the bytes of one connection into requests. After a refusal the connection has to be closed.
class HttpParser {
public:
    static constexpr size_t MAX_HEAD = 32 * 1024;
    static constexpr size_t MAX_BODY = 1024 * 1024;

    void Add(std::string_view received) { bytes.append(received); }
    eHttpRead Next(HttpRequest& complete);

    int RefusedWith() const { return refusedWith; }
    bool TakeWishToContinue() { return std::exchange(wishesToContinue, false); }   // "Expect: 100-continue"

private:
    enum class eStage { Head, Body, ChunkSize, Chunk, ChunkEnd, Trailer };

    eHttpRead Read();
    bool TakeUntil(std::string_view end, std::string_view& text);   // the text is valid until more is added
    void TakeBody();
    int ReadHead(std::string_view head);   // these give 0, or the status that refuses the request
    int ReadTarget();
    int ReadHeader(std::string_view line);
    int ReadLength();
    int ReadChunkSize(std::string_view line);

    std::string bytes;
    size_t at = 0;         // everything before is used up
    size_t searched = 0;   // no end of a line or head starts before
    eStage stage = eStage::Head;
    HttpRequest request;
    size_t bodyLeft = 0;
    int refusedWith = 0;
    bool wishesToContinue = false;
};
