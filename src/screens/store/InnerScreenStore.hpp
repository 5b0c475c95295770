#pragma once
#include "engine/core/Routine.hpp"
#include "hub/UIInnerScreen.hpp"
#include <array>

class Grid;
class KivButton;
class Sprite;
class StoreSection;
enum class eCurrencyType;

// The hub's Store page: eight tabs, and the section of one of them. A section is built when it is shown.
class InnerScreenStore : public UIInnerScreen {
public:
    static inline Ref<InnerScreenStore> instance;
    eStoreTabType selectedTab = eStoreTabType::COUNT;

    void RebuildSections(bool autoSelectTab);
    void SelectTab(eStoreTabType tabType, bool instant, bool fromChestUnlock);
    bool IsSwitchingSections() const { return bool(_scrollCR); }
    void ScrollToCurrency(eCurrencyType currencyType);
    void RefreshNewFlags();   // of the tabs, and the hub's

    static std::string SelectedTabName();   // for reports of errors
    static bool CanShowSocialSection();
    static bool ShowNewDailyItems();
    static bool ShowNewFreeOportunity();
    static bool ShowVipToCollect();
    static bool HasAnythingNew();

    eMainSelectionType ScreenType() const override { return eMainSelectionType::Store; }
    void OnAwake() override;
    void Init(bool initialInit) override;
    void OnCentered() override;
    void OnLeft() override;
    void OnGainFocus() override;
    void OnBackFromChests(eStoreTabType storeTab) override { SelectTab(storeTab, true, true); }
    void OnLanguageChanged() override { RebuildSections(false); }
    void ShowElementBits() override;
    void Tick(float dt) override;

private:
    struct StoreNavigationButton {
        Ref<Transform> place, newMark;
        Ref<KivButton> button;
        Ref<Sprite> sprite;
        Ref<StoreSection> section;
        RoutineHandle movement;

        void Select(bool select);
    };

    StoreNavigationButton& TabOf(eStoreTabType type) { return storeNavigationButtons[size_t(type)]; }
    void UpdateNewFlags(eStoreTabType tabType);
    Routine ScrollSections(Ref<Transform> slideOutT, Ref<Transform> slideInT, bool scrollLeft);

    Ref<Grid> storeTabs_Grid;
    Ref<Transform> Sections_Transform;
    std::array<StoreNavigationButton, size_t(eStoreTabType::COUNT)> storeNavigationButtons;
    RoutineHandle _scrollCR;
    float laidOutWidth = 0;   // of the screen
};
