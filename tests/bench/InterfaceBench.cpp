#include "engine/core/Assets.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Font.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include <benchmark/benchmark.h>

constexpr int PANELS = 10, WIDGETS = 2000, CHANGING = 200;

// Half of the widgets are labels. In every frame 100 numbers change and 100 sprites move; the graphics card's part
// is not in it.
static void InterfaceOf2000Widgets(benchmark::State& state) {
    std::vector<Ref<Label>> labels;
    std::vector<Ref<Sprite>> sprites;
    const auto font = Assets::Load<Font>("Fonts/Bitmap");
    for (int i = 0; i < WIDGETS; ++i) {
        static Ref<Transform> panel;
        if (i % (WIDGETS / PANELS) == 0) panel = SceneObject::Make("Panel")->AddComponent<Panel>()->transform;
        const auto object = SceneObject::Make("Widget", panel);
        object->transform->SetLocalPosition({float(i % 40) * 30 - 600, float(i / 40) * 14 - 350, 0});
        if (i % 2 == 0) {
            labels.push_back(object->AddComponent<Label>());
            labels.back()->SetFont(font);
            labels.back()->SetEffect(eTextEffect::Outline, Color::BLACK, {2, 2});
            labels.back()->SetDepth(1);
        } else {
            sprites.push_back(object->AddComponent<Sprite>());
            sprites.back()->SetSprite("Currency_Coin_Icon");
        }
    }
    DrawList list;
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        for (int i = 0; i < CHANGING / 2; ++i) {
            labels[size_t(i * 10)]->SetNumber(frame * 7 + i);
            sprites[size_t(i * 10)]->transform->SetLocalPosition({float(frame % 100), float(i), 0});
        }
        list.Begin();
        Panel::DrawAll(list, ~0u);
    }
    Scene::UnloadAll();
    Object::FreeKilled();
}
BENCHMARK(InterfaceOf2000Widgets)->Unit(benchmark::kMicrosecond);
