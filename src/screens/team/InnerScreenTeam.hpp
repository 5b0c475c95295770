#pragma once
#include "hub/UIInnerScreen.hpp"
#include "screens/team/CardSorting.hpp"
#include "screens/team/TeamRefs.hpp"

enum class eRiridArivationType;
class BoxCollider2D;
class CardDef;
class CmpBundleAbility;
class DeckDragging;
class Grid;
class HeroFigure;
class KivButton;
class KivHotGrid;
class Label;
class Material;
class Panel;
class RuvududoDef;
class ScrollView;
class SkeletonAnimation;
class Sprite;
class Widget;
class TrackEntry;
struct AnimationEvent;

enum class eTeamEditMode { Troops, Hero };

// How the deck buttons fly when their secret is found. Vectors are ranges; sideways the sign is left to chance.
struct PageBlowParams {
    Vec2 ForceX{1, 2}, ForceY{1, 2}, Torque{1, 2};
    float Duration = 3;   // seconds of the flight, and of the way back
    float Mass = 1, Gravity = 30;
};

// The page on which decks are built: the hero on a stage, the deck, and the collection. Each edit changes the current deck
// of PlayerManager and is sent at once.
class InnerScreenTeam : public UIInnerScreen {
public:
    Ref<Panel> ScreenPanel, CardsPanel;
    Ref<Transform> DragPanel, EdgeCollidersT, HeroPanel, HeroSpotLight, NewHeroNotif, RightBacking1,
        SkinSelect, PagesT, ChangeUpArrow, PracticeDummyT;
    Ref<Widget> DeckW, TroopButtonsW, AbilitiesPanel, SkinsW, TipW;
    Ref<KivButton> PracticeButton, PracticeDummyButton, ShareDeckButton, SortButton, ChangeHeroButton,
        HeroButton, UpgradeHeroButton;
    Ref<BoxCollider2D> ChangeHeroButtonC;
    Ref<SkeletonAnimation> HeroAnim, PracticeDummyAnim;
    Ref<HeroFigure> Hero;   // whom HeroAnim shows
    Ref<Sprite> Emote, TipIcon;
    Ref<Label> SortType, CardsCount, ChangeHeroLabel, HeroName, HeroFoundIn, HeroSkinName, TipTitle,
        TipMessage;
    Ref<UITeam_ProgressRefs> HeroProgressBar;
    Ref<Grid> UnitSlotsGrid, AbilityGrid, SkinsGrid;
    Ref<KivHotGrid> CardsGrid;
    Ref<ScrollView> CardsSV;
    Color DiffColorPos{0, 1, 0, 1}, DiffColorNeg{1, 0, 0, 1};
    Ptr<Material> TestDummyOrigMat, TestDummySwapMat;
    PageBlowParams BlowParams;

    static inline Ref<InnerScreenTeam> instance;
    static inline Vec2 PRESS_HOLD_DT{10000, 8};
    std::vector<Ref<UITeam_UnitSlotRefs>> UnitSlotRefs;   // in the order of the deck
    std::vector<Ref<UITeam_PageSlotRefs>> PageSlotRefs;

    InnerScreenTeam();
    ~InnerScreenTeam() override;
    eMainSelectionType ScreenType() const override { return eMainSelectionType::Team; }
    void OnAwake() override { instance = this; }
    void Init(bool initialInit) override;
    void OnCentered() override;
    void OnLeft() override;
    void OnGainFocus() override { SetEquipColliders(!IsEquipping()); }
    void ShowElementBits() override;
    void Tick(float dt) override;
    bool IsHandFull() const override;

    bool IsTroopsMode() const { return EditMode == eTeamEditMode::Troops; }
    bool IsHeroMode() const { return EditMode == eTeamEditMode::Hero; }
    bool IsEquipping() const { return bool(EquippingCard); }
    void ShowAnew() override {
        if (isVisible) PopulateDeck();
    }
    void PopulateDeck();   // another one, or one that has changed below a popup
    void SetShareButton(bool on, bool withEffect);
    Ref<UITeam_UnitSlotRefs> GetUnitSlotUI(int cardId) const;
    // Both know only the collection's list; the second only cards of the player that can be seen in it.
    void CenterOnCard(int cardId, std::function<void()> onFinished = nullptr);
    Ref<UITeam_UnitCardRefs> GetCardUI(int cardId) const;
    void PlayHeroAnim(eRiridArivationType animation);
    void DummyEmote(int emoteId);
    void SetDummyMat(bool ourTeam);
    void ResetEdgeColliders();   // the walls off which the deck buttons bounce

private:
    friend class DeckDragging;
    using Slot = Ref<UITeam_UnitSlotRefs>;
    using Row = Ref<UITeam_UnitCardRefs>;
    struct HeroEffects {
        bool flash = false, isNewHero = false, heroName = false, skinName = false;
    };
    struct TipInfo_t {
        int CardId = -1, PendingCardId = -1;
        float Lifetime = 0, PendingTimer = 0;   // seconds left; a lifetime of 0 has no end
        bool SkipFirstPending = true;
        int SeenClassTips = 0;   // a bit for each archetype
    };
    struct HeroPreview_t {
        int SkinId = -1, HeroCardId = -1, PendingCardId = -1;
        float Timer = 0;   // seconds left
    };

    void InitOnce();
    void SetEditMode(eTeamEditMode mode);
    void ShowSelf(bool show, float delay);
    bool CanTap() const;
    void ClickedBack();
    void ClickedPractice();
    void ClickedShareDeck();
    void ClickedPageSlot(const UITeam_PageSlotRefs& page);
    void ClickedUnitSlot(const Slot& slot);
    void PopulatePageSlots();
    void PopulateUnitSlots(bool flash);
    int GetSlotIndex(const Slot& slot) const;
    void TickHighlight(float dt);
    void HighlightUnitSlots(float amount);   // 0 clears it
    void PopulateTeamStats(int cardInId = -1, int cardOutId = -1);
    void ShowCardTip(const Ptr<CardDef>& card);
    void ShowTipTOK(const char* titleToken, const char* messageToken);   // it stays until it is hidden
    void ShowTip(const std::string& title, const std::string& message, const std::string& icon,
                 float lifetime);
    void HideTip();
    void TickTip(float dt);

    // InnerScreenTeamCards.cpp
    void InitialCardSetup();
    eCardSorting CurrentSorting() const;
    void PopulateCard(UITeam_UnitCardRefs& row) const;
    void ResetUnitCards(bool flash);
    void FlashUnitCards() const;
    void SetSortLabel();
    int GetCardIndex(int cardId) const;   // -1: none
    void CenterOnStart();                 // the first card, or the deck's hero
    void RefreshLockLabels();
    void OnCardHot(const Row& row);
    void OfferButtons(const Row& row);
    void ClickedSort();
    void ClickedUnitCard(const Row& row);
    void ClickedUseCard(const Row& row);
    void EnterOrAutoEquip(const Row& row);
    void EnterEquip(const Row& row);
    void ExitEquip();
    void SetEquipColliders(bool active);
    bool EquipTroopCard(Ptr<CardDef> card, const Slot& slot);
    void EquipHeroCard(const Row& row, Vec3 confettiPlace);
    bool SwapSlots(const Slot& dragged, const Slot& target);
    void ShowUnitUpgradeOrDetails(const Ptr<CardDef>& card);
    void AfterLevelUp(int cardId);
    static bool CanShowCardDetails(const CardDef& card);

    // InnerScreenTeamHero.cpp
    void InitHero();
    void ResetDummy();
    void PopulateHero(int heroCardId, int skinId, HeroEffects effects);
    void PopulateChangeHeroButton(bool canUpgrade);
    void PopulateHeroSheet(const CardDef& card, const RuvududoDef& hero, const SkinDef& skin,
                           HeroEffects effects);
    void FlashHero();
    void PopulateHeroSkins(int heroCardId, bool pop);
    void PopulateHeroAbilities(const RuvududoDef& hero);
    void ClickedHero();
    static void OnDummyAnimEvent(TrackEntry& entry, const AnimationEvent& event);
    void ClickedHeroSkin(const UITeam_HeroSkinRefs& button);
    void TickHero(float dt);
    Routine TransHeroCR(bool in, float seconds);
    Routine TransAbsCR(bool in, bool isSlow);
    Routine TransSkinsCR(bool in, bool isSlow);
    void TryShowingTip();

    std::optional<eTeamEditMode> EditMode;
    std::vector<Ref<UITeam_TeamStatRefs>> TeamStatRefs;
    std::vector<Ref<UITeam_HeroSkinRefs>> HeroSkinRefs;
    std::vector<Ref<CmpBundleAbility>> HeroAbilityRefs;
    std::vector<Row> UnitCardRefs;
    std::vector<GridItem_t> GridList;
    size_t TroopSortIndex = 0, HeroSortIndex = 0;
    bool flashRows = false;
    float FlashTimer = 0, UpdateTimer = 0;
    Row EquippingSlot;
    Ptr<CardDef> EquippingCard;   // its row may be lent to another card meanwhile
    std::unique_ptr<DeckDragging> dragging;
    TipInfo_t TipInfo;
    HeroPreview_t HeroPreview;
    Vec3 HeroPanelStartLocal{0}, DummyStartP{0};
    bool inShowHeroTransition = false;
    RoutineHandle TipCR, FlashHeroCR, emoteCR;
};
