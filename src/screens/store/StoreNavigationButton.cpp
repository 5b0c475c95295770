/*
 * Drives one tab of a row: its icon, its mark, its taps and its selected look. Bind has to come
 * first, as it finds the button that most other methods work on. Select sets the colours and the
 * sign at once and lets the face slide to its new height, and while that movement runs, taps are
 * dropped.
 */
#include "screens/store/StoreNavigationButton.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/KivUITools.hpp"

constexpr float TRANSITION_TIME = 0.1f;   // seconds in which it rises or sinks
constexpr float Y_SELECITON_SHIFT = 40;
constexpr float SELECTED_SIGN_SCALE = 1.1f, SELECTED_SIGN_Y = -20;   // in the middle of what has risen

void StoreNavigationButton::Bind(const Ref<Transform>& tab, std::function<void()> onClick) {
    // The two are kept apart: Show switches the whole tab, while Select moves just the face inside
    // it, so the tab keeps its place in the row.
    place = tab;
    button = tab->Find("Face")->object->GetComponent<KivButton>();
    button->playSoundDirectFromCode = true;
    button->clickCallback = [this, onClick = std::move(onClick)] {
        if (!movement) onClick();
    };
}

void StoreNavigationButton::SetIcon(std::string_view sprite) {
    button->transform->Find("Sign/Icon")->object->GetComponent<Sprite>()->SetSprite(sprite);
}

void StoreNavigationButton::Show(bool show) { SetActiveTo(place, show); }

void StoreNavigationButton::ShowNewMark(bool show) { SetActiveTo(button->transform->Find("Notif"), show); }

void StoreNavigationButton::Select(bool select) {
    // Highlight and sound belong to the change alone; selecting the same tab again renews its look
    // silently.
    if (select && !selected) {
        button->TryHighlight(GameDefinition().buttonClickHighlight, true);
        KivAudio::PlaySound(eSoundFXType::UI_StoreSelect);
    }
    selected = select;
    const auto face = button->GetComponent<Sprite>();
    KivUITools::SetTabSelected(select, face);
    const TabGradient& tint =
        select ? GameDefinition().storeSelectedTab : GameDefinition().StoreNonSelectedTab;
    face->SetGradient(tint.top, tint.bottom);
    const auto sign = button->transform->Find("Sign");
    // Scale and height are set outright, not added to, so repeated calls don't build up.
    sign->SetLocalScale(Vec3(select ? SELECTED_SIGN_SCALE : 1));
    SetLocalY(sign, select ? SELECTED_SIGN_Y : 0);
    // Stopped first so that two slides don't fight over the face. The new one starts at the
    // present height: a tab deselected at 25 on its way to 40 sinks from 25 to 0.
    GAME::StopCR(movement);
    movement = GAME::RunCR(KivCR::Move(button->transform, button->transform->LocalPosition(),
                                       Vec3(0, select ? Y_SELECITON_SHIFT : 0, 0), TRANSITION_TIME,
                                       select ? KivUI::curves().transIn : KivUI::curves().transOut));
}
