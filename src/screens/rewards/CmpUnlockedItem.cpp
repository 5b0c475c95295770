/*
 * Presents one reward as a large card and later shrinks it to its docked form. SetContent ends
 * what an earlier use left running and lays out the card; Reveal then brings it up with sound,
 * flash and counting. Dock shrinks it and Settle gives the closing bulge. The scale changes share
 * one coroutine handle, while the glow and the backing are attached effects that EndEffects
 * removes.
 */
#include "screens/rewards/CmpUnlockedItem.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/LetterTween.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/CmpUnitProgressBar.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(CmpUnlockedItem, KivCmp, Frame_Sprite, TeamFighterSprite_Sprite, ShineStar_Sprite,
          rarityBorder_Sprite, nameLabel_Label, rarityLabel_Label, amountLabel_Label, nameLabel_LetterTween,
          BottomContainer_Widget, NewContainer_Transform, ProgressContainer_Transform,
          AmountContainer_Transform)

constexpr int PICTURE_SIZE = 96, BAR_DEPTH = 6;
// Each pair holds the heights for the large and the docked card, between which ShowDocked blends.
constexpr float PICTURE_Y = 2, DOCKED_PICTURE_Y = 8, AMOUNT_Y = -54, DOCKED_AMOUNT_Y = -66;
constexpr float DOCKED_AMOUNT_SCALE = 1.25f;

Ref<CmpUnlockedItem> CmpUnlockedItem::Spawn(const Ref<Transform>& parent) {
    const auto item = ObjFromPrefab<CmpUnlockedItem>(parent);
    Reset(item->transform);
    item->SetDepthOffset(0);
    return item;
}

// Has to happen before SetDepthOffset and EndEffects, which use the bar without a test.
void CmpUnlockedItem::OnFirstSpawn() { progressBar = CmpUnitProgressBar::Spawn(ProgressContainer_Transform); }

void CmpUnlockedItem::SetDepthOffset(int offset) {
    KivCmp::SetDepthOffset(offset);
    progressBar->SetDepthOffset(offset + BAR_DEPTH);
}

// The reward must not be none. Stopping the old effects comes first, or a count still running
// would write over the new amount.
void CmpUnlockedItem::SetContent(const Ptr<RewardInst>& reward, int sortOrder) {
    EndEffects();
    rewardInst = reward;
    backingSortOrder = sortOrder;
    const RewardLook look = RewardLook::Of(*reward);
    const bool isWildcard = reward->rewardType == eRewardType::WildCardOfRarity;
    const bool hasRarity = reward->CanShowReveal() && look.rarity != eRarityType::Null;
    rarity = look.rarity;
    Frame_Sprite->SetSprite(CardFrameSprite(rarity));
    look.ShowOn(TeamFighterSprite_Sprite, PICTURE_SIZE);
    nameLabel_Label->SetText(look.name);
    nameLabel_LetterTween->SetEnabled(false);
    rarityLabel_Label->SetText(hasRarity ? look.rarityName : "");
    // Lighter, for it stands on a ground of its own colour.
    rarityLabel_Label->SetColor(Lerp(look.rarityColor, Color::WHITE, 0.6f));
    amountLabel_Label->SetText(look.amountText);
    // A card that was docked before goes back to its large layout.
    ShowDocked(0);
    SetActiveTo(ShineStar_Sprite, rarity == eRarityType::Legendary);
    // AddGlow asks whether this border is on, so wildcards get no glow either.
    SetActiveTo(rarityBorder_Sprite, rarity > eRarityType::Common && !isWildcard);
    rarityBorder_Sprite->SetColor(look.rarityColor);
    SetActiveTo(NewContainer_Transform, false);
    SetActiveTo(ProgressContainer_Transform, false);
    // If the definition isn't found, the bar simply stays hidden.
    if (const auto card = IsCard() ? KivDefinition::LookupDefinition<CardDef>(reward->defId) : nullptr)
        ShowCardProgress(*card);
}

bool CmpUnlockedItem::IsCard() const { return rewardInst->rewardType == eRewardType::Card; }

// In a scripted battle the bar's content is built with no new copies, whatever the reward holds.
void CmpUnlockedItem::ShowCardProgress(const CardDef& card) {
    auto count =
        CmpUnitProgressBar::ContentFor(card, TutorialManager::InScriptedBattle() ? 0 : rewardInst->amount);
    // Wildcards of the same rarity count as progress: 12 old copies and 3 wildcards give 15.
    count.progress = rewardInst->oldAmount + PlayerManager::GetWildcardCount(card.rarity);
    // A card not yet owned starts from nothing, without the wildcards, and adds the full amount: 5
    // copies give 0 and 5. This also replaces the 0 of a scripted battle.
    if (!PlayerManager::IsCardOwned(card.id)) {
        count.progress = 0;
        count.addedProgress = rewardInst->amount;
    }
    // With all levels reached there is nothing to fill. Reveal looks at this container before it
    // fills the bar.
    SetActiveTo(ProgressContainer_Transform, !count.maxed);
    progressBar->SetContent(count);
}

// Needs SetContent first, for the sound, the count and the bar depend on the reward and its
// rarity.
void CmpUnlockedItem::Reveal(const ChestPipArgs& args, Vec2 point, float countTime, bool isNew) {
    PlayPipSound();
    Show();
    SetXY(transform, point + args.endOffset);
    CountUpFinalRewards(countTime);
    // SetContent has switched the letter tween off, so other names stand still.
    if (IsCard() && rarity == eRarityType::Heroic) {
        nameLabel_LetterTween->PlayForward();
        nameLabel_LetterTween->ResetToBeginning();
    }
    if (IsActive(ProgressContainer_Transform))
        progressBar->FillEffect(countTime, int(eSoundFXType::CardLevelupAvailable));
    FlashAll(transform, args.itemShowHighlight);
    Resize(KivCR::Bulge(transform, args.itemStartScale, args.itemBulgeToScale, args.itemShowBulgeTime,
                        args.itemShowBulgeCurveOut, args.itemShowBulgeCurveIn));
    SetActiveTo(NewContainer_Transform, isNew);
    KivCR::Pop(NewContainer_Transform, 0.1f, 0.3f);
}

// Currencies are told apart by type before the rarity is looked at. A rarity outside the table
// makes no sound.
void CmpUnlockedItem::PlayPipSound() const {
    using enum eSoundFXType;
    // The rarity is used as the index, so the order has to match the values of eRarityType,
    // beginning at 0.
    constexpr std::array BY_RARITY{CardCommon, CardRare, CardEpic, CardLegendary, CardHeroic};
    if (rewardInst->rewardType == eRewardType::HardCurrency)
        KivAudio::PlaySound(UI_ButtonShards);
    else if (rewardInst->rewardType == eRewardType::SoftCurrency)
        KivAudio::PlaySound(UI_ButtonCoins);
    else if (InBounds(BY_RARITY, int(rarity)))
        KivAudio::PlaySound(BY_RARITY[size_t(rarity)]);
}

void CmpUnlockedItem::CountUpFinalRewards(float countTime) {
    using enum eRewardType;
    // The label pops for any type, also for those that keep their word.
    KivCR::Pop(amountLabel_Label->transform, countTime, 0.5f);
    // The others have a word in place of an amount.
    if (!Contains(std::array{HardCurrency, SoftCurrency, Card, RandomCardOfRarity, WildCardOfRarity},
                  rewardInst->rewardType))
        return;
    // The handle is kept so that EndEffects can stop the count.
    countCR = GAME::CountUp(
        amountLabel_Label, 1, rewardInst->amount,
        {.countTime = countTime, .usePlusMinus = true, .tickSound = int(eSoundFXType::BubbleLevelTick)});
}

// Reveal, Dock and Settle all change the scale through here. The running change is stopped first,
// or two coroutines would set the scale in the same frame.
void CmpUnlockedItem::Resize(Routine change) {
    GAME::StopCR(sizeCR);
    sizeCR = GAME::RunCR(std::move(change));
}

// A start time of 0 or less turns the movement off. Otherwise the card sinks in world space from
// where it is: from y 300 with an amount of 40 to 260. The arguments are taken by reference and
// must outlive the coroutine. EndEffects holds no handle to it, so whoever runs it has to stop it.
Routine CmpUnlockedItem::SlamDownCR(const ChestPipArgs& args, float seconds) {
    if (args.slamDownStartTime <= 0) co_return;
    co_yield KivCR::MoveIt(transform, transform->Position() - Vec3(0, args.slamDownStartAmount, 0), seconds,
                           eSpace::World, args.slamDownStartCurve);
}

// Scale and layout change side by side over the same seconds. The scale starts from
// itemStartScale, not from what the card has at that moment.
void CmpUnlockedItem::Dock(const ChestPipArgs& args, float seconds) {
    Resize(KivCR::Scale(transform, args.itemStartScale, Vec3(1), seconds, KivUI::curves().transIn));
    const auto show = [self = Ref(this)](float share) {
        // The item may be gone while the counter still runs.
        if (self) self->ShowDocked(share);
    };
    dockCR = GAME::RunCR(KivCR::FloatCounter(show, 0, 1, seconds));
    if (backingEffect) backingEffect->Destroy();
}

// From the large card to the small one, where the amount takes the room of bar and names.
void CmpUnlockedItem::ShowDocked(float share) {
    // Halfway, at 0.5, the bottom is half transparent, the picture is at 5, and the amount is at
    // -60 with a scale of 1.125.
    BottomContainer_Widget->SetAlpha(1 - share);
    SetLocalY(TeamFighterSprite_Sprite->transform, Lerp(PICTURE_Y, DOCKED_PICTURE_Y, share));
    SetLocalY(AmountContainer_Transform, Lerp(AMOUNT_Y, DOCKED_AMOUNT_Y, share));
    SetScale(AmountContainer_Transform, Lerp(1.0f, DOCKED_AMOUNT_SCALE, share));
}

// The bulge starts from scale 1, which is where Dock ends.
void CmpUnlockedItem::Settle(const ChestPipArgs& args) {
    Resize(KivCR::Bulge(transform, Vec3(1), args.itemBulgeToFinishedScale, args.itemShowBulgeTime,
                        args.itemShowBulgeCurveOut, args.itemShowBulgeCurveIn));
    FlashAll(transform, args.itemFinalShowHighlight);
}

// It moves with the item, and `kept` is none again when it has ended: effects are pooled.
static void Attach(Ref<CmpParticleEffect>& kept, const ParticleEffectArgs& args, const Ref<Transform>& item,
                   CmpParticleEffect::Options options) {
    // The effect stays until it is destroyed, which Dock does for the backing and EndEffects for
    // both.
    options.infiniteLife = true;
    // `kept` is a member of the item and is captured by reference, so it may be written only while
    // the item exists.
    options.onDeath = [&kept, item] {
        if (item) kept = {};
    };
    kept = CmpParticleEffect::Spawn(args, Vec2(item->Position()), std::move(options));
    // No effect may have been spawned; the item then goes without.
    if (!kept) return;
    SetParentAndReset(kept->transform, item);
    kept->transform->SetLocalPosition({args.spawnOffset, 0});
}

// Only for cards from Epic upwards that have a border. What lies above Legendary gets the sparkles
// of heroes.
void CmpUnlockedItem::AddGlow(std::function<bool()> isVisible) {
    if (rarity < eRarityType::Epic || !IsActive(rarityBorder_Sprite)) return;
    const GameDef& look = GameDefinition();
    Attach(glowEffect,
           rarity == eRarityType::Epic        ? look.epicChestSparkles
           : rarity == eRarityType::Legendary ? look.legChestSparkles
                                              : look.heroChestSparkles,
           transform, {.isVisible = std::move(isVisible)});
}

void CmpUnlockedItem::TurnOnBacking() {
    const GameDef& look = GameDefinition();
    const auto* args = rewardInst->rewardType == eRewardType::WildCardOfRarity ? &look.wildCardBacking
                                                                               : look.GetCardBacking(rarity);
    // Some rarities may have no backing. One that is already there is kept, so that repeated calls
    // don't stack them.
    if (args && !backingEffect) Attach(backingEffect, *args, transform, {.sortingOrder = backingSortOrder});
}

// Destroying an effect empties its reference through onDeath, so the next use of the item can
// attach new ones.
void CmpUnlockedItem::EndEffects() {
    GAME::StopCR(countCR);
    GAME::StopCR(sizeCR);
    GAME::StopCR(dockCR);
    progressBar->StopFilling();
    if (glowEffect) glowEffect->Destroy();
    if (backingEffect) backingEffect->Destroy();
}

void CmpUnlockedItem::Destroy() {
    EndEffects();
    KivCmp::Destroy();
}
