/*
 * Lays out short texts in one font made of two files and compares the outcome with fixed numbers.
 * Markup is checked on plain strings and TextLayout by its line count, size and places; the last
 * test goes on to pixels, where a layout fills the quads of a draw list and the finished picture
 * is read back. Most tests are a table with one loop below it, so a further case needs a row
 * alone. The expected widths and breaks hold for these fonts, and another font file may shift
 * them.
 */
#include "Picture.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/text/Font.hpp"
#include "engine/text/FontFace.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/text/Markup.hpp"
#include "engine/text/TextLayout.hpp"
#include <doctest/doctest.h>

// The Japanese cases need the second file, since the first has no such characters.
static Ptr<Font> TestFont() {
    return Ptr<Font>::Make(
        std::vector<FontSource>{{"truetype/noto/NotoSans-Bold.ttf"}, {"opentype/noto/NotoSansCJK-Bold.ttc"}});
}

TEST_CASE("marks are told from other brackets, and a typewriter steps over them") {
    struct Case {
        std::string text, plain;
        // Index of the first byte behind the marks when skipping starts at 0. In "[80][-][fade"
        // two marks in a row are passed at once, 4 + 3 = 7. A text that begins with no mark gives
        // 0.
        size_t afterSkip;
    };
    // Two, six or eight hex digits in brackets make a mark, five do not, and [S] goes while [s]
    // stays. A number such as [20] is therefore taken for a mark and is lost from the plain text.
    const Case cases[] = {
        {"[FF0000]red[-] [00FF0080]green[-]", "red green", 8},
        {"[S]1,200[/S] 900", "1,200 900", 3},
        {"[80][-][fade", "[fade", 7},
        {"[20] gems", " gems", 4},
        {"[Clan] [s]x[/s] [12345] []", "[Clan] [s]x[/s] [12345] []", 0},
    };
    for (const Case& c : cases) {
        INFO(c.text);
        CHECK(Markup::Strip(c.text) == c.plain);
        CHECK(Markup::Skip(c.text, 0) == c.afterSkip);
    }
}

TEST_CASE("a text finds its size and lines as its overflow mode says") {
    const Ptr<Font> font = TestFont();
    using enum eTextOverflow;
    struct Case {
        std::string what;
        std::string_view text;
        TextForm form;
        int lines;
        // The size and the height must match exactly. The width may lie anywhere from 70% of
        // widest up to widest, so 200 accepts 140 to 200.
        float size, widest, highest;
        bool complete;
    };
    const char *words = "Collect the chest before the match begins",
               *japanese = "宝箱を開けて、カードを集めよう。";
    // The height is lines times font size plus the spacing between lines: two paragraphs at 20
    // with a spacing of 4 give 44. Shrinking to one line within 200 leaves a size of 9, while a
    // box of 220 by 40 with no limit on lines keeps 18 on two lines, 36 high. Clamp keeps the size
    // and drops what is too low: a height of 45 holds two lines of 20 but not a third, so the text
    // is not complete.
    const Case cases[] = {
        {"free", words, {.size = 20, .box = {50, 10}, .overflow = Resize}, 1, 20, 500, 20, true},
        {"free with two paragraphs",
         "a\nb",
         {.size = 20, .spacing = {0, 4}, .overflow = Resize},
         2,
         20,
         14,
         44,
         true},
        {"shrinks in one line",
         words,
         {.size = 20, .box = {200, 30}, .overflow = Shrink, .maxLines = 1},
         1,
         9,
         200,
         9,
         true},
        {"rather wraps than shrinks much",
         words,
         {.size = 20, .box = {220, 40}, .overflow = Shrink},
         2,
         18,
         220,
         36,
         true},
        {"does not grow", "Go", {.size = 20, .box = {200, 200}, .overflow = Shrink}, 1, 20, 30, 20, true},
        {"cut", words, {.size = 20, .box = {200, 45}, .overflow = Clamp}, 2, 20, 200, 40, false},
        {"wraps at blanks",
         words,
         {.size = 20, .box = {200, 0}, .overflow = ResizeHeight},
         3,
         20,
         200,
         60,
         true},
        {"wraps between characters",
         japanese,
         {.size = 20, .box = {100, 0}, .overflow = ResizeHeight},
         4,
         20,
         100,
         80,
         true},
        {"leaves out a dash where it wraps",
         "Rare - Level 5",
         {.size = 20, .box = {70, 0}, .overflow = ResizeHeight},
         2,
         20,
         70,
         40,
         true},
        {"empty", "", {.size = 20}, 0, 20, 0, 0, true},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        // The table leaves the font out, so each case gets it here in a copy of its own.
        TextForm form = c.form;
        form.font = font;
        TextLayout layout;
        layout.Set(c.text, form);
        CHECK(layout.LineCount() == c.lines);
        CHECK(layout.FontSize() == c.size);
        CHECK(layout.Size().x <= c.widest);
        CHECK(layout.Size().x >= c.widest * 0.7f);
        CHECK(layout.Size().y == c.highest);
        CHECK(layout.IsComplete() == c.complete);
    }
}

TEST_CASE("lines end with a sentence or a phrase where they can, and leave no character over") {
    struct Case {
        std::string what, text, secondLine;
        float width;
    };
    // Each width leaves a choice of where to break, and secondLine names what must come first
    // behind the break. In "あいう。え" three characters of 20 would fit into 62, but then the full
    // stop would begin the next line, so う moves down with it.
    const Case cases[] = {
        {"with a sentence", "It rains. Take a hat with you.", "Take", 250},
        {"but not with a short word's full stop", "A K.O. opens the way to their castle", "way", 320},
        {"evenly", "Open a chest before you go", "before", 250},
        {"no full stop begins a line", "あいう。え", "う", 62},
        {"nor an exclamation mark behind a blank", "aaa aaa !", "aaa !", 82},
        {"with a Japanese sentence", "強くなりました。もっと強く。", "もっと", 240},
        {"with a phrase", "見つけたカードはすべてここ", "すべて", 220},
        {"a word of signs and small letters stays whole", "新しく読み込みます", "読み", 160},
        {"a number stays with its word", "Opens in arena 2 (Windmill Hill)", "(W", 220},
        {"no phrase fits", "あいうえおかきくけこさ", "きくけ", 200},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const TextForm form{
            .font = TestFont(), .size = 20, .box = {c.width, 0}, .overflow = eTextOverflow::ResizeHeight};
        TextLayout layout;
        layout.Set(c.text, form);
        CHECK(layout.LineCount() == 2);
        // Y grows upwards and two lines of 20 fill the height of 40, so the point one unit above
        // the lower left corner lies at the start of the second line. The answer is a byte index:
        // う is found at 6, as each character before it takes three bytes. The words searched for
        // must not occur earlier in the text, or find would give the wrong place.
        CHECK(layout.ByteAt({0, 1}, {0, 0, c.width, 40}, {0, 1}) == c.text.find(c.secondLine));
    }
}

TEST_CASE("the place behind a last line break is the start of a line") {
    TextLayout layout;
    layout.Set("abc\n", {.font = TestFont(), .size = 20});
    // Index 4 is the end of the text, one past the line break. No character stands there, yet a
    // caret needs a place on the new line.
    const Vec2 start = layout.PlaceOf(0, {0, 0, 200, 100}, {0, 1}),
               end = layout.PlaceOf(4, {0, 0, 200, 100}, {0, 1});
    CHECK(end.x == start.x);
    CHECK(end.y < start.y);
}

TEST_CASE("the outline lies around and below the letters, marks colour and hide them") {
    const Ptr<Font> font = TestFont();
    // Each call draws into a picture of its own. QuadCount and Fill must get the same paint,
    // because the number of quads reserved is worked out from it before Fill writes their corners.
    const auto draw = [&](std::string_view text, const TextPaint& paint) {
        return DrawPicture(60, 60, [&](DrawList& list) {
            TextLayout layout;
            layout.Set(text, {.font = font, .size = 60, .markup = true});
            const auto vertices =
                list.AddQuads({}, {.texture = &GlyphAtlas::Picture()}, layout.QuadCount(paint));
            layout.Fill(vertices, paint, {0, 0, 60, 60}, {0.5f, 0.5f}, 1);
        });
    };
    // A vertical bar of a few pixels stands in the middle.
    const TextPaint outlined{
        .effect = eTextEffect::Outline, .effectColor = {0, 0, 1, 1}, .effectDistance = {6, 0}};
    const Image bar = draw("l", outlined);
    KeepPicture(bar, "outline");
    // Three points on one row: the letter itself in the middle, its outline 7 pixels to the left,
    // just outside the letter, and bare background 18 pixels to the left, beyond the reach of the
    // outline.
    CHECK(IsNear(bar.At(30, 30), 255, 255, 255));
    CHECK(IsNear(bar.At(23, 30), 0, 0, 255));
    CHECK(IsNear(bar.At(12, 30), 0, 0, 0));
    CHECK(IsNear(draw("[FF0000]l", {}).At(30, 30), 255, 0, 0));
    // A mark that sets the opacity to zero must take the outline along, or a blue shape would
    // remain.
    CHECK(IsNear(draw("[00]l", outlined).At(30, 30), 0, 0, 0));
    TextPaint gone = outlined;
    gone.color.a = 0;
    CHECK(IsNear(draw("l", gone).At(23, 30), 0, 0, 0));   // the outline fades with its text
    // Both ends of the gradient are red, so the result does not depend on the height at which the
    // letter is read.
    CHECK(IsNear(draw("l", {.top = {1, 0, 0, 1}, .bottom = {1, 0, 0, 1}}).At(30, 30), 255, 0, 0));
}
