/*
 * Stages the reveal of one reward: a pip flies to the item's place, effects go off, the item slams
 * down and the line to continue fades in. SetContent stores the content and resets the stage, so
 * it has to come before TransInCR, which starts RevealCR. RevealCR runs through its steps in order
 * and sets `finished` at its end; until then Tick ignores taps. Cleanup destroys the item that
 * RevealCR spawned.
 */
#include "screens/rewards/PopupItemReveal.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/ColorExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/RendererExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "screens/rewards/CmpUnlockedItem.hpp"
#include "screens/rewards/RevealSteps.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(ItemRevealContent, void, rewardInst, pipSpawnPoint, isNew, showCardReveal)
KV_RECORD(PopupItemReveal, PopupWindow, ContinueLabel_Label, itemPosition_Transform, pipSpawnPoint_Transform,
          Rays_TextureWidget)

constexpr float RAYS_ALPHA = 0.55f;

void PopupItemReveal::SetContent(const UIContent& c) {
    currentContent = c.As<ItemRevealContent>();
    finished = false;
    ContinueLabel_Label->SetAlpha(0);
    Rays_TextureWidget->SetAlpha(0);
}

Routine PopupItemReveal::TransInCR() {
    // RevealCR is a routine of its own, so it plays alongside the window's transition instead of
    // waiting for it.
    if (currentContent && currentContent->rewardInst) StartRoutine(RevealCR());
    return PopupWindow::TransInCR();
}

Routine PopupItemReveal::RevealCR() {
    const GameDef& look = GameDefinition();
    // A copy, because this routine pauses several times and SetContent may replace currentContent
    // in the meantime.
    const ItemRevealContent content = *currentContent;
    cmp = CmpUnlockedItem::Spawn(itemPosition_Transform);
    cmp->SetContent(content.rewardInst, Panel::OrderAround(*transform).order);
    cmp->Hide();
    // FlyRewardPipCR takes a transform as its start, so the given point is first put into one.
    SetXY(pipSpawnPoint_Transform, content.pipSpawnPoint);

    const eRarityType rarity = cmp->rarity;
    const bool isLegendary = rarity == eRarityType::Legendary;
    const ChestPipArgs* args = isLegendary ? &look.chestPipLegArgs : &look.chestPipArgs;
    if (isLegendary)
        KivAudio::TransitionToLowPass();
    else
        GAME::MedCamShake();
    if (const auto* poof = look.GetRarityChestPoof(rarity))
        CmpParticleEffect::Spawn(*poof, content.pipSpawnPoint);
    co_yield FlyRewardPipCR(args, rarity, pipSpawnPoint_Transform, true, itemPosition_Transform);

    const Vec2 place(itemPosition_Transform->Position());
    const bool isWildcard = content.rewardInst->rewardType == eRewardType::WildCardOfRarity;
    // The wildcard test comes first, so a Heroic wildcard still gets the wildcard explosion, while
    // other Heroic rewards get no hit here.
    const auto* hit = isWildcard                      ? &look.wildCardHitExplosion
                      : rarity == eRarityType::Heroic ? nullptr
                                                      : look.GetRarityCardHit(rarity);
    if (hit) CmpParticleEffect::Spawn(*hit, place);
    // Legendary and Heroic cards charge up in any case, lower ones only with showCardReveal.
    // ChargeCardCR returns at once for a rarity that has no charge effect.
    if (cmp->IsCard() && (rarity >= eRarityType::Legendary || content.showCardReveal))
        co_yield ChargeCardCR(rarity, place);

    cmp->Reveal(*args, place, look.rewardCountUpTime, content.isNew);
    // The colour is set with alpha 0 so that the rays don't flash up before their fade begins.
    Rays_TextureWidget->SetColor(SetAlpha(RewardLook::Of(*content.rewardInst).rarityColor, 0));
    StartRoutine(FadeInCR(Rays_TextureWidget, RAYS_ALPHA));
    co_yield cmp->SlamDownCR(*args, args->slamDownStartTime);
    cmp->TurnOnBacking();
    ContinueLabel_Label->SetText(KivLoc::GetTextPT("ui_tap_to_continue"));
    co_yield FadeInCR(ContinueLabel_Label);
    finished = true;
}

void PopupItemReveal::Tick(float dt) {
    PopupWindow::Tick(dt);
    if (finished && IsOpen() && App::input->SystemClicked()) Close();
}

Routine PopupItemReveal::TransOutCR() {
    KivAudio::PlaySound(eSoundFXType::UI_ButtonClose);
    KivAudio::TransitionToMain();
    return PopupWindow::TransOutCR();
}

void PopupItemReveal::Cleanup() {
    KivAudio::TransitionToMain();   // also when it was taken away without closing
    // The exchange empties `cmp` before the item is destroyed, so a second Cleanup, or one without
    // a reveal, does nothing here.
    if (const auto item = std::exchange(cmp, {})) item->Destroy();
}
