/*
 * Shows one attribute as an icon, a name, a value and an optional gain. Spawn makes the row at its
 * full height, SetContent fills it and may run again for other content, and SetHeight can then
 * squeeze it. A tap reads the text that SetContent stored last, so the click callback is set just
 * once.
 */
#include "screens/cards/CmpUnitAttributeDisplay.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "ui/KivButton.hpp"
#include "ui/effects/UILiveEffect.hpp"

KV_RECORD(CmpUnitAttributeDisplay, KivCmp, backing_KivButton, backing_Sprite, UpgradeGlow_Sprite,
          UpgradeRing_Sprite, attributeIcon_Sprite, UpgradeGlow_UILiveEffect, label_Label, amountLabel_Label,
          addedAmountLabel_Label)

constexpr int ROW_HEIGHT = 66, ICON_SIZE = 48;
constexpr int VALUE_WIDTH = 270, VALUE_WIDTH_BESIDE_GAIN = 190;

Ref<CmpUnitAttributeDisplay> CmpUnitAttributeDisplay::Spawn(const Ref<Transform>& parent) {
    const auto row = ObjFromPrefab<CmpUnitAttributeDisplay>(parent);
    Reset(row->transform);
    row->SetHeight(ROW_HEIGHT);
    return row;
}

void CmpUnitAttributeDisplay::OnFirstSpawn() {
    backing_KivButton->clickCallback = [this] { BackingClicked(); };
}

void CmpUnitAttributeDisplay::SetContent(const Content& content) {
    tapScrollText = content.tapText;
    displayOrder = content.order;
    // The gain needs a text and must not be suppressed: "+12" with suppressAddedAmount set still
    // counts as no gain.
    const bool grows = !content.suppressAddedAmount && !content.addedAmount.empty();
    SetActiveTo(UpgradeGlow_Sprite, content.showUpgradeGlow);
    SetEnabledTo(UpgradeGlow_UILiveEffect, grows);
    ShowFitted(attributeIcon_Sprite, nullptr, content.iconName, ICON_SIZE);
    label_Label->SetText(content.label);
    // The value gives up 80 of its 270 units to make room for the gain; a reused row gets them
    // back when there is none.
    amountLabel_Label->SetSize(grows ? VALUE_WIDTH_BESIDE_GAIN : VALUE_WIDTH, amountLabel_Label->Height());
    amountLabel_Label->SetText(content.value);
    SetActiveTo(addedAmountLabel_Label, grows);
    addedAmountLabel_Label->SetText(content.addedAmount);
}

// Stretches the three backing layers and keeps their widths; the icon and the labels stay as they
// are.
void CmpUnitAttributeDisplay::SetHeight(int height) {
    for (const auto& layer : {backing_Sprite, UpgradeGlow_Sprite, UpgradeRing_Sprite})
        layer->SetSize(layer->Width(), height);
}

void CmpUnitAttributeDisplay::BackingClicked() {
    if (!tapScrollText.empty())
        ScreenOverlay::instance->ShowScrollingText(tapScrollText, transform->Position());
}
