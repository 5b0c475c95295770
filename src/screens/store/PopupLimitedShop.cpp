/*
 * Presents a limited shop in place of the hub, with pooled tiles, a countdown and purchases for
 * money or virtual currency. SetContent must come before Init, which makes the tiles; TransInCR
 * then hides the hub and brings them in, TransOutCR reverses that, and Cleanup returns the tiles
 * to the pool. A tap on a buy button goes through ClickedLimitedBuy to the fitting payment, and
 * both kinds end in OnLimitedPurchaseSuccess. These purchase functions stand outside the class and
 * carry copies of what they need, so they do not depend on the popup still being open.
 */
#include "screens/store/PopupLimitedShop.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/records/StoreServiceRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivLogger.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/rewards/HandOver.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/store/CmpLimitedItem.hpp"
#include "screens/store/StoreRequest.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(PopupLimitedShop, UIBase, CloseButton_KivButton, Dim_KivButton, Dim_Sprite, ContainerTop_Widget,
          ContainerBottom_Widget, Shelf_Transform, Stars_Transform, TimeLeftLabel_Label)

// Seconds of one way, in or out.
struct Timing {
    float stars, bands, betweenItems;
};
// A tile takes 0.15 + 0.25 = 0.4 seconds to come in, and the next starts after 0.15, so neighbours
// overlap. Going out, it is 0.25 against 0.075.
constexpr Timing WAY_IN{0.666f, 0.3f, 0.15f}, WAY_OUT{0.4f, 0.15f, 0.075f};
constexpr float BANDS_DELAY = 0.1f, STAR_DELAY = 0.1f, STAR_HIDE_DELAY = 0.25f;
// HUB_DELAY must stay below DIM_OUT_SECONDS, because TransOutCR ends by waiting for the
// difference, 0.35 seconds.
constexpr float DIM_OUT_SECONDS = 0.6f, HUB_DELAY = 0.25f;
constexpr float ITEM_BULGE = 1.15f, ITEM_TILT = 15;   // a scale, and degrees

// Goes from skin to card to hero to film. Ids may lead nowhere and a hero may have no film; either
// way nothing is played.
static void PresentSkin(int skinId) {
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(skinId);
    const auto card = skin ? KivDefinition::LookupDefinition<CardDef>(skin->heroCardId) : nullptr;
    const auto hero = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    if (const auto film = hero ? hero->IntroCinematic() : nullptr)
        GAME::RunCR(Rewards::PlayCinCR(film, skin->Name(), skin->SkelSkinName(),
                                       GameDefinition().GetRarityColor(skin->rarity)));
}

// What is being bought. Its tile may be back in the pool when the answer comes.
struct LimitedPurchase {
    Ptr<LimitedShopItemInst> item;
    Ref<Transform> tile;
};

static void OnLimitedPurchaseSuccess(const LimitedPurchase& purchase, const Ptr<RewardData>& bought) {
    const auto skin = bought->GetRewardOfType(eRewardType::Skin);
    // A skin flies without a bubble, because PresentSkin follows with the hero's film if there is
    // one.
    HandOverRewards(bought, {.from = purchase.tile,
                             .reveal = false,
                             .flight = {.spawnBubble = !skin},
                             .storeTab = eStoreTabType::Daily});
    if (skin) PresentSkin(skin->defId);
}

static void PayWithMoney(const LimitedPurchase& purchase) {
    const auto take = [purchase](const std::vector<Ptr<RewardData>>& rewards) {
        if (!rewards.empty()) OnLimitedPurchaseSuccess(purchase, rewards.front());
    };
    // Takes the id alone, as that is all the message needs.
    const auto report = [id = purchase.item->itemId] {
        KivLogger::LogError("[LimitedShop] Failed to make purchase. Item DefId{0}", id);
    };
    KivIAPPlatform::PurchaseProduct(purchase.item->ItemDef()->packageIdentifier,
                                    {.onSuccess = take, .onFailed = report});
}

// Real money goes through the platform's store, None buys nothing, and any other currency is
// settled by a request that names the shop and the item.
static void PerformLimitedPurchase(const LimitedPurchase& purchase) {
    const eCurrencyType currency = purchase.item->ItemDef()->currency;
    if (currency == eCurrencyType::RealCurrency) return PayWithMoney(purchase);
    if (currency == eCurrencyType::None) return;
    AskStore(std::bind_front(PlayerDataMediator::PurchaseLimitedShopItemForVirtualCurrency,
                             purchase.item->shopId, purchase.item->itemId),
             [purchase](const PurchaseLimitedShopItemResponse& answer) {
                 // An answer without a reward hands over nothing.
                 if (answer.reward) OnLimitedPurchaseSuccess(purchase, answer.reward);
             });
}

static void ClickedLimitedBuy(const LimitedPurchase& purchase) {
    const auto def = purchase.item->ItemDef();
    // The purchase is passed as a callback, so it begins when SpendCurrency calls it, not on the
    // tap itself.
    GAME::SpendCurrency(def->currency, int(def->cost), [purchase] { PerformLimitedPurchase(purchase); });
}

static Routine RotItemInCR(Ref<Transform> item, float rotTime) {
    const auto turn = [item](float degrees) {
        // The tile may be gone before the turn ends.
        if (item) SetLocalEulerZ(item, degrees);
    };
    return KivCR::FloatCounter(turn, ITEM_TILT, 0, rotTime);
}

// Scales in two steps with an overshoot: 0.15 to 1.15 to 1 on the way in, 1 to 1.15 to 0.1 on the
// way out.
static Routine TransItemCR(bool in, Ref<Transform> item) {
    const KivUICurves& curves = KivUI::curves();
    if (in) {
        SetActiveTo(item, true);
        GAME::RunCR(RotItemInCR(item, 0.15f));
        FlashAll(item);
    }
    co_yield KivCR::Scale(item, Vec3(in ? 0.15f : 1), Vec3(ITEM_BULGE), in ? 0.15f : 0.1f, curves.bulgeIn);
    co_yield KivCR::Scale(item, Vec3(ITEM_BULGE), Vec3(in ? 1 : 0.1f), in ? 0.25f : 0.15f, curves.fastToSlow,
                          !in);
}

void PopupLimitedShop::OnCreated() {
    // The resting places are read once, before anything moves. Read later, they could be the
    // places TransTopBottomCR had moved the bands to.
    ContainerTopStartP = ContainerTop_Widget->transform->LocalPosition();
    ContainerBottomStartP = ContainerBottom_Widget->transform->LocalPosition();
    CloseButton_KivButton->clickCallback = Dim_KivButton->clickCallback = [this] { Close(); };
    GAME::UseCloseSound(CloseButton_KivButton);
    StarButtons = Stars_Transform->object->GetComponentsInChildren<KivButton>(true);
    for (const auto& button : StarButtons)
        button->clickCallback = [star = button->transform] {
            Rewards::ClickedStar(star, true, false);
            // Being inactive is what tells TransStarsCR to pass over this star on the way out.
            RoutineHost::DelayedFunction([star] { SetActiveTo(star, false); }, STAR_HIDE_DELAY);
        };
}

void PopupLimitedShop::SetContent(const UIContent& content) { InShopInst = content.As<LimitedShopInst>(); }

void PopupLimitedShop::Init() {
    UIBase::Init();
    if (!InShopInst) return;
    for (const auto& inst : InShopInst->items) AddItem(inst);
    // Makes the first Tick write the countdown at once instead of a second later.
    UpdateTimer = 0;
}

void PopupLimitedShop::Tick(float dt) {
    UIBase::Tick(dt);
    // Counts down by dt and goes on once below zero: from 1, a frame of 0.02 leaves 0.98 and
    // returns. The label is thus written about once a second.
    if (!InShopInst || (UpdateTimer -= dt) >= 0) return;
    UpdateTimer = 1;
    const int seconds = KivApiServer::GetSecondsUntil(InShopInst->endUnixTimestamp);
    // Past the end the label stays at zero, and the popup remains open.
    seconds >= 0 ? TimeLeftLabel_Label->SetTime(seconds) : TimeLeftLabel_Label->SetText("00:00:00");
}

// The checks that leave an item out come before the spawn, so a rejected item leaves no tile
// behind.
void PopupLimitedShop::AddItem(const Ptr<LimitedShopItemInst>& inst) {
    const auto def = inst->ItemDef();
    if (!def || !inst->StoreJunctionInfo())
        return KivLogger::LogError("[LimitedShop] Shop {0} has no item {1}: left out", inst->shopId,
                                   inst->itemId);
    // The reward type picks the prefab: Skin asks for CmpLimitedItem_Skin. A new reward type needs
    // a prefab named to match.
    const std::string type(NameOf(def->reward->rewardType)), name = "CmpLimitedItem_" + type;
    const auto prefab = KivCmp::GetPrefabOfName(name);
    if (!prefab) return KivLogger::LogError("[LimitedShop] No tile shows a {0}: left out", type);

    const auto tile = KivObjectPooling::Spawn(prefab, name, Vec3(0), Quat(1, 0, 0, 0), Shelf_Transform)
                          ->GetComponent<CmpLimitedItem>();
    // A tile from the pool still has the small scale of its last way out. The reset must come
    // before the offset is set, or it would wipe it.
    Reset(tile->transform);
    tile->transform->SetLocalPosition(inst->DisplayOffset());
    tile->Inst = inst;
    tile->Def = def;
    tile->SetItemInfo();
    tile->SetItemCurrency();
    // Clears the callback of the tile's previous use, which would otherwise remain when
    // SetItemState returns false.
    tile->BuyButton_KivButton->clickCallback = nullptr;
    if (tile->SetItemState())
        tile->BuyButton_KivButton->clickCallback = [purchase = LimitedPurchase{inst, tile->transform}] {
            ClickedLimitedBuy(purchase);
        };
    tile->InfoButton_KivButton->clickCallback = [def] { PopupRewardInfo::ShowInfo(*def->reward); };
    Items.push_back(tile);
}

Routine PopupLimitedShop::TransInCR() {
    // Set first, so that Cleanup can bring the hub back if the popup goes without TransOutCR.
    hidesHub = true;
    ScreenMain::instance->AlphaHide();
    // Must come before the bits are set to None, or Restore would bring back an empty overlay.
    overlayBefore.Take();
    GAME::ShowOverlayBits(OverlayElementType::None);
    StartRoutine(FadeInCR(Dim_Sprite, Colors::BG_DIM_ALPHA));
    StartRoutine(TransStarsCR(true, WAY_IN.stars));
    StartRoutine(TransTopBottomCR(true, WAY_IN.bands));
    // Hides the whole shelf first, since the fourth tile, for example, waits 3 * 0.15 = 0.45
    // seconds for its turn.
    for (const auto& item : Items) SetActiveTo(item, false);
    for (const auto& item : Items) {
        StartRoutine(TransItemCR(true, item->transform));
        KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical, {.pitchDelta = 0.35f});
        co_yield Seconds{WAY_IN.betweenItems};
    }
}

Routine PopupLimitedShop::TransOutCR() {
    StartRoutine(TransTopBottomCR(false, WAY_OUT.bands));
    StartRoutine(TransStarsCR(false, WAY_OUT.stars));
    for (const auto& item : Items) {
        StartRoutine(TransItemCR(false, item->transform));
        co_yield Seconds{WAY_OUT.betweenItems};
    }
    // With three tiles the dim starts to fade after 3 * 0.075 = 0.225 seconds, the hub returns at
    // 0.475, and the routine ends at 0.825.
    StartRoutine(FadeOutCR(Dim_Sprite, DIM_OUT_SECONDS));
    co_yield Seconds{HUB_DELAY};
    // Cleared before the hub fades in, so that Cleanup does not cut the fade short by setting full
    // alpha.
    hidesHub = false;
    ScreenMain::instance->AlphaShow();
    overlayBefore.Restore();
    co_yield Seconds{DIM_OUT_SECONDS - HUB_DELAY};
}

void PopupLimitedShop::Cleanup() {
    // A chest takes the screen without the way out.
    if (std::exchange(hidesHub, false) && ScreenMain::instance) ScreenMain::instance->panel->SetAlpha(1);
    // Items is emptied before the tiles are despawned, so calling Cleanup again does nothing more.
    // The test skips tiles that no longer exist.
    for (const auto& item : std::exchange(Items, {}))
        if (item) KivObjectPooling::Despawn(item->object, item->object->name);
}

// Each band moves by its own height, the top one up and the bottom one down: a top band 200 high
// resting at 500 comes in from 700. The top runs as a routine of its own, while the bottom is
// returned for the caller to run; both take the same time.
Routine PopupLimitedShop::TransTopBottomCR(bool in, float moveTime) {
    const auto move = [=](const Ref<Widget>& band, Vec3 rest, float side) {
        const Vec3 away = rest + Vec3(0, side * float(band->Height()), 0);
        return KivCR::Move(band->transform, in ? away : rest, in ? rest : away, moveTime,
                           KivUI::curves().transIn, false, in ? BANDS_DELAY : 0);
    };
    StartRoutine(move(ContainerTop_Widget, ContainerTopStartP, 1));
    return move(ContainerBottom_Widget, ContainerBottomStartP, -1);
}

// On the way out they burst one after the other, all but those that the player has tapped away.
Routine PopupLimitedShop::TransStarsCR(bool in, float fadeTime) {
    bool isFirst = true;
    // Clears the stars first, so that each can appear in its turn, 0.1 seconds apart.
    if (in)
        for (const auto& star : StarButtons) SetActiveTo(star, false);
    for (const auto& star : StarButtons) {
        if (in) SetActiveTo(star, true);
        // Matters on the way out only: a star tapped away is skipped without using up a delay.
        if (!IsActive(star)) continue;
        // The first star to burst gets true, as a tapped one does, and the later ones get false.
        if (!in) Rewards::ClickedStar(star->transform, std::exchange(isFirst, false), false);
        StartRoutine(KivCR::FadeCR(star->widget, in ? 0 : 1, in ? 1 : 0, fadeTime));
        co_yield Seconds{STAR_DELAY};
    }
}
