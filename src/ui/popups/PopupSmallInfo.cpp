/*
 * Fills an information card with texts and an icon, and draws attention to the icon once the card
 * is in place. Without matching content the card keeps what it showed.
 */
#include "ui/popups/PopupSmallInfo.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(SmallInfoContent, void, title, body, iconName, rechargeLabel, isUltimate)
KV_RECORD(PopupSmallInfo, PopupWindow, Icon_Sprite, Title_Label, Body_Label, RechargeLabel_Label,
          UltimateLabel_Transform)

void PopupSmallInfo::SetContent(const UIContent& content) {
    const auto info = content.As<SmallInfoContent>();
    if (!info) return;
    Title_Label->SetText(info->title);
    Body_Label->SetText(info->body);
    Icon_Sprite->SetSprite(info->iconName);
    RechargeLabel_Label->SetText(info->rechargeLabel);
    SetActiveTo(UltimateLabel_Transform, info->isUltimate);
}

Routine PopupSmallInfo::TransInCR() {
    co_yield PopupWindow::TransInCR();
    // Waits for the base transition to end, so the highlight does not play on a window still
    // moving.
    WidgetEffects::HighlightClick(Icon_Sprite);
}
