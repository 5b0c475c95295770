#pragma once
#include "engine/scene/Component.hpp"
#include <string>

class CmpSpinner;
enum class eAssetBundleType;

// Shows a picture of a bundle on the texture widget of this object, behind a spinner for as long as the bundle loads.
class BundlePicture : public Component {
public:
    float timeout = 20;   // real seconds until the stand-in is shown

    void Show(eAssetBundleType bundle, const std::string& name);

    void Update() override;

private:
    void Take(eAssetBundleType bundle, const std::string& name);

    Ref<CmpSpinner> spinner;
    int lastRequest = 0;
};
