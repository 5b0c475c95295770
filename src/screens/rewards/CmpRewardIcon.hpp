#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class Animator;
class Atlas;
class CardDef;
class CmpUnitProgressBar;
class KivButton;
class Label;
class SeasonRewardDef;
class Sprite;
struct RewardInst;

// Shows a reward anywhere in the hub: its picture in a square of 96, and its amount on the lower edge. Scale it for
// other sizes.
class CmpRewardIcon : public KivCmp {
public:
    struct Options {
        std::function<void()> onClick;
        bool useLabel = false;           // the amount
        bool infoPopupOnClick = false;   // after onClick
        bool useTriangleTop = false;
        bool useCardProgressBar = false;
        bool showNewFlag = false;
        bool useFancyLabel = false;   // amount and name below it, in place of the label
    };
    Ptr<SeasonRewardDef> currentDef;   // none unless it was filled from one
    Ptr<RewardInst> inst;
    Ref<Sprite> finalIcon;   // none while it shows no picture

    // Its widgets lie up to 40 above that depth.
    static Ref<CmpRewardIcon> Spawn(const Ref<Transform>& parent, int depth);
    void SetContent(const Ptr<RewardInst>& reward, Options options);
    void SetContent(const Ptr<SeasonRewardDef>& def, Options options);
    void SetIcon(const Ptr<Atlas>& atlas, const std::string& sprite);   // any picture
    static void SetValueLabel(const Ref<Label>& label, const RewardInst& reward, bool collected,
                              const Ref<Label>& nameLabel = {});

    RoutineHandle Collect(bool playEffect);   // ticks it off
    void SetFinalIconDisabled();
    bool ShowInfoPopup();                                              // false: there is nothing to tell
    RoutineHandle DoCardAnimation(std::function<void()> onFinished);   // counts a card's copies into its bar
    bool ColliderEnabled() const;

    void SetDepthOffset(int offset) override;
    void Destroy() override;

private:
    void Clear();
    void ShowCardProgress(const CardDef& card);
    Routine CardAnimationCR(std::function<void()> onFinished);

    Ref<KivButton> CmpRewardIcon_KivButton;
    Ref<Widget> CmpRewardIcon_Widget;
    Ref<Animator> CmpRewardIcon_Animator;
    Ref<Sprite> Icon_Sprite;
    Ref<Label> ValueLabel_Label, FancyTypeLabel_Label, FancyNameLabel_Label, CardAmountLabel_Label;
    Ref<Transform> FancyContainer_Transform, NewContainer_Transform, Collected_Transform,
        TopTriangle_Transform, CardEffects_Transform, CardProgressContainer_Transform;
    Ref<CmpUnitProgressBar> progressBar;   // made when a card first needs it
    int depthOffset = 0;
    RoutineHandle animationCR, collectCR;
};
