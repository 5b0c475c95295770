#include "engine/device/Input.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tests/framework/Framework.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/PopupConfirmChoice.hpp"
#include "ui/PopupDialogue.hpp"
#include <doctest/doctest.h>

static Ptr<PopupDialogueContent> Message(const char* title) {
    const auto content = Ptr<PopupDialogueContent>::Make();
    content->title = title;
    content->buttonText = "OK";
    return content;
}

static std::string TopTitle() {
    const auto top = KivUI::GetTopElement();
    const auto title = top ? top->transform->Find("Window/titleLabel") : nullptr;
    return title ? title->object->GetComponent<Label>()->GetText() : "";
}

TEST_CASE("queued popups come one after the other, and back closes the top one alone") {
    Framework game;
    KivUI::Queue<PopupDialogue>(true, Message("first"));
    KivUI::Queue<PopupDialogue>(true, Message("second"));
    game.Run(0.5f);
    CHECK(KivUI::uiStack.size() == 1);
    CHECK(TopTitle() == "first");

    Input::SetKey(eKey::Escape, true);
    game.Run(0.05f);
    Input::SetKey(eKey::Escape, false);
    CHECK(TopTitle() == "first");   // on its way out
    for (int i = 0; i < 60 && TopTitle() == "first"; ++i) game.Run(1 / 60.0f + 0.001f);
    CHECK(TopTitle() == "second");
    CHECK(KivUI::uiStack.size() == 1);
}

TEST_CASE("a hundred showings of a popup make its objects once") {
    Framework game;
    int living = 0, answers = 0;
    for (int i = 0; i < 100; ++i) {
        const auto popup = GAME::ShowYesNo([&] { ++answers; }, nullptr, "Title", "", "", "Question?");
        REQUIRE(popup);
        game.Run(0.3f);
        CHECK(popup->hasFocus);
        popup->transform->Find("yesButton")->object->GetComponent<KivButton>()->RunButtonCode();
        game.Run(0.35f);
        CHECK(KivUI::uiStack.empty());
        if (i == 0) living = Object::LivingCount();
    }
    CHECK(answers == 100);
    CHECK(Object::LivingCount() == living);
}

TEST_CASE("a popup answers touches once it is open, and can be closed before") {
    Framework game;
    const auto ask = [] { return GAME::ShowYesNo(nullptr, nullptr, "Title", "", "", "Question?"); };
    const auto canTap = [](const auto& popup) {
        return popup->transform->Find("yesButton")->object->template GetComponent<Collider2D>()->IsEnabled();
    };
    for (int showing = 0; showing < 2; ++showing) {
        const auto popup = ask();
        CHECK_FALSE(canTap(popup));
        game.Run(0.3f);
        CHECK(canTap(popup));
        popup->Close();
        CHECK_FALSE(canTap(popup));
        game.Run(0.3f);
        CHECK(canTap(popup));   // its parts may be lent to others now
    }
    const auto popup = ask();
    game.Run(0.1f);
    popup->Close();
    game.Run(0.15f);   // its opening would have ended by now
    CHECK(popup->IsTransOut());
    CHECK_FALSE(popup->hasFocus);
    game.Run(0.1f);
    CHECK(KivUI::uiStack.empty());
}
