/*
 * Builds the smallest interface that can be touched and drawn, root above camera above panel, and
 * plays a finger on it frame by frame. The destructor unloads the scenes, so one test leaves no
 * objects to the next.
 */
#include "Interface.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRoot.hpp"
#include "engine/ui/Widget.hpp"

Interface::Interface() {
    Clock::UseFixedStep(0);
    Screen::Resize(1280, 720);
    const auto root = SceneObject::Make("UIRoot");
    root->AddComponent<UIRoot>();
    camera = SceneObject::Make("UICamera", root->transform);
    camera->AddComponent<UICamera>();
    panel = SceneObject::Make("Panel", camera->transform);
    panel->AddComponent<Panel>();
    // Comes last, since it walks over components and reaches an object only through those it
    // already has.
    root->ForEachBelow(true, [](Component& c) { c.object->layer = int(eLayer::UI); });
}

Interface::~Interface() { Scene::UnloadAll(); }

Ref<SceneObject> Interface::Add(const char* name, const Ref<SceneObject>& parent, Rect box) {
    const auto object = SceneObject::Make(name, parent->transform);
    object->layer = int(eLayer::UI);
    object->transform->SetLocalPosition({box.Center(), 0});
    object->AddComponent<BoxCollider2D>()->fit = true;
    object->AddComponent<Widget>()->SetSize(int(box.width), int(box.height));
    return object;
}

void Touch(Vec2 units, bool down) {
    // Units count from the middle of the 1280 by 720 screen: {-50, 0} becomes the pointer position
    // 590, 360.
    Input::MovePointer(units + Vec2(640, 360));
    Input::SetButton(0, down);
    RunFrame();
}
