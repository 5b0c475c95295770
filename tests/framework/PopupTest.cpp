/*
 * Opens and closes real popups and checks who is on top, who has the focus, who takes touches and
 * which callbacks run. Show puts a popup on the stack at once, while Queue holds it back until its
 * turn; opening and closing take frames, so the tests call Run between the steps and look before
 * and after. A closed popup returns to a pool and may be handed out again, so several tests check
 * that nothing of an earlier showing is left. Buttons are pressed by running their code, and
 * touches are tested by asking which object lies under a point.
 */
#include "content/KivLoc.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/UICamera.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/PopupGDPR.hpp"
#include "tests/framework/Framework.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupDialogue.hpp"
#include "ui/popups/PopupPurchaseConfirm.hpp"
#include "ui/popups/PopupSmallInfo.hpp"
#include <doctest/doctest.h>

static Ptr<PopupDialogueContent> Message(const char* title) {
    const auto content = Ptr<PopupDialogueContent>::Make();
    content->title = title;
    content->buttonText = "OK";
    return content;
}

// Gives an empty string when the stack is empty or the top element has no title at this path, so a
// comparison with a title simply fails instead of crashing.
static std::string TopTitle() {
    const auto top = KivUI::GetTopElement();
    const auto title = top ? top->transform->Find("Window/titleLabel") : nullptr;
    return title ? title->object->GetComponent<Label>()->GetText() : "";
}

TEST_CASE("queued popups come one after the other, and back closes the top one alone") {
    Framework game;
    KivUI::Queue<PopupDialogue>(Message("first"));
    KivUI::Queue<PopupDialogue>(Message("second"));
    game.Run(0.5f);
    CHECK(KivUI::uiStack.size() == 1);
    CHECK(TopTitle() == "first");

    // The key is held for three frames, and still it must count as one press: if it counted again,
    // the second popup would go as well.
    Input::SetKey(eKey::Escape, true);
    game.Run(0.05f);
    Input::SetKey(eKey::Escape, false);
    CHECK(TopTitle() == "first");   // on its way out
    // The length of the closing is not fixed here, so the loop goes frame by frame, for 60 at
    // most. The added 0.001 keeps the product with 60 above 1, as rounding might otherwise make it
    // zero frames. The loop ends with the first change of title, so the second popup must follow
    // with no empty stack seen between.
    for (int i = 0; i < 60 && TopTitle() == "first"; ++i) game.Run(1 / 60.0f + 0.001f);
    CHECK(TopTitle() == "second");
    CHECK(KivUI::uiStack.size() == 1);
}

TEST_CASE("a popup closed while it opens leaves at once and answers no more") {
    Framework game;
    const auto popup = KivUI::Show<PopupDialogue>(Message("too late"));
    // Six frames, so the popup is still opening when it is closed.
    game.Run(0.1f);
    popup->Close();
    // Looks after each frame, because an opening that went on in spite of the close would give
    // focus and clicks back at its end.
    for (int i = 0; i < 30; ++i) {
        game.Run(0.017f);
        CHECK_FALSE(popup->hasFocus);
        CHECK_FALSE(popup->canClick);
    }
    CHECK(KivUI::uiStack.empty());
}

TEST_CASE("a purchase is made once its popup has gone, and only when it was confirmed") {
    struct Case {
        std::string_view button;
        int purchases, cancels;
    };
    // The three ways out are told apart: the buy button confirms, the close button calls neither
    // callback, and a tap on the dimmed background counts as cancelling.
    const Case cases[] = {{"Window/CurrencyContainer/CmpCurrencyButton/buyButton", 1, 0},
                          {"Window/Frame/closeButton", 0, 0},
                          {"Dim", 0, 1}};
    Framework game;
    for (const Case& c : cases) {
        INFO(c.button);
        int purchases = 0, cancels = 0;
        const auto content = Ptr<PurchaseConfirmContent>::Make();
        content->currencyType = eCurrencyType::HardCurrency;
        content->cost = 5;
        content->onConfirm = [&] {
            ++purchases;
            // The purchase may open something of its own, so the stack must be empty by the time
            // it is called.
            CHECK(KivUI::uiStack.empty());
        };
        content->onCancel = [&] { ++cancels; };
        const auto popup = KivUI::Show<PopupPurchaseConfirm>(content);
        game.Run(0.4f);
        popup->transform->Find(c.button)->object->GetComponent<KivButton>()->RunButtonCode();
        // Pressing alone does nothing yet; the callback has to wait until the popup has closed,
        // which happens in the frames below.
        CHECK(purchases == 0);
        game.Run(0.4f);
        CHECK(purchases == c.purchases);
        CHECK(cancels == c.cancels);
    }
}

TEST_CASE("another language changes the words of an open popup, and nothing else of their look") {
    Framework game;
    const auto popup = KivUI::Show<PopupGDPR>();
    Label& label = *popup->transform->Find("Window/messageLabel")->object->GetComponent<Label>();
    const float size = label.FontSize();
    const Color color = label.GetColor();
    KivLoc::ChangeLanguage(eKivLocLanguage::Japanese);
    CHECK(label.GetText() == KivLoc::GetText("ui_privacy_body", eKivLocLanguage::Japanese));
    // Without this the check above would also pass if both languages held the same words and the
    // label had never changed.
    CHECK(label.GetText() != KivLoc::GetText("ui_privacy_body", eKivLocLanguage::English));
    CHECK(label.FontSize() == size);
    CHECK(label.GetColor() == color);
}

TEST_CASE("another size of the screen is measured at the new scale") {
    Framework game;
    Screen::Resize(1024, 768);
    // No time passes: a single tick must be enough to notice the new size. The measured size is in
    // units of the interface, so multiplied by the root's scale it has to give the height again.
    KivUI::Tick(0);
    CHECK(KivUI::cachedSize.y * KivUICoordinates::RootScale().y ==
          doctest::Approx(KivUICoordinates::Height()));
}

TEST_CASE("a hundred showings of a popup make its objects once") {
    Framework game;
    int living = 0, answers = 0;
    for (int i = 0; i < 100; ++i) {
        const auto popup = GAME::ShowYesNo([&] { ++answers; }, nullptr, "Title", "", "", "Question?");
        REQUIRE(popup);
        game.Run(0.3f);
        CHECK(popup->hasFocus);
        popup->transform->Find("Window/yesButton")->object->GetComponent<KivButton>()->RunButtonCode();
        game.Run(0.35f);
        CHECK(KivUI::uiStack.empty());
        // Counted after the first showing has closed, when the pool holds what it made. From then
        // on each showing has to reuse it, so the number after the hundredth must be the same; a
        // single object left over per showing would add 99.
        if (i == 0) living = Object::LivingCount();
    }
    CHECK(answers == 100);
    CHECK(Object::LivingCount() == living);
}

TEST_CASE("a popup answers touches only while it is open") {
    Framework game;
    // Asks for the object under the middle of the button. Something that covers the button, or a
    // button that takes no touches, gives another object or none.
    const auto canTap = [](const Ref<PopupConfirmChoice>& popup) {
        const auto button = popup->transform->Find("Window/yesButton");
        return UICamera::ObjectAt(button->Position(), KivUI::mask) == button->object;
    };
    // The second round is likely to get the popup from the pool, and there it must start closed to
    // touches just as a new one does.
    for (int showing = 0; showing < 2; ++showing) {
        const auto popup = GAME::ShowYesNo(nullptr);
        CHECK_FALSE(canTap(popup));
        game.Run(0.3f);
        CHECK(canTap(popup));
        popup->Close();
        // No frame has run since Close, so touches must end with the call and not with the closing
        // movement.
        CHECK_FALSE(canTap(popup));
        game.Run(0.3f);
    }
}

TEST_CASE("a button that is switched while its popup opens or is covered stays so") {
    Framework game;
    const auto popup = KivUI::Show<PopupDialogue>(Message("below"));
    const auto button = popup->transform->Find("Window/yesButton")->GetComponent<KivButton>();
    const auto canTap = [&] {
        return UICamera::ObjectAt(button->transform->Position(), KivUI::mask) == button->object;
    };
    // Switched off before the opening has ended. The end of the opening makes the popup's buttons
    // usable, and must leave this one out.
    button->EnableButton(false);
    game.Run(0.5f);
    CHECK_FALSE(canTap());

    const auto above = KivUI::Show<PopupSmallInfo>();
    // Switched on while covered. The button may not answer yet, but the wish has to be kept and
    // take effect once the popup above has gone.
    button->EnableButton(true);
    CHECK_FALSE(canTap());   // though the one above cannot be seen yet
    game.Run(0.5f);
    above->Close();
    game.Run(0.5f);
    CHECK(canTap());
}

TEST_CASE("a popup that is covered while it opens waits for the focus, and its later panels lie within it") {
    Framework game;
    const auto below = KivUI::Show<PopupDialogue>(Message("below"));
    // Shown before a single frame has run, so the lower popup finishes its opening while covered.
    // It must not take the focus then, but only when the one above closes.
    const auto above = KivUI::Show<PopupSmallInfo>();
    game.Run(0.5f);
    CHECK_FALSE(below->hasFocus);

    // A panel that is added to an open popup has an order counted within that popup: 2 puts it
    // above its window, but may not lift it over the next popup.
    const auto list = SceneObject::Make("List", below->Window_Transform)->AddComponent<Panel>();
    list->sortingOrder = 2;
    CHECK(Panel::IsAbove(*list, *below->Window_Transform->GetComponent<Panel>()));
    CHECK(Panel::IsAbove(*above->panel, *list));
    above->Close();
    game.Run(0.5f);
    CHECK(below->hasFocus);
}

TEST_CASE("a popup lies above all others, and a pooled one forgets how it was shown") {
    Framework game;
    KivUI::Queue<PopupDialogue>(Message("below"));
    game.Run(0.5f);
    const auto below = KivUI::GetTopElement();
    const auto top = KivUI::Show<PopupConfirmChoice>();
    game.Run(0.5f);
    int closings = 0;
    below->closeCallback = [&] { ++closings; };
    // Takes the lower popup out from under the other one. The callback set just before belongs to
    // this showing and must not run here or later.
    KivUI::Pop(below, true);
    const auto last = KivUI::Show<PopupDialogue>(Message("last"));
    // The rest has a meaning only if the pool gives back the very same object, so the test stops
    // here if it does not.
    REQUIRE(last == below);
    CHECK(Panel::IsAbove(*last->panel, *top->panel));
    last->Close();
    CHECK(closings == 0);
}

TEST_CASE("the player cannot close a popup that waits for the server") {
    Framework game;
    // The empty path stands for the Escape key; the other two are buttons inside the popup.
    for (const char* way : {"Dim", "Window/Frame/exitButtonBacking", ""}) {
        INFO(std::string(way));
        const auto popup = KivUI::Show<PopupSmallInfo>();
        const auto spinner = SceneObject::Make("Spinner", popup->transform)->AddComponent<WhileWaiting>();
        game.Run(0.5f);
        // The same way out is tried twice: it must fail while the popup waits and work as soon as
        // the waiting ends, which shows that the try itself was a good one.
        for (const bool waits : {true, false}) {
            popup->SetWaiting(waits);
            CHECK(spinner->object->IsActive() == waits);
            if (*way) popup->transform->Find(way)->GetComponent<KivButton>()->RunButtonCode();
            Input::SetKey(eKey::Escape, !*way);
            game.Run(0.5f);
            Input::SetKey(eKey::Escape, false);
            game.Run(0.1f);
            CHECK(KivUI::IsShowingPopup() == waits);
        }
    }
}

// Each answer is kept by the test instead of being called, as if the server took its time. The
// first then arrives during the second showing and may not end that one's waiting; the second
// arrives after its popup has been cleared away, so it is not heard, but the waiting still has to
// end.
TEST_CASE("an answer that comes late is for the showing that has asked, and ends its waiting") {
    Framework game;
    std::function<void()> answers[2];
    int heard = 0;
    Ref<PopupSmallInfo> popup;
    for (auto& answer : answers) {
        KivUI::Show<PopupDialogue>(Message("a match begins"), {.clearStack = true});
        popup = KivUI::Show<PopupSmallInfo>({}, {.clearStack = true});
        popup->AskOnce([&](std::function<void()> then, auto) { answer = then; }, [&] { ++heard; });
    }
    const auto spinner = SceneObject::Make("Spinner", popup->transform)->AddComponent<WhileWaiting>();
    answers[0]();
    CHECK(popup->inServerRequest);
    KivUI::Show<PopupDialogue>(Message("another match"), {.clearStack = true});
    answers[1]();
    CHECK(heard == 0);
    CHECK_FALSE(spinner->object->IsActive());
}

TEST_CASE("a notice that must be seen outlasts a screen that clears the stack") {
    Framework game;
    bool waitsBehindAnother = false;
    // The test runs from its top once for each subcase. In the second one another message is
    // shown, so the notice is still in the queue when the stack is cleared.
    SUBCASE("shown") {}
    SUBCASE("in the queue") { waitsBehindAnother = true; }
    if (waitsBehindAnother) KivUI::Queue<PopupDialogue>(Message("before"));
    KivUI::Queue<PopupDialogue>(PopupDialogueContent{.title = "banned", .mustBeSeen = true});
    KivUI::Queue<PopupDialogue>(Message("after"));
    game.Run(0.5f);
    // Clearing the stack drops ordinary popups, but the notice must come out on top of the new
    // screen. Once it is closed that screen is on top, and not the message queued behind the
    // notice.
    KivUI::Show<PopupSmallInfo>({}, {.clearStack = true});
    game.Run(0.5f);
    REQUIRE(TopTitle() == "banned");
    CHECK(KivUI::GetTopElement()->hasFocus);
    KivUI::GetTopElement()->Close();
    game.Run(0.5f);
    CHECK(KivUI::IsTopUI<PopupSmallInfo>());
}
