#include "battle_hud/CmpCardButton.hpp"
#include "battle/Game.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SpellDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(CmpCardButton, KivCmp, Frame_Sprite, Picture_Sprite, Class_Sprite, Missing_Sprite,
          MoveContainer_Transform, Glow_Transform, Mana_Transform, CancelIcon_Transform, ManaLabel_Label,
          CountDownLabel_Label, Frame_KivButton)

constexpr float LIFT = 50;   // units, while its place is chosen
constexpr float FROM_BELOW = -300;
constexpr float MOVE_SECONDS = 0.2f;

Ref<CmpCardButton> CmpCardButton::Spawn(const Ref<Transform>& parent, int slot) {
    const auto button = ObjFromPrefab<CmpCardButton>(parent);
    if (!button) return {};
    button->slot = slot;
    button->shownUse = -1;
    button->isQueued = false;
    button->MoveContainer_Transform->SetLocalScale(Vec3(1));
    button->Frame_KivButton->clickCallback = [self = button] { self->Summon(); };
    return button;
}

void CmpCardButton::ShowCard() {
    shownUse = data.useNumber;
    def = KivDefinition::LookupDefinition<CardDef>(data.cardDefId);
    spell = def && def->IsSpellCard() ? KivDefinition::LookupDefinition<SpellDef>(def->typeDefId) : nullptr;
    SetActiveTo(MoveContainer_Transform, bool(def));
    SetActiveTo(CountDownLabel_Label, false);
    SetActiveTo(Mana_Transform, true);
    if (!def) return;
    Frame_Sprite->SetSprite("Card_" + std::string(NameOf(def->rarity)));
    Class_Sprite->SetSprite(GetSmallIcon(def->archetype));
}

void CmpCardButton::Tick(const MorvaneCardButtonData& newData) {
    const bool couldUse = std::exchange(data, newData).canUse;
    if (summonCR) return;
    if (shownUse != data.useNumber || !def || def->id != data.cardDefId) ShowCard();
    if (!def) return;

    const auto& player = Game::instance->myPlayerData;
    const int cost = def->GetFullManaCost(int(player.manaOfLastTroopCard));
    const auto repeated = spell && spell->availabilityBasedOnPrevCard
                              ? KivDefinition::LookupDefinition<CardDef>(int(player.lastCardUsedDefId))
                              : nullptr;
    Picture_Sprite->SetSprite(repeated ? repeated->IconName() : def->IconName());
    ManaLabel_Label->SetNumber(cost);
    Missing_Sprite->SetFillAmount(data.canUse || cost <= 0 ? 0 : Clamp01(1 - player.Mana() / float(cost)));
    WidgetEffects::UseGreyScale(Picture_Sprite, !data.canUse);
    const bool isAiming = Game::instance->usingTargettedSpellButtonIndex == slot;
    SetActiveTo(Glow_Transform, data.canUse);
    SetActiveTo(CancelIcon_Transform, isAiming);
    const float lift = MoveContainer_Transform->LocalPosition().y;
    MoveContainer_Transform->SetLocalPosition({0, lift + ((isAiming ? LIFT : 0) - lift) * 0.3f, 0});
    if (!data.canUse || couldUse) return;
    KivAudio::PlaySound(eSoundFXType::TroopButtonReady);
    KivCR::Pop(transform, 0.1f, 0.1f);
    WidgetEffects::HighlightClick(Picture_Sprite);
    if (isQueued) Summon();
}

// A spell that repeats the last card is aimed as that one was.
bool CmpCardButton::IsAimed() const {
    if (!spell->availabilityBasedOnPrevCard) return spell->targetable;
    const int last = int(Game::instance->myPlayerData.lastCardUsedDefId);
    const auto lastCard = KivDefinition::LookupDefinition<CardDef>(last);
    if (!lastCard || !lastCard->IsSpellCard()) return spell->targetable;
    return KivDefinition::LookupDefinition<SpellDef>(lastCard->typeDefId)->targetable;
}

void CmpCardButton::Summon() {
    Game& game = *Game::instance;
    if (summonCR || !def || game.IsGameOver()) return;
    if (!data.canUse) {
        if (data.canQueue) {
            ScreenGame::instance->UnQueueCards();
            isQueued = true;
        }
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
        return;
    }
    isQueued = false;
    const bool wasAiming = game.usingTargettedSpellButtonIndex == slot;
    if (game.usingTargettedSpellButtonIndex >= 0) game.CancelTargettedSpell();
    if (!spell) {
        KivAudio::PlaySound(eSoundFXType::UI_Team_Button);
        game.SendSummonData(slot);
    } else if (!IsAimed()) {
        game.SendSpellData(slot, Vec3(0));
    } else if (wasAiming) {
        KivAudio::PlaySound(eSoundFXType::UI_Click_Negative);
    } else {
        KivAudio::PlaySound(eSoundFXType::UI_Click);
        game.usingTargettedSpellButtonIndex = slot;
        game.CastingTargettedSpell(*spell);
    }
}

void CmpCardButton::Summoned() {
    RoutineHost::StopCR(summonCR);
    if (def) summonCR = RoutineHost::StartCR(SummonCR());
}

Routine CmpCardButton::SummonCR() {
    const Ref<Transform>& card = MoveContainer_Transform;
    WidgetEffects::UseGreyScale(Picture_Sprite, false);
    SetActiveTo(Glow_Transform, false);
    SetActiveTo(CancelIcon_Transform, false);
    SetActiveTo(Mana_Transform, false);
    card->SetLocalPosition(Vec3(0));
    KivCR::Pop(transform, 0.1f, 0.2f);
    const float castTime = def->castTime;
    SetActiveTo(CountDownLabel_Label, castTime > 0);
    for (float left = castTime; left > 0; left -= RoutineHost::dt) {
        Missing_Sprite->SetFillAmount(left / castTime);
        CountDownLabel_Label->SetNumber(int(std::ceil(left)));
        co_yield NextFrame{};
    }
    SetActiveTo(CountDownLabel_Label, false);
    co_yield KivCR::Scale(card, Vec3(1), Vec3(0), MOVE_SECONDS);
    while (shownUse == data.useNumber) co_yield NextFrame{};   // until the server has dealt the next one
    ShowCard();
    card->SetLocalScale(Vec3(1));
    co_yield KivCR::Move(card, {0, FROM_BELOW, 0}, Vec3(0), MOVE_SECONDS, KivUI::curves().hugeOverShoot);
}

void CmpCardButton::Destroy() {
    RoutineHost::StopCR(summonCR);
    KivCmp::Destroy();
}
