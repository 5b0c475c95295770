/*
 * Prints log lines as `Level: text` to one or two streams.
 */
#include "engine/core/LogFile.hpp"
#include "engine/core/Log.hpp"

static FILE* file = nullptr;

void LogFile::Open(const std::string& path) {
    file = std::fopen(path.c_str(), "w");
    if (file) std::setvbuf(file, nullptr, _IOLBF, BUFSIZ);   // complete after a crash, too
}

void LogFile::Write(eLogLevel level, std::string_view text) {
    // Without a file: null and stderr. With one, Info: file and null; Error: file and stderr.
    for (FILE* to : {file, file && level == eLogLevel::Info ? nullptr : stderr})
        if (to) std::fprintf(to, "%s: %.*s\n", NameOf(level), int(text.size()), text.data());
}
