#include "engine/core/Members.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"

// What must go through a setter when it is written by name, and what is only to be looked at.

KV_MEMBERS(SceneObject, Property("active", &SceneObject::IsActive, &SceneObject::SetActive))
KV_MEMBERS(Component, Property("enabled", &Component::IsEnabled, &Component::SetEnabled))
KV_MEMBERS(Transform, Property("localPosition", &Transform::LocalPosition, &Transform::SetLocalPosition),
           Property("localRotation", &Transform::LocalRotation, &Transform::SetLocalRotation),
           Property("localScale", &Transform::LocalScale, &Transform::SetLocalScale),
           Property("localEulerAngles", &Transform::LocalEuler, &Transform::SetLocalEuler))
KV_MEMBERS(Renderer, Property("sortingOrder", &Renderer::SortingOrder, &Renderer::SetSortingOrder))
KV_MEMBERS(Texture, Property("name", &Texture::Path, nullptr), Property("width", &Texture::Width, nullptr),
           Property("height", &Texture::Height, nullptr),
           Property("filterMode", &Texture::Filter, &Texture::SetFilter))
KV_MEMBERS(Widget, Property("depth", &Widget::Depth, &Widget::SetDepth))

// The setter takes a view of the text, for which there is no type.
static MemberInfo LabelText() {
    MemberInfo text = Property("text", &Label::GetText, nullptr);
    text.set = [](void* label, const Value& value) {
        static_cast<Label*>(label)->SetText(value.As<std::string>());
    };
    return text;
}
KV_MEMBERS(Label, LabelText(), Property("fontSize", &Label::FontSize, &Label::SetFontSize))
