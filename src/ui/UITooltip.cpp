#include "ui/UITooltip.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UICamera.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/UIBase.hpp"

KV_ENUM(eTooltipType, None, UnitSlot, HudUnit, HudAbility, Generic, Count)
KV_RECORD(UITooltip, Component, Title_Label, Desc_Label, Stat1_Label, Stat2_Label, DescIcon_Sprite, BG_Sprite,
          Arrow_Sprite)
KV_RECORD(UITooltipReceiver, Component)

constexpr float DEFAULT_SHOW_SPEED = 16.66f;   // share of the way per second
constexpr float CLOSE_ENOUGH = 0.001f;

static std::array<Ref<UITooltip>, size_t(eTooltipType::Count)> tooltips;
static Ref<UITooltip> shown;   // the last one

Ref<UITooltip> UITooltip::GetInstance(eTooltipType type, const Ref<SceneObject>& target) {
    Ref<UITooltip>& tooltip = tooltips[size_t(type)];
    if (tooltip) return tooltip;
    const std::string path = "UI/Components/CmpTooltip_" + std::string(NameOf(type));
    const auto prefab = Assets::Load<Template>(path);
    if (!prefab) {
        Log::Error("There is no tooltip at " + path);
        return {};
    }
    const auto made = prefab->Instantiate(
        KivUI::uiOverlay ? KivUI::uiOverlay->transform : target->GetComponentInParent<Panel>()->transform);
    made->SetActive(true);
    return tooltip = GetOrAddComponent<UITooltip>(made);
}

void UITooltip::Show(const UITooltipContent& content, const Ref<SceneObject>& target) {
    Hide();
    if (content.Type == eTooltipType::None || !content.HasValidContent()) return;
    const auto tooltip = GetInstance(content.Type, target);
    if (!tooltip) return;
    shown = tooltip;
    tooltip->target = target;
    tooltip->ShowSelf(content);
}

void UITooltip::Hide() {
    if (shown) shown->target = {};
}
bool UITooltip::IsVisible() { return shown && shown->target; }

void UITooltip::OnCreated() {
    Root = GetComponent<Widget>();
    Root->SetAlpha(0);
}

void UITooltip::ShowSelf(const UITooltipContent& content) {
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
    object->Broadcast("UpdateAnchors");   // its ground follows the new text
    Place(content.WorldPosFN ? content.WorldPosFN() : UICamera::WorldAt(UICamera::Touch().position),
          content.WorldOffset);
}

// Above the point, but within the screen.
void UITooltip::Place(Vec3 point, Vec2 offset) {
    const Vec2 size((BG_Sprite ? Ref<Widget>(BG_Sprite) : Root)->WorldBounds().Size());
    const Vec2 least = Vec2(KivUICoordinates::MinX(), KivUICoordinates::MinY()) + size / 2.0f;
    const Vec2 most = Vec2(KivUICoordinates::MaxX(), KivUICoordinates::MaxY()) - size / 2.0f;
    const Vec2 place = Vec2(point) + size * (Vec2(0, 0.5f) + offset);
    transform->SetPosition(Vec3(glm::max(glm::min(place, most), least), point.z));
}

void UITooltip::Update() {
    if (target && (!UICamera::IsTouching() || UICamera::Touch().pressed != target)) target = {};
    const float goal = target ? 1 : 0;
    if (lerp == goal) return;
    lerp = Lerp(lerp, goal, Clock::unscaledDt * speed);
    if (std::abs(lerp - goal) < CLOSE_ENOUGH) lerp = goal;
    Root->SetAlpha(lerp * lerp);
}

void UITooltipReceiver::SetTooltip(const Ref<SceneObject>& element, UITooltipContent content) {
    GetOrAddComponent<UITooltipReceiver>(element)->content = std::move(content);
    if (!element->GetComponent<Collider2D>()) element->AddComponent<BoxCollider2D>()->fit = true;
}

void UITooltipReceiver::SetTooltip(const Ref<SceneObject>& element, std::string text) {
    SetTooltip(element, {.Type = eTooltipType::Generic, .Desc = std::move(text)});
}

void UITooltipReceiver::SetTooltip(const Ref<SceneObject>& element, const Ref<Widget>& below,
                                   UITooltipContent content) {
    content.WorldPosFN = [below] {
        const Bounds box = below->WorldBounds();
        return Vec3(box.center.x, box.Max().y, box.center.z);
    };
    SetTooltip(element, std::move(content));
}
