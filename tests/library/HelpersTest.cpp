/*
 * Runs the helper functions on fixed input and compares what they return with fixed expectations.
 * Most cases build a table of TextCase rows: each row turns its result into text at once, so
 * numbers, vectors, lists and booleans fit in one table, and CheckTexts compares the rows
 * afterwards. Values that a helper hands back through a reference are computed before the table
 * that reads them. What has no readable result, such as a throw, a logged line or a file's
 * content, is checked directly beside or instead of a table.
 */
#include "app/BuildSettings.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/ColorExtensions.hpp"
#include "core/KivBezier2DSpline.hpp"
#include "core/KivBezier3.hpp"
#include "core/KivGameSettings.hpp"
#include "core/KivLogger.hpp"
#include "core/KivMath.hpp"
#include "core/KivUMetrics.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/PhysicsExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/Timings.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Settings.hpp"
#include "engine/scene/SceneObject.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/TempFolder.hpp"
#include <doctest/doctest.h>

// A result and how it should read, with three decimals at most.
struct TextCase {
    // The format drops trailing zeros and rounds the rest away: 1.250 reads "1.25" and 2.0 reads
    // "2". Rows therefore can't tell apart values that differ by less than about a thousandth.
    static std::string Read(const TextOf& value) { return Formatted("{0:0.###}", value); }
    static std::string Read(Vec2 v) { return Read(v.x) + " " + Read(v.y); }
    // Vec2(v) cuts off z, so x and y go through the overload above and z is appended.
    static std::string Read(Vec3 v) { return Read(Vec2(v)) + " " + Read(v.z); }
    // Elements go back through Read, so a list of vectors reads "0 0 0, 1 0 0": spaces within an
    // element, commas between elements.
    template <class T> static std::string Read(const std::vector<T>& list) {
        return JoinString(list, ", ", [](T t) { return Read(t); });
    }

    // The default argument is evaluated where the row is written, so line names the row and not
    // this constructor. It has to stay non-explicit, because the rows are plain braces that
    // convert to TextCase.
    TextCase(const auto& result, const char* expected, int line = __builtin_LINE())
        : text(Read(result)), expected(expected), line(line) {}
    std::string text, expected;
    int line;
};

static void CheckTexts(std::span<const TextCase> cases) {
    for (const TextCase& c : cases) {
        // Without the captured line a failure would show two texts but not which row they came
        // from. CHECK goes on after a failure, so one run reports all wrong rows.
        CAPTURE(c.line);
        CHECK(c.text == c.expected);
    }
}

TEST_CASE("operations on texts count characters") {
    // "ä" is two bytes in UTF-8 but one character: "äb" padded to 4 gets two spaces, and the
    // matches of "aa" in "äaaa" start at 1 and 2, overlapping. A missing version part ranks below
    // 0, so "1.0" is less than "1.0.0". Text that doesn't fit an int gives 0 instead of throwing.
    // The unlock rows name exact letters, so the choice of revealed letters must not depend on
    // chance, and those shown at 0.3 are still shown at 0.7.
    const TextCase cases[] = {
        {Formatted("{0,-4}|{1,5:0.0}|", "äb", 1.25), "äb  |  1.3|"},
        {GetPortion("Größe", 3), "Grö"},
        {IndicesOf("äaaa", "aa"), "1, 2"},
        {IndexOfNth("a.b.c", '.', 2), "3"},
        {IndexOfNth("a.b.c", '.', 0), "-1"},
        {GetLineCount("a\n\nb\n"), "2"},
        {ContainsChars("ab", "xAxb", false, false), "True"},
        {ContainsChars("ab", "aab", true, true), "False"},
        {ContainsCI("Ärger", "äR"), "True"},
        {VersionGreater("1.0.10", "1.0.9"), "True"},
        {VersionGreaterEqual("1.0", "1.0.0"), "False"},
        {VersionGreaterEqual("1.x", "1.0"), "False"},
        {GetPrefix("Card_Hero_3"), "Card"},
        {RemoveUnderscorePostfix("Card_Hero_3"), "Card_Hero"},
        {ReplaceLastOccurrence("a-b-c", "-", "+"), "a-b+c"},
        {RelativeToAssets(NormalizePath("c:\\Assets\\a.png")), "Assets/a.png"},
        {ToTitleCase("max_hit__points_"), "maxHit_points_"},
        {SplitPascalCase("loadXMLFile"), "Load XML File"},
        {ToProperCase("über the NASA's rOAD"), "Über The Nasa's Road"},
        {SafeParseInt(" +12 "), "12"},
        {SafeParseInt("99999999999"), "0"},
        {SafeParseFloat("1,234.5"), "1234.5"},
        {UnixTimeSecondsToDateTime("86400.5").unixMs, "86400500"},
        {ParseEnum<eLayer>("UI, 2"), "SpellPlane"},
        {UnlockStringBasedOnProgress("LOCKED TITLE", 0), "------ -----"},
        {UnlockStringBasedOnProgress("LOCKED TITLE", 0.3f), "L---ED TI-LE"},
        {UnlockStringBasedOnProgress("LOCKED TITLE", 0.7f), "L-CKED TITLE"},
    };
    CheckTexts(cases);
    // Input without a sensible answer throws here: an index equal to the length, the last
    // character of nothing, five hex digits. ToEnum is also stricter than ContainsCI above, as
    // "ui" in small letters is refused.
    CHECK_THROWS(ContainsChars("", "a", true, true));
    CHECK_THROWS(ToUpperAt("a", 1));
    CHECK_THROWS(Last(""));
    CHECK_THROWS(HexToRGB("12345"));
    CHECK_THROWS(ToEnum<eLayer>("ui"));
    CHECK_THROWS(UnixTimeMilliSecondsToDateTime("soon"));
}

TEST_CASE("numbers, colours and times") {
    // Filled by one row and read in the same row: the condition of ?: is complete before grouped
    // is evaluated, so the row sees 1234 and not 0.
    int grouped = 0;
    // WrapInt includes both ends: 1 to 3 has three values, so 5 becomes 5 - 3 = 2. The tie 7.5 / 5
    // = 1.5 goes down in RoundToInterval and up in ClampAngle. WrapAngle(-1e-9f) must not return
    // 360, which is what adding 360 gives in float. RGBHex doesn't clamp: 1.2 * 255 = 306 = 0x132
    // and -1 becomes FFFFFFFF, while ColorToHex clamps to FF and 00. GetTwoDigits counts pairs
    // from the right, 56 being pair 0. XORString uses the low 16 bits of its key: 0x61 ^ 3 = 0x62.
    const TextCase cases[] = {
        {WrapInt(-1, 0, 2), "2"},
        {WrapInt(5, 1, 3), "2"},
        {ToRomanNumerals(25), "X+"},
        {ToMegabytes(int64_t(2047)), "1 KB"},
        {ToMegabytes(uint64_t(1) << 50), "1024 TB"},
        {RoundToNearestPixel(0.125f, 4), "0"},
        {RoundToInterval(7.5f, 5), "5"},
        {ClampAngle(7.5f, 5), "10"},
        {ToInt64(-1e30f), "-9223372036854775808"},
        {WrapAngle(-30), "330"},
        {WrapAngle(-1e-9f), "0"},
        {AngleToDirection(90), "1 0"},
        {LinearToDBVolume(0), "-80"},
        {KivMath::RemapClamped(7, 0, 5, 10, 20), "20"},
        {KivRandom::GetWeightedChoice(std::array{0, 0, 0}), "2"},
        {KivRandom::GetWeightedChoice(std::array{5, 0, 2}, 2), "2"},
        {KivRandom::GetWeightedChoice(std::array{4, 9}, 5), "0"},
        {KivRandom::GetWeightedChoice({}), "-1"},
        {KivRandom::ScatterPoints(1, 1, 4, 2, 2, 2, 0), "1 1 0, 1 2 0, 3 1 0, 3 2 0"},
        {RGBHex({1.2f, 0.5f, -1 / 255.0f}), "13280FFFFFFFF"},
        {KivUtils::ColorToHex({1.2f, 0.5f, -1}), "FF8000"},
        {KivUtils::GetTimeLeftString(3725), "1:02:05"},
        {KivUtils::ConvertSecondsToTimeString(125), "0:02:5"},
        {JoinString(std::array{0, 1, 12, 23, 111}, " ", KivUtils::GetNumberString), "0 1st 12th 23rd 111th"},
        {KivUtils::GetTwoDigits(123456, 1), "34"},
        {KivUtils::GetDigitCount(100), "3"},
        {KivUtils::TryPraseIntCS("1,234", grouped) ? grouped : -1, "1234"},
        {KivUtils::TryPraseIntCS("-1", grouped), "False"},
        {KivUtils::GetSizeText(1536), "1.50KB"},
        {KivUtils::XORString(u"ab", 0x10003) == u"ba", "True"},
    };
    CheckTexts(cases);
}

TEST_CASE("vectors, boxes and curves") {
    // Halfway, x = 3/8 + 1/8 = 0.5 and y = 3/8 + 3/8 = 0.75, which SplitAt, BezierCubic and
    // BezierPoints must all agree on. Q is (3(B + C) - A - D) / 4 = (0.5, 1.5), the middle point
    // of a quadratic curve that passes the same spot. The Bezier helpers of KivUtils take both
    // ends first and the inner points after them.
    const KivBezier3 arch{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}};
    // Five values from 1 to 2 lie 0.25 apart. With one value there is no gap to divide by, and the
    // start value 1 is the answer.
    std::vector<float> five, one;
    KivBezier2::GetPathSpeedModifiers(five, 5, 1, 2);
    KivBezier2::GetPathSpeedModifiers(one, 1, 1, 2);
    // The radius tests differ at the edge: InRadius accepts a distance of exactly 1 and even
    // 1.0005, KivMath::InRadius refuses 1, and IsWithinRadiusXY checks each axis alone, as (0.9,
    // 0.9) is 1.27 away and still passes. DirectionToAngle gives 270 for down although
    // AngleToDirection turns 90 into right, so the two are not inverses. Byte 11 is the highest
    // byte of z: -2 is 0xC0000000, and 0xC0 is 192.
    const TextCase cases[] = {
        {Add(Vec3(0), 1), "1 1 0"},
        {InRadius(Vec2(1.0005f, 0), Vec2(0), 1), "True"},
        {InRadius(Vec3(1, 0, 0), Vec3(0), 1), "True"},
        {KivMath::InRadius({1, 0, 0}, Vec3(0), 1), "False"},
        {DirectionToAngle({0, -1}), "270"},
        {RotatePointAroundPivot({2, 1}, {1, 1}, 90), "1 2"},
        {FlipPointVertically(Vec2(3, 5), Vec2(0, 2)), "3 -1"},
        {IsInFieldOfViewVec2({1, 1}, {1, 1}, {1, 0}, 1), "True"},
        {IsInFieldOfViewVec2({0, 0}, {1, 1}, {1, 0}, 90), "False"},
        {ApproxEqual(Vec3(1, 1, 0), Vec3(1, 1, 0)) && ApproxEqual(Vec2(0), Vec2(0)), "True"},
        {ApproxEqual(Vec3(1, 0, 0), Vec3(2, 0, 0)) || ApproxEqual(Vec2(1, 0), Vec2(-1, 0)), "False"},
        {ToByteArray(Vec3(1, 0, -2))[11], "192"},
        {TopLeft({{10, 0, 1}, {1, 2, 3}}), "9 2 1"},
        {KivMath::Bezier2DLength(Vec3(0), Vec3(9), Vec3(0)), "0"},
        {RoundToInt(KivBezier2(Vec3(0), {50000, 0, 0}, 0, 0).Length()), "50000"},
        {five, "1, 1.25, 1.5, 1.75, 2"},
        {one, "1"},
        {arch.SplitAt(0.5f)[1].A, "0.5 0.75 0"},
        {arch.Q(), "0.5 1.5 0"},
        {ClampedPositionInBounds({Vec3(0), Vec3(1)}, {2, -3, 0.5f}), "1 -1 0.5"},
        {KivUtils::IsWithinRadiusXY(Vec3(0), {0.9f, 0.9f, 5}, 1), "True"},
        {KivUtils::BezierQuadratic(Vec3(0), {2, 0, 0}, {1, 2, 0}, 0.5f), "1 1 0"},
        {KivUtils::BezierCubic(arch.A, arch.D, arch.B, arch.C, 0.5f), "0.5 0.75 0"},
        {KivUtils::BezierPoints(arch.A, arch.D, std::array{arch.B, arch.C}, 3), "0 0 0, 0.5 0.75 0, 1 0 0"},
    };
    CheckTexts(cases);
}

TEST_CASE("a spline by time, distance and height") {
    // After these calls there are two straight curves of length 4, right and then up, each taking
    // half of the time. Segment(4) puts 5 points on each, 10 in all.
    KivBezier2DSpline spline({0, 0, 0}, {4, 0, 0});
    spline.RemoveCurve();
    spline.AddCurve({4, 4, 0});
    spline.Segment(4);
    Vec3 beyond;
    float progress = 0, distance = 0, time = 0;
    // Past the end the point stays at the last one but progress goes on: 9 / 8 = 1.125. The other
    // way round, 0.75 * 8 = 6.
    spline.EvaluateDist(9, beyond, progress);
    spline.EvaluateDistFromProgress(0.75f, distance);
    // Height 3 is three quarters up the second curve, so time is 0.5 + 0.75 / 2 = 0.875.
    const Vec3 high = spline.LocalPosFromY({0, 3, 0}, time);
    const TextCase cases[] = {
        {spline.Evaluate(0.5f), "4 0 0"},
        {spline.Evaluate(7), "4 4 0"},
        {spline.GetCurveIndex(0.49f), "0"},
        {beyond, "4 4 0"},
        {std::vector{progress, distance, time}, "1.125, 6, 0.875"},
        {high, "4 3 0"},
        {spline.SplineCurveEvaluate(1, 1), "4 1 0"},
        {spline.segmentPoints->size(), "10"},
        {spline.ClosestSegmentIndex({5, 0, 0}), "4"},
    };
    CheckTexts(cases);
    // The points survive JSON, the segment points do not, and Segment is expected to leave them
    // null on the spline that was read back.
    const auto stored = Json::Make<KivBezier2DSpline>(Json::Write(spline));
    stored->Segment(4);
    CHECK((stored->points == spline.points && !stored->segmentPoints));
}

TEST_CASE("masks, bodies and agents") {
    // Layer 31 is refused even by a full mask, and layer numbers wrap at 32: 33 counts as 1, whose
    // bit is 2.
    CHECK((IsInLayerMask(~0u, 30) && !IsInLayerMask(~0u, 31) && IsInLayerMask(2, 33)));
    // The freeze helpers accept whatever has a constraints field, so no physics body is needed
    // here.
    struct {
        int constraints = 0;
    } all, place, turn, rest;
    // 112 is 16 + 32 + 64, the bits left in rest when those of the position are excepted.
    FreezeAll(all), FreezePosition(place), FreezeRotation(turn), FreezeAllExcept(rest, place.constraints);
    CHECK((all.constraints == (place.constraints | turn.constraints) && rest.constraints == 112));
    struct Agent {
        bool pathPending, hasPath;
        float remainingDistance, stoppingDistance;
        Vec3 velocity;
    };
    // Without a path a distance equal to the stopping distance counts as reached, whatever the
    // velocity. With a path the agent that still moves has not arrived, even at distance 0.
    CHECK(ReachedPath(Agent{false, false, 1, 1, Vec3(1)}));
    CHECK_FALSE(ReachedPath(Agent{false, true, 0, 1, Vec3(1)}));
}

TEST_CASE("timings, metrics and reports") {
    LoggedLines log;
    // Samples nest like brackets: END2 closes the one begun last, so B is logged before A, and an
    // END2 with nothing open throws.
    PROFILE::BEGIN2("A");
    PROFILE::BEGIN2("B");
    PROFILE::END2();
    PROFILE::END2();
    CHECK_THROWS(PROFILE::END2());
    { const auto bench = Bench::Begin("C", true); }
    KivLogger::NotSupported();
    // A null definition in the list is skipped, and submitting the unregistered 8 logs nothing.
    KivUMetrics::Init({nullptr, Ptr<KivUMetricDef>::Make(7, "win")});
    KivUMetrics::Submit(8);
    KivUMetrics::Submit(7, "crowns", Value::Of(3));
    // Makes the next submit fail, which logs the metric first and its error after it.
    Settings::Set("analytics", "TooManyRequests");
    KivUMetrics::Submit(7, "fast", Value::Of(true));
    const auto lines = log.Take();
    const char* beginnings[] = {"Sample 'B' Took: 00:00:",
                                "Sample 'A' Took: 00:00:",
                                "[BENCH (C)] ==> Min: 0 Sec: ",
                                "Functionality is not supported!",
                                "Analytics: win crowns=3",
                                "Analytics: win fast=True",
                                "Error updating metric type win with result TooManyRequests"};
    // Only beginnings are compared, as the measured times vary. The number of lines must match
    // too, so an extra line fails the check.
    CHECK(std::ranges::equal(lines, beginnings, StartsWithFast));

    CHECK(KivUtils::GetCallStackVerbose().starts_with("KivUtils.GetCallStackVerbose -> \r\n"));
    CHECK(GetLines(KivUtils::GetMemoryLog(true)).at(5).starts_with("DVM: "));
    const TempFolder folder;
    Files::Write(folder / "a/AndroidManifest.xml", "one\r\nTwo\n");
    // The filter ignores case and keeps matching lines only: "one" goes, "Two" stays under a
    // header with its path.
    CHECK(KivUtils::GetCombinedManifestContent("tw", folder.Path()) ==
          "\n<<<" + folder / "a/AndroidManifest.xml>>>\nTwo\n\n");
}

TEST_CASE("the packaged settings are this build's, and hold no password") {
    Settings::Set("keystorePassword", "sesame");
    const KivGameSettings settings = KivGameSettings::LoadBuildSettings();
    CHECK(settings.GameVersion == BuildSettings::VERSION);
    CHECK(settings.BuildVersion == BuildSettings::BUILD_NUMBER);
    // A password that isn't set stays empty rather than failing the load.
    CHECK((settings.Android_KeystorePassword == "sesame" && settings.Android_KeyAliasPassword.empty()));
    CHECK_FALSE(Contains(Json::Write(settings), "sesame"));
    // Each call gives another address, so a caller that needs the same one twice must keep the
    // first result.
    CHECK(settings.DownloadURL() != settings.DownloadURL());
}
