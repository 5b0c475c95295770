/*
 * Shows a page's number on two labels and turns a click into that page's index. A click only
 * reports: the mark changes when the owner calls SetSelected.
 */
#include "ui/widgets/CmpPageNumber.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpPageNumber, KivCmp, buttonBacking_KivButton, pageNumber_KivLabel, pageNumberSelected_KivLabel,
          selector_Transform)

Ref<CmpPageNumber> CmpPageNumber::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpPageNumber>(parent);
}

void CmpPageNumber::OnFirstSpawn() {
    // Set once, as Clicked looks up onSelected at the time of the click. SetContent therefore only
    // has to replace that field.
    buttonBacking_KivButton->clickCallback = [this] { Clicked(); };
    pageNumber_KivLabel->NeverUseDynamicFont();
    pageNumberSelected_KivLabel->NeverUseDynamicFont();
}

void CmpPageNumber::SetContent(int number, std::function<void(int)> newOnSelected) {
    pageNumber = number;
    onSelected = std::move(newOnSelected);
    pageNumber_KivLabel->SetText(std::to_string(number));
    pageNumberSelected_KivLabel->SetText(std::to_string(number));
}

void CmpPageNumber::SetSelected(bool selected) { SetActiveTo(selector_Transform, selected); }

// Numbers start at 1 and indices at 0, so a click on page 3 reports 2.
void CmpPageNumber::Clicked() { SafeInvoke(onSelected, pageNumber - 1); }
