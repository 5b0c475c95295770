#pragma once
#include "engine/scene/Component.hpp"
#include <string>

class CmpSpinner;
struct KivBundle;
enum class eAssetBundleType;

// Shows a picture of a bundle on the texture widget of this object, behind a spinner until the bundle has come.
class BundlePicture : public Component {
public:
    bool hasStandIn = true;   // in the place of a picture that cannot be had; else there is none

    void Show(eAssetBundleType bundle, const std::string& name);

    void OnDestroyed() override;

private:
    void OnAssetBundleLoaded(KivBundle& loaded);
    void Take();

    Ref<CmpSpinner> spinner;
    eAssetBundleType wantedBundle{};
    std::string wantedName;
};
