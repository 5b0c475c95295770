#pragma once
#include "engine/core/Routine.hpp"
#include "hub/UIInnerScreen.hpp"
#include "screens/store/StoreNavigationButton.hpp"
#include <array>

class CmpIAPFeaturedGroup;
class Grid;
class IAPOfferDef;
class StoreSection;
enum class eCurrencyType;

// The hub's Store page: eight tabs, and the section of one of them, which is filled from the account each time it comes
// into view. Who changes what it shows calls ShowAnew.
class InnerScreenStore : public UIInnerScreen {
public:
    static inline Ref<InnerScreenStore> instance;
    eStoreTabType selectedTab = eStoreTabType::COUNT;

    void SelectTab(eStoreTabType tabType, bool instant, bool fromChestUnlock);
    bool IsSwitchingSections() const { return bool(_scrollCR); }
    void ScrollToCurrency(eCurrencyType currencyType);
    void CenterToOffer(const Ptr<IAPOfferDef>& offerDef);   // whatever tab is shown
    void RefreshNewFlags();                                 // of the tabs, and the hub's
    void IgnoreVipSort();                                   // the club's tiles keep their places next time
    void ShowStoreElementBits();
    void StoreExiting();
    void SetBGSize();

    static std::string SelectedTabName();   // for reports of errors
    static bool CanShowSocialSection();
    static bool ShowNewDailyItems();
    static bool ShowNewFreeOportunity();
    static bool ShowVipToCollect();
    static bool HasAnythingNew();

    eMainSelectionType ScreenType() const override { return eMainSelectionType::Store; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void OnDestroyed() override;
    void OnCentered() override;
    void OnLeft() override;
    void OnGainFocus() override { RefreshNewFlags(); }
    void OnBackFromChests(eStoreTabType storeTab) override { SelectTab(storeTab, true, true); }
    void ShowAnew() override;
    void ShowElementBits() override { ShowStoreElementBits(); }
    void Tick(float dt) override;

private:
    struct Tab {
        StoreNavigationButton button;
        Ref<StoreSection> section;
    };

    Tab& TabOf(eStoreTabType type) { return tabs[size_t(type)]; }
    CmpIAPFeaturedGroup& FeaturedGroup();
    void ArrangeTabs();   // some come and go
    void UpdateNewFlags(eStoreTabType tabType);
    Routine ScrollSections(Ref<Transform> slideOutT, Ref<Transform> slideInT, bool scrollLeft);

    Ref<Grid> storeTabs_Grid;
    Ref<Transform> Sections_Transform;
    std::array<Tab, size_t(eStoreTabType::COUNT)> tabs;
    RoutineHandle _scrollCR;
};
