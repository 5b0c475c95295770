/*
 * Shows a card of a deck, darkened when it is in use or locked, with an optional arrow, level and
 * tooltip. SetContent stores the card's id and draws everything from the looked-up definition; a
 * tap looks the same id up again and opens the details. The flashes and the transfer animation
 * work on what SetContent has set up, so they come after it.
 */
#include "screens/cards/CmpUnitPortrait.hpp"
#include "account/PlayerManager.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/AnimatorExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/cards/ShowCard.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpUnitPortrait, KivCmp, Card_CardPicture, Card_KivButton, LockedLabel_KivLabel, LevelValue_Label,
          LevelBG_Transform, IconBorder_Transform, IconSprite_Sprite, Arrow_Animator)

constexpr int TRANSFER_ICON_SIZE = 56;

Ref<CmpUnitPortrait> CmpUnitPortrait::Spawn(const Ref<Transform>& parent) {
    const auto portrait = ObjFromPrefab<CmpUnitPortrait>(parent);
    Reset(portrait->transform);
    return portrait;
}

void CmpUnitPortrait::OnFirstSpawn() {
    Card_KivButton->clickCallback = [this] {
        // Looked up at the time of the tap, so this callback, set once, follows each later
        // SetContent. An unknown id ends here without a sound.
        const auto card = KivDefinition::LookupDefinition<CardDef>(cardDefId);
        if (!card) return;
        KivAudio::PlaySound(eSoundFXType::UI_SheathOnly);
        ShowCardDetails(card);
    };
}

void CmpUnitPortrait::SetContent(int cardId, Options options) {
    cardDefId = cardId;
    const auto card = KivDefinition::LookupDefinition<CardDef>(cardId);
    equipped = card && options.equipped;
    // An unknown card is never dark. An unowned one is dark only if darkenIfUnowned is set, an
    // equipped one in any case.
    const bool isDark = equipped || (card && options.darkenIfUnowned && !PlayerManager::IsCardOwned(cardId));
    const Ref<Sprite>& picture = Card_CardPicture->picture;
    Card_CardPicture->Show(card);
    picture->SetColor(isDark ? Colors::DISABLED_COLOR : Colors::NORMAL_COLOR);
    // The transfer icon borrows the atlas and sprite name of the picture, so Show has to run
    // before this.
    ShowFitted(IconSprite_Sprite, picture->GetAtlas(), picture->SpriteName(), TRANSFER_ICON_SIZE);
    SetActiveTo(LockedLabel_KivLabel, isDark);
    // In use wins over locked when both apply.
    LockedLabel_KivLabel->SetToken(equipped ? "ui_in_use" : "ui_common_card_locked");
    SetActiveTo(Arrow_Animator, false);   // it begins anew
    SetActiveTo(Arrow_Animator, card && options.useTransferArrow && !isDark);
    SetActiveTo(IconBorder_Transform, false);
    SetActiveTo(LevelBG_Transform, card && options.level > 0);
    LevelValue_Label->SetText(App::GetLevelText(options.level));
    if (options.tooltip) App::SetCardTooltip(card, Card_KivButton, picture, true, true);
}

void CmpUnitPortrait::Flash() {
    RoutineHost::DelayedFunction(
        [self = Ref(this)] {
            // This runs 0.01 s after the call, when the portrait may be gone, hence the check.
            if (self) FlashAll(self->Arrow_Animator->transform, GameDefinition().fullFlashLongHighlight);
        },
        0.01f);
}

void CmpUnitPortrait::FlashAndPop() {
    FlashAll(transform, GameDefinition().fullFlashLongHighlight);
    KivCR::Pop(transform, 0.2f, 0.3f);
}

Routine CmpUnitPortrait::PlayTransferAnimationCR() {
    SetActiveTo(IconBorder_Transform, true);
    Arrow_Animator->Play("TransferAnim");
    // The animation is played under one name and its length is looked up under another; replacing
    // it means keeping the two in step.
    co_yield Seconds{GetAnimationTime(Arrow_Animator, "CopyDeckTransferAnimation")};
    // The portrait may have been destroyed during the wait.
    if (IconBorder_Transform) SetActiveTo(IconBorder_Transform, false);
}
