/*
 * Helpers for formatting times, numbers and sizes, for parsing, memory and call stack reports,
 * files, timing and Bezier curves. They are largely independent, but some build on others:
 * GetMemoryLog takes its figures from GetMemoryUse and prints them with GetSizeText, BezierPoints
 * calls BezierSample for its points, and the Measure that logs wraps the one that times.
 * IncrementNumber is a coroutine spread over frames; the others answer at once.
 */
#include "core/KivUtils.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/KivBezier3.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/CallStack.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/device/Device.hpp"
#include "engine/draw/Texture.hpp"
#include <cfloat>
#include <charconv>
#include <filesystem>
#include <malloc.h>

std::string KivUtils::ToStringIdName(int id, std::string_view niceName) {
    return Formatted("Id: {0} ({1})", id, OrDefault(niceName, "<unnamed>"));
}

void KivUtils::CopyFields(const TypeInfo& type, void* to, const void* from) {
    if (!to || !from) return Log::Error("Invalid arguments");
    CopyValue(type, from, to);
}

// Both ends are included and the count may run downwards: 3 to 1 gives 3, 2, 1. Equal ends give a
// single number.
std::vector<int> KivUtils::GetArray(int first, int last) {
    std::vector<int> numbers{first};
    while (first != last) numbers.push_back(first += first < last ? 1 : -1);
    return numbers;
}

std::string KivUtils::ColorToHex(Color c) { return RGBHex({Clamp01(c.r), Clamp01(c.g), Clamp01(c.b)}); }
Color KivUtils::HexToColor(std::string_view hex) { return HexToRGB(hex); }
std::string KivUtils::WrapInHexColor(std::string_view text, std::string_view hexColor) {
    return Formatted("[{0}]{1}[-]", hexColor, text);
}

std::string KivUtils::GetTimeLeftString(float seconds) {
    // Rounded to milliseconds before the fraction is cut off, so 59.9996 s counts as a full minute
    // while 59.9 s still shows 59 seconds.
    const int64_t ms = std::llround(double(seconds) * 1000), left = ms / 1000;
    return ms <= 0 ? "00:00:00" : Formatted("{0}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60);
}

std::string KivUtils::ConvertSecondsToTimeString(int seconds) {
    return Formatted("{0}:{1:D2}:{2}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}
std::string_view KivUtils::ConvertIntToRomanNumeral(int amount) { return ToRomanNumerals(amount); }

std::string KivUtils::GetNumberString(int number) {
    constexpr std::array ENDINGS{"th", "st", "nd", "rd"};
    // 11, 12 and 13 take "th" in any hundred: for 112 the tens digit is 1. Otherwise the last
    // digit picks the ending, so 21 gets "st", and digits past the list fall back to "th". Zero
    // and negative numbers get no ending.
    const bool isTeen = number / 10 % 10 == 1;
    return std::to_string(number) +
           (number <= 0 ? "" : GetValueOrDefaultAt(ENDINGS, isTeen ? 0 : number % 10, "th"));
}

int KivUtils::GetTwoDigits(int value, int index) {
    // Pairs are counted from the right: 12345 gives 45 at index 0, 23 at index 1 and 1 at index 2.
    // Reaching 0 stops the recursion early, however large the index is.
    return index > 0 && value != 0 ? GetTwoDigits(value / 100, index - 1) : value % 100;
}
int KivUtils::GetDigitCount(int value) { return value < 10 ? 1 : 1 + GetDigitCount(value / 10); }

bool KivUtils::TryPraseIntCS(std::string_view text, int& value) {
    // Set first, because from_chars leaves value alone when it fails. Empty text and numbers too
    // large for int therefore answer false with 0.
    value = 0;
    // Signs and spaces are refused. Commas may stand anywhere but in front and are dropped without
    // checking the grouping, so "1,234" and "12,34" both parse as 1234.
    if (text.starts_with(',') || text.find_first_not_of("0123456789,") != text.npos) return false;
    const std::string digits = Replaced(std::string(text), ",", "");
    return std::from_chars(digits.data(), digits.data() + digits.size(), value).ec == std::errc();
}

static std::string LargeSize(int64_t bytes, const char* gap) {
    const auto in = [&](int64_t unit, const char* name) {
        return Formatted("{0:0.00}{1}{2}", double(bytes) / double(unit), gap, name);
    };
    // A size of exactly one MB or GB already takes the larger unit and reads 1.00.
    return bytes < KivUtils::MB   ? in(KivUtils::KB, "KB")
           : bytes < KivUtils::GB ? in(KivUtils::MB, "MB")
                                  : in(KivUtils::GB, "GB");
}

std::string KivUtils::GetSizeText(int64_t bytes) {
    return bytes < KB ? Formatted("{0}B", bytes) : LargeSize(bytes, "");
}
void KivUtils::GetSizeText(std::string& builder, int64_t bytes) {
    // Appends to the builder and keeps what it holds; the wording differs from the other overload
    // by its gap and "Bytes".
    builder += bytes < KB ? Formatted("{0} Bytes", bytes) : LargeSize(bytes, " ");
}

std::u16string KivUtils::XORString(std::u16string input, int key) {
    // Only the low 16 bits of the key take part. The same key applied a second time gives the
    // input back.
    for (char16_t& c : input) c ^= char16_t(key);
    return input;
}

KivUtils::MemoryUse KivUtils::GetMemoryUse() {
    const auto heap = mallinfo2();
    // arena leaves out blocks that malloc mapped separately, so hblkhd is added to both the used
    // and the total size. Texture bytes count in the two overall figures but not in the two heap
    // figures.
    const auto used = int64_t(heap.uordblks + heap.hblkhd), size = int64_t(heap.arena + heap.hblkhd);
    return {used + int64_t(Texture::aliveBytes), size + int64_t(Texture::aliveBytes), used, size};
}

std::string KivUtils::GetMemoryLog(bool shortHand) {
    std::string report = "Memory:\n";
    const auto line = [&](const char* brief, const char* label, int64_t bytes) {
        // The += yields report itself, so the label is in place before GetSizeText appends the
        // size to the same string.
        GetSizeText(report += shortHand ? brief : label, bytes);
        report += '\n';
    };
    const MemoryUse use = GetMemoryUse();
    line("TUA: ", "Total Allocated: ", use.allocated);
    line("TUR: ", "Total Reserved: ", use.reserved);
    line("MUS: ", "Heap Used: ", use.heapUsed);
    line("MHS: ", "Heap Size: ", use.heapSize);
    return report +
           Formatted("{0}{1} MB", shortHand ? "DVM: " : "Device Memory: ", Device::MemoryMegabytes());
}

std::string KivUtils::GetCallStack() { return JoinString(CallStack(), " -> ", &StackFrame::function); }

std::string KivUtils::GetCallStackVerbose(bool) {
    return JoinString(CallStack(), " -> \r\n", [](const StackFrame& frame) {
        return Formatted("{0}.{1}", frame.owner, frame.function);
    });
}

int64_t KivUtils::GetFileSize(const std::string& path) {
    return Files::Exists(path) ? int64_t(std::filesystem::file_size(path)) : 0;
}

std::string KivUtils::GetCombinedManifestContent(std::string_view match, const std::string& folder) {
    std::string all;
    for (const auto& entry :
         std::filesystem::recursive_directory_iterator(OrDefault(folder, Files::ResourceFolder()))) {
        const std::string path = entry.path();
        if (!path.ends_with("AndroidManifest.xml")) continue;
        // The heading is written before the lines are searched, so a manifest without a match
        // still shows up.
        all += "\n<<<" + path + ">>>\n";
        // Line ends are made uniform so that no kept line carries a stray carriage return.
        // Dropping the last newline avoids an empty piece at the end of the split.
        std::string text = Replaced(Files::ReadText(path), "\r\n", "\n");
        if (text.ends_with('\n')) text.pop_back();
        for (const auto line : SplitAt(text, '\n', eEmptyPieces::Kept))
            if (ContainsCI(line, match)) (all += line) += '\n';
        all += '\n';
    }
    return all;
}

float KivUtils::Measure(int nTimes, const std::function<void()>& code) {
    const Stopwatch watch;
    for (int i = 0; i < nTimes; ++i) code();
    // The total for all runs, not the average of one.
    return float(watch.ElapsedMs());
}

void KivUtils::Measure(std::string_view msg, int nTimes, const std::function<void(const std::string&)>& log,
                       const std::function<void()>& code) {
    log(Formatted("Time took to `{0}` is `{1}` ms", msg, Measure(nTimes, code)));
}

Vec3 KivUtils::BezierQuadratic(Vec3 start, Vec3 end, Vec3 control1, float t) {
    // The control point comes last here but in the middle for QuardBezierPoint, hence the changed
    // order.
    return KivMath::QuardBezierPoint(Clamp01(t), start, control1, end);
}
Vec3 KivUtils::BezierCubic(Vec3 start, Vec3 end, Vec3 control1, Vec3 control2, float t) {
    return KivBezier3{start, control1, control2, end}.P(Clamp01(t));
}

Vec3 KivUtils::BezierSample(Vec3 start, Vec3 end, std::span<const Vec3> controls, float t) {
    std::vector<Vec3> polygon{start, end};
    polygon.insert(polygon.begin() + 1, controls.begin(), controls.end());
    // De Casteljau's method: neighbours are blended until one point is left. Values 0, 10, 0 at t
    // = 0.5 become 5, 5 and then 5. Working in place is fine, because entry i + 1 is read before
    // it is overwritten.
    for (; polygon.size() > 1; polygon.pop_back())
        for (size_t i = 0; i + 1 < polygon.size(); ++i) polygon[i] = Lerp(polygon[i], polygon[i + 1], t);
    return polygon[0];
}

std::vector<Vec3> KivUtils::BezierPoints(Vec3 start, Vec3 end, std::span<const Vec3> controls, int samples) {
    // Without controls the curve is a straight line, and its two ends are enough whatever samples
    // says. With controls, one sample gives just the start, and 0 or fewer give an empty list.
    if (controls.empty()) return {start, end};
    std::vector<Vec3> points;
    for (int i = 0; i < samples; ++i)
        points.push_back(BezierSample(start, end, controls, KivMath::ShareOf(i, samples)));
    return points;
}

void KivUtils::GetMinMax_XY(std::span<const Vec3> points, Vec3& min, Vec3& max) {
    // Starting from the opposite extremes lets the first point replace both. Without points min
    // stays above max, which a caller can test for. z is held at 0.
    min = {FLT_MAX, FLT_MAX, 0};
    max = {-FLT_MAX, -FLT_MAX, 0};
    for (const Vec3 p : points) {
        min = glm::min(min, {p.x, p.y, 0});
        max = glm::max(max, {p.x, p.y, 0});
    }
}

bool KivUtils::IsWithinRadiusXY(Vec3 source, Vec3 target, float radius) {
    // Tests a square, not a circle: with radius 1, a target 0.9 away on both axes is within,
    // though its distance is about 1.27.
    return std::abs(source.x - target.x) < radius && std::abs(source.y - target.y) < radius;
}

Routine KivUtils::IncrementNumber(float start, float end, std::function<void(float)> setValue, float time,
                                  Curve animCurve) {
    for (float elapsed = 0; elapsed < time;) {
        elapsed += Clock::unscaledDt;
        // setValue must hold a function, as it is called untested. The last step may ask the curve
        // for a progress above 1.
        setValue(LerpUnclamped(start, end, animCurve.At(elapsed / time)));
        co_yield NextFrame{};
    }
    // Lands exactly on end, whatever the curve gave last. With a time of 0 or less this is the
    // only call.
    setValue(end);
}
