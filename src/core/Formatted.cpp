/*
 * Fills the {index,width:format} items of a text with values. Formatted walks through the text,
 * lets the chosen argument append itself through AppendTo and then pads what was added. For a
 * number, AppendTo makes a plain string of digits, scaled by a power of ten, and Append sets the
 * point, zeros, commas and sign as a Layout tells it.
 */
#include "core/Formatted.hpp"
#include "engine/core/Utf8.hpp"
#include <charconv>

// How the digits of a number are laid out.
struct Layout {
    int wholeDigits = 1;   // at least
    int decimals = 0;      // at least
    // Also how many digits of the scaled string stand behind the point.
    int mostDecimals = 0;
    bool groups = false;
};

// from_chars leaves the value alone when the text does not begin with a number or the number does
// not fit, so the fallback stands. Whatever follows the number is ignored.
static int NumberIn(std::string_view text, int otherwise) {
    int value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

// The format must not be empty, since its first character is read at once.
static Layout LayoutOf(std::string_view format) {
    if (std::isalpha(static_cast<unsigned char>(format[0]))) {
        const char letter = char(std::toupper(format[0]));
        if (letter == 'D') return {.wholeDigits = NumberIn(format.substr(1), 1)};
        const int decimals = NumberIn(format.substr(1), 2);
        return {.decimals = decimals, .mostDecimals = decimals, .groups = letter != 'F'};
    }
    // "0.0#" splits into "0" and ".0#": one whole digit, at least one decimal and at most two.
    const size_t point = std::min(format.find('.'), format.size());
    const auto whole = format.substr(0, point), decimals = format.substr(point);
    return {.wholeDigits = int(std::count(whole.begin(), whole.end(), '0')),
            .decimals = int(std::count(decimals.begin(), decimals.end(), '0')),
            .mostDecimals = int(decimals.size()) - (decimals.empty() ? 0 : 1),
            .groups = whole.find(',') != whole.npos};
}

// `digits` are those of the number times 10 to the power of mostDecimals.
static void Append(std::string& result, bool negative, std::string digits, const Layout& layout) {
    const size_t most = size_t(layout.mostDecimals);
    // Leaves at least one digit ahead of the point: 7 with two decimals becomes 007, that is 0.07.
    if (digits.size() < most + 1) digits.insert(0, most + 1 - digits.size(), '0');
    std::string whole = digits.substr(0, digits.size() - most),
                decimals = digits.substr(digits.size() - most);
    while (int(decimals.size()) > layout.decimals && decimals.back() == '0') decimals.pop_back();
    // A lone zero returns only if the layout asks for a whole digit, so "#.0" shows 0.5 as .5.
    if (whole == "0") whole.clear();
    if (int(whole.size()) < layout.wholeDigits)
        whole.insert(0, size_t(layout.wholeDigits) - whole.size(), '0');
    // Going from right to left keeps the remaining positions valid: 1234567 gets a comma at 4,
    // then at 1.
    if (layout.groups)
        for (int i = int(whole.size()) - 3; i > 0; i -= 3) whole.insert(size_t(i), ",");

    // What was rounded to zero loses its sign: -0.001 as N2 is 0.00.
    if (negative && digits.find_first_not_of('0') != digits.npos) result += '-';
    result += whole;
    if (!decimals.empty()) (result += '.') += decimals;
}

// The digits of |value| times 10 to the power of `shift`, from its shortest decimal form: 0.145 is 145, not
// what is stored for it.
template <class T> static std::string DigitsOf(T value, int shift) {
    // The zero fill ends the text for atoi, as to_chars writes no terminator.
    char text[40] = {};   // "1.45e-01"
    const std::string_view form(
        text, std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr);
    std::string digits;
    for (const char c : form.substr(0, form.find('e')))
        if (c != '.') digits += c;
    const int exponent = std::atoi(form.data() + form.find('e') + 1);

    // 0.145 is 1.45e-01, so a shift of 2 keeps -1 + 1 + 2 = 2 digits, and the 5 behind them rounds
    // 14 up to 15.
    const int kept = exponent + 1 + shift;
    // At exactly 0 the first digit can still round up to 1; below that the value is too small.
    if (kept < 0) return "0";
    const bool up = kept < int(digits.size()) && digits[size_t(kept)] >= '5';
    digits.resize(size_t(kept), '0');
    if (!up) return digits;
    // Carries through nines: 9.99 with a shift of 1 keeps 99, which turns into 00 and then 100,
    // that is 10.0.
    size_t i = digits.size();
    while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
    if (i == 0) return '1' + digits;
    ++digits[i - 1];
    return digits;
}

static std::string HexDigits(uint64_t value) {
    char digits[20];
    std::string hex(digits, std::to_chars(digits, digits + sizeof digits, value, 16).ptr);
    for (char& c : hex) c = char(std::toupper(c));
    return hex;
}

void TextOf::AppendTo(std::string& result, std::string_view format) const {
    const bool isReal = kind == eKind::Float || kind == eKind::Double;
    const char letter = format.empty() ? '\0' : char(std::toupper(format[0]));
    if (kind == eKind::Text) {
        // Only the ToString constructor fills own, and it leaves text empty. The format has no
        // effect on texts.
        result += own.empty() ? text : own;
    } else if (isReal && (format.empty() || !std::isfinite(real))) {
        // Infinity and NaN come here with any format, as they have no digits to lay out.
        char digits[32];
        const int precision = kind == eKind::Float ? 7 : 15;   // hides the last bits of sums
        result.append(
            digits,
            std::to_chars(digits, digits + sizeof digits, real, std::chars_format::general, precision).ptr);
    } else if (letter == 'X') {
        // A negative number shows its 64 bits, so -1 gives sixteen Fs.
        Append(result, false, HexDigits(uint64_t(whole)), {.wholeDigits = NumberIn(format.substr(1), 1)});
    } else {
        const Layout layout = format.empty() ? Layout{} : LayoutOf(format);
        // Two more places than the layout puts behind the point multiply by 100: 0.125 as P1 gives
        // 125, then 12.5%.
        const int shift = layout.mostDecimals + (letter == 'P' ? 2 : 0);
        const bool negative = isReal ? real < 0 : kind == eKind::Int64 && whole < 0;
        // A float is converted back first, because the shortest form of the widened double would
        // show extra digits. Negating as unsigned also holds for the lowest int64_t.
        std::string digits = kind == eKind::Float ? DigitsOf(float(real), shift)
                             : kind == eKind::Double
                                 ? DigitsOf(real, shift)
                                 : std::to_string(negative ? -uint64_t(whole) : uint64_t(whole));
        // Whole numbers need the same scale as reals: 1234 as N2 becomes 123400, then 1,234.00.
        if (!isReal) digits.append(size_t(shift), '0');
        Append(result, negative, std::move(digits), layout);
        if (letter == 'P') result += '%';
    }
}

// Fills what begins at `start` up to the width: on the right for a negative one, else on the left.
static void Pad(std::string& result, size_t start, int width) {
    // The wider type matters for the lowest int, whose absolute value does not fit an int.
    int64_t missing = std::abs(int64_t(width));
    // Counts characters rather than bytes and stops at the width; longer text is not cut.
    for (size_t at = start; at < result.size() && missing > 0; --missing) Utf8::Next(result, at);
    result.insert(width < 0 ? result.size() : start, size_t(missing), ' ');
}

std::string Formatted(std::string_view text, std::initializer_list<TextOf> arguments) {
    if (arguments.size() == 0) return std::string(text);
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if ((c == '{' || c == '}') && i + 1 < text.size() && text[i + 1] == c) {
            result += c;
            ++i;
            continue;
        }
        // Without a closing brace, the opening one is copied as plain text.
        const size_t end = c == '{' ? text.find('}', i) : text.npos;
        if (end != text.npos) {
            const auto item = text.substr(i + 1, end - i - 1);
            const size_t colon = std::min(item.find(':'), item.size());
            // Parsing stops at the comma, so "2,-8" gives 2. The fallback of -1 fails the range
            // check below.
            const int index = NumberIn(item.substr(0, colon), -1);
            if (index >= 0 && size_t(index) < arguments.size()) {
                const size_t start = result.size(), comma = item.find(',');
                arguments.begin()[index].AppendTo(result, item.substr(std::min(colon + 1, item.size())));
                // A comma behind the colon belongs to the format, as in {0:#,0}, and sets no
                // width.
                if (comma < colon) Pad(result, start, NumberIn(item.substr(comma + 1), 0));
                i = end;
                continue;
            }
        }
        result += c;
    }
    return result;
}
