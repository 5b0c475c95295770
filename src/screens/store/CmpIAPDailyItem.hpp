#pragma once
#include "engine/core/Ptr.hpp"
#include "screens/store/StoreTile.hpp"

class CardDef;
struct PlayerDailyStoreItem;

// A slot of the day's stock as the question before its purchase shows it.
class CmpIAPDailyItem : public StoreTile {
public:
    static Ref<CmpIAPDailyItem> Spawn(const Ref<Transform>& parent);
    void SetContent(const PlayerDailyStoreItem& item);
    void SetupDisplayMode();   // without its price, and a tap on a card explains the card

private:
    void Clicked() override;

    Ptr<CardDef> card;
};
