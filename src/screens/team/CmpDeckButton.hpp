#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CardPicture;
class KivButton;
class Label;
class RuvududoDef;
struct TeamInst;

// One of the player's decks, by its hero. The button without a deck leaves the choice to chance.
class CmpDeckButton : public KivCmp {
public:
    int index = -1;   // of the deck
    bool selected = false;

    static Ref<CmpDeckButton> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<TeamInst>& team, std::function<void(CmpDeckButton&)> clicked);
    void SetSelection(bool isSelected, bool playSound);

protected:
    void OnFirstSpawn() override;

private:
    void Clicked();

    Ref<CardPicture> Card_CardPicture;
    Ref<KivButton> Card_KivButton, SelectButton_KivButton;
    Ref<Label> SelectButtonlabel_Label;
    Ref<Transform> selectedOutline_Transform;
    Ptr<RuvududoDef> pDef;
    std::function<void(CmpDeckButton&)> onClick;
};
