#include "engine/core/Arguments.hpp"
#include <cstdio>
#include <cstdlib>

bool Arguments::Next() {
    if (left.empty()) return false;
    option = left.front();
    left = left.subspan(1);
    if (option != "--help" && option != "-h") return true;
    std::fputs(usage, stdout);
    std::exit(0);
}

// Never the next option, nor the nothing that a script's unset variable leaves.
std::string Arguments::TakeText() {
    const std::string text = left.empty() ? "" : left.front();
    if (text.empty() || text.starts_with("--")) Fail(option + " needs a value");
    left = left.subspan(1);
    return text;
}

void Arguments::Fail(const std::string& why) const {
    std::fprintf(stderr, "%s\n%s", why.c_str(), usage);
    std::exit(2);
}
