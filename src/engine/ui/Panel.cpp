#include "engine/ui/Panel.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Mesh.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/Widget.hpp"
#include <glm/matrix.hpp>

KV_ENUM(eClipping, None, Soft, Limits, Outside)
KV_RECORD(Panel, UIRect, sortingLayer, sortingOrder, depth, isOrderBase, alpha, clipping, clipRange,
          clipOffset, clipSoftness)

constexpr int MOST_VERTICES = 65000;   // in one draw call

// Neighbouring widgets with the same material and texture: one mesh, one draw call. Each has a room in the mesh,
// a little larger than it needs, so that a number that counts up does not move the others.
struct PanelBatch {
    const Material* material = nullptr;
    const Texture* texture = nullptr;
    std::vector<Widget*> widgets;
    Mesh mesh;
    bool unplaced = true;   // the rooms are given anew
};

static std::vector<Panel*> panels;
static uint32_t panelsSorted = 0;   // the version of the interface's hierarchy that their order is of

Panel::~Panel() = default;

bool ComesAfter(const Transform& a, const Transform& b) {
    const auto depthOf = [](const Transform* t) {
        int count = 0;
        for (auto up = t->Parent(); up; up = up->Parent()) ++count;
        return count;
    };
    const Transform *x = &a, *y = &b;
    int levelX = depthOf(x), levelY = depthOf(y);
    const bool deeper = levelX > levelY;   // what lies below another comes after it
    for (; levelX > levelY; --levelX) x = x->Parent().Get();
    for (; levelY > levelX; --levelY) y = y->Parent().Get();
    if (x == y) return deeper;
    while (x->Parent() && x->Parent() != y->Parent()) {
        x = x->Parent().Get();
        y = y->Parent().Get();
    }
    return x->Parent() ? x->SiblingIndex() > y->SiblingIndex() : x->instanceId < y->instanceId;
}

Panel* Panel::ParentPanel() const {
    if (std::exchange(hierarchySeen, Transform::hierarchyVersion) != Transform::hierarchyVersion) {
        const auto parent = transform->Parent();
        parentPanel = parent ? parent->object->GetComponentInParent<Panel>() : Ref<Panel>();
    }
    return parentPanel.Get();
}

const Panel* Panel::OrderBase() const {
    const Panel* above = ParentPanel();
    while (above && !above->isOrderBase) above = above->ParentPanel();
    return above;
}

int Panel::FinalOrder() const {
    const Panel* base = OrderBase();
    return sortingOrder + (base ? base->FinalOrder() : 0);
}

int Panel::FinalDepth() const {
    const Panel* base = OrderBase();
    return depth + (base ? base->FinalDepth() : 0);
}

DrawOrder Panel::OrderAround(const Transform& transform) {
    const auto panel = transform.object->GetComponentInParent<Panel>();
    return panel ? DrawOrder{panel->sortingLayer, panel->FinalOrder()} : DrawOrder();
}

bool Panel::IsAbove(const Panel& a, const Panel& b) {
    if (a.sortingLayer != b.sortingLayer) return a.sortingLayer > b.sortingLayer;
    if (a.FinalOrder() != b.FinalOrder()) return a.FinalOrder() > b.FinalOrder();
    if (a.FinalDepth() != b.FinalDepth()) return a.FinalDepth() > b.FinalDepth();
    return ComesAfter(*a.transform, *b.transform);
}

void Panel::SetAlpha(float value) {
    if (alpha == value) return;
    alpha = value;
    AlphaChanged();
}

bool Panel::SetClipRange(Vec4 value) {
    if (glm::all(glm::lessThanEqual(glm::abs(value - clipRange), Vec4(0.001f)))) return false;
    clipRange = value;
    if (const auto view = GetComponent<ScrollView>()) view->UpdateScrollBars();
    if (onClipMoved) onClipMoved(*this);
    return true;
}

void Panel::SetClipOffset(Vec2 value) {
    if (clipOffset == value) return;
    clipOffset = value;
    if (onClipMoved) onClipMoved(*this);
}

Rect Panel::Window() const {
    return {clipRange.x + clipOffset.x - clipRange.z / 2, clipRange.y + clipOffset.y - clipRange.w / 2,
            clipRange.z, clipRange.w};
}

Ref<SpringPanel> Panel::CenterOn(Vec3 target, bool canMoveH, bool canMoveV, float strength,
                                 std::function<void()> onFinished) {
    const Vec3 way = transform->ToLocal(target) - Vec3(Window().Center(), 0);
    const Vec3 goal = transform->LocalPosition() - Vec3(canMoveH ? way.x : 0, canMoveV ? way.y : 0, 0);
    const auto spring = SpringPanel::Begin(*object, goal, strength);
    spring->onFinished = std::move(onFinished);
    spring->threshold = 1;
    return spring;
}

void Panel::TakeAnchoredBox(const Rect& box) {
    const Vec3 place = transform->LocalPosition();
    SetClipRange({box.Center() - Vec2(place) - clipOffset, box.width, box.height});
}

void Panel::OnEnabled() {
    UIRect::OnEnabled();
    panels.push_back(this);
    panelsSorted = 0;
    ++Transform::interfaceVersion;                // widgets below may have belonged to a panel further up
    for (Widget* w : widgets) w->MarkChanged();   // nobody told them meanwhile that the letters have moved
}

void Panel::OnDisabled() {
    UIRect::OnDisabled();
    std::erase(panels, this);
}

void Panel::OnDestroyed() {
    while (!widgets.empty()) Remove(*widgets.back());
}

void Panel::Add(Widget& widget) {
    widgets.push_back(&widget);
    widget.panel = this;
    // Nobody told it while it was hidden that the letters have moved.
    if (widget.UsedTexture() == &GlyphAtlas::Picture()) widget.MarkChanged();
    unsorted = true;
}

// The others keep their places: a hole in a mesh costs nothing.
void Panel::Remove(Widget& widget) {
    std::erase(widgets, &widget);
    for (const auto& batch : batches) {
        if (std::erase(batch->widgets, &widget) == 0) continue;
        if (widget.room > 0 && !batch->unplaced)
            std::ranges::fill(batch->mesh.Edit(widget.firstVertex, widget.room), Vertex{});
        break;
    }
    widget.panel = nullptr;
    widget.drawn = false;
    widget.room = 0;
}

void Panel::Number(const Transform& from, int& next) {
    for (Component* c : from.object->Components())
        if (c->Type().IsA(TypeOf<Widget>())) static_cast<Widget*>(c)->place = next++;
    for (const Transform* child : from.Children())
        if (!child->object->GetComponent<Panel>()) Number(*child, next);
}

void Panel::Sort() {
    unsorted = false;
    int next = 0;
    Number(*transform, next);
    std::sort(widgets.begin(), widgets.end(), [](const Widget* a, const Widget* b) {
        return a->depth != b->depth ? a->depth < b->depth : a->place < b->place;
    });
    for (Widget* w : widgets) {
        if (!w->changed || w->FinalAlpha() <= 0) continue;
        w->Refill();         // may find another texture
        w->changed = true;   // its batch has not heard of it yet, and may stay as it is
    }

    size_t count = 0;
    for (size_t first = 0, end; first < widgets.size(); first = end) {
        const Texture* texture = widgets[first]->UsedTexture();
        const Material* material = widgets[first]->material.get();
        size_t vertices = 0;
        for (end = first; end < widgets.size(); ++end) {
            const Widget& w = *widgets[end];
            vertices += w.vertices.size();
            if (w.UsedTexture() != texture || w.material.get() != material) break;
            if (vertices > MOST_VERTICES && end > first) break;
        }
        // Also for widgets without a texture: only in a batch is it noticed that one has come.
        if (count == batches.size()) batches.push_back(std::make_unique<PanelBatch>());
        PanelBatch& batch = *batches[count++];
        const std::span members(widgets.begin() + long(first), widgets.begin() + long(end));
        // Batches that stay as they were keep their mesh.
        if (batch.texture == texture && batch.material == material &&
            std::ranges::equal(batch.widgets, members))
            continue;
        batch.texture = texture;
        batch.material = material;
        batch.widgets.assign(members.begin(), members.end());
        batch.unplaced = true;
    }
    batches.resize(count);
}

// Without the way over the world: a panel that moves as a whole changes nothing here, to the last bit.
static Mat4 MatrixTo(const Transform& above, const Transform& from) {
    Mat4 matrix{1};
    for (const Transform* t = &from; t != &above; t = t->Parent().Get()) matrix = t->LocalMatrix() * matrix;
    return matrix;
}

bool Panel::Shows(const Widget& widget, const Mat4& toPanel) const {
    if (clipping != eClipping::Soft) return true;
    const Rect box = widget.LocalBox(), window = Window();
    const Bounds here = TransformBounds(toPanel, {{box.Center(), 0}, {box.width / 2, box.height / 2, 0}});
    return here.Min().x <= window.Right() && here.Max().x >= window.x && here.Min().y <= window.Top() &&
           here.Max().y >= window.y;
}

bool Panel::Shows(const Widget& widget) const {
    return Shows(widget, MatrixTo(*transform, *widget.transform));
}

// Text gets room for a few more letters.
static int RoomFor(size_t vertices) {
    return vertices <= 36 ? int(vertices) : int(vertices + vertices / 4 + 15) / 16 * 16;
}

static void Write(std::span<Vertex> room, std::span<const Vertex> vertices, const Mat4& toPanel) {
    for (size_t i = 0; i < vertices.size(); ++i) {
        room[i] = vertices[i];
        room[i].position = Vec3(toPanel * Vec4(vertices[i].position, 1));
    }
    std::ranges::fill(room.subspan(vertices.size()), Vertex{});
}

bool Panel::UpdatePose(Widget& widget) const {
    const uint32_t pose = widget.transform->Version();
    if (pose == widget.poseSeen) return false;
    widget.poseSeen = pose;
    const Mat4 matrix = MatrixTo(*transform, *widget.transform);
    if (matrix == widget.toPanel) return false;
    widget.toPanel = matrix;
    return true;
}

void Panel::Update() {
    if (interfaceSeen != Transform::interfaceVersion) {
        interfaceSeen = Transform::interfaceVersion;
        for (size_t i = widgets.size(); i-- > 0;) widgets[i]->ParentChanged();
        unsorted = true;
    }
    if (unsorted) Sort();
    const Rect window = Window();
    const bool windowMoved = clipping == eClipping::Soft && window != windowSeen;
    windowSeen = window;
    for (const auto& batch : batches) {
        for (Widget* w : batch->widgets)
            if (!Update(*w, *batch, windowMoved)) unsorted = true;
        if (batch->unplaced) Place(*batch);
    }
    if (unsorted) Update();   // a widget has found another texture
}

bool Panel::Update(Widget& w, PanelBatch& batch, bool windowMoved) {
    const bool moved = UpdatePose(w);
    const float finalAlpha = w.FinalAlpha();
    const bool refill = w.changed || finalAlpha != w.filledAlpha;
    if (!moved && !refill && !windowMoved) return true;

    const bool shows = finalAlpha > 0 && Shows(w, w.toPanel);
    if (shows && refill) w.Refill();
    if (finalAlpha <= 0) w.filledAlpha = 0;   // in full again at once, it must not count as unchanged
    // Also while it is unseen: what the batch was drawn with may be gone.
    if (refill && (w.UsedTexture() != batch.texture || w.material.get() != batch.material)) return false;
    if (batch.unplaced || (shows == w.drawn && !(shows && (moved || refill)))) return true;
    if (shows && int(w.vertices.size()) > w.room) {
        batch.unplaced = true;
        return true;
    }
    w.drawn = shows;
    if (w.room > 0) {
        const std::span<const Vertex> vertices = w.vertices;
        Write(batch.mesh.Edit(w.firstVertex, w.room), shows ? vertices : vertices.first(0), w.toPanel);
    }
    return true;
}

void Panel::Place(PanelBatch& batch) {
    batch.unplaced = false;
    int total = 0;
    for (Widget* w : batch.widgets) {
        w->drawn = w->FinalAlpha() > 0 && Shows(*w, w->toPanel);
        w->firstVertex = total;
        w->room = w->drawn ? RoomFor(w->vertices.size()) : 0;
        total += w->room;
    }
    const auto mesh = batch.mesh.Resize(total);
    for (const Widget* w : batch.widgets)
        if (w->room > 0)
            Write(mesh.subspan(size_t(w->firstVertex), size_t(w->room)), w->vertices, w->toPanel);
}

void Panel::Draw(DrawList& list) {
    const Mat4& matrix = transform->Matrix();
    if (glm::determinant(matrix) == 0) return;
    const auto clips = [](const Panel& p) {
        return p.clipping == eClipping::Soft || p.clipping == eClipping::Outside;
    };
    clip = {glm::inverse(matrix), Window(), clipSoftness, clipping == eClipping::Outside, nullptr};
    // A panel within a list's window is cut by that window, too; that one was drawn first and knows its own clip.
    const Clip* outer = nullptr;
    for (auto above = ParentRect(); above && !outer; above = above->ParentRect())
        if (above->Type().IsA(TypeOf<Panel>()) && clips(static_cast<const Panel&>(*above)))
            outer = &static_cast<const Panel&>(*above).clip;
    clip.next = outer;
    const DrawOrder order{sortingLayer, FinalOrder(), true, float(FinalDepth())};
    for (const auto& batch : batches)   // one without widgets has nobody who keeps its texture
        if (!batch->widgets.empty() && batch->mesh.VertexCount() > 0 && (batch->texture || batch->material))
            list.AddMesh(order, {batch->material, batch->texture, nullptr, clips(*this) ? &clip : outer},
                         batch->mesh, matrix);
}

// Letters were drawn for another size of screen, or have lost their places: every text is filled again.
static bool HaveLettersMoved() {
    static int generation = 0, screenHeight = 0;
    const bool moved = generation != GlyphAtlas::Generation() || screenHeight != Screen::Height();
    generation = GlyphAtlas::Generation();
    screenHeight = Screen::Height();
    return moved;
}

void Panel::DrawAll(DrawList& list, uint32_t layerMask) {
    if (panelsSorted != Transform::interfaceVersion) {
        panelsSorted = Transform::interfaceVersion;
        std::stable_sort(panels.begin(), panels.end(), [](const Panel* a, const Panel* b) {
            return ComesAfter(*b->transform, *a->transform);
        });
    }
    const auto isDrawn = [&](const Panel* p) {
        return (layerMask >> p->object->layer & 1) && p->FinalAlpha() > 0;
    };
    for (int round = 0; round < 3; ++round) {   // a new letter may move all others
        if (HaveLettersMoved()) {
            for (const Panel* panel : panels)
                for (Widget* w : panel->widgets)
                    if (w->UsedTexture() == &GlyphAtlas::Picture()) w->MarkChanged();
        } else if (round > 0) {
            break;
        }
        for (Panel* panel : panels)
            if (isDrawn(panel)) panel->Update();
    }
    for (Panel* panel : panels)
        if (isDrawn(panel)) panel->Draw(list);
}
