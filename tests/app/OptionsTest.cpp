#include "app/Options.hpp"
#include <doctest/doctest.h>

TEST_CASE("accounts travel in the clear on this machine only") {
    struct Case {
        std::string server;
        bool isAccepted;
    };
    const Case cases[] = {
        {"http://127.0.0.1:8080/1", true},   {"https://play.example/", true}, {"http://play.example", false},
        {"http://127.0.0.1.example", false}, {"play.example", false},
    };
    for (const Case& c : cases) {
        INFO(c.server);
        char* const arguments[] = {const_cast<char*>("--server"), const_cast<char*>(c.server.c_str())};
        const Options options = Options::Parse(arguments);
        CHECK(options.error.empty() == c.isAccepted);
        CHECK_FALSE(options.server.ends_with('/'));
    }
}
