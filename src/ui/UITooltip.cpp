/*
 * Shows an explanation while an element is held. A receiver keeps the content; on a long press it
 * makes the shared tooltip of that type the current Instance, which takes over the texts,
 * remembers the pressed object as its target and places itself. From then on the target decides:
 * Update fades in while it is set, clears it when the touch ends or moves to another object, and
 * then fades out.
 */
#include "ui/UITooltip.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UICamera.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/UIBase.hpp"
#include "ui/WidgetExtensions.hpp"

KV_ENUM(eTooltipType, None, UnitSlot, HudUnit, HudAbility, Generic, Count)
KV_RECORD(UITooltip, Component, Title_Label, Desc_Label, Stat1_Label, Stat2_Label, DescIcon_Sprite, BG_Sprite,
          Arrow_Sprite)
KV_RECORD(UITooltipReceiver, Component)

constexpr float DEFAULT_SHOW_SPEED = 16.66f;   // share of the way per second
constexpr float CLOSE_ENOUGH = 0.001f;
constexpr int TOOLTIP_ORDER = 99;   // above the other panels of the overlay

static std::array<Ref<UITooltip>, size_t(eTooltipType::Count)> tooltips;

void UITooltip::Show(const UITooltipContent& content) {
    if (Instance) Instance->ShowSelf(content);
}

void UITooltip::Hide() {
    if (Instance) Instance->target = {};
}

// Already false while the tooltip is still fading out.
bool UITooltip::IsVisible() { return Instance && Instance->target; }
void UITooltip::SetAlpha(float value) { GetComponent<Widget>()->SetAlpha(value); }

void UITooltip::ShowSelf(const UITooltipContent& content) {
    // Cleared first, so content that cannot be shown makes an earlier tooltip fade out.
    target = {};
    if (!content.HasValidContent() || (!Title_Label && !Desc_Label)) return;
    target = UICamera::Touch().pressed;
    const auto set = [](const Ref<Label>& label, const std::string& text) {
        if (label) label->SetText(text);
    };
    set(Title_Label, content.Title);
    set(Desc_Label, content.Desc);
    set(Stat1_Label, content.Stat1);
    set(Stat2_Label, content.Stat2);
    if (DescIcon_Sprite) DescIcon_Sprite->SetSprite(content.DescIcon);
    SetActiveTo(Arrow_Sprite, content.ShowArrow);
    speed = content.ShowSpeed.value_or(DEFAULT_SHOW_SPEED);
    // Has to precede Place, which measures the background and would otherwise use the size for the
    // old text.
    object->Broadcast("UpdateAnchors");   // its ground follows the new text
    Place(content.WorldPosFN ? content.WorldPosFN() : UICamera::WorldAt(UICamera::Touch().position),
          content.WorldOffset);
}

// Above the point, but within the screen.
void UITooltip::Place(Vec3 point, Vec2 offset) {
    const Vec2 size((BG_Sprite ? Ref<Widget>(BG_Sprite) : GetComponent<Widget>())->WorldBounds().Size());
    const Vec2 least = Vec2(KivUICoordinates::MinX(), KivUICoordinates::MinY()) + size / 2.0f;
    const Vec2 most = Vec2(KivUICoordinates::MaxX(), KivUICoordinates::MaxY()) - size / 2.0f;
    // The position counts as the centre: with a size of (200, 100) and no offset it lies 50 above
    // the point, so the lower edge touches the point.
    const Vec2 place = Vec2(point) + size * (Vec2(0, 0.5f) + offset);
    // The lower limit is applied last and wins when the tooltip is larger than the screen, which
    // keeps its left and bottom edges in view.
    transform->SetPosition(Vec3(glm::max(glm::min(place, most), least), point.z));
}

void UITooltip::Update() {
    if (target && (!UICamera::IsTouching() || UICamera::Touch().pressed != target)) target = {};
    const float goal = target ? 1 : 0;
    if (lerp == goal) return;
    // At 60 frames a second the default speed covers about 28% of the remaining way each frame, so
    // the goal is only approached and has to be snapped to below. Unscaled time keeps the fade
    // independent of the game's time scale.
    lerp = Lerp(lerp, goal, Clock::unscaledDt * speed);
    if (std::abs(lerp - goal) < CLOSE_ENOUGH) lerp = goal;
    SetAlpha(lerp * lerp);
}

void UITooltipReceiver::SetContent(UITooltipContent content, bool addCollider) {
    Content = std::move(content);
    // A box made by an earlier call is kept, even if the widgets have changed size since.
    if (!addCollider || GetComponent<Collider2D>()) return;
    const Bounds widgets = WidgetBounds(*transform, *object, true);
    const auto box = AddComponent<BoxCollider2D>();
    box->size = Vec2(widgets.Size());
    box->offset = Vec2(widgets.center);
}

Ref<UITooltip> UITooltipReceiver::GetTooltipInstance(eTooltipType type) {
    Ref<UITooltip>& tooltip = tooltips[size_t(type)];
    if (tooltip) return tooltip;
    const std::string path = "UI/Components/CmpTooltip_" + std::string(NameOf(type));
    const auto prefab = Assets::Load<Template>(path);
    // The entry in tooltips stays empty, so the next request tries to load again.
    if (!prefab) {
        Log::Error("There is no tooltip at " + path);
        return {};
    }
    const auto holder =
        SceneObject::Make("Tooltip", KivUI::uiOverlay ? KivUI::uiOverlay->transform : KivUI::uiCameraT);
    holder->layer = KivUI::layer;
    holder->AddComponent<Panel>()->SetOrder(TOOLTIP_ORDER);
    const auto made = prefab->Instantiate(holder->transform);
    made->SetActive(true);
    return tooltip = GetOrAddComponent<UITooltip>(made);
}

void UITooltipReceiver::OnLongPressed() {
    // Hide acts on the current Instance, so it must come before the switch below, or it would
    // reach the new tooltip instead of the old one.
    UITooltip::Hide();
    if (Content.Type == eTooltipType::None) return;
    UITooltip::Instance = GetTooltipInstance(Content.Type);
    UITooltip::Show(Content);
}

void UITooltipReceiverEX::SetTooltipEX(const Ref<SceneObject>& element, UITooltipContent content,
                                       bool addCollider) {
    GetOrAddComponent<UITooltipReceiver>(element)->SetContent(std::move(content), addCollider);
}

void UITooltipReceiverEX::SetTooltipEX(const Ref<SceneObject>& element, std::string text, bool addCollider) {
    SetTooltipEX(element, {.Type = eTooltipType::Generic, .Desc = std::move(text)}, addCollider);
}

void UITooltipReceiverEX::SetTooltipEX(const Ref<SceneObject>& element, const Ref<Widget>& below,
                                       UITooltipContent content, bool addCollider) {
    // Asked at each showing, so the tooltip finds a widget that has moved since. A WorldPosFN
    // already in the content is replaced.
    content.WorldPosFN = [below] { return Vec3(WidgetExtensions::GetMidTop(below, eSpace::World), 0); };
    SetTooltipEX(element, std::move(content), addCollider);
}
