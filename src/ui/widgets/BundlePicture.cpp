#include "ui/widgets/BundlePicture.hpp"
#include "content/KivRes.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "ui/CmpSpinner.hpp"

KV_RECORD(BundlePicture, Component, timeout)

constexpr float FADE_SECONDS = 0.25f;   // of a picture that was waited for

void BundlePicture::Show(eAssetBundleType bundle, const std::string& name) {
    const int request = ++lastRequest;
    if (!KivRes::GetBundle(bundle).IsLoading()) return Take(bundle, name);
    GetComponent<TextureWidget>()->SetTexture(nullptr);
    if (!spinner) spinner = CmpSpinner::Spawn(transform);
    spinner->SetActiveTo(true);
    spinner->SetDepth(GetComponent<Widget>()->Depth() + 1);
    KivRes::WaitForBundleLoading(bundle, timeout, [self = Ref(this), request, bundle, name](KivBundle&) {
        if (!self || request != self->lastRequest) return;   // it is to show something else by now
        self->Take(bundle, name);
        const auto picture = self->GetComponent<Widget>();
        RoutineHost::StartCR(KivCR::FadeCR(picture, 0, 1, FADE_SECONDS));
    });
}

void BundlePicture::Take(eAssetBundleType bundle, const std::string& name) {
    if (spinner) spinner->SetActiveTo(false);
    GetComponent<TextureWidget>()->SetTexture(KivRes::LoadTex2DFromBundleOrDefault(bundle, name));
}

void BundlePicture::Update() {
    if (spinner) spinner->Tick(Clock::dt);
}
