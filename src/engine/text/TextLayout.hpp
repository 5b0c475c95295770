#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/draw/Vertex.hpp"
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Font;
class FontFace;

enum class eTextOverflow {
    Shrink,         // the largest size, up to the wanted one, at which all of it fits the box
    Clamp,          // what does not fit the box is left out
    Resize,         // one line per paragraph: the box follows the text
    ResizeHeight,   // as wide as the box, as many lines as it takes
};

// What decides where the letters of a text stand. Sizes are in units of the interface.
struct TextForm {
    Ptr<Font> font;
    float size = 20;
    Vec2 spacing{0};   // between letters, between lines
    Vec2 box{0};       // 0 = no limit
    eTextOverflow overflow = eTextOverflow::Resize;
    int maxLines = 0;   // 0 = no limit
    bool markup = false;
    bool upperCase = false;
    bool operator==(const TextForm&) const = default;
};

enum class eTextEffect { None, Shadow, Outline };

// What decides how they look.
struct TextPaint {
    Color color;
    Color top, bottom;   // multiply the colour from the upper to the lower end of each line
    eTextEffect effect = eTextEffect::None;
    Color effectColor = Color::BLACK;
    // Outline: its width, and how much lower it is drawn once more. Shadow: right, down.
    Vec2 effectDistance{1};
    float alpha = 1;   // of everything
};

// A text whose letters have found their places. Only what changed is worked out again.
class TextLayout {
public:
    void Set(std::string_view text, const TextForm& form);

    Vec2 Size() const { return size; }            // as printed, without the outline
    float FontSize() const { return fontSize; }   // smaller than wanted when it had to shrink
    int LineCount() const { return int(lines.size()); }
    bool IsComplete() const { return complete; }   // false when something was left out

    // Quads for the vertices, in the space of the box. The text lies in it as `align` says: 0, 0 is left and
    // bottom, 1, 1 right and top. Draw them with GlyphAtlas::Picture().
    int QuadCount(const TextPaint& paint) const;
    void Fill(std::span<Vertex> vertices, const TextPaint& paint, const Rect& box, Vec2 align,
              float pixelsPerUnit) const;

    // For text fields: where the character at that byte begins, on its line.
    Vec2 PlaceOf(size_t byte, const Rect& box, Vec2 align) const;
    size_t ByteAt(Vec2 place, const Rect& box, Vec2 align) const;

private:
    enum class eLineEnd : uint8_t { None, Word, Phrase, Sentence };
    struct Letter {
        const FontFace* face;
        uint32_t glyph, byte;
        float advance, x, y;   // shares of the font size
        uint32_t color;        // of a mark, packed; 0 = the text's own
        uint8_t alpha;         // of a mark
        bool isStruck, isBlank, isBreak;
        eLineEnd end;   // how well a line may end with it
    };
    struct Copy;
    struct Line {
        int first, end;   // letters; blanks at its end do not count
        float width;
    };
    static eLineEnd LineEndAt(char32_t before, char32_t c, char32_t next);
    void Shape();
    void Write(Copy& copy, const Rect& box, Vec2 align) const;
    void Arrange();
    // Lines end only where that is as good as asked for. False when something did not fit its line.
    bool Break(float size, float width, eLineEnd least = eLineEnd::Word);
    void EvenOut(float width);
    float HeightOf(int lineCount, float size) const;
    bool Fits(float size);
    void FillLastLine();
    Vec2 StartOf(int line, const Rect& box, Vec2 align) const;   // on the line that letters stand on
    bool IsSeen(const Letter& letter) const { return !letter.isBlank && letter.alpha > 0; }
    template <class F> void ForEachStrike(F&& call) const;   // line, from, to

    std::string text;
    TextForm form;
    std::vector<Letter> letters;
    std::vector<Line> lines;
    Vec2 size{0};
    float fontSize = 0;
    bool complete = true;
};
