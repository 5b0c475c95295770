/*
 * Draws the player's arena from a remembered snapshot, `shown`, and plays the difference between
 * it and the account's present state. SetInitialArenaComponent takes a fresh snapshot and draws it
 * at once; UpdateArenaComponentCR compares old and new, picks a matching animation and then calls
 * SetInitialArenaComponent, so the card settles on the real values whatever was played. The steps
 * in between write `shown` themselves, because the drawing helpers read it halfway through. The
 * mark for a new arena works apart from this and rests on highestArenaSeen, which is saved on the
 * device.
 */
#include "screens/home/CmpArenaCard.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(CmpArenaCard, BaseRefs, ArenaBackground_KivButton, TrainingContainer_Transform,
          TrophyContainer_Transform, NewArenaContainer_Transform, ArenaNameLabel_Label, LeagueLabel_Label,
          TrophyLabel_Label, ArenaIcon_Sprite, TrophyFill_Sprite, TrainingBar1_Sprite, TrainingBar2_Sprite,
          TrainingMatch1_Sprite, TrainingMatch2_Sprite, TrainingMatch3_Sprite)

constexpr float TRAINING_BAR_SECONDS = 0.25f, CHECK_SECONDS = 0.3f;
constexpr float TROPHY_SECONDS = 0.5f;
constexpr float NEW_ARENA_SECONDS = 1;        // to look at it after the flash, before its trophies count
constexpr float CHEST_READY_SECONDS = 0.8f;   // until the burst over a chest that became ready is gone
constexpr int LOCKED_TEXT_DEPTH = 1000;

// Can give null, so the callers test the result before they read from it.
static Ptr<ArenaDef> ArenaOf(int tier) { return DefManager::arenaDefs->GetArenaForTierNumber(tier); }
static bool IsHighest(int tier) { return DefManager::arenaDefs->IsMaxArena(tier, UtcNow()); }

void CmpArenaCard::OnCreated() {
    // The check is looked up under its marker by name, so the prefab has to keep a "Check" there.
    const auto match = [](const Ref<Sprite>& marker, const Ref<Sprite>& bar) {
        return TrainingMatch{marker, marker->transform->Find("Check"), bar};
    };
    trainingMatches = {match(TrainingMatch1_Sprite, TrainingBar1_Sprite),
                       match(TrainingMatch2_Sprite, TrainingBar2_Sprite), match(TrainingMatch3_Sprite, {})};
    ArenaBackground_KivButton->clickCallback = [this] { OnArenaClicked(); };
}

CmpArenaCard::Shown CmpArenaCard::Current() {
    return {PlayerManager::ArenaTier(), PlayerManager::TrainingBattlesWon(), PlayerManager::Trophies()};
}

void CmpArenaCard::SetInitialArenaComponent() {
    shown = Current();
    ShowArena(shown.tier);
    ShowTrophies(shown.tier, shown.trophies);
    // With two wins, markers 0 and 1 are full and marker 2 is empty. A bar fills together with the
    // match before it, so bars 0 and 1 are full as well.
    for (int i = 0; i < int(trainingMatches.size()); ++i) {
        const TrainingMatch& match = trainingMatches[size_t(i)];
        const bool won = i < shown.trainingWon;
        match.marker->SetSprite(won ? "Icon_TrainingFull" : "Icon_TrainingEmpty");
        SetActiveTo(match.check, won);
        if (match.bar) match.bar->SetFillAmount(won ? 1 : 0);
    }
    RefreshArenaNewFlag();
}

std::string CmpArenaCard::GetArenaTierDesc(const ArenaDef& arena) {
    // The arena with id 0 has a text of its own; the others put their tier number into a shared
    // one.
    return arena.id == 0 ? KivLoc::GetText("training_arena_tier_desc")
                         : TextWith("tier_number", "{NUMBER}", std::to_string(arena.tierNumber));
}

void CmpArenaCard::OnLanguageChange() {
    // Uses the snapshot and not the present state, or a change of language would give away
    // progress that has not been played yet. The training marks hold no text and can stay as they
    // are.
    ShowArena(shown.tier);
    ShowTrophies(shown.tier, shown.trophies);
}

void CmpArenaCard::ShowArena(int tier) {
    // The containers are switched before the lookup, so the right one shows even if the tier has
    // no definition; name, league and icon then keep what they had.
    SetActiveTo(TrainingContainer_Transform, tier == 0);
    SetActiveTo(TrophyContainer_Transform, tier != 0);
    const auto arena = ArenaOf(tier);
    if (!arena) return;
    ArenaNameLabel_Label->SetText(arena->Name());
    LeagueLabel_Label->SetText(arena->FullLeagueName());
    ArenaIcon_Sprite->SetSprite(arena->SmallIconName());
}

void CmpArenaCard::ShowTrophies(int tier, int64_t trophies) {
    // The goal is the upper limit of the next arena, not of this one. With 300 trophies and a next
    // limit of 400 the label reads 300/400 and the bar stands at 0.75. In the highest arena, or
    // without a next one, the label is the bare number and the bar is full.
    const auto arena = ArenaOf(tier), next = arena ? ArenaOf(tier + 1) : nullptr;
    const bool hasGoal = next && !IsHighest(tier);
    TrophyLabel_Label->SetText(ToCommaString(trophies) +
                               (hasGoal ? "/" + ToCommaString(next->trophyUpperLimit) : ""));
    TrophyFill_Sprite->SetFillAmount(hasGoal ? float(trophies) / float(next->trophyUpperLimit) : 1);
}

Routine CmpArenaCard::UpdateArenaComponentCR() {
    // Taken once, so the whole animation works towards one set of numbers. What changes during the
    // waits is picked up by the last call below, which reads the account again.
    const Shown now = Current();
    const bool wasTraining = shown.tier == 0;
    if (wasTraining && now.tier == 0) {
        // Plays a single new win: with 1 shown and 2 won now, the match at index 1 flashes. A
        // larger difference is drawn without animation at the end.
        if (now.trainingWon == shown.trainingWon + 1)
            co_yield FlashTrainingMatchComponentCR(shown.trainingWon);
    } else if (wasTraining) {
        // Training is over, so the last match flashes, however many wins were shown before.
        co_yield FlashTrainingMatchComponentCR(int(trainingMatches.size()) - 1);
        // Else the won chest would arrive and fill up behind the arena master.
        co_yield InnerScreenHome::instance->WaitForChestsCR();
        co_yield Seconds{CHEST_READY_SECONDS};
        co_yield TutorialManager::SayCR("completed_training_dialog_1", eSoundFXType::ArenaMaster_Dialog_2);
        co_yield VisuallySwitchToArenaTier(1, true);
        // Trophies count from 0 here, since the training view had none to go on from.
        co_yield AdjustTrophyProgressBarCR(1, 0, now.trophies);
    } else if (now.tier != shown.tier) {
        // Moves by one arena even if the tiers lie further apart; the redraw at the end jumps the
        // rest of the way.
        co_yield ChangeTierCR(now.trophies, now.tier > shown.tier);
    } else {
        co_yield AdjustTrophyProgressBarCR(now.tier, shown.trophies, now.trophies);
    }
    SetInitialArenaComponent();
}

Routine CmpArenaCard::FlashTrainingMatchComponentCR(int index) {
    // The index comes from the number of wins, which can equal the number of markers; then there
    // is nothing left to flash.
    if (index >= int(trainingMatches.size())) co_return;
    const TrainingMatch& match = trainingMatches[size_t(index)];
    const GameDef& look = GameDefinition();
    match.marker->SetSprite("Icon_TrainingFull");
    FlashAll(match.marker->transform, look.fullFlashHighlight);
    CmpParticleEffect::Spawn(look.tutorialMatchCompleteSparkles, Vec2(match.marker->transform->Position()));
    KivAudio::PlaySound(eSoundFXType::StarCollect);
    SetActiveTo(match.check, true);
    co_yield KivCR::Scale(match.check, Vec3(0), Vec3(1), CHECK_SECONDS, KivUI::curves().hugeOverShoot);
    if (!match.bar) co_return;
    // The counter keeps its own Ref to the bar rather than the local reference `match`.
    const Routine fill = KivCR::FloatCounter([bar = match.bar](float share) { bar->SetFillAmount(share); }, 0,
                                             1, TRAINING_BAR_SECONDS);
    co_yield fill;
}

Routine CmpArenaCard::AdjustTrophyProgressBarCR(int tier, int64_t from, int64_t to) {
    // With nothing to count, the numbers are drawn at once instead of holding up the caller for
    // the length of a count.
    if (from == to) co_return ShowTrophies(tier, to);
    // The Ref is tested at each step because the card can be gone while the count is still
    // running.
    const auto show = [self = Ref(this), tier](int trophies) {
        if (self) self->ShowTrophies(tier, trophies);
    };
    const Routine count =
        KivCR::IntCounter(show, int(from), int(to), TROPHY_SECONDS, KivUI::curves().reallyFastToSlow);
    co_yield count;
}

// One arena up or down: the trophies run to the border between both, and go on from there.
Routine CmpArenaCard::ChangeTierCR(int64_t trophies, bool isRise) {
    const int tier = shown.tier + (isRise ? 1 : -1);
    const auto before = ArenaOf(shown.tier), after = ArenaOf(tier);
    if (!before || !after) co_return;
    // A rise happens at the new arena's upper limit, a fall at the old arena's lower limit. Rising
    // from 380 to 430 with a limit of 400 counts 380 to 400, which fills the bar, switches, then
    // counts 400 to 430.
    const int64_t border = isRise ? after->trophyUpperLimit : before->trophyLowerLimit;
    co_yield AdjustTrophyProgressBarCR(shown.tier, shown.trophies, border);
    // Has to come before the switch, which redraws the label and bar from shown.trophies.
    shown.trophies = border;
    co_yield VisuallySwitchToArenaTier(tier, isRise);
    co_yield AdjustTrophyProgressBarCR(tier, border, trophies);
}

Routine CmpArenaCard::VisuallySwitchToArenaTier(int tier, bool isRise) {
    const GameDef& look = GameDefinition();
    // Set before the wait at the end, so a change of language in the meantime redraws the new
    // arena and not the old one.
    shown.tier = tier;
    ShowArena(tier);
    ShowTrophies(tier, shown.trophies);
    if (isRise) {
        KivAudio::PlaySound(eSoundFXType::PlayerLevelupExplosion);
        CmpParticleEffect::Spawn(look.seasonNormalLevelUpFX, Vec2(ArenaIcon_Sprite->transform->Position()));
    }
    FlashAll(transform, look.fullFlashHighlight);
    // The caller goes on with the trophies after this, so the wait covers the flash and a moment
    // to look. A fall waits just as long, though it has no burst or sound.
    co_yield Seconds{look.fullFlashHighlight.time + NEW_ARENA_SECONDS};
}

void CmpArenaCard::RefreshArenaNewFlag() {
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    const int highest = PlayerManager::HighestArenaTier();
    // -1 means that this device has recorded nothing yet. It takes over the present highest tier,
    // so arenas reached earlier do not count as new.
    if (device.highestArenaSeen == -1) {
        device.highestArenaSeen = highest;
        device.Save();
    }
    SetActiveTo(NewArenaContainer_Transform, device.highestArenaSeen < highest);
}

void CmpArenaCard::OnArenaClicked() {
    // In training a tap ends here with a text over the icon; nothing is marked as seen.
    if (PlayerManager::InTrainingArena())
        return ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("arena_unlocks_after_training"),
                                                          ArenaIcon_Sprite->transform->Position(),
                                                          {.depth = LOCKED_TEXT_DEPTH});
    if (!ScreenMain::instance->NOT_IN_TRANSITION() || InnerScreenHome::InNetworkCall()) return;
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    // Saved just when the value differs, which spares a write on later taps. It has to happen
    // before RefreshArenaNewFlag, which compares the same field and so hides the mark.
    if (device.highestArenaSeen != PlayerManager::HighestArenaTier()) {
        device.highestArenaSeen = PlayerManager::HighestArenaTier();
        device.Save();
        ScreenMain::instance->RefreshNotifFlags();
    }
    RefreshArenaNewFlag();
    ScreenMain::ShowArenaPopup(false, true);
}
