/*
 * Puts a bundle's picture on the texture widget, at once if it can be had and otherwise when the
 * bundle arrives. Show remembers what is wanted and subscribes to the loading event; Take reads it
 * and hides the spinner. A later Show replaces the earlier wish.
 */
#include "ui/widgets/BundlePicture.hpp"
#include "content/GameRes.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "ui/CmpSpinner.hpp"

KV_RECORD(BundlePicture, Component, hasStandIn)

constexpr float FADE_SECONDS = 0.25f;   // of a picture that was waited for

// Bundles come one after the other, in the order of their types.
static bool IsOnItsWay(eAssetBundleType bundle) {
    // A wanted bundle may still be queued behind another: for type 2, the types 0, 1 and 2 are
    // checked.
    for (int type = 0; type <= int(bundle); ++type)
        if (KivRes::GetBundle(eAssetBundleType(type)).IsLoading()) return true;
    return false;
}

void BundlePicture::Show(eAssetBundleType bundle, const std::string& name) {
    wantedBundle = bundle;
    wantedName = name;
    // Removed first, so repeated calls do not subscribe twice.
    GameRes::OnAssetBundleLoaded.Remove(this, &BundlePicture::OnAssetBundleLoaded);
    if (KivRes::IsBundleLoaded(bundle)) return Take();
    GameRes::OnAssetBundleLoaded.Add(this, &BundlePicture::OnAssetBundleLoaded);
    // Nothing is loading, so no spinner, but the subscription stays for a later arrival.
    if (!IsOnItsWay(bundle)) return Take();
    // Clears the former picture, which would otherwise show behind the spinner.
    GetComponent<TextureWidget>()->SetTexture(nullptr);
    if (!spinner) spinner = CmpSpinner::Spawn(transform);
    spinner->SetActiveTo(true);
    spinner->SetDepth(GetComponent<Widget>()->Depth() + 1);
}

void BundlePicture::OnDestroyed() {
    GameRes::OnAssetBundleLoaded.Remove(this, &BundlePicture::OnAssetBundleLoaded);
}

void BundlePicture::OnAssetBundleLoaded(KivBundle& loaded) {
    if (loaded.type != wantedBundle) return;
    GameRes::OnAssetBundleLoaded.Remove(this, &BundlePicture::OnAssetBundleLoaded);
    Take();
    RoutineHost::StartCR(KivCR::FadeCR(GetComponent<Widget>(), 0, 1, FADE_SECONDS));
}

void BundlePicture::Take() {
    if (spinner) spinner->SetActiveTo(false);
    GetComponent<TextureWidget>()->SetTexture(
        hasStandIn ? KivRes::LoadTex2DFromBundleOrDefault(wantedBundle, wantedName)
                   : KivRes::LoadResFromBundle<Texture>(wantedBundle, wantedName));
}
