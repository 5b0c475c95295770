#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CardDef;
class CardPicture;
class CmpUnitProgressBar;
class KivButton;
class Label;
class Sprite;
struct CardInst;
struct UpgradeCardResponse;

// A card of the collection with its mana, class and copies; when selected, with its buttons. 120 x 144 and the bar
// below; scale it for more. A card's own page only shows it.
class CmpUnitRosterPortrait : public KivCmp {
public:
    struct Options {
        std::function<void(int cardId)> clickCallback;   // none: it takes no taps
        std::function<void(int cardId)> useCallback;
        std::function<bool(int cardId)> validationSelection;   // whether it may be used now
        bool noButtons = false, showNew = false, useDimIfUnOwned = true;
    };
    Ptr<CardInst> cardInst;   // none when the player lacks it
    Ptr<CardDef> cardDef;
    bool valid = true, selected = false;

    static Ref<CmpUnitRosterPortrait> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<CardDef>& card, const Ptr<CardInst>& owned, Options options);
    void SetSelected(bool value);
    void SetUpgradeButton(std::function<void()> onLevelupCallback, std::function<void()> onClick);
    void NotClickable();
    void RunEffect();
    RoutineHandle FadeToCurrentColor(float time);
    void UpgradeClick(std::function<void(const UpgradeCardResponse&)> completion,
                      std::function<void()> otherwise = nullptr);
    void Tick(float dt);   // its owner's
    void SetDepthOffset(int offset) override;

protected:
    void OnFirstSpawn() override;

private:
    void Clicked();
    void InfoClick();
    void UseClick();
    void CancelClicked();
    void ClickedUpgradeButton();
    void ClearNewFlag();

    Ref<CardPicture> Card_CardPicture;
    Ref<KivButton> Card_KivButton, InfoButton_KivButton, UseButton_KivButton, CancelButton_KivButton,
        upgradeButton_KivButton;
    Ref<Transform> Body_Transform, UnitProgressDock_Transform, ManaCostDock_Transform, LevelDarken_Transform,
        selectedOutline_Transform, InUseLabel_Transform, NewContainer_Transform;
    Ref<Sprite> ArchTypeSprite_Sprite;
    Ref<Label> ManaLabel_Label, LevelValue_Label;
    Ref<CmpUnitProgressBar> unitProgress;
    Options options;
    std::function<void()> onClick, onLevelUpFinished;
    bool upgradeReady = false;
    Color currentOwnedColor;
    float nudgeUpV = 0;
};
