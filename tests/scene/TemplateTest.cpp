/*
 * Builds objects from XML templates and checks values, links, snippets and nested templates, then
 * copies a live object and reads a faulty template. Sign and its helper records supply a field of
 * each kind under test, and their KV_RECORD lists decide what can be set from XML and what a copy
 * carries. Loading runs no callbacks; instantiating does, and Sign writes them to the shared
 * trace. The object count at the end requires that templates, instances and copies are all gone.
 */
#include "engine/scene/Template.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/scene/TestContent.hpp"
#include <doctest/doctest.h>

static std::string trace;

struct SignEdge {
    Ref<SceneObject> target;
    float relative = 0;
    int absolute = 0;
};
// As an attribute the record is one text with its fields in this order: "#Title/Icon 0.5 -12"
// gives target, relative and absolute. Fields left out at the end keep their defaults, as in "#
// 0.5".
KV_RECORD(SignEdge, void, target, relative, absolute)

struct SignPart {
    std::string text;
    Ref<Transform> place;
    // Being polymorphic lets a list of SignPart hold a SignIcon, which the test finds again by
    // dynamic_cast.
    virtual ~SignPart() = default;
};
KV_RECORD(SignPart, void, text, place)
struct SignIcon : SignPart {
    int size = 1;
};
KV_RECORD(SignIcon, SignPart, size)

class Sign : public Component {
public:
    std::string text;
    float size = 20;
    SignEdge left;
    std::vector<Ref<Sign>> others;
    std::vector<Ptr<SignPart>> parts;
    Ptr<Template> row;
    int shown = 0;
    std::function<void()> clicked;

    void OnCreated() override { trace += object->name + "+ "; }
    void OnEnabled() override { trace += object->name + " on "; }
};
// shown is listed but marked NotSaved, and clicked is not listed at all. Neither reaches a copy.
KV_RECORD(Sign, Component, text, size, left, others, parts, row, (shown, NotSaved))

TEST_CASE("a template becomes objects with values, links and parts from elsewhere") {
    Assets::ForgetAll();   // templates of other tests are objects, too
    const int before = Object::LivingCount();
    {
        // Lives in an inner block, so that its destructor unloads scenes and assets before the
        // objects are counted again.
        TestContent content;
        // The attributes of the snippet are defaults for its placeholders. A use may replace them,
        // as badge does with text, while size stays 8. {0} names no attribute and stays as it is.
        content.Write("UI/Snippets/Badge.xml", R"(
            <snippet text="new" size="8">
                <obj layer="Edges"><Sign text="{text} {0}" size="{size}" left="# 0.5"/><obj name="Dot" pos="{size/2-1} {size*3}"/></obj>
            </snippet>)");
        content.Write("UI/Row.xml", R"(<obj><Sign text="row"/></obj>)");
        content.Write("UI/Board.xml", R"(
            <obj layer="UI">
                <snippet name="Own"><obj name="own"><Sign others="#Title"/></obj></snippet>
                <Sign text="a &amp; b" row="UI/Row" others="#Title, #badge" left="#Title/Icon 0.5 -12">
                    <parts> <part text="x" place="#"/> <SignIcon text="y" size="3" place="Title"/> <part/> </parts>
                </Sign>
                <obj name="Title" pos="1 2" rot="90" scale="2" active="0"> <Sign enabled="0"/> <obj name="Icon"/> </obj>
                <use snippet="Badge" name="badge" pos="5 6 7" text="hot"> <Sign enabled="0"/> <obj name="More"/> </use>
                <use template="UI/Row" name="row"> <Sign size="5"/> </use>
                <use snippet="Own"/>
            </obj>)");
        const auto board = Assets::Load<Template>("UI/Board");
        REQUIRE(board);
        CHECK(trace.empty());

        auto parent = SceneObject::Make("parent")->transform;
        parent->SetLocalPosition({0, 0, 9});
        auto made = board->Instantiate(Vec3(1, 2, 3), FromEuler({0, 0, 90}), parent);
        // All objects are created before the first one is enabled. badge is missing from the
        // second half because its use switches the Sign of the snippet off, and Title is inactive.
        CHECK(std::exchange(trace, {}) == "Board(Clone)+ badge+ row+ own+ Board(Clone) on row on own on ");
        // The given position is one in the world, so the parent's z of 9 is taken off: 3 - 9 = -6.
        CHECK(made->transform->LocalPosition() == Vec3(1, 2, -6));
        CHECK(made->layer == int(eLayer::UI));

        auto sign = made->GetComponent<Sign>();
        auto title = made->transform->Find("Title");
        auto badge = made->transform->Find("badge");
        CHECK(sign->text == "a & b");
        CHECK(sign->row->Root().name == "Row");
        REQUIRE(sign->others.size() == 2);
        CHECK(sign->others[0]->transform == title);
        CHECK(sign->left.target == title->Find("Icon")->object);
        CHECK(sign->left.absolute == -12);
        CHECK(sign->parts[2]->text.empty());
        CHECK(dynamic_cast<SignIcon&>(*sign->parts[1]).size == 3);
        // The local position (1, 2, 0) turned by 90 degrees is (-2, 1, 0), and the board's
        // position (1, 2, 3) is added to it.
        CHECK(glm::distance(title->Position(), Vec3(-1, 3, 3)) < 1e-5f);
        CHECK(badge->GetComponent<Sign>()->text == "hot {0}");
        CHECK(badge->GetComponent<Sign>()->size == 8);
        CHECK(badge->GetComponent<Sign>()->left.target == badge->object);
        CHECK(badge->object->layer == int(eLayer::Edges));
        // With size 8 the expressions give 8 / 2 - 1 = 3 and 8 * 3 = 24.
        CHECK(badge->Find("Dot")->LocalPosition() == Vec3(3, 24, 0));
        // Children written inside a use come after those of the snippet, so Dot is child 0.
        CHECK(badge->Child(1)->object->name == "More");
        CHECK(made->transform->Find("row")->GetComponent<Sign>()->size == 5);
        // The snippet has no Title of its own. Its link is looked up in the tree that uses it.
        CHECK(made->transform->Find("own")->GetComponent<Sign>()->others[0]->transform == title);

        // A live object is copied as it is now, without callbacks and what is not saved.
        sign->text = "changed";
        sign->shown = 4;
        sign->clicked = [] {};
        sign->others.push_back(parent->AddComponent<Sign>());
        title->SetLocalPosition({7, 7, 7});
        trace.clear();
        auto copy = made->Copy();
        auto copied = copy->GetComponent<Sign>();
        CHECK(copy->name == "Board(Clone)(Clone)");
        CHECK(copied->text == "changed");
        CHECK(copied->shown == 0);
        CHECK_FALSE(copied->clicked);
        // Links within the copied tree are turned to the copy's own objects.
        CHECK(copied->others[0]->transform == copy->transform->Find("Title"));
        CHECK(copied->others[2] == sign->others[2]);   // outside the copied tree
        CHECK(copy->transform->Find("Title")->LocalPosition() == Vec3(7, 7, 7));
        copy->transform->Find("Title")->object->SetActive(true);
        // Title was inactive in the original and so in the copy, and is created only now. There is
        // no "on", since its Sign is switched off.
        CHECK(std::exchange(trace, {}).ends_with("Title+ "));
    }
    CHECK(Object::LivingCount() == before);
}

TEST_CASE("faults of a template name their place") {
    TestContent content;
    content.Write("UI/Bad.xml", R"(
        <obj name="Bad" colour="1">
            <obj name="A"> <Sign text="x" size="big" font="y" shown="1" row="UI/Gone" others="#B, ../B"/> </obj>
            <obj name="B"> <Sine/> <use snippet="None"/> </obj>
        </obj>)");
    LoggedLines logged;
    // Faults are logged and passed over, and the template is still handed out.
    CHECK(Assets::Load<Template>("UI/Bad"));
    // The fault in A's link comes after those of B, because links are resolved once the whole tree
    // has been read. A NotSaved field is reported like one that does not exist.
    CHECK(logged.Take() == std::vector<std::string>{
                               "UI/Bad: unknown attribute colour",
                               "UI/Bad: A: Sign.size: \"big\" is no Float",
                               "UI/Bad: A: Sign.font: there is no such field",
                               "UI/Bad: A: Sign.shown: there is no such field",
                               "UI/Bad: A: Sign.row: there is no Template \"UI/Gone\"",
                               "UI/Bad: B: Sine: there is no such component",
                               "UI/Bad: B: there is no snippet None",
                               "UI/Bad: A: Sign.others: \"#B, ../B\" is no List of Sign",
                           });
}
