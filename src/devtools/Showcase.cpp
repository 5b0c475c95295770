/*
 * Shows a single template with just enough of the game around it: a host for routines, a camera,
 * the interface, input and the language. Open sets these up in that order and then loads the
 * template. One with a UIBase at its root is spawned from the pool and shown through KivUI with
 * sample content, while anything else is placed on a bare stage. After that ShowcaseTicker keeps
 * the interface moving.
 */
#include "devtools/Showcase.hpp"
#include "content/KivLoc.hpp"
#include "content/KivObjectPooling.hpp"
#include "core/RoutineHost.hpp"
#include "core/StringExtensions.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Panel.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UIBase.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

// Ticks the interface in place of the application.
class ShowcaseTicker : public Component {
public:
    void Update() override {
        // Stored before the tick, so that whatever reads it during the tick finds this frame's
        // step.
        RoutineHost::dt = Clock::dt;
        KivUI::Tick(Clock::dt);
        CmpParticleEffect::TickCurrent();
    }
};
KV_RECORD(ShowcaseTicker, Component)

// A screen's sample content is the file UI/Samples/NAME.json, read as the content class that is named after the screen,
// with or without its "Popup".
static UIContent SampleContent(const std::string& screen) {
    // For PopupRateUs this tries PopupRateUsContent, then RateUsContent.
    const TypeInfo* type = TypeInfo::Find(screen + "Content");
    if (!type) type = TypeInfo::Find(Replaced(screen, "Popup", "") + "Content");
    if (screen == "PopupConfirmChoice") type = TypeInfo::Find("YesNoContent");
    const std::string file = Files::FindResource("UI/Samples/" + screen, {".json"});
    // Without a type or a file the content stays empty, and the screen is still shown.
    if (!type || file.empty()) return {};
    const auto record = type->MakeShared();
    Json::Read(Files::ReadText(file), record.get(), *type);
    return {*type, record};
}

void Showcase::Open(const std::string& templatePath) {
    const auto host = SceneObject::Make("RoutineHost");
    host->AddComponent<RoutineHost>();
    host->AddComponent<ShowcaseTicker>();
    const auto world = SceneObject::Make("MainCamera")->AddComponent<Camera>();
    world->depth = -1;
    world->background = {0.18f, 0.14f, 0.44f, 1};
    KivUI::Init(KivUI::CurrentSettings(), world);
    App::input = &KivPlatform::Instance().GetInputManager();
    App::input->Initialize();

    if (const auto language = KivLoc::GetAvailableLanguage(Settings::Get("language")))
        KivLoc::ChangeLanguage(*language);
    const auto shown = Assets::Load<Template>(templatePath);
    // Returning here also keeps the null template from being used below.
    if (!shown) {
        Log::Error("There is no template " + templatePath);
        return Engine::Quit(1);
    }
    if (shown->Root().GetComponent<UIBase>()) {
        const TypeInfo& type = shown->Root().GetComponent<UIBase>()->Type();
        const Ref<UIBase> ui =
            static_cast<UIBase*>(KivObjectPooling::Spawn(type, shown, Vec3(0), Quat(1, 0, 0, 0)).Get());
        // The sample is chosen by the class of the root component, not by the template's path.
        KivUI::OnUISpawned(ui, type, SampleContent(std::string(type.name)));
        KivUI::ShowUI(ui, true);
        return;
    }
    const auto stage =
        SceneObject::Make("Stage", KivUI::uiCameraT);   // components have no panel of their own
    stage->layer = KivUI::layer;
    stage->AddComponent<Panel>();
    // Switched on explicitly, so that a template stored inactive appears too.
    shown->Instantiate(stage->transform)->SetActive(true);
}
