#include "devtools/inspector/KNetExtensions.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KNetExtensions, void)
KV_MEMBERS(KNetExtensions, Extension("Disable", &KNetExtensions::Disable, KNetFun()),
           Extension("Enabled", &KNetExtensions::Enabled, KNetFun()),
           Extension("Show", &KNetExtensions::Show, KNetFun()),
           Extension("Hide", &KNetExtensions::Hide, KNetFun()))

void KNetExtensions::Disable(Ref<Component> component) {
    if (component) component->SetEnabled(false);
}

void KNetExtensions::Enabled(Ref<Component> component) {
    if (component) component->SetEnabled(true);
}

void KNetExtensions::Show(Ref<SceneObject> object) {
    if (object) object->SetActive(true);
}

void KNetExtensions::Hide(Ref<SceneObject> object) {
    if (object) object->SetActive(false);
}
