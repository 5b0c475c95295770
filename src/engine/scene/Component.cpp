/*
 * Takes components through creation, enabling, disabling and destruction. Whether one is effective
 * follows from several flags, and handlers are called only when that result changes. Exceptions
 * from handlers are logged, so the remaining steps still run.
 */
#include "engine/scene/Component.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(Component, Object, enabled)

static std::vector<Ref<Component>> toDestroy;

void LogGuarded(const char* during) { Log::Exception(std::current_exception(), during); }

void Component::Create() {
    if (created || leaving) return;
    // Set before the handler, so a nested call or an exception cannot make OnCreated run twice.
    created = true;
    BindOwnChildren(*this);
    Guarded("OnCreated", [&] { OnCreated(); });
}

void Component::RefreshEffective() {
    const bool should = created && enabled && !leaving && object && object->activeInHierarchy;
    if (should == effective) return;
    // Stored first, so a handler that switches the component again compares with the new state.
    effective = should;
    if (should) {
        ComponentEvents::Add(*this);
        Guarded("OnEnabled", [&] { OnEnabled(); });
    } else {
        ComponentEvents::Remove(*this);
        Guarded("OnDisabled", [&] { OnDisabled(); });
    }
}

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    RefreshEffective();
}

Routine Component::StartRoutine(Routine routine) {
    if (leaving || !object || !object->activeInHierarchy) return {};
    hasRoutines = true;
    return Routines::Start(std::move(routine), this);
}

void Component::StopRoutines() {
    if (std::exchange(hasRoutines, false)) Routines::StopAll(this);
}

void Component::Leave() {
    // Besides stopping a second run, the flag makes the refresh below disable the component.
    if (std::exchange(leaving, true)) return;
    RefreshEffective();
    StopRoutines();
    if (created) Guarded("OnDestroyed", [&] { OnDestroyed(); });
}

void Component::Destroy() { toDestroy.push_back(this); }

void Component::DestroyNow() {
    if (!IsAlive()) return;
    Leave();
    if (object) std::erase(object->components, this);
    Kill();
}

void Component::DestroyPending() {
    // By index, because handlers may queue more while this runs; those go in the same pass. One
    // queued twice is destroyed once.
    for (size_t i = 0; i < toDestroy.size(); ++i)
        if (toDestroy[i]) toDestroy[i]->DestroyNow();
    toDestroy.clear();
}
