#include "app/Options.hpp"
#include <doctest/doctest.h>

TEST_CASE("accounts travel in the clear on this machine only") {
    struct Case {
        std::string server;
        bool isAccepted;
    };
    const Case cases[] = {
        {"http://127.0.0.1:8080/1", true},   {"https://play.example", true}, {"http://play.example", false},
        {"http://127.0.0.1.example", false}, {"play.example", false},
    };
    for (const Case& c : cases) {
        INFO(c.server);
        char* const arguments[] = {const_cast<char*>("--server"), const_cast<char*>(c.server.c_str())};
        CHECK(Options::Parse(arguments).error.empty() == c.isAccepted);
    }
}
