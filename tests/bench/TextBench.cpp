/*
 * Times laying out 200 short texts and filling their vertices, as happens when many counters
 * change at once. The font, form and paint are made once; each frame gives every label a new text.
 */
#include "engine/draw/Vertex.hpp"
#include "engine/text/Font.hpp"
#include "engine/text/FontFace.hpp"
#include "engine/text/TextLayout.hpp"
#include <benchmark/benchmark.h>

// 200 labels whose number changes in every frame, with an outline.
static void TextThatCounts(benchmark::State& state) {
    const auto font = Ptr<Font>::Make(std::vector<FontSource>{{"truetype/noto/NotoSans-Bold.ttf"}});
    const TextForm form{
        .font = font, .size = 22, .box = {120, 30}, .overflow = eTextOverflow::Shrink, .maxLines = 1};
    const TextPaint paint{.effect = eTextEffect::Outline, .effectDistance = {2.5f, 2}};
    std::vector<TextLayout> labels(200);
    std::vector<Vertex> vertices(400);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (size_t i = 0; i < labels.size(); ++i) {
            char text[32];
            // The longest text is "8362/1,400", ten characters, well within the buffer.
            const int length = std::snprintf(text, sizeof text, "%d/1,400", int(i) * 37 + frame % 1000);
            labels[i].Set({text, size_t(length)}, form);
            // All labels write into the same vertices one after another. There is room for 100
            // quads, and a label must not need more.
            labels[i].Fill(std::span(vertices).first(size_t(labels[i].QuadCount(paint)) * 4), paint,
                           {0, 0, 120, 30}, {0.5f, 0.5f}, 1);
        }
    }
}
BENCHMARK(TextThatCounts)->Unit(benchmark::kMicrosecond);
