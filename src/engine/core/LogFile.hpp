#pragma once
#include <string>

enum class eLogLevel;

// Where the log's lines go: to standard error or, once a file is open, into that, and only what went wrong to both.
struct LogFile {
    static void Open(const std::string& path);   // begins it anew
    static void Write(eLogLevel level, std::string_view text);
};
