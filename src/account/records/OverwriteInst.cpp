/*
 * Merges records from the server into the ones already held, in place, so that every screen with a
 * pointer to a record sees the change. Simple records copy chosen fields or the whole; a season
 * goes further and merges its challenges one by one by schemaId. That step also tells the device
 * data about new challenges and PlayerManager about completed ones.
 */
#include "account/records/OverwriteInst.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/FriendRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "account/records/StoreRecords.hpp"

// Copies just the fields named in the call, from left to right. A field that is not named keeps
// its held value, so a new field that the server changes must be added to the call.
template <class T, class... Field> static void Take(T& held, const T& incoming, Field T::*... fields) {
    ((held.*fields = incoming.*fields), ...);
}

void OverwriteInst(CardInst& held, const CardInst& incoming) {
    Take(held, incoming, &CardInst::level, &CardInst::progress, &CardInst::timesUsed);
}
void OverwriteInst(WildcardInst& held, const WildcardInst& incoming) { held.amount = incoming.amount; }
// The card records in ruvududoCardInst and equippedCardInsts are not taken, so they still belong
// to the earlier ids until someone looks them up again.
void OverwriteInst(TeamInst& held, const TeamInst& incoming) {
    Take(held, incoming, &TeamInst::teamIndex, &TeamInst::ruvududoCardDefId, &TeamInst::engineCardDefId,
         &TeamInst::equippedCardsDefIds);
}
void OverwriteInst(SkinInst&, const SkinInst&) {}   // owned is owned
void OverwriteInst(CardSkinEquip& held, const CardSkinEquip& incoming) {
    held.skinDefId = incoming.skinDefId;
}
void OverwriteInst(EmoteInst& held, const EmoteInst& incoming) { held.slot = incoming.slot; }
void OverwriteInst(SettingsInst& held, const SettingsInst& incoming) {
    held.selectedIndex = incoming.selectedIndex;
}
void OverwriteInst(DailyBonusInitiativeData& held, const DailyBonusInitiativeData& incoming) {
    Take(held, incoming, &DailyBonusInitiativeData::collectedStep, &DailyBonusInitiativeData::rewardStep);
}
void OverwriteInst(PlayerQuestInst& held, const PlayerQuestInst& incoming) {
    Take(held, incoming, &PlayerQuestInst::tier, &PlayerQuestInst::level, &PlayerQuestInst::progress,
         &PlayerQuestInst::collected);
}
void OverwriteInst(SecretInst& held, const SecretInst& incoming) { held.State = incoming.State; }
void OverwriteInst(PlayerVIPData& held, const PlayerVIPData& incoming) { held = incoming; }
void OverwriteInst(AdData& held, const AdData& incoming) { held = incoming; }
void OverwriteInst(FreeItemData& held, const FreeItemData& incoming) { held = incoming; }
// The id stays, and so does clientSideSlotIndex: an incoming record has NO_SLOT there and would
// take the chest out of its place.
void OverwriteInst(ChestInst& held, const ChestInst& incoming) {
    Take(held, incoming, &ChestInst::chestDefId, &ChestInst::tier, &ChestInst::progress, &ChestInst::goal);
}
void OverwriteInst(PlayerScheduledOfferData& held, const PlayerScheduledOfferData& incoming) {
    // Set aside first, as the assignment replaces the whole record.
    const bool showHero = held.showHeroEventOffer, showValue = held.showValueEventOffer;
    held = incoming;
    held.showHeroEventOffer = showHero;
    held.showValueEventOffer = showValue;
    // Emptied after every merge, whatever the incoming record holds.
    held.heroOfferData = nullptr;
}
void OverwriteInst(SeasonChallengeInst& held, const SeasonChallengeInst& incoming) {
    const int schema = held.schemaId;
    held = incoming;
    held.schemaId = schema;
}
void OverwriteInst(PlayerFacebookLink& held, const PlayerFacebookLink& incoming) { held = incoming; }

// Adds a challenge that the season lacks, or updates the held one and reports it when this update
// completes it.
static void MergeChallenge(PlayerSeasonInst& season, const Ptr<SeasonChallengeInst>& incoming) {
    const auto held = Find(season.challenges, &SeasonChallengeInst::schemaId, incoming->schemaId);
    if (!held) {
        // Without device data the challenge is still added, just not marked as new.
        if (PlayerManager::persistentDeviceData)
            PlayerManager::persistentDeviceData->AddNewSeasonChallenge(incoming->schemaId);
        season.challenges.push_back(incoming);
        return;
    }
    // Must be worked out before the merge, which changes held. With a goal of 10, going from 8 to
    // 10 is reported; a later answer with 10 again is not, as held is no longer below its goal.
    const bool isComplete = held->progress < held->goal && incoming->progress >= incoming->goal;
    OverwriteInst(*held, *incoming);
    if (isComplete) PlayerManager::SeasonChallengeCompleted(held);
}

void OverwriteInst(PlayerSeasonInst& held, const PlayerSeasonInst& incoming) {
    // An answer without a valid season must not wipe the held one, and a record needs no merge
    // with itself.
    if (!incoming.valid || &held == &incoming) return;
    // Challenges of another season would otherwise stay in the list beside the new ones.
    if (held.seasonId != incoming.seasonId) held.challenges.clear();
    // Moved out of the way of the assignment, which would swap the held challenge records for the
    // incoming ones. Afterwards they return and are merged singly; one that the answer leaves out
    // stays for as long as the season is the same.
    auto challenges = std::move(held.challenges);
    held = incoming;
    held.challenges = std::move(challenges);
    for (const auto& challenge : incoming.challenges) MergeChallenge(held, challenge);
}
