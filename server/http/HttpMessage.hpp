#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct HttpRequest {
    std::string method;
    std::string target;                                         // as sent, safe to log
    std::string path;                                           // decoded, without the query
    std::string query;                                          // as sent, without "?"
    std::vector<std::pair<std::string, std::string>> headers;   // names in lower case
    std::string body;
    bool keepAlive = true;

    std::string_view Header(std::string_view name) const;   // empty when absent
};

struct HttpAnswer {
    int status = 200;
    std::string type = "text/plain; charset=utf-8";
    std::string body;
    bool cut = false;   // half of the body is sent, then the connection closes
    std::string note;   // more words for the log
};

const char* StatusText(int status);
