/*
 * Feeds single options to Options::Parse and checks which are refused with an error, and that a
 * server's address comes out without a slash at its end.
 */
#include "app/Options.hpp"
#include "engine/core/Settings.hpp"
#include <doctest/doctest.h>

TEST_CASE("a wrong word is refused, and so is a server that accounts would reach in the clear") {
    struct Case {
        std::string option, value;
        bool isAccepted;
    };
    const Case cases[] = {
        {"--server", "http://127.0.0.1:8080/1", true},
        {"--server", "https://play.example/", true},
        {"--server", "http://play.example", false},
        {"--server", "http://127.0.0.1.example", false},
        {"--server", "play.example", false},
        {"--set", "store=cancelled", true},
        {"--set", "consolePort=666", true},
        {"--set", "store=canceled", false},
        {"--set", "langauge=de", false},
        {"--set", "road=20,100,150,50", true},
        {"--set", "road=bad", false},
        {"--seed", "1st", false},
        {"--data", "", false},
        {"--data", "--dev", false},
    };
    for (const Case& c : cases) {
        INFO(c.option, " ", c.value);
        char* const arguments[] = {const_cast<char*>(c.option.c_str()), const_cast<char*>(c.value.c_str())};
        const Options options = Options::Parse(arguments);
        CHECK(options.error.empty() == c.isAccepted);
        CHECK_FALSE(options.server.ends_with('/'));
    }
    // Settings are shared by the whole process, so none may stay behind for later tests.
    Settings::Clear();
}
