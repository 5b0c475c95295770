/*
 * Builds source text in one growing string, with the indentation and the braces kept by scopes.
 * Block and BlockNL write a header and an opening brace, and the Scope they return writes the
 * closing brace when it is destroyed, so nested C++ scopes mirror nested blocks. IndentLevel and
 * ExtraNewlines must grow and shrink together.
 */
#pragma once
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"

// Collects lines of source text. With arguments, a line is a pattern for Formatted.
struct KS_IndentedWriter {
    // Closes its block when it ends.
    struct [[nodiscard]] Scope {
        KS_IndentedWriter& writer;
        ~Scope() { writer.Dispose(); }
    };

    std::string Content;
    int IndentLevel = 0;
    std::vector<bool> ExtraNewlines;   // of each open block: whether an empty line follows it

    std::string GetIndentation() const { return std::string(size_t(IndentLevel) * 4, ' '); }

    template <class... A> void Write(std::string_view line = {}, const A&... format) {
        // A leading line break goes out before the indentation, so the empty line holds no spaces
        // and the text behind it is still indented.
        const size_t start = line.starts_with('\n') ? 1 : 0;
        if (!line.empty())
            Content.append(line.substr(0, start))
                .append(GetIndentation())
                .append(Formatted(line.substr(start), format...));
        Content += '\n';
    }
    template <class... A> Scope Block(std::string_view line, const A&... format) {
        return Open(Formatted(line, format...), false);
    }
    template <class... A> Scope BlockNL(std::string_view line, const A&... format) {
        return Open(Formatted(line, format...), true);
    }

    void Dispose() {
        if (IndentLevel <= 0)
            return Log::Error(
                "[Error] Indendation level should not be zero or below when disposing an indent block!");
        --IndentLevel;
        Write(Pop(ExtraNewlines) ? "}\n" : "}");
    }

private:
    Scope Open(std::string_view header, bool extraNewline) {
        ExtraNewlines.push_back(extraNewline);
        Write(header);
        Write("{");
        ++IndentLevel;
        // Built in place for the caller, so it closes the block once; a copy would close it again.
        return {*this};
    }
};
