/*
 * Builds the screens, pages and components from their XML templates and measures whether buttons
 * lie in the visible area and texts fit their boxes. Buttons are checked in three screen shapes,
 * texts in each language at 1280 by 720. The size is set before the Framework and the screens are
 * made, so the order of those lines matters.
 */
#include "content/KivLoc.hpp"
#include "engine/core/Files.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "tests/framework/Framework.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUICoordinates.hpp"
#include <doctest/doctest.h>
#include <filesystem>

constexpr float LEAST_SHARE = 0.62f;   // of its size that a text may shrink to

// Every screen, page and component, as it comes out of its template.
static std::vector<Ref<SceneObject>> MakeAll() {
    std::vector<Ref<SceneObject>> made;
    // A directory is listed without its subfolders, so the components need an entry of their own.
    // The extension is dropped for loading: UI/Foo.xml becomes UI/Foo.
    for (const std::string folder : {"UI/", "UI/Components/"})
        for (const auto& file : std::filesystem::directory_iterator(Files::ResourceFolder() + "/" + folder))
            if (file.path().extension() == ".xml")
                made.push_back(Assets::Load<Template>(folder + file.path().stem().string())
                                   ->Instantiate(KivUI::uiCameraT));
    return made;
}

static void CheckButtons(const SceneObject& screen) {
    // Slightly more than half the size, so that a box touching the edge passes despite rounding:
    // at a width of 1280 it allows 1.28 units a side.
    const Bounds seen{Vec3((KivUICoordinates::MinX() + KivUICoordinates::MaxX()) / 2,
                           (KivUICoordinates::MinY() + KivUICoordinates::MaxY()) / 2, 0),
                      Vec3(KivUICoordinates::Width(), KivUICoordinates::Height(), 0) * 0.501f};
    for (const auto& button : screen.GetComponentsInChildren<KivButton>()) {
        if (button->ignoreOnPressFeedback || !button->widget) continue;   // grounds reach beyond the edges
        const Bounds box = button->widget->WorldBounds();
        if (!seen.Contains({Vec2(box.Min()), 0}) || !seen.Contains({Vec2(box.Max()), 0}))
            FAIL_CHECK(screen.name, ": ", button->object->name, " lies beyond the screen's edge");
    }
}

static void CheckTexts(const SceneObject& screen) {
    for (const auto& text : screen.GetComponentsInChildren<KivLabel>(true)) {
        if (text->token.empty()) continue;
        Label& label = text->label();
        const auto below = label.transform->Parent()->GetComponent<Sprite>();
        const float width = label.PrintedSize().x;
        const bool isTooWide = below && width > float(below->Width());
        // A text may shrink to fit, but not without limit: size 50 printed at 30 fails, as 50 *
        // 0.62 is 31.
        const bool isTooSmall = label.Layout().FontSize() < label.FontSize() * LEAST_SHARE;
        if (isTooWide || isTooSmall || !label.Layout().IsComplete())
            FAIL_CHECK(screen.name, ": ", label.object->name, " has no room for \"", label.GetText(), "\"");
    }
}

TEST_CASE("buttons lie on the screen and texts in their boxes, in every shape and language") {
    for (const Vec2 size : {Vec2(1280, 720), Vec2(960, 720), Vec2(1680, 720)}) {
        CAPTURE(size.x);
        Screen::Resize(int(size.x), int(size.y));
        Framework game;
        const auto screens = MakeAll();
        // With an empty folder the loops below would pass without checking anything.
        REQUIRE(screens.size() > 30);
        game.Run(0.05f);
        for (const auto& screen : screens) CheckButtons(*screen);
    }
    Screen::Resize(1280, 720);
    Framework game;
    const auto screens = MakeAll();
    for (int language = 0; language < int(eKivLocLanguage::Count); ++language) {
        CAPTURE(NameOf(eKivLocLanguage(language)));
        KivLoc::ChangeLanguage(eKivLocLanguage(language));
        for (const auto& screen : screens) {
            // The same screens serve for all languages, so their texts are written anew before
            // they are measured.
            screen->Broadcast("LocalizeNow");
            CheckTexts(*screen);
        }
    }
}
