/*
 * Cuts a text into tokens, one for each call of GetToken, which moves the borrowed tokenizer past
 * what it returns. The first character behind blanks and comments picks the parser for a string, a
 * name or a number, and the rest are single characters from a table. Malformed input is logged or
 * comes back as Unknown, and the end of the text gives EOS on each further call.
 */
#include "content/serializer/KS_Tokenizer.hpp"
#include "content/serializer/KivSerializer.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(KS_TokenType, Unknown, LBracket, RBracket, LBrace, RBrace, LAngleBracket, RAngleBracket, Comma,
        Equals, Float, Int, Bool, String, Identifier, Dot, Semicolin, Plus, EOS)

std::string KS_Token::ToString() const { return Formatted("{0} ({1})", Content, Type); }

namespace KivSerializer {

using enum KS_TokenType;

constexpr std::pair<char, KS_TokenType> PUNCTUATION[] = {
    {';', Semicolin}, {'<', LAngleBracket}, {'=', Equals},   {'>', RAngleBracket}, {'+', Plus},  {',', Comma},
    {'.', Dot},       {'[', LBracket},      {']', RBracket}, {'{', LBrace},        {'}', RBrace}};

static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
// All beyond ASCII count as letters.
static bool IsLetter(char c) { return uint8_t(c) >= 128 || std::isalpha(c); }

template <class F> static std::string TakeWhile(KS_Tokenizer& tokenizer, F belongs) {
    std::string taken;
    for (; tokenizer.Valid() && belongs(tokenizer.Current()); ++tokenizer) taken += tokenizer.Current();
    return taken;
}

KS_Token GetToken(KS_Tokenizer& tokenizer) {
    const auto skipBlanks = [&] { TakeWhile(tokenizer, [](char c) { return IsWhitespace(c) || IsEOL(c); }); };
    // Blanks are skipped again after each comment, as another comment may follow. A single slash
    // is no comment and ends up as Unknown.
    for (skipBlanks(); tokenizer[0] == '/' && tokenizer[1] == '/'; skipBlanks()) SkipToNextLine(tokenizer);
    if (!tokenizer.Valid()) return {EOS, ""};
    const char first = tokenizer.Current();
    if (first == '"') return ParseString(tokenizer);
    if (IsLetter(first)) return ParseIdentifier(tokenizer);
    if (IsDigit(first) || first == '-') return ParseNumber(tokenizer);
    // Moves on before the lookup, so that an unknown character is consumed too and cannot come
    // back forever.
    ++tokenizer;
    for (const auto& [character, type] : PUNCTUATION)
        if (character == first) return {type, {first}};
    return {Unknown, {first}};
}

KS_Token ParseString(KS_Tokenizer& tokenizer) {
    // Without a closing quote the string takes the rest of the text, and the step past the quote
    // then stays at the end.
    KS_Token token{String, TakeWhile(++tokenizer, [](char c) { return c != '"'; })};
    ++tokenizer;
    return token;
}

KS_Token ParseIdentifier(KS_Tokenizer& tokenizer) {
    const std::string name =
        TakeWhile(tokenizer, [](char c) { return IsLetter(c) || IsDigit(c) || c == '_'; });
    return {name == "true" || name == "false" ? Bool : Identifier, name};
}

KS_Token ParseNumber(KS_Tokenizer& tokenizer) {
    // Takes signs and dots wherever they stand, so 1-2 is one faulty token and not two numbers.
    KS_Token token{Int, TakeWhile(tokenizer, [](char c) { return IsDigit(c) || c == '-' || c == '.'; })};
    for (size_t i = 1; i < token.Content.size(); ++i) {
        if (token.Content[i] == '-') Error("Misplaced minus sign");
        // The first dot turns Int into Float; a second one finds Float already there and is
        // reported.
        if (token.Content[i] == '.' && std::exchange(token.Type, Float) == Float)
            Error("Invalid numeric value");
    }
    // The suffix is dropped, so 1.5f gives the content 1.5. Behind an Int it stays and begins the
    // next token.
    if (token.Type == Float && tokenizer.Current() == 'f') ++tokenizer;
    return token;
}

void SkipToNextLine(KS_Tokenizer& tokenizer) {
    TakeWhile(tokenizer, [](char c) { return !IsEOL(c); });
    // Two different line-end characters count as one line end, as in \r\n, while \n\n moves by
    // one.
    tokenizer += IsEOL(tokenizer[1]) && tokenizer[1] != tokenizer[0] ? 2 : 1;
}

}   // namespace KivSerializer
