/*
 * Turns a text into placed letters, breaks them into lines within a box and writes them as quads.
 * Set compares with the last text and form: Shape runs when the letters change, Arrange after any
 * change. Shape grades where lines may end, Break fills lines by these grades, and Fits and
 * EvenOut try sizes and widths by calling Break again, which overwrites lines each time. Fill,
 * PlaceOf and ByteAt read the result through StartOf, so they agree on where a line stands.
 */
#include "engine/text/TextLayout.hpp"
#include "engine/core/Utf8.hpp"
#include "engine/text/Font.hpp"
#include "engine/text/FontFace.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/text/Markup.hpp"

constexpr float SMALLEST_SIZE = 4;   // a text that must shrink further runs over its box
constexpr int SMOOTH_UP_TO = 48;     // pixels: smaller letters are drawn at twice their size, so that they
                                     // stay sharp wherever between two pixels they stand
constexpr int LARGEST_DRAWN = 200;   // pixels: larger ones are drawn at that size and stretched
constexpr float STRIKE_HEIGHT = 0.28f, STRIKE_WIDTH = 0.09f;   // shares of the font size

static bool IsBetween(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

static bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0xA0 || c == 0x3000 || c == 0x200B; }

// Joiners and accents stay with the character before them.
static bool BelongsToPrevious(char32_t c) {
    return IsBetween(c, 0x300, 0x36F) || IsBetween(c, 0x200C, 0x200F) || IsBetween(c, 0xFE00, 0xFE0F);
}

static bool IsChineseOrJapanese(char32_t c) {
    // Hangul syllables lie outside these ranges, so Korean words stay whole like Latin ones and
    // part at blanks.
    return IsBetween(c, 0x2E80, 0x312F) || IsBetween(c, 0x31A0, 0x9FFF) || IsBetween(c, 0xF900, 0xFAFF) ||
           IsBetween(c, 0xFF00, 0xFF65) || IsBetween(c, 0x20000, 0x3FFFF);
}

static bool IsKatakana(char32_t c) { return IsBetween(c, 0x30A1, 0x30FA) || c == 0x30FC; }

static bool IsIn(std::u32string_view list, char32_t c) { return list.find(c) != std::u32string_view::npos; }

// No line begins with the end of a sentence, and none ends with an opened bracket. Words from abroad stay whole. French
// has a blank before such signs.
static bool CanBreakBetween(char32_t c, char32_t next) {
    if (IsBlank(c)) return c != 0xA0 && !IsIn(U"!?:%", next);
    if (c == '-') return true;
    if (!IsChineseOrJapanese(c) && !IsChineseOrJapanese(next)) return false;
    if (IsKatakana(c) && IsKatakana(next)) return false;
    return !IsIn(U"、。，．！？：；）］｝」』】〉》”’…ーぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)%",
                 next) &&
           !IsIn(U"（［｛「『【〈《“‘(", c) && !IsBlank(next);
}

static bool IsHiragana(char32_t c) { return IsBetween(c, 0x3041, 0x309F); }

// Japanese phrases begin with a sign or a word from abroad, and end with small words: チームを 強く する。
static bool EndsPhrase(char32_t before, char32_t c, char32_t next) {
    if (c == U'を' || IsIn(U"（［｛「『【〈《", next)) return true;
    if (!IsHiragana(c) || IsIn(U"おご", c)) return false;   // お城
    // When c and the character before it are both hiragana, the phrase ends if another kind of
    // sign follows and goes on if hiragana does; the lists decide about a lone one.
    const bool isBehindSign = !IsHiragana(before);
    if (IsHiragana(next))   // カードは|ここ, but 上がる
        return isBehindSign && IsIn(U"はがもにへ", c) && !IsIn(U"はもらりるれろっ", next);
    return !isBehindSign || !IsIn(U"いきぎしちびみりえけげせべめれ", c);   // 強く|なる, but 読み込み
}

static char32_t ToUpper(char32_t c) {
    if (IsBetween(c, 'a', 'z') || (IsBetween(c, 0xE0, 0xFE) && c != 0xF7) || IsBetween(c, 0x430, 0x44F))
        return c - 32;
    if (IsBetween(c, 0x450, 0x45F)) return c - 80;
    // Here capital and small letter are neighbours with the capital even, as 0x10C and 0x10D; in
    // the ranges of the next step it is odd, as 0x141 and 0x142.
    if (IsBetween(c, 0x100, 0x137) || IsBetween(c, 0x14A, 0x177)) return c & ~1u;
    if (IsBetween(c, 0x139, 0x148) || IsBetween(c, 0x179, 0x17E)) return c & 1 ? c : c - 1;
    return c;
}

void TextLayout::Set(std::string_view newText, const TextForm& newForm) {
    // A text set while neither the old nor the new form has a font is not kept, so it must be set
    // again together with the font.
    if (!form.font && !newForm.font) return;
    const bool sameLetters = text == newText && form.font == newForm.font && form.markup == newForm.markup &&
                             form.upperCase == newForm.upperCase;
    if (sameLetters && form == newForm) return;
    form = newForm;
    if (!sameLetters) {
        text = newText;
        Shape();
    }
    Arrange();
}

// A character of the text on its way to letters.
struct Character {
    // A colour of 0 means that no colour mark is open: the letter takes the paint's colour.
    uint32_t byte, color;
    uint8_t alpha;
    bool isStruck;
};

TextLayout::eLineEnd TextLayout::LineEndAt(char32_t before, char32_t c, char32_t next) {
    if (!CanBreakBetween(c, next)) return eLineEnd::None;
    // A small letter behind the dot shows that the sentence goes on. With a blank between, the
    // sign to look at is the one before the blank.
    const bool goesOn = ToUpper(next) != next;   // The next K.O. wins
    if (!goesOn && IsIn(U".!?…、，。！？", IsBlank(c) ? before : c)) return eLineEnd::Sentence;
    const bool endsPhrase = IsBlank(c) ? !IsBetween(next, '0', '9')   // arena 2
                                       : EndsPhrase(before, c, next);
    return endsPhrase ? eLineEnd::Phrase : eLineEnd::Word;
}

void TextLayout::Shape() {
    // The static buffers keep their memory between calls, so two calls of Shape must not overlap.
    // endRun leaves run and sources empty for the next text.
    static std::u32string run;   // characters of one face that follow each other
    static std::vector<Character> sources;
    static std::vector<PlacedGlyph> placed;
    static std::vector<uint32_t> colors;
    letters.clear();
    colors.clear();
    if (!form.font) return;

    const FontFace* face = &form.font->MainFace();
    char32_t before = 0;
    // Shapes what has gathered in run with the current face. next is the character that will
    // follow, which decides whether a line may end behind the last letter.
    const auto endRun = [&](char32_t next) {
        placed.clear();
        face->Shape(run, placed);
        for (const PlacedGlyph& p : placed) {
            // Both run and sources are indexed by character, not by glyph: a ligature takes byte
            // and colour of its first character.
            const Character& source = sources[p.character];
            const char32_t c = run[p.character];
            const char32_t after = p.character + 1 < run.size() ? run[p.character + 1] : next;
            letters.push_back({face, p.glyph, source.byte, p.advance, p.x, p.y, source.color, source.alpha,
                               source.isStruck, IsBlank(c), false, LineEndAt(before, c, after)});
            before = c;
        }
        run.clear();
        sources.clear();
    };

    Character now{0, 0, 255, false};
    for (size_t at = 0; at < text.size();) {
        if (form.markup) {
            // A mark does not end the run, so kerning and ligatures work across a change of
            // colour.
            if (const Markup::Tag tag = Markup::Read(text, at); tag.length) {
                at += size_t(tag.length);
                switch (tag.kind) {
                case Markup::eTag::Color: colors.push_back(PackColor(tag.color)); break;
                case Markup::eTag::ColorEnd:
                    if (!colors.empty()) colors.pop_back();
                    break;
                case Markup::eTag::Alpha: now.alpha = uint8_t(tag.color.a * 255 + 0.5f); break;
                default: now.isStruck = tag.kind == Markup::eTag::Strike;
                }
                now.color = colors.empty() ? 0 : colors.back();
                continue;
            }
        }
        now.byte = uint32_t(at);
        char32_t c = Utf8::Next(text, at);
        if (c == '\r') continue;
        if (c == '\n') {
            endRun(' ');
            letters.push_back({face, 0, now.byte, 0, 0, 0, 0, 0, false, true, true, eLineEnd::None});
            continue;
        }
        if (form.upperCase) c = ToUpper(c);
        // Accents join the run without a choice of face, as shaping can put them on their letter
        // only within one face.
        if (!BelongsToPrevious(c) || run.empty()) {
            // Of Chinese in another language's text, a Japanese face has some characters and lacks others.
            const bool staysInFace = (IsBlank(c) || IsChineseOrJapanese(c)) && face->GlyphOf(c);
            const FontFace* wanted = staysInFace ? face : &form.font->FaceFor(c);
            if (!wanted->GlyphOf(c)) c = IsBlank(c) || c < ' ' ? ' ' : '?';
            // endRun shapes with face, so it must come before face changes.
            if (wanted != face && !run.empty()) endRun(c);
            face = wanted;
        }
        run += c;
        sources.push_back(now);
    }
    endRun(' ');
}

float TextLayout::HeightOf(int lineCount, float at) const {
    // Three lines of 24 with a spacing of 2 take 3 * 26 - 2 = 76: the last line has no spacing
    // behind it.
    return lineCount == 0 ? 0
                          : float(lineCount) * (at * form.font->lineHeight + form.spacing.y) - form.spacing.y;
}

// Fills lines letter by letter as far as width allows; with a width of 0 they end at line breaks
// alone. Lines wrap at ends graded least or better. A word wider than a line is cut, and the
// result is then false. Letters left out at a line's end stay in letters but belong to no line.
bool TextLayout::Break(float at, float width, eLineEnd least) {
    lines.clear();
    bool wordsAreWhole = true;
    const int count = int(letters.size());
    int first = 0, lastBreak = -1;   // the letter behind the last place where the line may end
    float x = 0, xAtBreak = 0, seen = 0, seenAtBreak = 0;   // seen: without what is left out
    // Where a line ends, blanks are left out, and so is a dash between two parts: the only letter after which a line may
    // end although a blank follows.
    const auto isLeftOut = [&](int i) {
        const Letter* letter = &letters[size_t(i)];
        return letter->isBlank || (letter->end != eLineEnd::None && i > 0 && letter[-1].isBlank &&
                                   i + 2 < count && letter[1].isBlank);
    };
    const auto end = [&](int letter, float lineWidth) {
        lines.push_back({first, letter, std::max(0.0f, lineWidth - form.spacing.x)});
        first = letter;
        lastBreak = -1;
    };
    for (int i = 0; i < count; ++i) {
        const Letter& letter = letters[size_t(i)];
        if (letter.isBreak) {
            end(i, seen);
            // The break itself belongs to no line; behind a final one an empty line remains.
            first = i + 1;
            x = seen = 0;
            continue;
        }
        const float next = x + letter.advance * at + form.spacing.x;
        // Blanks may hang over the edge. The first letter of a line is taken whatever its width,
        // or the loop would not end.
        if (!isLeftOut(i) && width > 0 && next - form.spacing.x > width + 0.01f && i > first) {
            if (lastBreak > first) {
                const float from = xAtBreak;
                end(lastBreak, seenAtBreak);
                Line& line = lines.back();
                while (line.end > line.first && isLeftOut(line.end - 1)) --line.end;
                // Letters since the break move along: with the break at 60 and x at 90, the new
                // line starts out 30 long.
                x -= from;
            } else {
                wordsAreWhole = false;
                end(i, seen);
                x = 0;
            }
            --i;   // again, on its new line
            seen = x;
            continue;
        }
        x = next;
        if (!isLeftOut(i)) seen = x;
        if (letter.end >= least) {
            lastBreak = i + 1;
            xAtBreak = x;
            seenAtBreak = seen;
        }
    }
    if (count > 0) end(count, seen);
    return wordsAreWhole;
}

// Leaves in lines the breaks for the size it tried last, so a caller that probes must call it
// again with the size it keeps. With one line allowed nothing wraps, and box sides of 0 set no
// limit.
bool TextLayout::Fits(float at) {
    const bool wraps = form.maxLines != 1;
    const bool whole = Break(at, wraps ? form.box.x : 0);
    if (form.maxLines > 0 && int(lines.size()) > form.maxLines) return false;
    if (form.box.y > 0 && HeightOf(int(lines.size()), at) > form.box.y + 0.01f) return false;
    for (const Line& line : lines) {
        if (form.box.x > 0 && line.width > form.box.x + 0.01f) return false;
    }
    return whole;
}

// The best line ends that take no more lines, and lines about as long as each other: no character is left over.
void TextLayout::EvenOut(float width) {
    const size_t most = lines.size();
    for (const eLineEnd least : {eLineEnd::Sentence, eLineEnd::Phrase, eLineEnd::Word}) {
        const auto fits = [&](float at) { return Break(fontSize, at, least) && lines.size() <= most; };
        if (!fits(width)) continue;
        float tooNarrow = 0;
        // Closes in, to within 1, on the narrowest width that keeps the number of lines: from 200
        // it tries 100, then 50 or 150.
        while (width - tooNarrow > 1) {
            const float middle = (tooNarrow + width) / 2;
            (fits(middle) ? width : tooNarrow) = middle;
        }
        // The last try may have failed and left its lines behind.
        fits(width);
        return;
    }
    Break(fontSize, width);
}

// What is left out begins in the middle of a word: the line shows as much as it can.
void TextLayout::FillLastLine() {
    Line& line = lines.back();
    float width = 0;
    for (int i = line.first; i < int(letters.size()) && !letters[size_t(i)].isBreak; ++i) {
        width += letters[size_t(i)].advance * fontSize;
        if (width > form.box.x) break;
        line.end = i + 1;
        if (!letters[size_t(i)].isBlank) line.width = width;
        width += form.spacing.x;
    }
}

void TextLayout::Arrange() {
    fontSize = form.size;
    complete = true;
    lines.clear();
    size = {0, 0};
    if (letters.empty() || !form.font) return;
    if (form.overflow == eTextOverflow::Shrink) {
        if (!Fits(fontSize)) {
            // Searches whole sizes by halving: from 30 it tries 17, then 10 or 23. SMALLEST_SIZE
            // is taken without a test, and the minimum taken after the search keeps a form size
            // below it from growing.
            float fits = SMALLEST_SIZE, tooLarge = std::ceil(fontSize);
            while (tooLarge - fits > 1) {
                const float middle = std::floor((fits + tooLarge) / 2);
                (Fits(middle) ? fits : tooLarge) = middle;
            }
            fontSize = std::min(fits, fontSize);
            Fits(fontSize);
        }
    } else {
        const bool clamps = form.overflow == eTextOverflow::Clamp;
        Break(fontSize, clamps || form.overflow == eTextOverflow::ResizeHeight ? form.box.x : 0);
        size_t most = form.maxLines > 0 ? size_t(form.maxLines) : lines.size();
        // Lines too many for the height go, but one stays even if it is too high.
        while (clamps && form.box.y > 0 && most > 1 && HeightOf(int(most), fontSize) > form.box.y + 0.01f)
            --most;
        complete = lines.size() <= most;
        if (!complete) {
            lines.resize(most);
            if (clamps) FillLastLine();
        }
    }
    // EvenOut spreads all letters again, which would bring back what was cut off before.
    if (complete && lines.size() > 1 && form.box.x > 0 && form.overflow != eTextOverflow::Resize)
        EvenOut(form.box.x);
    for (const Line& line : lines) size.x = std::max(size.x, line.width);
    size.y = HeightOf(int(lines.size()), fontSize);
}

// Gives the point on the letters' base line where the line begins, y up. With size 20, line height
// 1.2, ascent 0.8 and descent 0.2 the margin is 2, so the point lies 2 + 16 = 18 below the line's
// top, and further down by the font's sink.
Vec2 TextLayout::StartOf(int line, const Rect& box, Vec2 align) const {
    const FontFace& face = form.font->MainFace();
    const float lineHeight = fontSize * form.font->lineHeight;
    const float top =
        box.y + size.y + align.y * (box.height - size.y) - float(line) * (lineHeight + form.spacing.y);
    const float margin = (lineHeight - (face.ascent + face.descent) * fontSize) / 2;
    return {box.x + align.x * (box.width - lines[size_t(line)].width),
            top - margin - (face.ascent + form.font->sink) * fontSize};
}

// Joins neighbouring struck letters of a line into one stroke and passes its ends, measured from
// the line's start, without the last spacing. The first letter gives its colour to the whole
// stroke; hidden letters interrupt it.
template <class F> void TextLayout::ForEachStrike(F&& call) const {
    for (int i = 0; i < LineCount(); ++i) {
        float x = 0, from = -1;
        const Letter* first = nullptr;
        const auto end = [&] {
            if (first) call(i, from, x - form.spacing.x, *first);
            first = nullptr;
        };
        for (int k = lines[size_t(i)].first; k < lines[size_t(i)].end; ++k) {
            const Letter& letter = letters[size_t(k)];
            if (!letter.isStruck || letter.alpha == 0) {
                end();
            } else if (!first) {
                first = &letter;
                from = x;
            }
            x += letter.advance * fontSize + form.spacing.x;
        }
        end();
    }
}

// Must count just what Fill writes, as Fill does not check the room: the same letters and strikes,
// twice with an effect.
int TextLayout::QuadCount(const TextPaint& paint) const {
    int count = 0;
    for (const Line& line : lines) {
        for (int i = line.first; i < line.end; ++i) count += IsSeen(letters[size_t(i)]);
    }
    ForEachStrike([&](int, float, float, const Letter&) { ++count; });
    return paint.effect == eTextEffect::None ? count : count * 2;
}

static Color Unpack(uint32_t c) {
    const auto byte = [c](int shift) { return float(c >> shift & 255) / 255; };
    return {byte(0), byte(8), byte(16), byte(24)};
}

// One copy of all letters: the text itself, or the effect below it.
struct TextLayout::Copy {
    Vertex* to;
    const TextPaint& paint;
    bool isEffect;
    GlyphStyle style;
    Vec2 offset{0};
    float wider = 0;           // of strikes, on all sides
    float high = 0, low = 0;   // ends of the line's gradient; equal without one

    Color ColorOf(const Letter& letter) const {
        Color color = isEffect ? paint.effectColor : letter.color ? Unpack(letter.color) : paint.color;
        // The alpha of paint.color fades marked letters and the effect as well; paint.color itself
        // already contains it.
        if (isEffect || letter.color) color.a *= paint.color.a;
        color.a *= paint.alpha * float(letter.alpha) / 255;
        return color;
    }
    uint32_t ColorAt(float y, const Color& color) const {
        if (high == low) return PackColor(color);
        return PackColor(color * Lerp(paint.bottom, paint.top, (y - low) / (high - low)));
    }
    void Write(Vec2 corner, Vec2 extent, const Rect& uv, const Color& color) {
        const float right = corner.x + extent.x, top = corner.y + extent.y;
        const uint32_t below = ColorAt(corner.y, color), above = high == low ? below : ColorAt(top, color);
        *to++ = {{corner.x, corner.y, 0}, {uv.x, uv.Top()}, below, {0, 0}};
        *to++ = {{corner.x, top, 0}, {uv.x, uv.y}, above, {0, 0}};
        *to++ = {{right, top, 0}, {uv.Right(), uv.y}, above, {0, 0}};
        *to++ = {{right, corner.y, 0}, {uv.Right(), uv.Top()}, below, {0, 0}};
    }
};

void TextLayout::Write(Copy& copy, const Rect& box, Vec2 align) const {
    // A font size of 20 drawn at 40 gives 0.5.
    const float unit = fontSize / float(copy.style.size);   // of one pixel in the atlas
    const bool hasGradient =
        !copy.isEffect && (copy.paint.top != Color::WHITE || copy.paint.bottom != Color::WHITE);
    for (int i = 0; i < LineCount(); ++i) {
        Vec2 pen = StartOf(i, box, align) + copy.offset;
        if (hasGradient) {
            copy.high = pen.y + form.font->MainFace().ascent * fontSize;
            copy.low = pen.y - form.font->MainFace().descent * fontSize;
        }
        for (int k = lines[size_t(i)].first; k < lines[size_t(i)].end; ++k) {
            const Letter& letter = letters[size_t(k)];
            if (IsSeen(letter)) {
                // Find may empty a full atlas; quads written before then point at void places,
                // which GlyphAtlas::Generation tells.
                const Glyph& glyph = GlyphAtlas::Find(*letter.face, letter.glyph, copy.style);
                const Vec2 place = pen + Vec2(letter.x, letter.y) * fontSize;
                copy.Write(place + glyph.corner * unit, glyph.size * unit, glyph.uv, copy.ColorOf(letter));
            }
            pen.x += letter.advance * fontSize + form.spacing.x;
        }
    }
    const Vec2 white = GlyphAtlas::WhitePoint();
    ForEachStrike([&](int line, float from, float to, const Letter& letter) {
        const Vec2 start = StartOf(line, box, align) + copy.offset;
        copy.Write(start + Vec2(from - copy.wider, fontSize * STRIKE_HEIGHT - copy.wider),
                   {to - from + 2 * copy.wider, fontSize * STRIKE_WIDTH + 2 * copy.wider},
                   {white.x, white.y, 0, 0}, copy.ColorOf(letter));
    });
}

// vertices must have room for four per quad that QuadCount gives for the same paint.
void TextLayout::Fill(std::span<Vertex> vertices, const TextPaint& paint, const Rect& box, Vec2 align,
                      float pixelsPerUnit) const {
    if (lines.empty()) return;
    const float pixels = fontSize * pixelsPerUnit;
    // 30 pixels are drawn at 60, 50 at 50 and 300 at 200. The size is at least 1, as Write divides
    // by it.
    const float drawn = std::clamp(pixels <= SMOOTH_UP_TO ? pixels * 2 : pixels, 1.0f, float(LARGEST_DRAWN));
    const GlyphStyle plain{RoundToInt(drawn)};

    Copy effect{vertices.data(), paint, true, plain};
    const float shrunk = fontSize / form.size;   // a smaller text has a thinner outline
    if (paint.effect == eTextEffect::Outline) {
        // From units of the text to pixels of the atlas: a distance of 2 at an unshrunk font size
        // of 20, drawn at 40, is 4.
        const Vec2 inAtlas = paint.effectDistance * shrunk * (float(plain.size) / fontSize);
        effect.style.edge = std::max(0.0f, inAtlas.x);
        effect.style.drop = std::max(0, RoundToInt(inAtlas.y));
        effect.wider = paint.effectDistance.x * shrunk;
    } else {
        effect.offset = Vec2(paint.effectDistance.x, -paint.effectDistance.y) * shrunk;
    }
    // The effect comes first in the vertices, so the text is drawn over it.
    if (paint.effect != eTextEffect::None) Write(effect, box, align);
    Copy letterCopy{effect.to, paint, false, plain};
    Write(letterCopy, box, align);
}

Vec2 TextLayout::PlaceOf(size_t byte, const Rect& box, Vec2 align) const {
    if (lines.empty()) return {box.x + align.x * box.width, box.y + align.y * box.height};
    int line = 0;
    // A byte where a wrapped line begins belongs to that line, not to the end of the one before.
    const auto begins = [&](int i) {   // behind a last line break there is no letter
        const auto first = size_t(lines[size_t(i)].first);
        return first < letters.size() ? letters[first].byte : text.size();
    };
    while (line + 1 < LineCount() && begins(line + 1) <= byte) ++line;
    Vec2 place = StartOf(line, box, align);
    // Goes on past the line's end, so a place behind blanks that were left out there still moves
    // right.
    for (int k = lines[size_t(line)].first; k < int(letters.size()) && !letters[size_t(k)].isBreak; ++k) {
        if (letters[size_t(k)].byte >= byte) break;
        place.x += letters[size_t(k)].advance * fontSize + form.spacing.x;
    }
    return place;
}

size_t TextLayout::ByteAt(Vec2 place, const Rect& box, Vec2 align) const {
    for (int i = 0; i < LineCount(); ++i) {
        const Line& line = lines[size_t(i)];
        const Vec2 start = StartOf(i, box, align);
        // The last line also takes places below the text, and the first those above it.
        if (i + 1 < LineCount() && place.y < start.y - form.font->MainFace().descent * fontSize) continue;
        float x = start.x;
        for (int k = line.first; k < line.end; ++k) {
            const float advance = letters[size_t(k)].advance * fontSize + form.spacing.x;
            // The left half of a letter means the place before it, the right half the one behind.
            if (place.x < x + advance / 2) return letters[size_t(k)].byte;
            x += advance;
        }
        // Behind the line's last letter comes a blank left out, the line break, the start of the
        // next line or the end of the text.
        return line.end < int(letters.size()) ? letters[size_t(line.end)].byte : text.size();
    }
    return 0;
}
