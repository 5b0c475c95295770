#pragma once
#include "engine/core/Curve.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Sprite;

// A value of a card that counts up to that of its new level, 364 x 100.
class CmpAttribProg : public KivCmp {
public:
    static Ref<CmpAttribProg> Spawn(const Ref<Transform>& parent);
    void SetContent(const std::string& title, const std::string& iconName, float startVal, float endVal,
                    int decimalPlaces, float maxVal);
    RoutineHandle FillStats(float fillTime, const Curve& curve);

private:
    std::string Text(float value) const;
    void ShowValue(float value);
    void ShowCounted();

    Ref<Sprite> attributeIcon_Sprite, attribBarFill_Sprite;
    Ref<Label> attribName_Label, attribValue_Label, attribGain_Label;
    float startVal = 0, endVal = 0, maxVal = 0;
    int decimalPlaces = 0;
    RoutineHandle fillCR;
};
