#include "screens/home/PopupChestsFull.hpp"
#include "account/PlayerManager.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/CmpChestSlot.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(PopupChestsFullContent, void, chest)
KV_RECORD(PopupChestsFull, UIBase, Dim_Sprite, ChestIcon_Sprite, Dim_KivButton, yesButton_KivButton,
          noButton_KivButton, exitButtonBacking_KivButton)

void PopupChestsFull::OnCreated() { BindChildren(*object, *this); }

void PopupChestsFull::SetContent(const UIContent& c) {
    UIBase::SetContent(c);
    content = c.As<PopupChestsFullContent>();
    if (!content || !content->chest) return;
    const auto def = KivDefinition::LookupDefinition<ChestDef>(content->chest->chestDefId);
    ChestIcon_Sprite->SetSprite(def ? def->icon : "");
}

std::function<void()> PopupChestsFull::CloseWith(eAnswer given) {
    return [this, given] {
        answer = given;
        Close();
    };
}

void PopupChestsFull::Init() {
    UIBase::Init();
    answer = eAnswer::None;
    yesButton_KivButton->clickCallback = CloseWith(eAnswer::Open);
    noButton_KivButton->clickCallback = Dim_KivButton->clickCallback = CloseWith(eAnswer::PlayAnyway);
    exitButtonBacking_KivButton->clickCallback = CloseWith(eAnswer::None);
}

Routine PopupChestsFull::TransInCR() {
    KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
    GAME::ShowOverlayBits(OverlayElementType::None);
    GAME::RunCR(FadeInCR(Dim_Sprite, Colors::BG_DIM_ALPHA));
    co_yield TransPopCR(panel, true);
}

Routine PopupChestsFull::TransOutCR() {
    for (const auto& button :
         {Dim_KivButton, noButton_KivButton, yesButton_KivButton, exitButtonBacking_KivButton})
        button->clickCallback = nullptr;
    ScreenMain::ShowMainHudElements();
    GAME::RunCR(FadeOutCR(Dim_Sprite));
    co_yield TransPopCR(panel, false);
    if (!content) co_return;
    if (answer == eAnswer::Open) {
        for (const auto& slot : InnerScreenHome::instance->chestSlots)
            if (slot->chest == content->chest) GAME::RunCR(OpenChestCR(slot));
    } else if (answer == eAnswer::PlayAnyway) {
        SafeInvoke(content->clickedNo);
        InnerScreenHome::instance->OnPlayButtonClicked(true);
    }
}

// As soon as nothing moves any more.
Routine PopupChestsFull::OpenChestCR(Ref<CmpChestSlot> slot) {
    ScreenOverlay::instance->EnableTutorialClickShield(true);
    co_yield KeepWaiting{
        [] { return ScreenOverlay::instance->inScreenTransition || KivUI::TransitionInProgress(); }};
    ScreenOverlay::instance->EnableTutorialClickShield(false);
    if (slot) slot->OpenClicked();
}
