#pragma once
#include "core/Formatted.hpp"
#include <vector>

// What the match connection did, step by step. It is sent to the server when a player cannot connect.
class DebugLog {
public:
    static std::vector<std::string> lines;

    template <class... A> static void Add(std::string_view text, const A&... arguments) {
        AddLine(Formatted(text, arguments...));
    }

private:
    static void AddLine(const std::string& text);
};
