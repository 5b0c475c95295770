#pragma once
#include "engine/core/Ptr.hpp"
#include "screens/store/StoreTile.hpp"

class BundlePicture;
class HeroFigure;
class SkinDef;
class TextureWidget;

// A hero in an outfit that is on sale. It is bought in the popup that a tap opens.
class CmpIAPSkin : public StoreTile {
public:
    void SetContent(const Ptr<SkinDef>& def, int slotIndex);

private:
    void Clicked() override;

    Ref<BundlePicture> BGImage_BundlePicture;
    Ref<TextureWidget> BGImage_TextureWidget;
    Ref<HeroFigure> HeroAnimation_HeroFigure;
    Ref<Transform> OwnedContainer_Transform, InfoButtonBlack_Transform;
    Ptr<SkinDef> _skinDef;
    int _slotIndex = 0;   // in the day's stock
};
