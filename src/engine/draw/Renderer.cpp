/*
 * Holds what all renderers share: the list of enabled ones, their materials, their place in the
 * drawing order and the sorting groups. For a frame, Take collects renderers in their group, and
 * groups enter themselves in the group above or, without one, among the roots. Draw then goes down
 * from a root and empties the lists again, which the next round of Take relies on.
 */
#include "engine/draw/Renderer.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Material.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eSortingLayer, MidBG, Default, FG)
KV_RECORD(Renderer, Component, sortingLayer, sortingOrder, panelOffset, materials)
KV_RECORD(SortingGroup, Component, sortingLayer, sortingOrder)

static EffectiveList<Renderer> renderers;
EffectiveList<Renderer>& Renderer::All() { return renderers; }

void Renderer::OnEnabled() { renderers.Add(*this); }
void Renderer::OnDisabled() { renderers.Remove(*this); }

int Renderer::SortingOrder() const {
    return panelOffset && orderOfPanel ? orderOfPanel(*transform).order + *panelOffset : sortingOrder;
}

void Renderer::SetSortingOrder(int value) {
    sortingOrder = value;
    // With an offset left in place, the panel's order would go on hiding the new value.
    panelOffset.reset();
}

Material& Renderer::OwnMaterial(size_t index) {
    if (materials.size() <= index) materials.resize(index + 1);
    if (ownMaterials.size() <= index) ownMaterials.resize(index + 1);
    Ptr<Material>& material = materials[index];
    // A material counts as own only while the slot still holds the copy made here. If another was
    // assigned since, it is copied anew, so changes to the result do not reach others who use the
    // assigned one.
    if (!material || ownMaterials[index] != material.get()) {
        material = (material ? *material : StandardMaterial()).Copy();
        ownMaterials[index] = material.get();
    }
    return *material;
}

const Material& Renderer::StandardMaterial() const { return *Material::Standard(); }

DrawStyle Renderer::Style(const Texture* texture, size_t index) const {
    // A missing or empty slot means the standard material. The style only points to overrides, so
    // the renderer has to outlive its use.
    const Material* own = index < materials.size() ? materials[index].get() : nullptr;
    return {.material = own ? own : &StandardMaterial(), .texture = texture, .overrides = &overrides};
}

// Seen in frame 10, it counts as visible through frame 11, so code that runs before the drawing of
// frame 11 still gets yes. 0 stands for never seen.
bool Renderer::IsVisible() const { return seenUntil != 0 && seenUntil >= Clock::frame; }
void Renderer::SetSeen() { seenUntil = Clock::frame + 1; }

static float DistanceFrom(const Camera& camera, const Transform& transform) {
    // Measured along the view direction, not straight to the object; behind the camera it is
    // negative.
    return glm::dot(transform.Position() - camera.transform->Position(), camera.Forward());
}

DrawOrder Renderer::Order(const Camera& camera) const {
    DrawOrder order{sortingLayer, sortingOrder, false, DistanceFrom(camera, *transform)};
    if (panelOffset && orderOfPanel) {
        const DrawOrder panel = orderOfPanel(*transform);
        order.layer = panel.layer;
        // Only layer and order come from the panel, the distance stays the renderer's own: panel
        // 20 with offset 3 gives 23.
        order.order = panel.order + *panelOffset;
    }
    return order;
}

SortingGroup* Renderer::Group() {
    // Walks up the parents only after the hierarchy has changed. Groups raise the version too when
    // they are switched on or off, or renderers would keep an outdated group.
    if (groupSeen != Transform::hierarchyVersion) {
        groupSeen = Transform::hierarchyVersion;
        group = SortingGroup::Above(transform.Get());
    }
    return group.Get();
}

SortingGroup* SortingGroup::Above(const Transform* from) {
    for (; from; from = from->Parent().Get()) {
        const auto found = from->object->GetComponent<SortingGroup>();
        if (found && found->IsActiveAndEnabled()) return found.Get();
    }
    return nullptr;
}

void SortingGroup::OnEnabled() { ++Transform::hierarchyVersion; }
void SortingGroup::OnDisabled() { ++Transform::hierarchyVersion; }

void SortingGroup::Take(Renderer& renderer, std::vector<SortingGroup*>& roots) {
    // Asked before the renderer is added: only the first entry makes the group enter above, so it
    // is listed once however many it takes.
    const bool isNew = renderers.empty() && groups.empty();
    renderers.push_back(&renderer);
    if (isNew) Enter(roots);
}

// The group below takes one place in the group above.
void SortingGroup::Enter(std::vector<SortingGroup*>& roots) {
    // Starts at the parent, since Above also looks at the object it starts from and would find
    // this group itself.
    SortingGroup* above = Above(transform->Parent().Get());
    if (!above) return roots.push_back(this);
    const bool isNew = above->renderers.empty() && above->groups.empty();
    above->groups.push_back(this);
    if (isNew) above->Enter(roots);
}

void SortingGroup::Draw(DrawList& list, const Camera& camera) {
    list.BeginGroup();
    for (Renderer* renderer : renderers)
        Guarded("Renderer::Draw", [&] { renderer->Draw(list, renderer->Order(camera), camera); });
    for (SortingGroup* group : groups) group->Draw(list, camera);
    // The whole group is placed by its own layer, order and distance, those of its members count
    // only within it.
    list.EndGroup({sortingLayer, sortingOrder, false, DistanceFrom(camera, *transform)});
    // If anything stayed here, Take would no longer see the group as new, and it would be missing
    // from the next roots.
    renderers.clear();
    groups.clear();
}
