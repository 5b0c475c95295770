/*
 * Plays touches, wheel turns and frames on small interfaces and checks which events, clicks and
 * scroll positions come of them. Pointer input is set first and takes effect when a frame runs, so
 * each check follows a Touch, a TouchFor or a RunFrame. TouchListener writes what its object hears
 * into one static string, which TakeEvents reads and empties. The list tests share MakeList, whose
 * ten rows can be scrolled from 0 to 600, and measure the way with Top.
 */
#include "Interface.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Input.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/ui/CenterOnChild.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/Widget.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCenterOnChild.hpp"
#include <doctest/doctest.h>

static std::string events;

// Reading also empties the string. Since it outlives the tests, notes that are left in it would
// stand at the front of the next check.
static std::string TakeEvents() { return std::exchange(events, {}); }

// Notes the object's name with each event in the order of arrival, so a comparison also fixes the
// order. A drop is noted by the object that receives it: "b got a" means that a was let go over b.
struct TouchListener : Component {
    void Note(const char* what) { events += object->name + " " + what + ", "; }
    void OnPressed(bool down) override { Note(down ? "down" : "up"); }
    void OnClicked() override { Note("click"); }
    void OnLongPressed() override { Note("long"); }
    void OnDragStarted() override { Note("drag"); }
    void OnDraggedOver(SceneObject&) override { Note("entered"); }
    void OnDraggedOut(SceneObject&) override { Note("left"); }
    void OnDropped(SceneObject& what) override { Note(("got " + what.name).c_str()); }
    void OnDragEnded() override { Note("end"); }
};
KV_RECORD(TouchListener, Component)

// A touch in a frame of any length.
static void TouchFor(float seconds, Vec2 units, bool down) {
    Input::MovePointer(units + Vec2(640, 360));
    Input::SetButton(0, down);
    ++Clock::frame;
    // The time is set before input and components run, so that they work with the length of this
    // frame. Doing the steps by hand takes the place of RunFrame, as the caller chooses the length
    // here.
    Clock::dt = Clock::unscaledDt = seconds;
    Input::BeginFrame();
    ComponentEvents::Start();
    ComponentEvents::Update();
    ComponentEvents::LateUpdate();
}

TEST_CASE("touches become events by the rules of the interface") {
    Interface ui;
    // a covers x from -100 to 0 and b from 100 to 200, with a gap of 100 between them. Both reach
    // 20 units up and down.
    const auto a = ui.Add("a", ui.panel, {-100, -20, 100, 40}),
               b = ui.Add("b", ui.panel, {100, -20, 100, 40});
    a->AddComponent<TouchListener>();
    b->AddComponent<TouchListener>();

    SUBCASE("a tap that wobbles still clicks") {
        Touch({-50, 0}, true);
        Touch({-45, 5}, true);
        Touch({-45, 5}, false);
        CHECK(TakeEvents() == "a down, a up, a click, ");
    }
    SUBCASE("what nobody drags is clicked, however far the finger went on it") {
        Touch({-90, 0}, true);
        // 70 units are enough for a drag, but the finger is still on a. So the click stays, and a
        // also receives itself as the thing dropped.
        Touch({-20, 10}, true);
        Touch({-20, 10}, false);
        CHECK(TakeEvents() == "a down, a drag, a up, a click, a got a, a end, ");
    }
    SUBCASE("quick taps take a frame each") {
        // Six changes of the button are queued before any frame runs. Each frame then has to take
        // one press with its release, or taps quicker than the frames would be lost.
        for (int i = 0; i < 3; ++i) {
            for (const bool down : {true, false}) {
                Input::MovePointer({590, 360});
                Input::SetButton(0, down);
            }
        }
        for (int i = 0; i < 3; ++i) {
            RunFrame();
            CHECK(TakeEvents() == "a down, a up, a click, ");
        }
    }
    SUBCASE("a drag onto another object is dropped there and clicks nothing") {
        Touch({-50, 0}, true);
        Touch({0, 0}, true);
        // Jumps over the gap, so leaving a and entering b are told in one frame. The release is
        // off the pressed object, hence a drop and no click.
        Touch({150, 0}, true);
        Touch({150, 0}, false);
        CHECK(TakeEvents() == "a down, a drag, a left, b entered, a up, b got a, a end, ");
    }
    SUBCASE("what is left near its edge hears of it once the drag begins") {
        Touch({-2, 0}, true);
        // Already off a, but 7 units are not yet a drag, so nothing is told. At 40 the drag
        // begins, and a hears at once that it was left.
        Touch({5, 0}, true);
        Touch({40, 0}, true);
        CHECK(TakeEvents() == "a down, a drag, a left, ");
        Touch({40, 0}, false);
        TakeEvents();
    }
    SUBCASE("a long press does not click") {
        Touch({-50, 0}, true);
        for (int i = 0; i < 30; ++i) RunFrame();
        Touch({-50, 0}, false);
        CHECK(TakeEvents() == "a down, a long, a up, ");
    }
    SUBCASE("nothing is clicked or dropped because the window loses the focus") {
        Touch({-50, 0}, true);
        ComponentEvents::Focus(false);
        Touch({-50, 0}, false);
        CHECK(TakeEvents() == "a down, a up, ");
        Touch({-50, 0}, true);
        // Now a drag is under way above b when the focus goes. a still gets its up and its end,
        // but b must not get the drop.
        Touch({150, 0}, true);
        TakeEvents();
        ComponentEvents::Focus(false);
        Touch({150, 0}, false);
        CHECK(TakeEvents() == "a up, a end, ");
    }
    SUBCASE("a press is not for what its button has become") {
        int clicks = 0;
        a->AddComponent<KivButton>()->Subscribe([&] { ++clicks; });
        for (const bool changes : {false, true}) {
            Touch({-50, 0}, true);
            // The first round sets the active a to active twice, which changes nothing, and the
            // click counts. The second switches it off and on under the finger, and the press is
            // forgotten although the same object is back. Hence one click out of two.
            for (const bool on : {!changes, true}) a->SetActive(on);
            Touch({-50, 0}, false);
        }
        CHECK(clicks == 1);
        TakeEvents();
    }
    SUBCASE("a tap is one on a slow machine, too") {
        // The press lasts one frame, though that is half a second long. It must become neither a
        // long press nor a lost click.
        TouchFor(0.5f, {-50, 0}, true);
        TouchFor(0.5f, {-50, 0}, false);
        CHECK(TakeEvents() == "a down, a up, a click, ");
    }
    SUBCASE("a shield takes the touch unless it cannot be seen at all") {
        // Covers both buttons. An alpha of 0.01 still takes the touch, and exactly 0 lets it
        // through to a.
        const auto shield = ui.Add("shield", ui.panel, {-500, -300, 1000, 600});
        shield->AddComponent<TouchListener>();
        const struct {
            float alpha;
            const char* events;
        } cases[] = {{1, "shield down, shield up, shield click, "},
                     {0.01f, "shield down, shield up, shield click, "},
                     {0, "a down, a up, a click, "}};
        for (const auto& c : cases) {
            shield->GetComponent<Widget>()->SetAlpha(c.alpha);
            Touch({-50, 0}, true);
            Touch({-50, 0}, false);
            CHECK(TakeEvents() == c.events);
        }
    }
    SUBCASE("a panel of a higher order takes the touch") {
        const auto above = SceneObject::Make("above", ui.camera->transform);
        above->AddComponent<Panel>()->SetOrder(200);
        // First place among its siblings, so that the order of 200 alone can bring it to the
        // front.
        above->transform->SetSiblingIndex(0);
        ui.Add("top", above, {-100, -20, 100, 40})->AddComponent<TouchListener>();
        Touch({-50, 0}, true);
        Touch({-50, 0}, false);
        CHECK(TakeEvents() == "top down, top up, top click, ");
    }
}

// A list of ten rows of 100 in a window of 400.
static Ref<ScrollView> MakeList(Interface& ui) {
    const auto list = SceneObject::Make("list", ui.camera->transform);
    const auto panel = list->AddComponent<Panel>();
    panel->clipping = eClipping::Soft;
    // A centre and a size: the window reaches from -200 to 200. The rows make 1000 units, which
    // leaves 600 to scroll.
    panel->SetClipRange({0, 0, 300, 400});
    const auto view = list->AddComponent<ScrollView>();
    view->movement = eScrollMovement::Vertical;
    for (int i = 0; i < 10; ++i)
        ui.Add("row", list, {-150, float(-i * 100), 300, 100})->AddComponent<DragScrollView>();
    view->ResetPosition();
    return view;
}

static float Top(const Ref<ScrollView>& view) {   // how far the content has been scrolled
    const Rect window = view->OwnPanel()->Window();
    return view->ContentBounds().Max().y - window.Top();
}

TEST_CASE("a list follows the finger, flies on, and springs back to its edges") {
    Interface ui;
    const auto view = MakeList(ui);
    CHECK(Top(view) == doctest::Approx(0));

    Touch({0, -100}, true);
    Touch({0, -85}, true);   // up to the threshold nothing moves
    CHECK(Top(view) == doctest::Approx(0));
    // The first 15 units are spent on the threshold; the way from -85 to 0 gives the 85. The list
    // does not jump to make up for the start.
    Touch({0, 0}, true);   // from there on all of it counts, however quick the finger is
    CHECK(Top(view) == doctest::Approx(85).epsilon(0.01));
    Touch({0, 0}, false);
    for (int i = 0; i < 120; ++i) RunFrame();
    // The finger moved it by 85, so anything over 100 comes from the flight after the release.
    CHECK(Top(view) > 100);

    view->ScrollToEnd();
    view->UpdateBounds();
    CHECK(Top(view) == doctest::Approx(600).epsilon(0.001));
    Touch({0, 0}, true);
    // Many small steps, so that the resistance beyond the end acts on each. After 100 units of
    // finger the list should be about 50 past 600, within the wide limits below.
    for (int y = 0; y <= 100; y += 10) Touch({0, float(y)}, true);
    CHECK(Top(view) > 610);   // pulled beyond the end, half as far as the finger
    CHECK(Top(view) < 680);
    Touch({0, 100}, false);
    for (int i = 0; i < 240; ++i) RunFrame();
    CHECK(Top(view) == doctest::Approx(600).epsilon(0.002));
}

TEST_CASE("a tap that stops a flung list clicks nothing, one on a list that rests or is rolled does") {
    Interface ui;
    const auto view = MakeList(ui);
    for (Transform* row : view->transform->Children()) row->object->AddComponent<TouchListener>();
    const auto tap = [](const char* what) {
        // Drops what the fling before has noted, so that only this tap's click can be found.
        TakeEvents();
        Touch({0, 0}, true);
        Touch({0, 0}, false);
        INFO(std::string(what));
        return TakeEvents().find("click") != std::string::npos;
    };
    const auto fling = [] {
        // Moves 20 units a frame and lets go without a pause, which leaves the list flying.
        for (int y = -100; y <= 0; y += 20) Touch({0, float(y)}, true);
        Touch({0, 0}, false);
    };
    CHECK(tap("at rest"));
    fling();
    // This tap only catches the list. The next one finds it at rest and clicks again.
    CHECK_FALSE(tap("it flies"));
    CHECK(tap("it was stopped"));
    fling();
    // After a second or so the list may still creep. Such a slow rest must not swallow the tap.
    for (int i = 0; i < 60; ++i) RunFrame();
    CHECK(tap("it has nearly come to rest"));
    Input::TurnWheel(-3);
    for (int i = 0; i < 3; ++i) RunFrame();
    CHECK(tap("the wheel has moved it"));

    view->ResetPosition();
    for (int y = 100; y >= 0; y -= 10) Touch({0, float(y)}, true);   // beyond its end
    Touch({0, 0}, false);
    CHECK_FALSE(tap("it springs back"));
    for (int i = 0; i < 120; ++i) RunFrame();
    // The tap during the spring must not leave the list stranded beyond its edge.
    CHECK(Top(view) == doctest::Approx(0).epsilon(0.001));
}

TEST_CASE("a hand that moves across a list clicks, unless it swipes, also when the list stands still") {
    Interface ui;
    const auto view = MakeList(ui);
    for (Transform* row : view->transform->Children()) row->object->AddComponent<TouchListener>();
    // 30 units sideways still make a tap, 100 a swipe. The third case switches the view off: its
    // rows can still be dragged, so the swipe must not turn into a click, unlike on an object that
    // nothing drags.
    for (const auto& [way, clicks, scrolls] :
         {std::tuple(30.0f, true, true), {100.0f, false, true}, {100.0f, false, false}}) {
        view->SetEnabled(scrolls);
        TakeEvents();
        Touch({-60, 50}, true);
        Touch({-60 + way, 55}, true);
        Touch({-60 + way, 55}, false);
        CHECK((TakeEvents().find("click") != std::string::npos) == clicks);
    }
}

TEST_CASE("down the wheel is onward in a list, whichever way it lies") {
    Interface ui;
    const auto view = MakeList(ui);
    const auto roll = [&] {
        const Vec3 before = view->transform->LocalPosition();
        Input::TurnWheel(-10);
        for (int i = 0; i < 60; ++i) RunFrame();
        return view->transform->LocalPosition() - before;
    };
    // Brings the pointer over the list without pressing, so that the wheel has something to turn.
    Touch({0, 0}, false);
    CHECK(roll().y > 10);
    // Lays the rows side by side, each 300 wide. Onward then means that the content moves left, so
    // x falls, where it moved up before.
    for (Transform* row : view->transform->Children())
        row->SetPosition(UICamera::WorldAt({300 * float(row->SiblingIndex()), 0}));
    view->movement = eScrollMovement::Horizontal;
    view->ResetPosition();
    CHECK(roll().x < -10);
}

TEST_CASE("a list that is let go at its scroll bar settles on an entry, never beyond its ends") {
    Interface ui;
    const auto view = MakeList(ui);
    const auto bar = ui.Add("bar", ui.panel, {200, -200, 20, 400})->AddComponent<ScrollBar>();
    bar->direction = eSliderDirection::TopToBottom;
    view->verticalScrollBar = bar;
    const auto center = view->AddComponent<KivCenterOnChild>();
    center->CenterOnClosestWhenDragFinished = true;
    const auto rests = [&](float scrolled) {
        for (int i = 0; i < 120; ++i) RunFrame();
        CHECK(std::abs(Top(view) - scrolled) < 0.5f);
        // The bar's value is the share of the 600 units that can be scrolled: 250 gives about
        // 0.417.
        CHECK(std::abs(bar->Value() - scrolled / 600) < 0.01f);
    };
    rests(0);
    for (const float finger : {20.0f, 30.0f}) {
        Touch({210, finger}, true);
        Touch({210, finger}, false);
        // Row 4 has its middle 450 below the top of the content; less half the window, 200, that
        // is 250. Both places of the finger lie nearest to this row.
        rests(250);
    }
    // Centring row 0 would ask for 50 - 200 = -150 and row 9 for 950 - 200 = 750. Both are held at
    // the ends, 0 and 600.
    center->CenterOn(view->transform->Child(0));
    rests(0);
    center->CenterOn(view->transform->Child(9));
    rests(600);
}

TEST_CASE("a list that centres comes to rest with one of its rows in the middle") {
    Interface ui;
    const auto view = MakeList(ui);
    const auto centering = view->AddComponent<CenterOnChild>();
    centering->InstaCenterOn(view->transform->Child(4));
    CHECK(Top(view) == doctest::Approx(250));

    // From 250 the list moves by less than the finger's 100, so the middle of the window ends
    // between 500 and 550. That is inside row 5, which rests at 550 - 200 = 350.
    for (int y = -100; y <= 0; y += 10) Touch({0, float(y)}, true);
    for (int i = 0; i < 60; ++i) Touch({0, 0}, true);   // no fling
    Touch({0, 0}, false);
    for (int i = 0; i < 120; ++i) RunFrame();
    CHECK(centering->CenteredObject() == view->transform->Child(5)->object);
    CHECK(Top(view) == doctest::Approx(350).epsilon(0.002));
}

TEST_CASE("the row in the middle is selected while the finger moves the list, and a tapped one comes there") {
    Interface ui;
    const auto view = MakeList(ui);
    const auto centering = view->AddComponent<KivCenterOnChild>();
    centering->UseSelectClosestToCenter = true;
    std::string selected;
    for (Transform* row : view->transform->Children()) {
        row->object->AddComponent<KivCenterOnClick>();
        const auto button = row->object->AddComponent<KivButton>();
        // Rows are told of their selection through the callback of their button, so it runs here
        // without any tap. The string shows the order and would show a row selected twice.
        button->clickCallback = [&selected, row] { selected += std::to_string(row->SiblingIndex()) + " "; };
    }
    centering->InstaCenterOn(view->transform->Child(4));
    for (int y = -100; y <= 100; y += 5) Touch({0, float(y)}, true);
    for (int i = 0; i < 60; ++i) Touch({0, 100}, true);   // no fling
    // The finger's 200 units, less the threshold, bring the middle from 450 to below 650: through
    // rows 4 and 5 into 6, each noted once.
    CHECK(selected == "4 5 6 ");
    Touch({0, 100}, false);
    for (int i = 0; i < 120; ++i) RunFrame();

    selected.clear();
    // From here only the tap may select. It lands 100 above the middle, one row before row 6, so
    // row 5 is noted once and moves to the centre, at 350.
    centering->UseSelectClosestToCenter = false;
    Touch({0, 100}, true);
    Touch({0, 100}, false);
    for (int i = 0; i < 120; ++i) RunFrame();
    CHECK(selected == "5 ");
    CHECK(Top(view) == doctest::Approx(350).epsilon(0.002));
}

// Where a list comes to rest after a quick finger has left it.
static float Fling(int framesPerSecond) {
    constexpr float SPEED = 800, SECONDS = 0.2f;   // units per second, of the finger
    Interface ui;
    const auto view = MakeList(ui);
    const float dt = 1 / float(framesPerSecond);
    // The place of the finger follows from the time and not from the count of frames, so both
    // rates describe the same movement: 160 units in 0.2 seconds, from -150 to 10.
    for (float time = 0; time < SECONDS; time += dt) TouchFor(dt, {0, -150 + SPEED * time}, true);
    // The first of these frames lifts the finger; the rest give the list three seconds to settle.
    for (float time = 0; time < 3; time += dt) TouchFor(dt, {0, -150 + SPEED * SECONDS}, false);
    return Top(view);
}

TEST_CASE("a fling leads to the same place, however many frames it takes") {
    const float often = Fling(60);
    // More than the finger's own 160 units, so the list did fly. Staying under 600 matters as
    // well: at the end stop any two flings would agree and the comparison would show nothing.
    CHECK(often > 200);
    CHECK(often < 600);
    CHECK(Fling(30) == doctest::Approx(often).epsilon(0.1));
}

TEST_CASE("a spring arrives, however short its way and however far from the origin") {
    Interface ui;
    const auto strip = SceneObject::Make("Strip", ui.panel->transform);
    strip->transform->SetLocalPosition({-3200, 0, 0});
    bool hasArrived = false;
    // The way is 0.01, while neighbouring floats near 3200 lie about 0.00024 apart. Small steps
    // soon round to nothing there, so the spring has to recognise its arrival and set the target
    // itself; the check below therefore compares exactly.
    SpringPosition::Begin(*strip, {-3200.01f, 0, 0}, 8)->onFinished = [&] { hasArrived = true; };
    for (int i = 0; i < 120; ++i) Touch({0, 0}, false);
    CHECK(hasArrived);
    CHECK(strip->transform->LocalPosition().x == -3200.01f);
}
