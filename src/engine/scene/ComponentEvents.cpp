/*
 * Passes frame events on to the components that handle them. On becoming effective, a component
 * joins a list for each event its type handles, and it leaves them when that ends. Starting has to
 * come before the updates, which pass over whatever has not started. Pausing and focus search the
 * scenes instead.
 */
#include "engine/scene/ComponentEvents.hpp"
#include "engine/core/Type.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/Scene.hpp"

static EffectiveList<Component> updates, lateUpdates, physicsSteps, willRenders;
static std::vector<Ref<Component>> unstarted;

void ComponentEvents::Add(Component& component) {
    const uint32_t handled = component.Type().handled;
    if (handled & Component::HandlesUpdate) updates.Add(component);
    if (handled & Component::HandlesLateUpdate) lateUpdates.Add(component);
    if (handled & Component::HandlesPhysics) physicsSteps.Add(component);
    if (handled & Component::HandlesWillRender) willRenders.Add(component);
    // Can be queued more than once, if it is switched off and on before the next start; the
    // `started` test there sorts that out.
    if (!component.started) unstarted.push_back(&component);
}

// The entry among the unstarted stays, so starting has to check that the component is still
// effective.
void ComponentEvents::Remove(Component& component) {
    const uint32_t handled = component.Type().handled;
    if (handled & Component::HandlesUpdate) updates.Remove(component);
    if (handled & Component::HandlesLateUpdate) lateUpdates.Remove(component);
    if (handled & Component::HandlesPhysics) physicsSteps.Remove(component);
    if (handled & Component::HandlesWillRender) willRenders.Remove(component);
}

void ComponentEvents::Start() {
    // By index, since OnStarted may make other components effective and lengthen the list. They
    // start in this same pass.
    for (size_t i = 0; i < unstarted.size(); ++i) {
        Component* component = unstarted[i].Get();
        if (!component || component->started || !component->effective) continue;
        // Set before the call: if OnStarted throws, it is not repeated and the updates still
        // arrive.
        component->started = true;
        Guarded("OnStarted", [&] { component->OnStarted(); });
    }
    unstarted.clear();
}

void ComponentEvents::PhysicsStep() {
    physicsSteps.Walk("PhysicsStep", [](Component& c) {
        // One enabled since the last start is already listed but must wait for OnStarted.
        if (c.started) c.PhysicsStep();
    });
}

void ComponentEvents::Update() {
    updates.Walk("Update", [](Component& c) {
        if (c.started) c.Update();
    });
}

void ComponentEvents::LateUpdate() {
    lateUpdates.Walk("LateUpdate", [](Component& c) {
        if (c.started) c.LateUpdate();
    });
}

void ComponentEvents::WillRender(Camera& camera) {
    // Unlike the updates, this does not wait for OnStarted.
    willRenders.Walk("OnWillRender", [&](Component& c) { c.OnWillRender(camera); });
}

// Rare: walks everything instead of keeping another list.
template <class F> static void ForEachEffective(const char* event, F&& call) {
    // Collected before calling anything, so handlers may change the tree. Each is checked again
    // below, as an earlier handler may have disabled or destroyed it.
    std::vector<Ref<Component>> found;
    for (const auto& scene : Scene::All())
        for (SceneObject* root : scene->Roots())
            root->ForEachBelow(false, [&](Component& c) { found.push_back(&c); });
    for (const auto& c : found)
        if (c && c->IsActiveAndEnabled()) Guarded(event, [&] { call(*c); });
}

void ComponentEvents::Pause(bool paused) {
    ForEachEffective("OnPaused", [&](Component& c) { c.OnPaused(paused); });
}

void ComponentEvents::Focus(bool focused) {
    ForEachEffective("OnFocused", [&](Component& c) { c.OnFocused(focused); });
}
