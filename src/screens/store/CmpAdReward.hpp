#pragma once
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
struct AdRewardContent;

// One step of the ladder that videos climb: paid, next, or still to come.
class CmpAdReward : public KivCmp {
public:
    Ref<Transform> CheckIcon_Transform;   // its reward flies from here

    void SetContent(const AdRewardContent& content, int index, int playersCurrentIndex,
                    bool showGatherEffect);
    void GatherEffect();

private:
    Ref<Label> AmountLabel_Label;
    Ref<Sprite> Icon_Sprite, Ground_Sprite;
    Ref<Transform> Highlight_Transform;
    bool isCurrentIndex = false;
};
