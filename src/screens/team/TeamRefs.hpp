#pragma once
#include "engine/ui/DragDropItem.hpp"
#include "ui/KivHotGrid.hpp"

class BoxCollider2D;
class CardDef;
class CardPicture;
class DragDropItem;
class KivButton;
class Label;
class SkinDef;
class Sprite;
class UILiveEffect;
class Widget;
struct CardInfo_t;

// The repeated parts of the Team page. Their references come from its template.

// A dragged slot does not follow the finger's steps: the page tells it where to go.
class UITeam_UnitSlotDrag : public DragDropItem {
public:
    static constexpr float DEFAULT_SEEK_SPEED = 0.4f;   // share of the way that is left, each frame

    std::function<void()> OnDragStartFN, OnDragMoveFN;
    std::function<void(const Ref<SceneObject>& surface)> OnDragReleaseFN;
    std::function<void(float progress)> OnReleaseSeekFN;
    Vec3 DragStartP{0};

    void SetSeek(Vec3 point, float speed = DEFAULT_SEEK_SPEED);
    void EndSeek();   // arrives at once
    bool IsSeeking() const { return SeekPoint.has_value(); }
    void Update() override;

protected:
    void OnDragDropStart() override;
    void OnDragDropMove(Vec2) override {}
    void OnDragDropRelease(const Ref<SceneObject>& surface) override;

private:
    Vec3 ReleaseStartP{0};
    float SeekSpeed = 0;
    std::optional<Vec3> SeekPoint;
};

class UITeam_ProgressRefs : public BaseRefs {
public:
    Ref<Label> Level, Value;
    Ref<Transform> Maxed;
    Ref<Sprite> Fill;
    Ref<UILiveEffect> Effect;

    void Populate(const CardInfo_t& info);
};

class UITeam_UnitSlotRefs : public BaseRefs {
public:
    Ref<Widget> SlotWidget, NumberWidget, UpgradeButtonW;
    Ref<KivButton> SlotButton;
    Ref<BoxCollider2D> SlotButtonC;
    Ref<UITeam_UnitSlotDrag> SlotDrag;
    Ref<CardPicture> Picture;
    Ref<Sprite> UnitClass, ManaIcon;
    Ref<Label> NumberLabel, ManaLabel;
    Ref<UITeam_ProgressRefs> ProgressBar;

    std::vector<Ref<Widget>> Widgets;   // that pulse
    Ptr<struct CardInst> CardInst;
    Ptr<CardDef> CardData;   // none: an empty slot

    int CardId() const;
    void Populate(const Ptr<CardDef>& card);
    void SetNumber(int index);
    void SetAlpha(float alpha);
};

// A row of the collection: a card, or the header of a group.
class UITeam_UnitCardRefs : public BaseRefs, public ISvItem {
public:
    Ref<Widget> CardWidget;
    Ref<DragDropItem> CardDrag;
    Ref<KivButton> CardButton, UseButton, InfoButton;
    Ref<BoxCollider2D> CardButtonC, UseButtonC;
    Ref<CardPicture> Picture;
    Ref<Sprite> CardBG, UnitClass, SplitIcon, SplitBG, UseIcon, UseBG, InfoIcon, InfoBG, LockFG;
    Ref<Transform> BodyT, HotRing, SplitT, NewLabel, StrengthT;
    Ref<Label> UnitName, UnitLevel, SplitName, LockLabel;
    std::vector<Ref<Label>> StatValues;

    Ptr<struct CardInst> CardInst;
    Ptr<CardDef> CardData;   // none: a header

    void ShowHeader(const std::string& name, const std::string& icon);
    void ShowCard(const Ptr<CardDef>& card);
    void ShowBacking();
    void SlideEquip(bool use, bool info);
    void SetCancelButton(bool on);
    void ClearNewFlag();
    void SetAlpha(float alpha);

    Ref<Transform> SvTrans() const override { return transform; }
    void SvReset() override;

private:
    RoutineHandle SlideCR1, SlideCR2;
};

class UITeam_PageSlotRefs : public BaseRefs {
public:
    Ref<KivButton> Button;
    Ref<Sprite> BG;
    Ref<Label> Value;

    int Index = 0;
    std::vector<Vec3> RecordPositions;   // of its flight, frame by frame
    std::vector<Quat> RecordRotations;

    bool IsFlying() const { return !RecordPositions.empty(); }
    void SetSelection(bool selected);
};

class UITeam_TeamStatRefs : public BaseRefs {
public:
    Ref<Label> Value, Diff;
};

class UITeam_HeroSkinRefs : public BaseRefs {
public:
    Ref<KivButton> Button;
    Ref<Sprite> Icon, Lock;

    Ptr<SkinDef> SkinData;
    RoutineHandle PopCR;
    int LastReleaseState = -1;   // not yet seen

    bool IsSkinAndHeroOwned() const;
    void Populate();
};
