#include "ui/widgets/BundlePicture.hpp"
#include "content/KivRes.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "ui/CmpSpinner.hpp"

KV_RECORD(BundlePicture, Component, timeout)

void BundlePicture::Show(eAssetBundleType bundle, const std::string& name) {
    const int request = ++lastRequest;
    if (!KivRes::GetBundle(bundle).IsLoading()) return Take(request, bundle, name);
    GetComponent<TextureWidget>()->SetTexture(nullptr);
    if (!spinner) spinner = CmpSpinner::Spawn(transform);
    spinner->SetActiveTo(true);
    spinner->SetDepth(GetComponent<Widget>()->Depth() + 1);
    KivRes::WaitForBundleLoading(bundle, timeout, [self = Ref(this), request, bundle, name](KivBundle&) {
        if (self) self->Take(request, bundle, name);
    });
}

void BundlePicture::Take(int request, eAssetBundleType bundle, const std::string& name) {
    if (request != lastRequest) return;   // it is to show something else by now
    if (spinner) spinner->SetActiveTo(false);
    GetComponent<TextureWidget>()->SetTexture(KivRes::LoadTex2DFromBundleOrDefault(bundle, name));
}

void BundlePicture::Update() {
    if (spinner) spinner->Tick(Clock::dt);
}
