/*
 * Looks up a header of a received request and gives the words that go with a status in an answer.
 */
#include "server/http/HttpMessage.hpp"

std::string_view HttpRequest::Header(std::string_view name) const {
    for (const auto& [key, value] : headers) {
        // The first of several equal names wins, and name has to come in lower case, as the stored
        // ones are.
        if (key == name) return value;
    }
    return {};
}

const char* StatusText(int status) {
    switch (status) {
    case 101: return "Switching Protocols";
    case 200: return "OK";
    case 400: return "Bad Request";
    case 403: return "Forbidden";
    case 404: return "Not Found";
    case 405: return "Method Not Allowed";
    case 413: return "Content Too Large";
    case 431: return "Request Header Fields Too Large";
    case 500: return "Internal Server Error";
    case 501: return "Not Implemented";
    case 505: return "HTTP Version Not Supported";
    }
    return "Unknown";
}
