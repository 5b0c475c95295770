/*
 * Builds screen parts from templates and recycles them. ObjFromPrefab loads the template, takes an
 * instance from KivObjectPooling and puts it under its parent; the first time it also binds the
 * children, notes the widget depths and calls OnFirstSpawn. Later spawns of the same instance skip
 * that setup.
 */
#include "ui/KivCmp.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Widget.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(KivCmp, Object)

void KivCmp::SpawnEmpty() {
    sceneObject = SceneObject::Make(Type().name);
    transform = sceneObject->transform;
    sceneObject->Attach(*this);
}

void KivCmp::SpawnFrom(const Template& prefab) {
    sceneObject = prefab.Instantiate(Vec3(0), Quat(1, 0, 0, 0));
    transform = sceneObject->transform;
    sceneObject->Attach(*this);
}

// The pool is keyed by the type's name, the same key ObjFromPrefab spawns with, so the two must
// stay alike.
void KivCmp::Destroy() { KivObjectPooling::Despawn(Ref(this), Type().name); }
void KivCmp::Show() { SetActiveTo(sceneObject, true); }
void KivCmp::Hide() { SetActiveTo(sceneObject, false); }

void KivCmp::LocalizationChanged(eKivLocLanguage) {
    if (!transform) return;
    for (const auto& label : sceneObject->GetComponentsInChildren<KivLabel>(true)) label->LanguageChanged();
}

void KivCmp::SetDepthOffset(int offset) {
    // Offsets count from the noted depths and do not add up: 10 given twice takes a depth of 3 to
    // 13, and 0 restores it.
    for (const auto& [widget, depth] : _initialDepths)
        if (widget) widget->SetDepth(depth + offset);
}

Ptr<Template> KivCmp::GetPrefabOfName(std::string_view name) {
    const std::string path = "UI/Components/" + std::string(name);
    auto prefab = Assets::Load<Template>(path);
    if (!prefab)
        Log::Error("[KivCmp] -- Error loading prefab of name: " + std::string(name) + " at path:" + path);
    return prefab;
}

Ref<KivCmp> KivCmp::ObjFromPrefab(const TypeInfo& type, const Ref<Transform>& parent) {
    const auto prefab = GetPrefabOfName(type.name);
    if (!prefab) return {};
    const Ref<KivCmp> made = KivObjectPooling::SpawnCmp(type, type.name, prefab);
    if (!made) return {};
    if (parent) {
        made->transform->SetParent(parent, false);
        made->transform->SetSiblingIndex(parent->ChildCount() - 1);   // also when it has lain there before
        for (const auto& widget : made->sceneObject->GetComponentsInChildren<Widget>(true))
            widget->ParentChanged();   // it came from outside any panel
    }
    if (!std::exchange(made->instafound, true)) {
        BindChildren(*made->sceneObject, *made);
        // Noted before OnFirstSpawn, so widgets that it adds are not among those SetDepthOffset
        // moves.
        for (const auto& widget : made->sceneObject->GetComponentsInChildren<Widget>(true))
            made->_initialDepths.emplace_back(widget, widget->Depth());
        made->OnFirstSpawn();
    }
    return made;
}
