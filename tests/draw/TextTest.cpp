#include "Picture.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/text/Font.hpp"
#include "engine/text/FontFace.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/text/Markup.hpp"
#include "engine/text/TextLayout.hpp"
#include <doctest/doctest.h>

static Ptr<Font> SystemFont() {
    const std::string folder = "/usr/share/fonts/";
    return Ptr<Font>::Make(std::vector{FontFace::Load("/work/wt/art/build/npm/node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2", 0, 0),
                           FontFace::Load("/work/wt/art/build/npm/node_modules/@fontsource-variable/baloo-2/files/baloo-2-latin-wght-normal.woff2", 0, 700),
                           FontFace::Load(folder + "truetype/noto/NotoSans-Bold.ttf", 0, 0),
                           FontFace::Load(folder + "opentype/noto/NotoSansCJK-Bold.ttc", 0, 0)});
}

TEST_CASE("a sheet of texts") {
    const Ptr<Font> font = SystemFont();
    struct Sample { const char* text; float size, edge, lower; float x, y; Color color; };
    const Color white = Color::WHITE;
    const Sample samples[] = {
        {"Title 40", 40, 4, 4, 24, 620, white}, {"Heading 32", 32, 3.5f, 3, 196, 620, white},
        {"Button 26", 26, 3, 3, 24, 570, white}, {"Number 22", 22, 2.5f, 2, 166, 570, white},
        {"Note 19", 19, 2.5f, 2, 292, 570, {1, 0.85f, 0.35f, 1}},
        {"Victory!", 110, 8, 8, 500, 560, white}, {"12,480  640  1,240/1,400  24/60", 22, 2.5f, 2, 24, 530, white},
        {"16 in a bar 2/3", 16, 2, 2, 24, 500, white},
        {"日本語のテキスト 中文 한국어 Русский", 32, 3.5f, 3, 24, 440, white},
        {"Sentence in small letters, without any edge.", 18, 0, 0, 24, 400, white},
        {"Collect", 26, 3, 3, 24, 360, white},
    };
    const Image picture = DrawPicture(1280, 720, [&](DrawList& list) {
        auto back = list.AddQuads({.order = -1}, {}, 1);
        int i = 0;
        for (Vec2 p : {Vec2(0, 0), Vec2(0, 720), Vec2(1280, 720), Vec2(1280, 0)}) back[size_t(i++)] = {{p, 0}, {}, 0xFF7A2A38, {}};
        for (const Sample& s : samples) {
            TextLayout layout;
            layout.Set(s.text, {.font = font, .size = s.size, .spacing = {0.3f, 0}});
            const TextPaint paint{.color = s.color, .effect = s.edge > 0 ? eTextEffect::Outline : eTextEffect::None, .effectColor = {0.1f, 0.063f, 0.22f, 1}, .effectDistance = {s.edge, s.lower}};
            auto quads = list.AddQuads({}, {.texture = &GlyphAtlas::Picture()}, layout.QuadCount(paint));
            layout.Fill(quads, paint, {s.x, s.y, 0, 0}, {0, 0}, 1);
        }
    });
    KeepPicture(picture, "text");
}
