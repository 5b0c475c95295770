/*
 * Checks how fields are tied to the children of a template by name, and the two checks that report
 * where names do not match. A field such as Left_Bar stands for the component Bar on the child
 * Left. BindChildren fills such fields on a copy of a template, CheckTemplates compares the
 * classes with their templates, and CheckRecordLines compares a header's text with the recorded
 * fields. The templates and headers are written by each case, and the reports are read back from
 * the log.
 */
#include "engine/scene/Binding.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "engine/scene/TemplateCheck.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/scene/TestContent.hpp"
#include <doctest/doctest.h>

struct Caption : Component {
    int id = 0;
};
KV_RECORD(Caption, Component, id)
struct Bar : Component {};
KV_RECORD(Bar, Component)

struct LinkBase : Object {
    // Lies in the base class, to show that inherited fields are bound as well.
    Ref<Caption> Title_Caption;
};
KV_RECORD(LinkBase, Object, Title_Caption)
struct CmpBoard : LinkBase {
    // The class's own name in front stands for the root, not for a child.
    Ref<Transform> CmpBoard_Transform;
    // Sub_Title has an underscore of its own, so the name is divided at the last one. OldTitle has
    // no child, and the child Bar has no Caption.
    Ref<Caption> Sub_Title_Caption, OldTitle_Caption, Bar_Caption;
    Ref<Bar> Title_Bar, Left_Bar;
    Ref<Caption> chosen;   // not bound
};
KV_RECORD(CmpBoard, LinkBase, CmpBoard_Transform, Sub_Title_Caption, OldTitle_Caption, Bar_Caption, Title_Bar,
          Left_Bar, chosen)

TEST_CASE("fields named after a child and its component are bound to it") {
    TestContent content;
    content.Write("CmpBoard.xml", R"(
        <obj name="Cmp Board">
            <obj name="Title"> <Caption id="1"/> </obj>
            <obj name="Sub_Title" active="0">
                <Caption id="2"/> <Caption id="3"/>
                <obj name="Title"> <Caption id="4"/> </obj>
            </obj>
            <obj name="Bar"> <Bar/> </obj>
        </obj>)");
    // Instantiate and Copy each add a "(Clone)" to the name, and binding has to cope with both.
    auto root = Assets::Load<Template>("CmpBoard")->Instantiate()->Copy();
    CHECK(root->name == "Cmp Board(Clone)(Clone)");
    auto* board = NewObject<CmpBoard>();
    root->Attach(*board);
    // Both fields hold a value beforehand: binding has to clear the one whose child is missing and
    // leave alone the one that is not named after a child.
    board->OldTitle_Caption = board->chosen = root->GetComponentInChildren<Caption>();

    BindChildren(*root, *board);
    CHECK(root->name == "CmpBoard");
    CHECK(board->CmpBoard_Transform == root->transform);
    CHECK(board->Title_Caption->id == 4);   // the last of that name, although its parent is hidden
    // Of two components of the same type on one child, the last is taken.
    CHECK(board->Sub_Title_Caption->id == 3);
    CHECK_FALSE(board->OldTitle_Caption);
    CHECK_FALSE(board->Bar_Caption);
    CHECK_FALSE(board->Title_Bar);
    CHECK(board->chosen->id == 1);
}

TEST_CASE("the check names each child that a class binds and its template lacks") {
    TestContent content;
    const char* complete = R"(
        <obj>
            <obj name="Title"> <Caption/> <Bar/> </obj> <obj name="Sub_Title"> <Caption/> </obj>
            <obj name="OldTitle"> <Caption/> </obj> <obj name="Left"> <Bar/> </obj> <obj name="Bar"> <Caption/> </obj>
        </obj>)";
    LoggedLines logged;
    const auto errors = [&] {
        std::vector<std::string> lines = logged.Take();
        // other classes have no template here
        std::erase_if(lines, [](const std::string& line) { return line.find("Board") == line.npos; });
        return lines;
    };
    content.Write("UI/Components/CmpBoard.xml", complete);
    CheckTemplates();
    CHECK(errors().empty());

    std::string broken = complete;
    // The text searched for reaches into the next child, because Title has a Bar too. Only the 6
    // characters of Left's own Bar are replaced.
    broken.replace(broken.find("<Bar/> </obj> <obj name=\"Bar"), 6, "<Caption id='x'/>");
    // Lets go of the template loaded by the first check, so that the second one reads the changed
    // content.
    Assets::UnloadUnused();
    content.Write("UI/Components/CmpBoard.xml", broken);
    // Only a lower bound, as classes without a template here add to the number. The lines about
    // the board are compared exactly.
    CHECK(CheckTemplates() >= 2);
    CHECK(errors() == std::vector<std::string>{"UI/Components/CmpBoard: Left: Caption.id: \"x\" is no Int32",
                                               "UI/Components/CmpBoard: CmpBoard needs Left with a Bar"});
}

TEST_CASE("the check names a field that looks bound and is missing from its record line") {
    TestContent content;
    // Only Right_Bar is to be reported, though it stands on the second line of its declaration.
    // Left_Bar is recorded, spare has no child in its name, Other_Bar is in a comment, and
    // given_Bar is a parameter.
    content.Write("Sources/CmpBoard.hpp", "class Bar;\n"
                                          "class CmpBoard : public Object {\n"
                                          "    Ref<Bar> Left_Bar, spare,   // Other_Bar\n"
                                          "        Right_Bar;\n"
                                          "    Ref<Bar> Find(Ref<Bar> given_Bar);\n"
                                          "};\n");
    LoggedLines logged;
    CHECK(CheckRecordLines(Files::ResourceFolder() + "/Sources") == 1);
    CHECK(logged.Take().back().ends_with("Right_Bar is missing from the record line of CmpBoard"));
}
