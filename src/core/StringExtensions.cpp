#include "core/StringExtensions.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Utf8.hpp"
#include <charconv>
#include <clocale>
#include <cwctype>
#include <stdexcept>

constexpr size_t NPOS = std::string_view::npos;
constexpr std::string_view WHITE_SPACE = " \t\n\v\f\r";

static std::u32string Characters(std::string_view text) {
    std::u32string characters;
    for (size_t at = 0; at < text.size();) characters += Utf8::Next(text, at);
    return characters;
}

static std::string Encoded(std::u32string_view characters) {
    std::string text;
    for (const char32_t c : characters) Utf8::Append(text, c);
    return text;
}

// The cases of all alphabets, whatever the machine's language.
static locale_t Unicode() {
    static const locale_t all = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    static const locale_t used = all ? all : newlocale(LC_CTYPE_MASK, "C", nullptr);
    return used;
}
static char32_t Lower(char32_t c) {
    return c < 128 ? char32_t(std::tolower(int(c))) : towlower_l(c, Unicode());
}
static char32_t Upper(char32_t c) {
    return c < 128 ? char32_t(std::toupper(int(c))) : towupper_l(c, Unicode());
}

static std::string Mapped(std::string_view text, char32_t (*map)(char32_t)) {
    std::string result;
    for (size_t at = 0; at < text.size();) Utf8::Append(result, map(Utf8::Next(text, at)));
    return result;
}

template <class T> static std::optional<T> NumberIn(std::string_view text) {
    text = Trimmed(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

bool Contains(std::string_view source, std::string_view toCheck, eStringComparison comparison) {
    return comparison == eStringComparison::Ordinal ? source.find(toCheck) != NPOS
                                                    : ContainsCI(source, toCheck);
}

bool ContainsCI(std::string_view text, std::string_view value) {
    return UpperCase(text).find(UpperCase(value)) != NPOS;
}

bool ContainsChars(std::string_view filter, std::string_view value, bool caseSensitive,
                   bool mustBeContiguous) {
    const std::u32string wanted = Characters(filter);
    size_t found = 0;
    for (const char32_t c : Characters(value)) {
        const char32_t next = wanted.at(found);
        if (caseSensitive ? c == next : Lower(c) == Lower(next)) {
            if (++found == wanted.size()) return true;
        } else if (mustBeContiguous) {
            found = 0;
        }
    }
    return false;
}

static std::optional<std::vector<int>> VersionIn(std::string_view text) {
    std::vector<int> parts;
    for (const auto part : SplitAt(text, '.', eEmptyPieces::Kept))
        parts.push_back(NumberIn<int>(part).value_or(-1));
    if (parts.size() >= 2 && parts.size() <= 4 && std::ranges::min(parts) >= 0) return parts;
    Log::Error("No version: " + std::string(text));
    return std::nullopt;
}

bool VersionGreaterEqual(std::string_view a, std::string_view b) {
    const auto first = VersionIn(a), second = first ? VersionIn(b) : std::nullopt;
    return second && first >= second;
}

bool VersionGreater(std::string_view a, std::string_view b) {
    return VersionGreaterEqual(a, b) && !VersionGreaterEqual(b, a);
}

std::string_view GetPortion(std::string_view text, int count) {
    if (count < 0) throw std::out_of_range("A portion of less than nothing");
    size_t end = 0;
    for (; count > 0 && end < text.size(); --count) Utf8::Next(text, end);
    return text.substr(0, end);
}

char32_t Last(std::string_view text) {
    const std::u32string characters = Characters(text);
    return characters.at(characters.size() - 1);
}

std::string_view Trimmed(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(WHITE_SPACE), text.size()));
    return text.substr(0, text.find_last_not_of(WHITE_SPACE) + 1);
}

std::vector<std::string_view> SplitAt(std::string_view text, char separator, eEmptyPieces empty) {
    std::vector<std::string_view> pieces;
    for (size_t from = 0; from <= text.size();) {
        const size_t end = std::min(text.find(separator, from), text.size());
        if (end > from || empty == eEmptyPieces::Kept) pieces.push_back(text.substr(from, end - from));
        from = end + 1;
    }
    return pieces;
}

std::vector<std::string_view> GetLines(std::string_view text) { return SplitAt(text, '\n'); }
int GetLineCount(std::string_view text) { return int(GetLines(text).size()); }

std::vector<int> IndicesOf(std::string_view text, std::string_view value) {
    if (value.empty()) throw std::invalid_argument("Nothing to look for");
    const std::u32string all = Characters(text), wanted = Characters(value);
    std::vector<int> indices;
    for (size_t at = all.find(wanted); at != NPOS; at = all.find(wanted, at + 1)) indices.push_back(int(at));
    return indices;
}

int IndexOfNth(std::string_view text, char32_t c, int n) {
    const std::vector<int> indices = IndicesOf(text, Encoded({&c, 1}));
    return n >= 1 && n <= int(indices.size()) ? indices[size_t(n - 1)] : -1;
}

std::string_view GetPrefix(std::string_view text) { return text.substr(0, text.find('_')); }

std::string_view GetPostfix(std::string_view text, std::string_view c) {
    size_t at = text.rfind(c);
    if (at >= text.size()) return text;
    Utf8::Next(text, at);
    return text.substr(at);
}

std::string_view RemoveUnderscorePostfix(std::string_view text) { return RemoveLastOccurance(text, "_"); }
std::string_view RemoveExtension(std::string_view text) { return RemoveLastOccurance(text, "."); }
std::string_view RemoveLastOccurance(std::string_view text, std::string_view what) {
    return text.substr(0, text.rfind(what));
}

std::string_view RelativeToAssets(std::string_view path) {
    const size_t at = path.find("Assets");
    return at == NPOS ? path : path.substr(at);
}

std::string ReplaceLastOccurrence(std::string_view text, std::string_view find, std::string_view replace) {
    const size_t at = text.rfind(find);
    return at == NPOS ? std::string(text) : std::string(text).replace(at, find.size(), replace);
}

int GetPostfixValue(std::string_view text) { return SafeParseInt(GetPostfix(text)); }

bool TryGetPostfixValue(std::string_view text, int& result) {
    const auto number = NumberIn<int>(GetPostfix(text));
    result = number.value_or(0);
    return number.has_value();
}

std::string RemoveWhitespaces(std::string_view text) {
    std::string result;
    bool inRun = false;
    for (const char c : text) {
        const bool isSpace = WHITE_SPACE.find(c) != NPOS;
        if (!isSpace || !inRun) result += isSpace ? ' ' : c;
        inRun = isSpace;
    }
    return result;
}

std::string Replaced(std::string text, std::string_view what, std::string_view with) {
    if (what.empty()) return text;
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

std::string NormalizePath(std::string_view path, char from, char to) {
    return Replaced(std::string(path), {&from, 1}, {&to, 1});
}

std::string ReplaceAt(std::string_view text, int index, char32_t newChar) {
    std::u32string characters = Characters(text);
    characters.at(size_t(index)) = newChar;
    return Encoded(characters);
}

std::string ToUpperAt(std::string_view text, int index) {
    return ReplaceAt(text, index, Upper(Characters(text).at(size_t(index))));
}
std::string LowerCase(std::string_view text) { return Mapped(text, Lower); }
std::string UpperCase(std::string_view text) { return Mapped(text, Upper); }

std::string ToTitleCase(std::string_view text) {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        const char32_t c = Utf8::Next(text, at);
        Utf8::Append(result, c == '_' && at < text.size() ? Upper(Utf8::Next(text, at)) : c);
    }
    return result;
}

std::string SplitCamelCase(std::string_view text) {
    const auto isLower = [&](size_t i) { return i < text.size() && text[i] >= 'a' && text[i] <= 'z'; };
    const auto isUpper = [&](size_t i) { return i < text.size() && text[i] >= 'A' && text[i] <= 'Z'; };
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        result += text[i];
        if (isUpper(i + 1) && (isLower(i) || (isUpper(i) && isLower(i + 2)))) result += ' ';
    }
    return result;
}

std::string SplitPascalCase(std::string_view text) {
    return text.empty() ? "" : ToUpperAt(SplitCamelCase(text), 0);
}

std::string ToProperCase(std::string_view text) {
    std::u32string all = Characters(text);
    const auto isLetter = [](char32_t c) { return iswalpha_l(c, Unicode()) != 0; };
    for (auto word = all.begin(); (word = std::find_if(word, all.end(), isLetter)) != all.end();) {
        const auto end = std::find_if(word, all.end(), [&](char32_t c) { return !isLetter(c) && c != '\''; });
        if (std::any_of(word, end, [](char32_t c) { return Upper(c) != c; }))
            std::transform(word, end, word, Lower);
        *word = Upper(*word);
        word = end;
    }
    return Encoded(all);
}

static float HexChannel(std::string_view hex, size_t index) {
    uint8_t value = 0;
    const auto pair = hex.substr(std::min(index * 2, hex.size()), 2);
    const auto end = pair.data() + pair.size();
    if (pair.size() < 2 || std::from_chars(pair.data(), end, value, 16).ptr != end)
        throw std::invalid_argument("No colour: " + std::string(hex));
    return float(value) / 255;
}

Color HexToRGB(std::string_view hex) {
    return {HexChannel(hex, 0), HexChannel(hex, 1), HexChannel(hex, 2), 1};
}
Color HexToRGBA(std::string_view hex) { return HexToRGB(hex) * Color{1, 1, 1, HexChannel(hex, 3)}; }
int SafeParseInt(std::string_view text) { return NumberIn<int>(text).value_or(0); }
float SafeParseFloat(std::string_view text) {
    return NumberIn<float>(Replaced(std::string(text), ",", "")).value_or(0);
}

static DateTime AfterEpoch(std::string_view text, double unitMs) {
    constexpr double LAST_MS = 253402300799999;   // the end of the year 9999
    const double ms = NumberIn<double>(text).value_or(NAN) * unitMs;
    if (!(ms >= DateTime::NEVER && ms <= LAST_MS))
        throw std::invalid_argument("No time: " + std::string(text));
    return EpochTime + TimeSpan{std::llround(ms)};
}

DateTime UnixTimeSecondsToDateTime(std::string_view text) { return AfterEpoch(text, 1000); }
DateTime UnixTimeMilliSecondsToDateTime(std::string_view text) { return AfterEpoch(text, 1); }

int64_t ToEnum(std::string_view text, const TypeInfo& enumType) {
    int64_t all = 0;
    for (const auto name : SplitAt(text, ',', eEmptyPieces::Kept)) {
        auto one = enumType.ValueOf(Trimmed(name));
        if (!one) one = NumberIn<int64_t>(name);
        if (!one) throw std::invalid_argument(std::string(text) + " is no " + std::string(enumType.name));
        all |= *one;
    }
    return all;
}

std::string UnlockStringBasedOnProgress(std::string_view text, float progress) {
    struct Step {
        float above;
        size_t every;
    };
    constexpr Step STEPS[] = {{0, 4},     {0.11f, 7}, {0.11f, 11}, {0.21f, 5},
                              {0.31f, 3}, {0.41f, 6}, {0.51f, 8},  {0.61f, 2}};
    if (progress >= 0.75f) return std::string(text);
    std::u32string characters = Characters(text);
    for (size_t i = 0; i < characters.size(); ++i) {
        const auto shows = [&](Step step) { return progress > step.above && i % step.every == 0; };
        if (characters[i] != ' ' && std::ranges::none_of(STEPS, shows)) characters[i] = '-';
    }
    return Encoded(characters);
}

std::string PercentEncoded(std::string_view text) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF", PLAIN = "-_.~";
    std::string encoded;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if (std::isalnum(byte) || PLAIN.find(c) != PLAIN.npos)
            encoded += c;
        else
            encoded += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]};
    }
    return encoded;
}
