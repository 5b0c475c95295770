#pragma once
#include "screens/store/StoreTile.hpp"

class CardDef;
struct PlayerDailyStoreItem;

// A slot of the day's stock to be looked at, without its price. A tap on a card explains the card.
class CmpIAPDailyItem : public StoreTile {
public:
    static Ref<CmpIAPDailyItem> Spawn(const Ref<Transform>& parent);
    void SetContent(const PlayerDailyStoreItem& item);

private:
    void Clicked() override;

    Ptr<CardDef> card;
};
