/*
 * Chooses the guided flow that is due and starts it through TutorialManager. StartDueFlow tries
 * card upgrade, new card, hero upgrade and spell in that order, then the reminders after a loss,
 * and stops at the first match, so one check starts at most one flow. CheckForTutorialsCR guards
 * that choice, waits until no tutorial runs and then forgets the lost match.
 */
#include "tutorial/Lessons.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "tutorial/TutorialManager.hpp"

// Gives the first match in list order, or null. Cards without a definition are passed over, so a
// test can take its card by reference.
template <class Test> static Ptr<CardInst> FirstCard(Test test) {
    for (const auto& card : PlayerManager::cards.GetList())
        if (const auto def = card->Def(); def && test(*def)) return card;
    return nullptr;
}

static bool CanPayForUpgrade(const CardDef& card) {
    // canUpgrade comes first, so the next level, which is dereferenced untested, is looked up just
    // for cards that can be upgraded.
    return PlayerManager::GetCardInfo(card, false).canUpgrade &&
           PlayerManager::CanAffordSoftCurrencyCost(
               PlayerManager::GetNextLevel(PlayerManager::GetCardLevel(card.id), card.rarity)->cost);
}

static bool FitsInDeck(const CardDef& card) {
    return card.cardType == eCardType::Troop || card.cardType == eCardType::Spell;
}

static bool HasCardsToSwitch() {
    int heroes = 0, others = 0;
    for (const auto& card : PlayerManager::cards.GetList()) {
        const auto def = card->Def();
        heroes += def && def->enabled && def->cardType == eCardType::Hero;
        others += def && def->enabled && FitsInDeck(*def);
    }
    // Either group is enough: two heroes and no other card pass, while one hero and six others do
    // not.
    return heroes >= 2 || others >= 7;
}

static void StartDueFlow() {
    const PlayerClientData& player = *PlayerManager::playerData;
    const auto upgradable = FirstCard([](auto& card) { return FitsInDeck(card) && CanPayForUpgrade(card); });
    if (player.cardUpgradeTutorialStep == 0 && upgradable)
        return TutorialManager::StartCardUpgrade(upgradable);
    const auto newCard = FirstCard([](auto& card) {
        return FitsInDeck(card) && PlayerManager::persistentDeviceData->IsCardNew(card.id) &&
               !PlayerManager::IsCardEquipped(card);
    });
    if (player.newCardTutorialStep == 0 && newCard)
        return TutorialManager::StartNewCardTutorial(newCard->cardDefId);
    const auto hero =
        FirstCard([](auto& card) { return card.cardType == eCardType::Hero && CanPayForUpgrade(card); });
    if (player.upgradeHeroTutorialStep == 0 && hero)
        return TutorialManager::StartUpgradeHeroTutorial(hero->cardDefId);
    const auto spell = FirstCard([](auto& card) { return card.cardType == eCardType::Spell; });
    if (player.spellCardTutorialStep == 0 && spell)
        return TutorialManager::StartSpellInfoTutorial(spell->cardDefId);

    if (!player.lostPreviousMatch || PlayerManager::ArenaTier() != 1) return;
    if (const auto card = PlayerManager::GetUpgradableCardForCurrentTeam(false))
        return TutorialManager::StartUpgradeCardOnLoss(card);
    // The flag is exchanged last, so a player with too few cards does not use up the reminder.
    if (HasCardsToSwitch() && !std::exchange(Morvane::instance->hasSeenSwitchCardsReminder, true))
        TutorialManager::StartSwitchCardReminderOnLoss();
}

Routine CheckForTutorialsCR() {
    // The lessons begin at the Team tab, which is locked during the training.
    if (TutorialManager::InAnyTutorial() || PlayerManager::InTrainingArena() || !lessonsAreOffered) co_return;
    StartDueFlow();
    while (TutorialManager::InAnyTutorial()) co_yield NextFrame{};
    // This also happens when no flow was due. The early return above leaves the flag set, so the
    // loss still counts at a later check.
    PlayerManager::playerData->lostPreviousMatch = false;
}
