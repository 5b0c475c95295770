#include "devtools/Showcase.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Log.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRoot.hpp"

void Showcase::Open(const std::string& templatePath) {
    const auto shown = Assets::Load<Template>(templatePath);
    if (!shown) {
        Log::Error("There is no template " + templatePath);
        return;
    }
    const auto root = SceneObject::Make("UIRoot");
    root->layer = int(eLayer::UI);
    root->AddComponent<UIRoot>();
    const auto camera = SceneObject::Make("UICamera", root->transform);
    camera->layer = int(eLayer::UI);
    camera->AddComponent<UICamera>();
    const auto stage =
        SceneObject::Make("Stage", camera->transform);   // components have no panel of their own
    stage->layer = int(eLayer::UI);
    stage->AddComponent<Panel>();
    shown->Instantiate(stage->transform)->SetActive(true);
}
