/*
 * Moves and fills the repeated parts of the Team page: deck slots, collection rows, page buttons
 * and hero skins. A dragged slot is steered from outside: callbacks report start, movement and
 * release, SetSeek names a goal, and Update closes in on it until EndSeek snaps the slot there.
 * Slots and rows are filled from a CardDef together with what PlayerManager knows of the player's
 * copy, and they keep both for later calls. A row is either a header or a card, and its two round
 * buttons slide in and out through routines that must be stopped before they are moved by hand.
 */
#include "screens/team/TeamRefs.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/SpellDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/DragDropItem.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/App.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/UIBase.hpp"
#include "ui/effects/UILiveEffect.hpp"

// Names the references that the template supplies. Members such as CardData, SkinData, the
// callbacks and the flight records are left out, because code sets them while the page runs.
KV_RECORD(UITeam_UnitSlotDrag, DragDropItem)
KV_RECORD(UITeam_ProgressRefs, BaseRefs, Level, Value, Maxed, Fill, Effect)
KV_RECORD(UITeam_UnitSlotRefs, BaseRefs, SlotWidget, NumberWidget, UpgradeButtonW, SlotButton, SlotButtonC,
          SlotDrag, Picture, UnitClass, ManaIcon, NumberLabel, ManaLabel, ProgressBar)
KV_RECORD(UITeam_UnitCardRefs, BaseRefs, CardWidget, CardDrag, CardButton, UseButton, InfoButton, CardButtonC,
          UseButtonC, Picture, CardBG, UnitClass, SplitIcon, SplitBG, UseIcon, UseBG, InfoIcon, InfoBG,
          LockFG, BodyT, HotRing, SplitT, NewLabel, UnitName, UnitLevel, SplitName, LockLabel, StatValues,
          StrengthT)
KV_RECORD(UITeam_PageSlotRefs, BaseRefs, Button, BG, Value)
KV_RECORD(UITeam_TeamStatRefs, BaseRefs, Value, Diff)
KV_RECORD(UITeam_HeroSkinRefs, BaseRefs, Button, Icon, Lock)

constexpr float ARRIVED = 0.001f;   // squared, in the world
// A button slides along its local x between 0, where it rests, and SLIDE_WAY, where SvReset parks
// it.
constexpr float SLIDE_IN_SECONDS = 0.115f, SLIDE_OUT_SECONDS = 0.075f, SLIDE_WAY = 200;
constexpr float HEADER_LEFT = -186, HEADER_ICON_ROOM = 44, HEADER_GAP = 12;
constexpr float MANA_ROOM = 42;   // that the other values take when there is none
constexpr int SKIN_ICON_SIZE = 76;

// The goal takes over the slot's own z, so a seek never changes its depth. A new call replaces the
// goal of a seek under way.
void UITeam_UnitSlotDrag::SetSeek(Vec3 point, float speed) {
    SeekPoint = Vec3(point.x, point.y, transform->Position().z);
    SeekSpeed = speed;
}

void UITeam_UnitSlotDrag::EndSeek() {
    // Without a goal there is nothing to finish, so callers need not ask IsSeeking first.
    if (!SeekPoint) return;
    // The goal is cleared before the callback runs, so a callback that sets a new seek does not
    // lose it.
    transform->SetPosition(*std::exchange(SeekPoint, std::nullopt));
    // During a drag a seek only follows the pointer. The collider and the release callback belong
    // to the flight after the drag.
    if (IsDragging()) return;
    SetCollider(true);
    SafeInvoke(OnReleaseSeekFN, 1.0f);
}

void UITeam_UnitSlotDrag::Update() {
    // This comes before the test for a goal, so a seek that the callback sets already moves the
    // slot in the same frame.
    if (IsDragging()) SafeInvoke(OnDragMoveFN);   // a list can move below a finger that rests
    if (!SeekPoint) return;
    // The way is measured before this frame's step, and both the arrival test and the progress
    // below use that older distance.
    const Vec3 way = *SeekPoint - transform->Position(), whole = *SeekPoint - ReleaseStartP;
    transform->SetPosition(transform->Position() + way * SeekSpeed);
    // ARRIVED is a squared distance, so the slot snaps home once it was about 0.03 units away.
    // Shrinking steps alone would never quite reach the goal.
    if (glm::dot(way, way) < ARRIVED) return EndSeek();
    // Progress runs from 0 at the release point to 1 at the goal, but on squared distances: with
    // half the way left it is 1 - 0.25 = 0.75.
    if (!IsDragging())
        SafeInvoke(OnReleaseSeekFN, KivMath::Share(glm::dot(way, way), glm::dot(whole, whole), 0));
}

void UITeam_UnitSlotDrag::OnDragDropStart() {
    // A seek still running is finished first, so DragStartP is the slot's proper place and not a
    // point on the way.
    EndSeek();
    DragStartP = transform->Position();
    SafeInvoke(OnDragStartFN);
    DragDropItem::OnDragDropStart();
}

// ReleaseStartP has to be stored before the callback, since Update measures the progress of the
// flight home from it. The callback comes last and may start that flight with SetSeek.
void UITeam_UnitSlotDrag::OnDragDropRelease(const Ref<SceneObject>& surface) {
    SetCollider(true);
    ReleaseStartP = transform->Position();
    SafeInvoke(OnDragReleaseFN, surface);
}

void UITeam_ProgressRefs::Populate(const CardInfo_t& info) {
    Level->SetNumber(info.level);
    SetActiveTo(Maxed, info.isMaxed);
    SetEnabledTo(Effect, info.canUpgrade);
    // A maxed card is tested first here and for the fill, so it shows the maxed text and a full
    // yellow bar whatever canUpgrade says.
    Value->SetText(info.isMaxed
                       ? KivLoc::GetText("ui_maxed")
                       : ToCommaString(info.curLvProgress) + "/" + ToCommaString(info.nextLvProgress));
    Fill->SetSprite(info.isMaxed ? "BarFill_Yellow" : info.canUpgrade ? "BarFill_Green" : "BarFill_Violet");
    // With 30 of 50 collected the bar is filled to 0.6. A maxed card skips the division by the
    // next level's need.
    Fill->SetFillAmount(
        info.isMaxed ? 1 : KivMath::Share(float(info.curLvProgress), 0, float(info.nextLvProgress)));
}

int UITeam_UnitSlotRefs::CardId() const { return CardData ? CardData->id : PlayerManager::EMPTY_SLOT; }

// Fills the slot, or empties it when card is null. Everything before the early return must
// therefore cope with a null card; what follows may use it freely.
void UITeam_UnitSlotRefs::Populate(const Ptr<CardDef>& card) {
    CardData = card;
    CardInst = PlayerManager::cards.GetInst(CardId());
    const CardInfo_t info = card ? PlayerManager::GetCardInfo(*card, true) : CardInfo_t();
    Picture->Show(card);
    UnitClass->SetSprite(card ? GetIcon(card->archetype) : "");
    SetActiveTo(UpgradeButtonW, info.canUpgrade);
    UpgradeButtonW->SetAlpha(1);
    SetActiveTo(ManaIcon, card && !card->IsHeroCard());
    SetActiveTo(ProgressBar, bool(card));
    if (!card) return;
    const auto spell =
        card->IsSpellCard() ? KivDefinition::LookupDefinition<SpellDef>(card->typeDefId) : nullptr;
    // A spell whose availability hangs on the previous card shows a question mark in place of its
    // cost.
    ManaLabel->SetText(spell && spell->availabilityBasedOnPrevCard ? "?" : std::to_string(card->manaCost));
    ProgressBar->Populate(info);
}

void UITeam_UnitSlotRefs::SetNumber(int index) {
    // Puts the number's centre beside the slot, with a gap of a fifth of its own width. For a slot
    // 200 wide and a number 40 wide that is 28 + 100 = 128; index 0 lands at -128 and reads 1,
    // index 1 at 128 and reads 2.
    const float out = 0.7f * float(NumberWidget->Width()) + 0.5f * float(SlotWidget->Width());
    NumberWidget->transform->SetLocalPosition({index % 2 == 0 ? -out : out, 0, 0});
    NumberLabel->SetNumber(index + 1);
    SetActiveTo(NumberWidget, true);
}

void UITeam_UnitSlotRefs::SetAlpha(float alpha) { SlotWidget->SetAlpha(alpha); }

void UITeam_UnitCardRefs::ShowHeader(const std::string& name, const std::string& icon) {
    // Without card data, ShowBacking and ClearNewFlag leave a header alone.
    CardInst = nullptr;
    CardData = nullptr;
    SplitName->SetText(name);
    SplitIcon->SetSprite(icon);
    SetActiveTo(SplitT, true);
    SetActiveTo(BodyT, false);
    // The line takes what icon and name leave.
    const float x = HEADER_LEFT + (icon.empty() ? 0 : HEADER_ICON_ROOM);
    SetLocalX(SplitName->transform, x);
    // The name must be set by now, because its printed width counts. With an icon x is -142; if
    // the line sits at 186 and the name is 100 wide, 186 + 142 - 100 - 12 = 216 remain. A long
    // name can push this below zero, hence the clamp.
    const float rest = SplitBG->transform->LocalPosition().x - x - SplitName->PrintedSize().x - HEADER_GAP;
    SplitBG->SetSize(std::max(int(rest), 0), SplitBG->Height());
    CardDrag->SetEnabled(false);
}

// Needs a card, unlike the slot's Populate. Each part that a header or an earlier card may have
// changed is set again, so one row can show one after the other.
void UITeam_UnitCardRefs::ShowCard(const Ptr<CardDef>& card) {
    CardData = card;
    CardInst = PlayerManager::cards.GetInst(card->id);
    const CardInfo_t info = PlayerManager::GetCardInfo(*card, true);
    // A card the player has an instance of is never a mystery, whatever its dates say.
    const bool isMystery = !CardInst && card->IsMystery(UtcNow());
    SetActiveTo(SplitT, false);
    SetActiveTo(BodyT, true);
    SetActiveTo(NewLabel, info.isNew);
    ShowBacking();
    Picture->Show(isMystery ? nullptr : card);
    Picture->picture->SetColor(CardInst || isMystery ? Colors::NORMAL_COLOR : Colors::DISABLED_COLOR);
    UnitName->SetText(isMystery ? "???" : card->Name());
    UnitClass->SetSprite(isMystery ? "" : GetSmallIcon(card->archetype));
    UnitLevel->SetText(!CardInst      ? ""
                       : info.isMaxed ? KivLoc::GetText("ui_maxed")
                                      : App::GetLevelText(info.level));
    CardDrag->SetEnabled(info.isOwned);

    const CardStats stats = PlayerManager::GetCardStats(*card);
    // The order must match StatValues, which may hold at most these three: mana, damage per
    // second, health. A value that rounds to 0 is hidden, as are the stats of a card not owned.
    const int values[] = {card->manaCost, RoundToInt(stats.dps), RoundToInt(stats.hp)};
    for (size_t i = 0; i < StatValues.size(); ++i) {
        StatValues[i]->SetText(ToCommaString(values[i]));
        SetActiveTo(StatValues[i], info.isOwned && values[i] > 0);
    }
    // Hero cards show no mana, so the other values move left into its room. The 0 brings them back
    // when the row next shows another card.
    SetLocalX(StrengthT, card->IsHeroCard() ? -MANA_ROOM : 0);

    SetActiveTo(LockFG, !info.isOwned);
    if (info.isOwned) return;
    const auto arena = card->GetArenaUnlockDef();
    // The first reason that fits wins: mystery, then a date lock, then the arena that unlocks the
    // card.
    LockLabel->SetText(isMystery                  ? KivLoc::GetText("ui_common_coming_soon")
                       : card->IsLocked(UtcNow()) ? card->AvailableInString()
                       : arena                    ? arena->Name()
                                                  : "???");
}

// Can be called alone when the hot row or the upgrade state changes. Green for an upgrade outranks
// the lit row, though the ring still follows SvHot, and the tint for equipped cards is withheld so
// that it does not spoil the green.
void UITeam_UnitCardRefs::ShowBacking() {
    if (!CardData) return;
    const CardInfo_t info = PlayerManager::GetCardInfo(*CardData, true);
    CardBG->SetSprite(info.canUpgrade ? "ListRow_Green" : SvHot ? "ListRow_Lit" : "ListRow");
    SetActiveTo(HotRing, SvHot);
    CardBG->SetColor(info.isEquipped && !info.canUpgrade ? Color{0.55f, 1, 1, 1} : Color::WHITE);
    InfoIcon->SetSprite(info.canUpgrade ? "Icon_Upgrade" : "Icon_Info_Sm");
    InfoBG->SetSprite(info.canUpgrade ? "Round_Green" : "Round_Blue");
}

// A button rests at the place of its parent.
static void Slide(RoutineHandle& slide, const Ref<Transform>& button, bool in) {
    // The old slide has to stop, or two routines would move one button. The new one starts from
    // the present position, so turning round halfway causes no jump. A hidden button asked to
    // leave starts nothing.
    GAME::StopCR(slide);
    if (in) SetActiveTo(button, true);
    if (IsActive(button))
        slide = GAME::RunCR(KivCR::Move(button, button->LocalPosition(), Vec3(in ? 0 : SLIDE_WAY, 0, 0),
                                        in ? SLIDE_IN_SECONDS : SLIDE_OUT_SECONDS, {}, !in));
}

// Also turns the use button back to its plus sign, so a caller that wants the cancel look must
// call SetCancelButton(true) afterwards.
void UITeam_UnitCardRefs::SlideEquip(bool use, bool info) {
    SetCancelButton(false);
    Slide(SlideCR1, UseButton->transform, use);
    Slide(SlideCR2, InfoButton->transform, info);
}

void UITeam_UnitCardRefs::SetCancelButton(bool on) {
    UseIcon->SetSprite(on ? "Icon_Close" : "Icon_Add");
    UseBG->SetSprite(on ? "Round_Red" : "Round_Green");
}

// Clears the mark in the data kept on the device as well as the label, so the card does not count
// as new when the row is filled again.
void UITeam_UnitCardRefs::ClearNewFlag() {
    if (!CardData) return;
    PlayerManager::persistentDeviceData->ClearNewCard(CardData->id);
    SetActiveTo(NewLabel, false);
}

void UITeam_UnitCardRefs::SetAlpha(float alpha) { CardWidget->SetAlpha(alpha); }

void UITeam_UnitCardRefs::SvReset() {
    // Stopped first, since a slide still running would move the buttons away from where the loop
    // parks them.
    GAME::StopCR(SlideCR1);
    GAME::StopCR(SlideCR2);
    for (const auto& button : {UseButton, InfoButton}) {
        SetActiveTo(button, false);
        SetLocalX(button->transform, SLIDE_WAY);
    }
}

void UITeam_PageSlotRefs::SetSelection(bool selected) {
    BG->SetSprite(selected ? "Button_Blue" : "Button_Violet");
    Value->SetAlpha(selected ? 1 : 0.75f);
}

// A skin counts only together with its hero: owning the skin alone still leaves it dimmed.
bool UITeam_HeroSkinRefs::IsSkinAndHeroOwned() const {
    return PlayerManager::IsSkinOwned(SkinData->id) && PlayerManager::IsCardOwned(SkinData->heroCardId);
}

void UITeam_HeroSkinRefs::Populate() {
    const bool isOwned = IsSkinAndHeroOwned(), isMystery = !isOwned && SkinData->IsMystery(UtcNow());
    // SkinData must be set before. The mystery picture lives in the interface atlas and the skins
    // in their own, so atlas and sprite name have to be switched together.
    ShowFitted(Icon, isMystery ? GameDefinition().uiAtlas : GameDefinition().skinAtlas,
               isMystery ? CardDef::MYSTERY_SPRITE_NAME : SkinData->Icon(), SKIN_ICON_SIZE);
    Icon->SetColor(isOwned ? Colors::NORMAL_COLOR : Colors::HIDE_UI_COLOR);
    // An unowned skin that is already available is dimmed but carries no lock.
    SetActiveTo(Lock, !isOwned && SkinData->IsLocked(UtcNow()));
}
