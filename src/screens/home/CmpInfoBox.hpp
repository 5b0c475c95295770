#pragma once
#include "engine/core/Routine.hpp"
#include "ui/KivCmp.hpp"

class CmpHelpInfo;
class CmpNotifInfo;
class CmpPageDot;
class Grid;
struct PlayerScheduledOfferData;
struct PopupNewTierBundleContent;

// Offers, fresh news and the ways to help, a page at a time. It turns by itself while Home is seen; its owner ticks it.
class CmpInfoBox : public KivCmp {
public:
    static Ref<CmpInfoBox> Spawn(const Ref<Transform>& parent);
    void SetContentForHome();
    bool HasNews() const { return !cards.empty(); }   // or offers
    void Tick(float dt);
    void Destroy() override;
    static Routine ShowHeroOfferCinematic(PopupNewTierBundleContent newOfferContent);   // and then the offer

private:
    void OnFirstSpawn() override;
    void AddOffers();
    void AddNews();
    void RefreshPageDots();
    void ShowCurrentPage();
    Routine ScrollInfoBoxes();

    Ref<Transform> ScrollView_Transform;
    Ref<Grid> PageSelection_Grid;
    Ref<CmpHelpInfo> help;
    std::vector<Ptr<PlayerScheduledOfferData>> offers;   // when the cards were made
    std::vector<Ref<CmpNotifInfo>> cards;
    std::vector<Ref<CmpPageDot>> pageDots;
    std::vector<Ref<Transform>> pages;
    size_t currentIndex = 0;
    float untilTurn = 0;   // seconds
    RoutineHandle turning;
};
