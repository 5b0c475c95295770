#include "ui/popups/PopupSmallInfo.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(SmallInfoContent, void, title, body, iconName, rechargeLabel, isUltimate)
KV_RECORD(PopupSmallInfo, UIBase, showMask, Dim_Sprite, Icon_Sprite, Dim_KivButton,
          exitButtonBacking_KivButton, Title_Label, Body_Label, RechargeLabel_Label, UltimateLabel_Transform)

void PopupSmallInfo::OnCreated() {
    BindChildren(*object, *this);
    exitButtonBacking_KivButton->clickCallback = [this] { Close(); };
}

void PopupSmallInfo::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    const auto info = content.As<SmallInfoContent>();
    if (!info) return;
    Title_Label->SetText(info->title);
    Body_Label->SetText(info->body);
    Icon_Sprite->SetSprite(info->iconName);
    RechargeLabel_Label->SetText(info->rechargeLabel);
    SetActiveTo(UltimateLabel_Transform, info->isUltimate);
}

void PopupSmallInfo::Init() {
    UIBase::Init();
    if (ScreenOverlay::instance) prevMask = ScreenOverlay::instance->currentMask;
}

Routine PopupSmallInfo::TransInCR() {
    GAME::ShowOverlayBits(showMask);
    GAME::RunCR(FadeInCR(Dim_Sprite, Colors::BG_DIM_ALPHA));
    co_yield FadeInCR(panel);
    WidgetEffects::Highlight(Icon_Sprite, GameDefinition().buttonClickHighlight);
    Dim_KivButton->clickCallback = [this] { Close(); };
}

Routine PopupSmallInfo::TransOutCR() {
    Dim_KivButton->clickCallback = nullptr;
    GAME::ShowOverlayBits(prevMask);
    GAME::RunCR(FadeOutCR(Dim_Sprite));
    co_yield FadeOutCR(panel);
}
