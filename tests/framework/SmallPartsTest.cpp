/*
 * Tests small helpers of the interface and the battle scene, each by itself: lending items to
 * rows, translated labels, short changes over time, fading, callbacks, a typewriter and a
 * flickering lamp. Most build a bare object, start something on it, run frames and look at the end
 * state. The checks often come after more time than the change needs, so they tell where it ends
 * and not how it moves.
 */
#include "battle/SceneLights.hpp"
#include "content/KivLoc.hpp"
#include "engine/draw/Light.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/framework/Framework.hpp"
#include "ui/KivClassStack.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/UIKivTypeWriter.hpp"
#include "ui/effects/UIRoutines.hpp"
#include "ui/effects/UISetDepth.hpp"
#include "ui/widgets/CmpNotifInfo.hpp"
#include "ui/widgets/KivAlphaToggle.hpp"
#include "ui/widgets/ToggleWidget.hpp"
#include "ui/widgets/ValueLabelReceiver.hpp"
#include <doctest/doctest.h>

TEST_CASE("two items are lent to the rows that can be seen") {
    struct Case {
        std::string_view what;
        std::vector<uint8_t> visible;
        std::string told;
    };
    // The rows share one stack, so the order of the cases matters. Rows are handled from the first
    // to the last and items are lent from the back of the list, so row 0 gets b. In the third case
    // row 0 asks before row 2 has given b back and goes without; it gets b in the next call.
    const Case cases[] = {
        {"the third row has to wait", {1, 1, 1}, "0+b 1+a "},
        {"it takes what the first one gives back", {0, 1, 1}, "0-b 1=a 2+b "},
        {"an earlier row finds it free only next time", {1, 1, 0}, "1=a 2-b "},
        {"now", {1, 1, 0}, "0+b 1=a "},
        {"a list of another length changes nothing", {0, 0, 0, 0}, ""},
    };
    LoggedLines log;
    KivClassStack<const char*> stack;
    stack.Init({"a", "b"}, 3);
    for (const Case& c : cases) {
        INFO(c.what);
        std::string told;
        stack.UpdateVisibility(
            c.visible, std::vector<Bounds>(3),
            [&](int row, bool visible, bool justShown, const Bounds&, const char* item) {
                // A plus marks a row that has just got its item, an equals sign one that keeps it,
                // and a minus one that gives it back. A row that gets nothing is not called at
                // all.
                told += std::to_string(row) + (justShown ? "+" : visible ? "=" : "-") + item + " ";
            });
        CHECK(told == c.told);
    }
    // Exactly one line: the four good cases log nothing, and only the list of four for three rows
    // is refused.
    CHECK(log.Take() == std::vector<std::string>{"KivCmpStack ==> Wrong Length"});
}

TEST_CASE("a component that waits in the pool follows the language") {
    Framework game;
    const auto card = CmpNotifInfo::Spawn({});
    card->NotifTitleLabel_KivLabel->SetToken("generic_yes");
    // The card lies in the pool when the language changes. It is spawned again without a new
    // token, so it must have kept the old one and followed the change.
    card->Destroy();
    KivLoc::ChangeLanguage(eKivLocLanguage::German);
    CHECK(CmpNotifInfo::Spawn({})->NotifTitleLabel_KivLabel->text() == "Ja");
    CHECK(GetLocalizedLanguageName(eKivLocLanguage::French) == "Französisch");
}

TEST_CASE("small changes of a widget end where they should") {
    using Picture = const Ref<Sprite>&;
    struct Case {
        std::string_view what;
        std::function<void(Picture)> start;
        // Looked at after half a second, so what a case starts has to be over by then. Sizes are
        // cut and not rounded, 30.9 to 30, and a picture wider than the screen is set by its left
        // edge, as both edges cannot fit.
        std::function<bool(Picture)> holds;
    };
    const Case cases[] = {
        {"tinted after a delay",
         [](Picture p) {
             RoutineHost::StartCR(UIRoutines::Tint(p, Color::WHITE, Color::BLACK, 0.1f, {}, 0.1f));
         },
         [](Picture p) { return p->GetColor() == Color::BLACK; }},
        {"an even number of flickers",
         [](Picture p) { RoutineHost::StartCR(UIRoutines::FlickerAlpha(p, 1, 0.25f, 0.1f, 2)); },
         [](Picture p) { return p->Alpha() == 0.25f; }},
        {"grown to whole units, then hidden",
         [](Picture p) {
             RoutineHost::StartCR(UIRoutines::SizeChange(p, {1, 1}, {30.9f, 20}, 0.1f, {}, true));
         },
         [](Picture p) { return p->Width() == 30 && !p->object->IsActive(); }},
        {"faded", [](Picture p) { WidgetExtensions::FadeActive({p}, 1, 0, 0.1f); },
         [](Picture p) { return p->Alpha() == 0; }},
        {"raised twice",
         [](Picture p) {
             p->AddComponent<UISetDepth>();
             UISetDepth::SetDepthRecursive(p->object, 4, true);
         },
         [](Picture p) { return p->Depth() == 5; }},
        {"too wide for the screen: its left edge counts",
         [](Picture p) {
             p->SetSize(9000, 10);
             WidgetExtensions::ClampWithinCamXBounds(p, 0);
         },
         [](Picture p) { return std::abs(p->WorldBounds().Min().x - KivUICoordinates::MinX()) < 0.001f; }},
    };
    Framework game;
    for (const Case& c : cases) {
        INFO(c.what);
        // Each case gets a picture of its own, so no earlier change can still be working on it.
        const auto picture = SceneObject::Make("Picture", KivUI::uiCameraT)->AddComponent<Sprite>();
        c.start(picture);
        game.Run(0.5f);
        CHECK(c.holds(picture));
    }
}

TEST_CASE("what fades away takes no more touches") {
    Framework game;
    const auto part = SceneObject::Make("Part", KivUI::uiCameraT)->AddComponent<Widget>();
    const auto area = SceneObject::Make("Area", part->transform)->AddComponent<BoxCollider2D>();

    ToggleWidget toggle(part);
    toggle.Toggle(true, 1);
    game.Run(0.5f);
    // The first fade is only halfway when it is turned round. If it went on beside the second, the
    // two would pull the alpha in opposite directions and it would not fall below a quarter.
    toggle.Toggle(false, 1);   // from where it has got to, and the first fade never ends
    game.Run(0.75f);
    CHECK(part->Alpha() < 0.25f);
    // Touches end although the second fade has a quarter of its time left.
    CHECK_FALSE(area->IsEnabled());
    toggle.Toggle(true, 0.1f);
    game.Run(0.2f);
    CHECK(area->IsEnabled());

    KivAlphaToggle smooth(part, 0.1f);
    smooth.Init();
    for (const bool on : {false, true}) {
        // This toggle is told its state again and again and moves a little with each call, so it
        // comes close to its goal without having to meet it exactly. It switches the object
        // itself, where the toggle above switched the collider.
        for (int frame = 0; frame < 60; ++frame) smooth.SetActiveState(on);
        CHECK(std::abs(part->Alpha() - float(on)) < 0.01f);
        CHECK(area->object->IsActive() == on);
    }
}

TEST_CASE("a label's receiver lets go of each callback when its value has changed") {
    Framework game;
    const auto receiver = SceneObject::Make("Label")->AddComponent<ValueLabelReceiver>();
    const auto value = std::make_shared<int>(), slider = std::make_shared<int>();
    // The callbacks do nothing but hold a copy of a shared pointer, so each count is 2 while its
    // callback is kept and 1 once it is let go. The first change must free only its own.
    receiver->RegisterOnValueChange([value] {}, [slider] {});
    receiver->ValueChanged();
    CHECK(value.use_count() == 1);
    CHECK(slider.use_count() == 2);
    receiver->SliderChanged();
    CHECK(slider.use_count() == 1);
}

TEST_CASE("a typewriter rests after the last of three dots, and shows everything when it is switched off") {
    Framework game;
    const auto label = SceneObject::Make("Label", KivUI::uiCameraT)->AddComponent<Label>();
    label->SetText("Wait... ok");
    const auto writer = label->AddComponent<UIKivTypeWriter>();
    int ends = 0;
    writer->delayOnPeriod = 0.5f;
    writer->onFinished = [&] { ++ends; };
    game.Run(0.7f);
    // The rest of half a second falls behind the third dot. With a rest at each dot, the text
    // would not have got this far in 0.7 seconds.
    CHECK(label->GetText() == "Wait...");
    writer->ResetToBeginning();
    CHECK(label->GetText() == "W");
    writer->SetEnabled(false);
    CHECK(label->GetText() == "Wait... ok");
    // Switching the writer off counts as finishing, and starting over before the end does not.
    CHECK(ends == 1);
}

TEST_CASE("a lamp flickers about its own brightness until it is told to stop") {
    Framework game;
    const auto light = SceneObject::Make("Lamp")->AddComponent<Light>();
    const auto flicker = light->AddComponent<FlickerLight>();
    game.Run(1);
    const float last = light->intensity;
    // The lamp starts with an intensity of 1 and may stray from it by 0.2 at most.
    CHECK(last != 1);
    CHECK(std::abs(last - 1) <= 0.2f);
    flicker->stopFlickering = true;
    game.Run(1);
    // Stopping leaves the light as it was at that moment; it does not go back to 1.
    CHECK(light->intensity == last);
}
