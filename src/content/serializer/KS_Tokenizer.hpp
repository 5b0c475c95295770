#pragma once
#include <string>

enum class KS_TokenType {
    Unknown,
    LBracket,
    RBracket,
    LBrace,
    RBrace,
    LAngleBracket,
    RAngleBracket,
    Comma,
    Equals,
    Float,
    Int,
    Bool,
    String,
    Identifier,
    Dot,
    Semicolin,
    Plus,
    EOS
};

struct KS_Token {
    KS_TokenType Type = KS_TokenType::Unknown;
    std::string Content;

    std::string ToString() const;   // 1.5 (Float)
};

// A place in a text that it borrows. Beyond the end every character is 0.
struct KS_Tokenizer {
    std::string_view Content;
    size_t CurrentIndex = 0;

    bool Valid() const { return CurrentIndex < Content.size(); }
    char Current() const { return (*this)[0]; }
    char operator[](size_t ahead) const {
        return CurrentIndex + ahead < Content.size() ? Content[CurrentIndex + ahead] : 0;
    }
    KS_Tokenizer& operator+=(size_t count) {
        return CurrentIndex = std::min(CurrentIndex + count, Content.size()), *this;
    }
    KS_Tokenizer& operator++() { return *this += 1; }
    std::string ToString() const { return std::string(Content.substr(CurrentIndex)); }
};

namespace KivSerializer {

KS_Token GetToken(KS_Tokenizer& tokenizer);   // behind blanks, line ends and comments
// Each begins at the first character of its token.
KS_Token ParseString(KS_Tokenizer& tokenizer);   // without escapes
KS_Token ParseIdentifier(KS_Tokenizer& tokenizer);
KS_Token ParseNumber(KS_Tokenizer& tokenizer);
void SkipToNextLine(KS_Tokenizer& tokenizer);
constexpr bool IsEOL(char c) { return c == '\r' || c == '\n'; }
constexpr bool IsWhitespace(char c) { return c == ' ' || c == '\t'; }

}   // namespace KivSerializer
