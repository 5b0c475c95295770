#pragma once
#include <string>
#include <string_view>

// Named texts that change how the program runs, given with `--set NAME=VALUE`: the language, the reported system,
// what the stand-ins of store and advertisements answer.
struct Settings {
    static void Set(std::string name, std::string value);
    static void Clear();
    static const std::string& Get(std::string_view name);   // empty when it was not given
    static std::string Get(std::string_view name, std::string_view otherwise);
    static bool Is(std::string_view name, std::string_view value) { return Get(name) == value; }
};
