#pragma once
#include "engine/core/DateTime.hpp"
#include "engine/core/Type.hpp"
#include <string>
#include <string_view>

// Texts are UTF-8; counts and indices are in characters. A view that is answered lies within the argument. An index
// outside the text throws std::out_of_range, a text that is not what is asked for std::invalid_argument.

inline constexpr DateTime EpochTime{0};

inline bool IsNullOrEmpty(std::string_view text) { return text.empty(); }
inline bool IsEmpty(std::string_view text) { return text.empty(); }
inline bool StartsWithFast(std::string_view text, std::string_view prefix) {
    return text.starts_with(prefix);
}
inline bool EndsWithFast(std::string_view text, std::string_view postfix) { return text.ends_with(postfix); }
inline bool EndsWithFast(std::string_view text, char postfix) { return text.ends_with(postfix); }
inline bool IsPrefix(std::string_view text, std::string_view prefix) { return StartsWithFast(text, prefix); }
inline bool IsPostfix(std::string_view text, std::string_view postfix) { return EndsWithFast(text, postfix); }
inline std::string_view OrDefault(std::string_view text, std::string_view otherwise) {
    return text.empty() ? otherwise : text;
}
inline std::string_view IfEmpty(std::string_view text, std::string_view otherwise) {
    return OrDefault(text, otherwise);
}

enum class eStringComparison { Ordinal, OrdinalIgnoreCase };   // the game has one culture
bool Contains(std::string_view source, std::string_view toCheck,
              eStringComparison comparison = eStringComparison::Ordinal);
bool ContainsCI(std::string_view text, std::string_view value);
// Whether the filter's characters come in this order. One that breaks a contiguous run does not begin the next.
bool ContainsChars(std::string_view filter, std::string_view value, bool caseSensitive,
                   bool mustBeContiguous);

// 1.0.10 is above 1.0.9, and 1.0 below 1.0.0. What is no version is logged and gives false.
bool VersionGreaterEqual(std::string_view a, std::string_view b);
bool VersionGreater(std::string_view a, std::string_view b);

std::string_view GetPortion(std::string_view text, int count);   // of its beginning
char32_t Last(std::string_view text);
std::string_view Trimmed(std::string_view text);
enum class eEmptyPieces { Dropped, Kept };
std::vector<std::string_view> SplitAt(std::string_view text, char separator,
                                      eEmptyPieces empty = eEmptyPieces::Dropped);
std::vector<std::string_view> GetLines(std::string_view text);   // without empty ones
int GetLineCount(std::string_view text);
std::string RemoveWhitespaces(std::string_view text);   // each run of white space becomes one blank
std::vector<int> IndicesOf(std::string_view text, std::string_view value);   // overlapping ones too
int IndexOfNth(std::string_view text, char32_t c, int n);   // n counts from 1; -1 when there are fewer

// These answer the whole text when it lacks what they look for.
std::string_view GetPrefix(std::string_view text);   // before the first "_"
// What stands behind the last: Icon_12 gives 12.
std::string_view GetPostfix(std::string_view text, std::string_view c = "_");
std::string_view RemoveUnderscorePostfix(std::string_view text);
std::string_view RemoveExtension(std::string_view text);
std::string_view RemoveLastOccurance(std::string_view text, std::string_view what);   // and all behind it
std::string_view RelativeToAssets(std::string_view path);
std::string ReplaceLastOccurrence(std::string_view text, std::string_view find, std::string_view replace);

int GetPostfixValue(std::string_view text);   // 0 when the postfix is no number
bool TryGetPostfixValue(std::string_view text, int& result);

std::string Replaced(std::string text, std::string_view what, std::string_view with);   // every occurrence
std::string NormalizePath(std::string_view path, char from = '\\', char to = '/');
std::string ReplaceAt(std::string_view text, int index, char32_t newChar);
std::string ToUpperAt(std::string_view text, int index);
std::string LowerCase(std::string_view text);
std::string UpperCase(std::string_view text);

std::string PercentEncoded(std::string_view text);    // to stand in an address; a blank is %20
std::string ToTitleCase(std::string_view text);       // max_hit_points gives maxHitPoints
std::string SplitCamelCase(std::string_view text);    // loadXMLFile gives load XML File
std::string SplitPascalCase(std::string_view text);   // the same, beginning with a capital
std::string ToProperCase(std::string_view text);      // Every Word So, but one in CAPITALS stays

Color HexToRGB(std::string_view hex);      // RRGGBB
Color HexToRGBA(std::string_view hex);     // RRGGBBAA
int SafeParseInt(std::string_view text);   // 0 for what is no number
float SafeParseFloat(std::string_view text);
DateTime UnixTimeSecondsToDateTime(std::string_view text);
DateTime UnixTimeMilliSecondsToDateTime(std::string_view text);

// By name or number; several, joined with commas, are combined as flags.
int64_t ToEnum(std::string_view text, const TypeInfo& enumType);
inline int64_t ParseEnum(std::string_view text, const TypeInfo& enumType) { return ToEnum(text, enumType); }
template <class E> E ToEnum(std::string_view text) { return E(ToEnum(text, TypeOf<E>())); }
template <class E> E ParseEnum(std::string_view text) { return ToEnum<E>(text); }

// Dashes give way to the characters as the progress grows from 0 to 0.75.
std::string UnlockStringBasedOnProgress(std::string_view text, float progress);
