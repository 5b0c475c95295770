/*
 * Tests the interface's widgets one at a time, from grids, buttons and labels to moves, effects
 * and banners. Each test makes a Framework of its own, builds the widget in code or from a
 * template, drives it by direct calls or by letting time pass with game.Run, and compares the
 * outcome. Where several inputs share a test, they stand in a table whose first entry names the
 * one that failed. Some tables reuse one object, so a row there begins with what the row before it
 * left.
 */
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "content/KivObjectPooling.hpp"
#include "core/ReflectionExtensions.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/CmpAttribProg.hpp"
#include "tests/framework/Framework.hpp"
#include "tuning/EffectTuning.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmpGrid.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUITools.hpp"
#include "ui/SlideOutBanner.hpp"
#include "ui/UIBase.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/CountdownLabel.hpp"
#include "ui/widgets/RaritySparkles.hpp"
#include "ui/widgets/TabRow.hpp"
#include <doctest/doctest.h>

TEST_CASE("a grid gives each child the room of its widgets") {
    struct Case {
        std::string_view what;
        bool shiftEntire, reverse;
        int perRow;
        std::vector<Vec2> places;
    };
    // The padding of 10 is added to each child, so widths of 100, 50 and 100 take 110, 60 and 110,
    // together 280. Centred, they begin at -140, which puts the middles at -85, 0 and 85. Shifting
    // the whole grid takes off another 140. With two in a row the first row is 170 wide and begins
    // at -85, and the third child goes back to -30, one height of 40 lower.
    const Case cases[] = {
        {"centred", false, false, 0, {{-85, 0}, {0, 0}, {85, 0}}},
        {"wholly to the left", true, false, 0, {{-225, 0}, {-140, 0}, {-55, 0}}},
        {"from the last", false, true, 0, {{85, 0}, {0, 0}, {-85, 0}}},
        {"two in a row", false, false, 2, {{-30, 0}, {55, 0}, {-30, -40}}},
    };
    Framework game;
    for (const Case& c : cases) {
        INFO(c.what);
        const auto grid = SceneObject::Make("Grid", KivUI::uiCameraT)->AddComponent<KivCmpGrid>();
        const auto widget = grid->AddComponent<Widget>();
        grid->padding = {10, 0};
        grid->shiftEntire = c.shiftEntire;
        grid->reverse = c.reverse;
        grid->maxColCount = c.perRow;
        for (const int width : {100, 50, 100})
            SceneObject::Make("Child", grid->transform)->AddComponent<Widget>()->SetSize(width, 40);
        // An inactive child must take no room, or the width checked below would exceed the sum of
        // the three visible ones.
        SceneObject::Make("Hidden", grid->transform)->SetActive(false);
        grid->Execute();
        for (size_t i = 0; i < c.places.size(); ++i)
            CHECK(glm::distance(Vec2(grid->transform->Child(int(i))->LocalPosition()), c.places[i]) < 0.1f);
        CHECK(widget->Width() == (c.perRow ? 170 : 280));
    }
}

TEST_CASE("a carousel lays its cells to both sides of the selected one") {
    struct Case {
        std::string_view what;
        int selected, wrapping;
        std::vector<float> cells;   // to the right
    };
    // A cell's place is its index less the selected one, and a cell that goes round is moved by
    // all 5 divisions. With 4 selected, cell 0 would lie at -4 and comes to 1 instead, and cell 1
    // goes from -3 to 2.
    const Case cases[] = {
        {"none goes round", 0, 1, {0, 1, 2, 3, 4}},
        {"the far half goes round", 0, 3, {0, 1, 2, -2, -1}},
        {"from the last one", 4, 3, {1, 2, -2, -1, 0}},
    };
    Framework game;
    const auto grid = SceneObject::Make("Grid", KivUI::uiCameraT)->AddComponent<KivCmpCycleGrid>();
    grid->divisions = 5;
    grid->individualSize = {1, 1};
    const auto places = [&] {
        std::vector<float> x;
        for (const Bounds& cell : grid->finalDivisions) x.push_back(cell.center.x);
        return x;
    };
    for (const Case& c : cases) {
        INFO(c.what);
        grid->selectedIndex = c.selected;
        grid->wrapAroundCount = c.wrapping;
        grid->UpdateDivisions();
        CHECK(places() == c.cells);
    }
    // The last row left cell 4 selected, with cell 0 one step to the right. On the way to
    // selecting 0 that cell therefore passes 0.5 at half time, and afterwards the places equal
    // those of the second row. The tolerance is about 0.15, as doctest scales its epsilon by the
    // value plus one.
    grid->StartRoutine(grid->TransitionCR(0));
    game.Run(0.25f);
    CHECK(places()[0] == doctest::Approx(0.5f).epsilon(0.1));
    game.Run(0.3f);
    CHECK(places() == cases[1].cells);
}

TEST_CASE("a held button lies lower, and is up again when it comes back") {
    Framework game;
    const auto popup = Assets::Load<Template>("UI/PopupConfirmChoice")->Instantiate(KivUI::uiCameraT);
    const auto yes = popup->transform->Find("Window/yesButton");
    const Vec3 labelPlace = yes->Child(0)->LocalPosition();
    const auto isUp = [&] {
        return yes->LocalScale().x == 1 && yes->Child(0)->LocalPosition() == labelPlace;
    };
    using Release = std::function<void(KivButton&)>;
    // One popup serves for all three rows, so the row that closes it has to stay last: nothing
    // opens it again.
    const std::pair<const char*, Release> cases[] = {
        {"released", [](KivButton& button) { button.OnPressed(false); }},
        {"the finger left it", [](KivButton& button) { button.OnDraggedOut(*button.object); }},
        {"its popup closed", [&](KivButton&) { popup->SetActive(false); }}};
    for (const auto& [what, release] : cases) {
        INFO(what);
        KivButton& button = *yes->GetComponent<KivButton>();
        button.OnPressed(true);
        // The press must show at once, since no time passes between the call and this check.
        CHECK(yes->Child(0)->LocalPosition().y < labelPlace.y);
        release(button);
        CHECK(isUp());
    }
}

TEST_CASE("a countdown is written once a second and ends once") {
    Framework game;
    const auto object = SceneObject::Make("Countdown", KivUI::uiCameraT);
    const auto label = object->AddComponent<Label>();
    const auto countdown = object->AddComponent<CountdownLabel>();
    int left = 65, ends = 0;
    // The countdown asks this function for the seconds left at each update, so the test moves time
    // by changing the variable. The first text is written by Count itself, before any update.
    countdown->Count([&] { return left; }, [&] { ++ends; });
    CHECK(label->GetText() == "1:05");
    label->SetText("untouched");
    // The seconds are still 65, so the update must not write; the foreign text would be lost if it
    // did.
    countdown->Update();
    CHECK(label->GetText() == "untouched");
    // Updates with 1, 0, -1 and -2 left: the end is reported at the first one that reaches it and
    // not again, and a negative rest still reads 0:00.
    for (left = 1; left > -3; --left) countdown->Update();
    CHECK(label->GetText() == "0:00");
    CHECK(ends == 1);

    // A token set after the end still takes effect at the next update, in the language of that
    // moment.
    countdown->expiredToken = "generic_yes";
    KivLoc::ChangeLanguage(eKivLocLanguage::German);
    countdown->Update();
    CHECK(label->GetText() == "Ja");
    KivLoc::ChangeLanguage(eKivLocLanguage::English);

    countdown->Count([] { return 2 * 86400 + 1; });
    CHECK(label->GetText().starts_with("2 d"));
}

TEST_CASE("each setter of a label changes its own property, also after another language") {
    Framework game;
    const auto popup = Assets::Load<Template>("UI/PopupDialogue")->Instantiate(KivUI::uiCameraT);
    const auto text = popup->transform->Find("Window/titleLabel")->GetComponent<KivLabel>();
    const Label& label = text->label();
    const auto look = [&] {
        return std::tuple(label.GetColor(), label.EffectColor(), label.FontSize(), label.Effect(),
                          label.EffectDistance());
    };
    const KivUIStyle& tables = KivUI::Styles();
    // The expected look is copied once and then changed in one place for each setter. A setter
    // that also touched another property, or undid an earlier one, would make the whole tuple
    // differ.
    auto expected = look();
    text->SetColor(eLabelColorType::Red);
    std::get<0>(expected) = tables.GetLabelColor(eLabelColorType::Red);
    CHECK(look() == expected);
    text->SetStroke(eLabelStrokeType::Green);
    std::get<1>(expected) = tables.GetLabelStrokeColor(eLabelStrokeType::Green);
    CHECK(look() == expected);
    text->SetSize(eLabelSizeType::Size80);
    std::get<2>(expected) = float(tables.GetLabelSize(int(eLabelSizeType::Size80))->size);
    // A change of language sets the label up again, and the colour, stroke and size chosen above
    // have to survive it.
    text->LanguageChanged();
    CHECK(look() == expected);
}

TEST_CASE("tabs report their choice again after they were hidden") {
    Framework game;
    const auto row = SceneObject::Make("Tabs", KivUI::uiCameraT)->AddComponent<TabRow>();
    row->sections = {SceneObject::Make("Section", row->transform)->transform};
    int reports = 0;
    row->onSelected = [&](int) { ++reports; };
    for (int showing = 1; showing <= 2; ++showing) {
        row->object->SetActive(true);
        row->Select(0);
        // Choosing the tab that is already chosen is not reported, so each round adds one report
        // and not two. Hiding the row forgets the choice, which is why tab 0 counts as new in the
        // second round.
        row->Select(0);
        CHECK(reports == showing);
        row->object->SetActive(false);
    }
}

TEST_CASE("sparkles come back with their object, and leave no size behind in the pool") {
    Framework game;
    const auto card = SceneObject::Make("Card", KivUI::uiCameraT);
    card->transform->SetLocalScale(Vec3(0.5f));
    const auto sparkles = card->AddComponent<RaritySparkles>();
    // Exactly one child, so that a second set of sparkles on top of the first would be noticed
    // too. The count comes first because there may be no child to ask for.
    const auto areShown = [&] {
        return card->transform->ChildCount() == 1 && card->transform->Child(0)->object->IsActive();
    };
    sparkles->Show(eRarityType::Legendary);
    card->SetActive(false);
    card->SetActive(true);
    CHECK(areShown());
    // After Hide, switching the object off and on must not bring the sparkles back, although the
    // same steps did so after Show.
    sparkles->Hide();
    card->SetActive(false);
    card->SetActive(true);
    CHECK_FALSE(areShown());
    // The sparkles that were just given back belonged to a card at half size. Whoever takes them
    // from the pool next must get them at full size.
    const auto next =
        CmpParticleEffect::Spawn({.prefab = Assets::Load<Template>("UI/Effects/Sparkles")}, Vec2(0));
    CHECK(next->transform->LocalScale() == Vec3(1));
}

TEST_CASE("a small move ends exactly where its displacement says") {
    struct Case {
        std::string_view what;
        Displacement displacement;
        float seconds;
        Vec2 end;
    };
    // Each row starts from (1, 2). An offset of 5 in height ends at 2 + 5 = 7. In the second row
    // the given height of 5 is used as it is and the sideways offset of 3 is ignored, so x stays
    // 1.
    const Case cases[] = {
        {"by an offset", Displacement::ToOffsetY(5), 0.2f, {1, 7}},
        {"a place rules the offsets out", {.PositionY = 5, .OffsetX = 3}, 0.2f, {1, 5}},
        {"at once", Displacement::ToZero(), 0, {0, 0}},
    };
    Framework game;
    const auto moved = SceneObject::Make("Moved")->transform;
    for (const Case& c : cases) {
        INFO(c.what);
        moved->SetLocalPosition({1, 2, 0});
        bool isDone = false;
        RoutineHost::StartCR(
            KivUITools::MoveItLocalCR(moved, c.displacement, c.seconds, {}, [&] { isDone = true; }));
        // A move of no duration has to finish inside the call that starts it; the others may
        // report only after time has passed. Running 0.3 seconds also ends each routine before the
        // flag that it writes to goes out of scope.
        CHECK(isDone == (c.seconds == 0));
        game.Run(0.3f);
        CHECK(isDone);
        CHECK(Vec2(moved->LocalPosition()) == c.end);
    }
}

TEST_CASE("a card's value counts up to that of its new level, unless its row is used again") {
    Framework game;
    const auto row = CmpAttribProg::Spawn(KivUI::uiCameraT);
    const auto text = [&](const char* name) {
        return row->transform->Find(name)->GetComponent<Label>()->GetText();
    };
    row->SetContent("Speed", "Icon_Clock", 1, 1.5f, 1, 3);
    row->FillStats(0.5f, {});
    game.Run(1);
    CHECK(text("attribValue") == "1.5");
    CHECK(text("attribGain") == "+0.5");
    // This count is still under way when the row gets new content. If it were not stopped, it
    // would go on writing its numbers over those of the new card.
    row->FillStats(0.5f, {});
    row->SetContent("Power", "Icon_Clock", 10.9f, 12.1f, 0, 20);
    game.Run(1);
    CHECK(text("attribValue") == "10");
    // Both values are cut to whole numbers before they are subtracted: 12.1 and 10.9 become 12 and
    // 10, which gives 2 where the true difference is 1.2.
    CHECK(text("attribGain") == "+2");   // what the player can add up
}

TEST_CASE("an anchored widget stands at its corner, and a sprite can be cut out of its atlas") {
    Framework game;
    const auto screen = SceneObject::Make("Screen", KivUI::uiCameraT)->AddComponent<Widget>();
    KivUITools::SetMaxDimensions(screen);
    const auto corner = KivUITools::GetAnchoredWidget(eUIPosition::TopLeft, screen->transform, true);
    CHECK(glm::distance(Vec2(corner->transform->Position()), KivUICoordinates::TopLeftWorld()) < 0.01f);
    CHECK(KivUICoordinates::TestOverlap_AABB(screen, corner));
    // Far above the screen, so the boxes no longer meet, while the point test goes by the sideways
    // place alone.
    corner->transform->SetLocalPosition({0, 9000, 0});
    CHECK_FALSE(KivUICoordinates::TestOverlap_AABB(screen, corner));
    CHECK(KivUICoordinates::IsPointInside(screen, corner->transform->Position()));   // at any height

    const auto atlas = Atlas::Holding("Icon_Close");
    const Image icon = atlas->CutOut("Icon_Close");
    REQUIRE(icon);
    // The fourth channel is opacity: the icon is solid in its middle and nearly clear in its
    // corner. A cut at the wrong place in the atlas would hardly give both.
    CHECK(icon.At(icon.width / 2, icon.height / 2)[3] == 255);
    CHECK(icon.At(0, 0)[3] < 32);
    CHECK_FALSE(KivUITools::ExtractTexFromAtlas(*atlas, "NoSuchSprite"));
}

TEST_CASE("pictures in a row are an animation, which stops at its last one") {
    Framework game;
    const auto sprite = SceneObject::Make("Sprite", KivUI::uiCameraT)->AddComponent<Sprite>();
    sprite->SetSprite("Icon_Close");
    const auto pictures = sprite->object->AddComponent<SpriteAnimation>();
    pictures->prefix = "Icon_C";
    pictures->loop = false;
    pictures->RebuildFrames();
    REQUIRE(pictures->FrameCount() > 2);
    // A number beyond the end stands for the last picture, whose name is kept for comparison. The
    // pictures are ordered by name, so the first one must compare as smaller.
    pictures->SetFrame(100);
    const auto shown = [&] {
        // The name is read through reflection by the field's own name, so renaming that field
        // means changing this string as well.
        return CachedGetMember(TypeOf<Sprite>(), "spriteName")->get(&*sprite).As<std::string>();
    };
    const std::string last = shown();
    CHECK(last.starts_with("Icon_C"));
    pictures->SetFrame(0);
    CHECK(shown() < last);
    // Pictures change 30 times a second; the tenth of a second on top makes sure that the last one
    // was reached.
    game.Run(float(pictures->FrameCount()) / 30 + 0.1f);
    // The inner brackets are needed, as doctest cannot take an expression with && apart.
    CHECK((shown() == last && !pictures->IsEnabled()));
}

TEST_CASE("a banner comes at once and at each of its warnings") {
    Framework game;
    const auto container = SceneObject::Make("Container", KivUI::uiCameraT);
    const auto label = SceneObject::Make("Label", container->transform);
    const auto background = SceneObject::Make("Background", container->transform);
    background->AddComponent<Widget>();
    SlideOutBanner banner(background->AddComponent<KivButton>(), container->transform,
                          label->AddComponent<Label>(), "{TIMESPAN}");
    int showings = 0;
    banner.SetStartTime(KivApiServer::CurrentUnixTime() + 200);
    // Each round lasts ten seconds and looks at the container after the first. A showing has to be
    // over by the next round, or it would be counted twice. The rounds at 200 and 210 come when
    // the time is up, which leaves the text at 00.
    for (int passed = 0; passed < 220; passed += 10) {
        banner.Tick();
        game.Run(1);
        showings += container->IsActive();
        game.Run(9);
    }
    CHECK(showings == 3);   // 200, 120 and 60 seconds before
    CHECK(label->GetComponent<Label>()->GetText() == "00");
}

TEST_CASE("an effect ends with its particles and leaves nothing behind") {
    Framework game;
    ParticleEffectArgs args;
    args.prefab = Assets::Load<Template>("UI/Effects/Sparkles");
    args.lifeTime = 0.5f;
    int ends = 0, living = 0;
    for (int i = 0; i < 3; ++i) {
        CmpParticleEffect::Spawn(args, Vec2(0), {.onDeath = [&] { ++ends; }});
        game.Run(0.4f);
        CHECK(ends == i);
        game.Run(2);
        CHECK(ends == i + 1);
        // Counted after the first effect and not before it, since what is loaded or pooled then
        // stays alive. The later rounds must add nothing to it.
        if (i == 0) living = Object::LivingCount();
    }
    CHECK(Object::LivingCount() == living);

    // Without a prefab there is nothing to wait for, so the end is reported within the call
    // itself. A caller that waits for it would otherwise hang.
    CmpParticleEffect::Spawn({}, Vec2(0), {.onDeath = [&] { ++ends; }});   // nothing to show
    CHECK(ends == 4);
}

TEST_CASE("sentences take another font in languages of another script, and names keep theirs") {
    Framework game;
    const auto object = Assets::Load<Template>("UI/PopupConfirmChoice")->Instantiate(KivUI::uiCameraT);
    object->SetActive(true);
    KivLoc::ChangeLanguage(eKivLocLanguage::Japanese);
    for (const bool isName : {true, false}) {
        const auto text =
            object->transform->Find(isName ? "Window/titleLabel" : "Window/questionLabel")->object;
        const auto label = text->GetComponent<Label>();
        const auto font = label->GetFont();
        text->GetComponent<KivLabel>()->LanguageChanged();
        // The title holds a name and has to keep its font, while the question is a sentence and
        // has to change it; one comparison covers both.
        CHECK((label->GetFont() == font) == isName);
        // Also takes back a font that was already exchanged, and leaves the title as it was.
        text->GetComponent<KivLabel>()->NeverUseDynamicFont();
        CHECK(label->GetFont() == font);
    }
}

TEST_CASE("a button that is pressed while it grows is as large as ever afterwards") {
    Framework game;
    const auto object = Assets::Load<Template>("UI/PopupConfirmChoice")->Instantiate(KivUI::uiCameraT);
    object->SetActive(true);
    const auto button = object->transform->Find("Window/yesButton")->GetComponent<KivButton>();
    // Stands for the moment when the popup is still opening. A button that remembered this 0.3 as
    // its normal size would return to it on release.
    button->transform->SetLocalScale(Vec3(0.3f));
    for (const bool down : {true, false}) button->OnPressed(down);
    CHECK(button->transform->LocalScale().x == 1);
}
