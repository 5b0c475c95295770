/*
 * Holds a widget's look and size, keeps its box collider and its panel in step and builds its
 * vertices. The setters mark what became stale: the alpha of the rectangles below, the widget's
 * own vertices or the panel's order. Refill rebuilds the vertices through the subclass's Fill,
 * adds the effects and gives onFilled the last word.
 */
#include "engine/ui/Widget.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"

KV_ENUM(UIEffectType, None, Grayscale, Highlight)
KV_RECORD(Widget, UIRect, color, width, height, depth, pivot, effects, highlight)

void Widget::SetAlpha(float value) {
    if (color.a == value) return;
    color.a = value;
    AlphaChanged();
}

void Widget::SetColor(Color value) {
    // Alpha goes first: once the whole color is stored, SetAlpha would see no difference, and the
    // rectangles below would keep their old final alpha.
    SetAlpha(value.a);
    Change(color, value);
}

void Widget::SetSize(int newWidth, int newHeight) {
    if (width == newWidth && height == newHeight) return;
    width = newWidth;
    height = newHeight;
    MarkChanged();
    FitCollider();
}

void Widget::SetPivot(Vec2 value) {
    if (pivot == value) return;
    pivot = value;
    MarkChanged();
    FitCollider();
}

void Widget::SetDepth(int value) {
    if (depth == value) return;
    depth = value;
    // Depth affects the order alone, so the vertices need no refill.
    if (panel) panel->unsorted = true;
}

Rect Widget::LocalBox() const {
    return {-pivot.x * float(width), -pivot.y * float(height), float(width), float(height)};
}

void Widget::FitCollider() const {
    if (!object) return;
    const auto collider = object->GetComponent<BoxCollider2D>();
    if (!collider || !collider->fit) return;
    const Rect box = LocalBox();
    collider->size = {box.width, box.height};
    // The pivot is the origin of the box: 100 x 40 with pivot (0, 0) gives an offset of (50, 20),
    // a centered pivot gives none.
    collider->offset = box.Center();
}

void Widget::TakeAnchoredBox(const Rect& box) {
    // Anchors that cross ask for a negative width or height, which ends as 0.
    SetSize(std::max(RoundToInt(box.width), 0), std::max(RoundToInt(box.height), 0));
    const Vec2 place{box.x + pivot.x * box.width, box.y + pivot.y * box.height};
    transform->SetLocalPosition({place, transform->LocalPosition().z});
}

void Widget::OnFieldsWritten() {
    AlphaChanged();
    MarkChanged();
    FitCollider();
}

void Widget::OnEnabled() {
    UIRect::OnEnabled();
    FitCollider();
    ParentChanged();
}

void Widget::OnDisabled() {
    UIRect::OnDisabled();
    if (panel) panel->Remove(*this);
}

void Widget::ParentChanged() {
    // A disabled widget counts as having no panel, so moving it joins none; OnEnabled asks again.
    Panel* above = IsActiveAndEnabled() ? object->GetComponentInParent<Panel>().Get() : nullptr;
    if (above == panel) return;
    if (panel) panel->Remove(*this);
    if (above) above->Add(*this);
}

bool Widget::IsVisible() const {
    return IsActiveAndEnabled() && FinalAlpha() > 0 && panel && panel->IsActiveAndEnabled() &&
           panel->Shows(*this);
}

void Widget::SetEffect(UIEffectType effect, bool on) {
    const int bit = 1 << int(effect);
    Change(effects, on ? effects | bit : effects & ~bit);
}

void Widget::SetHighlight(float amount) { Change(highlight, amount); }

uint32_t Widget::PackedColor() const { return PackColor({color.r, color.g, color.b, FinalAlpha()}); }

void Widget::Refill() {
    ++Panel::refilledWidgets;
    // Cleared before filling, so that a mark set during Fill or onFilled lasts until the next
    // refill.
    changed = false;
    filledAlpha = FinalAlpha();
    vertices.clear();
    Guarded("Widget::Fill", [this] { Fill(vertices); });
    // Done after Fill, so that subclasses need not know of effects; it overwrites the effect of
    // every vertex.
    if (effects) {
        const Vec2 effect{HasEffect(UIEffectType::Grayscale) ? 1 : 0,
                          HasEffect(UIEffectType::Highlight) ? highlight : 0};
        for (Vertex& v : vertices) v.effect = effect;
    }
    if (onFilled) Guarded("Widget::onFilled", [this] { onFilled(*this, vertices); });
}
