/*
 * Lets players arrange decks, upgrade cards, and buy and wear skins. What a request asks for is
 * checked against the definitions and the player's own cards before anything is written, so a
 * refusal leaves the account as it was. Saving a deck needs each of its cards to be owned, while
 * copying one takes what is owned and keeps the rest. Upgrades and purchases check everything
 * first and pay afterwards, and upgrades also feed stats and challenges.
 */
#include "server/accounts/DeckOperations.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/Progress.hpp"
#include "server/accounts/Rewards.hpp"

constexpr int EMPTY_SLOT = -1;

// An unknown id gives None, which fits no place in a deck, so made-up ids from a request fail in
// IsDeck.
static eCardType TypeOfCard(int id) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(id);
    return card ? card->cardType : eCardType::None;
}

// A hero, a castle, and troops and spells that differ.
static bool IsDeck(const TeamInst& team) {
    using enum eCardType;
    const auto& slots = team.equippedCardsDefIds;
    // Empty slots may repeat, but a card may stand in the list just once. Heroes and castles are
    // refused here because they have places of their own.
    const auto fitsSlot = [&](int id) {
        return id == EMPTY_SLOT ||
               ((TypeOfCard(id) == Troop || TypeOfCard(id) == Spell) && std::ranges::count(slots, id) == 1);
    };
    return TypeOfCard(team.ruvududoCardDefId) == Hero && TypeOfCard(team.engineCardDefId) == Engine &&
           slots.size() <= TeamInst::SLOTS && std::ranges::all_of(slots, fitsSlot);
}

static bool Owns(const PlayerClientData& player, int cardId) {
    return Find(player.cards, &CardInst::cardDefId, cardId) != nullptr;
}

// IsDeck looks at the shape of the deck alone. Ownership is added here, as the ids come straight
// from a request.
static bool IsPlayable(const PlayerClientData& player, const TeamInst& team) {
    const auto owns = [&](int id) { return Owns(player, id); };
    const auto& equipped = team.equippedCardsDefIds;
    return IsDeck(team) && owns(team.ruvududoCardDefId) && owns(team.engineCardDefId) &&
           std::ranges::all_of(equipped, [&](int id) { return id == EMPTY_SLOT || owns(id); });
}

// None when there is no such deck, or the player lacks one of the cards.
static Ptr<TeamInst> ChangeDeck(PlayerClientData& player, const TeamInst& wanted) {
    const auto team = Find(player.teams, &TeamInst::teamIndex, wanted.teamIndex);
    // Both checks come before the assignment, so a refused deck leaves the stored one whole. The
    // assignment replaces the entire TeamInst, and fields that the caller left out fall to their
    // defaults.
    if (!team || !IsPlayable(player, wanted)) return nullptr;
    *team = wanted;
    return team;
}

// Where the player lacks a card of the other deck, the own one stays.
static bool CopyDeck(PlayerClientData& player, const TeamInst& theirs) {
    const auto team = Find(player.teams, &TeamInst::teamIndex, theirs.teamIndex);
    // Ownership is not asked for here, since take decides it card by card.
    if (!team || !IsDeck(theirs)) return false;
    const auto take = [&](int& place, int id) {
        if (Owns(player, id)) place = id;
    };
    take(team->ruvududoCardDefId, theirs.ruvududoCardDefId);
    take(team->engineCardDefId, theirs.engineCardDefId);
    // The own cards are lined up with the other deck before the loop below, because the loop
    // replaces them slot by slot under the same index.
    team->UpdateTeams(team->LinedUpWith(theirs));
    // An empty slot in the other deck changes nothing, because nobody owns a card with that id and
    // take leaves the place alone.
    for (size_t i = 0; i < theirs.equippedCardsDefIds.size(); ++i)
        take(team->equippedCardsDefIds[i], theirs.equippedCardsDefIds[i]);
    // This holds even if the player owned none of the cards and the deck kept its own.
    return true;
}

// Everything that can refuse is asked before the first change, so false means that cards,
// wildcards and coins are untouched.
bool UpgradeCard(PlayerClientData& player, int cardDefId) {
    const auto card = Find(player.cards, &CardInst::cardDefId, cardDefId);
    const auto def = KivDefinition::LookupDefinition<CardDef>(cardDefId);
    const auto& levels = DefManager::unitProgressionFile;
    // There is no next step when the player lacks the card, its definition is unknown, or the
    // table has nothing for this level and rarity.
    const auto next =
        card && def && levels ? levels->GetProgressionForLevelAndRarity(card->level, def->rarity) : nullptr;
    if (!next || player.softCurrency < next->cost) return false;
    // If the step asks for 10 cards and the player has 7, then 3 are missing and have to come from
    // wildcards. With 12 cards none are missing.
    const int missing = std::max(next->amount - card->progress, 0);
    const auto wildcards = Find(player.wildcards, &WildcardInst::rarity, def->rarity);
    if (missing > (wildcards ? wildcards->amount : 0)) return false;

    // A missing wildcard entry counted as 0 above, so when cards are missing at this point the
    // entry exists and holds enough.
    if (missing > 0) wildcards->amount -= missing;
    // Just the part that wildcards did not cover is taken: 10 - 3 = 7 leaves 0 of 7, and 10 - 0 =
    // 10 leaves 2 of 12.
    card->progress -= next->amount - missing;
    ++card->level;
    player.softCurrency -= next->cost;
    AddXp(player, next->xp);
    AddToStat(player, ePlayerStatType::CardUpgrades, 1);
    CountForChallenges(player, eSeasonChallengeType::UpgradeCards, 1);
    CountForChallenges(player, eSeasonChallengeType::SpendGold, next->cost);
    return true;
}

// None when it is not for sale, the player has it, or cannot pay.
static Ptr<RewardData> PurchaseSkin(Account& account, const PurchaseDailySkinRequest& request) {
    PlayerClientData& player = account.player;
    const auto& forSale = player.dailyStoreData->skins;
    // The slot comes from the request, so it is checked before it serves as an index.
    if (!InBounds(forSale, request.slotIndex) || !DefManager::shopDefsFile) return nullptr;
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(forSale[size_t(request.slotIndex)]->skinDefId);
    if (!skin || Find(player.skins, &SkinInst::defId, skin->id)) return nullptr;
    // The card's price is added to the skin's as one sum, which makes sense only if the skin too
    // is sold for hard currency.
    if (request.purchaseCard && skin->costType != eCurrencyType::HardCurrency) return nullptr;
    const int cost =
        skin->cost + (request.purchaseCard ? DefManager::shopDefsFile->cardShardCostWithSkin : 0);
    // Paying is the last step that can refuse. The goods are put together only after it.
    if (!Spend(player, skin->costType, cost)) return nullptr;

    std::vector goods{MakeReward(eRewardType::Skin, skin->id, 1)};
    if (request.purchaseCard) goods.push_back(MakeReward(eRewardType::Card, skin->heroCardId, 1));
    return GiveRewards(player, goods, account.Now());
}

void AddDeckOperations(Api& api) {
    api.AddForPlayer<PurchaseDailySkinRequest, PurchaseDailySkinResponse>(
        "store/purchaseDailySkin", [](Account& account, auto& request, auto& response) {
            const auto reward = PurchaseSkin(account, request);
            response.success = reward != nullptr;
            if (reward) response.rewardData = reward;
        });

    api.AddForPlayer<SetCurrentTeamRequest, BaseServerResponse>(
        "player/setCurrentTeam", [](Account& account, auto& request, auto& response) {
            response.success = Find(account.player.teams, &TeamInst::teamIndex, request.teamIndex) != nullptr;
            // AverageMana in the challenges reads teamId to find the deck, so it may only point to
            // a deck that exists.
            if (response.success) account.player.teamId = request.teamIndex;
        });
    api.AddForPlayer<SaveTeamRequestData, SaveTeamInstanceResponse>(
        "player/saveTeam", [](Account& account, auto& request, auto& response) {
            const auto team =
                ChangeDeck(account.player, {.teamIndex = request.teamIndex,
                                            .ruvududoCardDefId = request.ruvududoCardDefId,
                                            .engineCardDefId = request.engineCardDefId,
                                            .equippedCardsDefIds = request.equippedCardsDefIds});
            response.success = team != nullptr;
            if (team) response.team = team;
        });
    api.AddForPlayer<CopyDeckRequest, CopyDeckResponse>(
        "player/copyDeck", [](Account& account, auto& request, auto& response) {
            // The other deck's cards arrive in the request itself, and teamIndex names the
            // player's own deck that takes them in.
            response.success = CopyDeck(account.player, {.teamIndex = request.deckSlotIndex,
                                                         .ruvududoCardDefId = request.heroCardDefId,
                                                         .engineCardDefId = request.engineId,
                                                         .equippedCardsDefIds = request.deckCards});
            // The decks go out whether or not the copy succeeded.
            response.decks = account.player.teams;
        });
    api.AddForPlayer<UpgradeCardRequest, UpgradeCardResponse>(
        "player/upgradeCard", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            response.success = UpgradeCard(player, request.cardDefId);
            // The card and the balances below are sent after a refusal as well, so the game can
            // put right an upgrade that it showed too early.
            if (const auto card = Find(player.cards, &CardInst::cardDefId, request.cardDefId))
                response.card = card;
            response.newSoftCurrencyBalance = player.softCurrency;
            response.newLevel = player.level;
            response.newXp = player.xp;
            response.stats = player.stats;
            response.seasonInst = player.seasonInst;
            response.wildcards = player.wildcards;
        });
    api.AddForPlayer<EquipSkinRequest, EquipSkinResponse>(
        "player/equipSkin", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            const auto skin = KivDefinition::LookupDefinition<SkinDef>(request.skinDefId);
            // Owning the skin is not enough: it has to be made for the card that it is put on.
            const bool owned = Find(player.skins, &SkinInst::defId, request.skinDefId) && skin &&
                               skin->heroCardId == request.cardDefId;
            // The standard skin needs no entry among the player's skins. Owning the hero is enough
            // to go back to it.
            response.success = owned || (request.skinDefId == SkinDef::STANDARD_ID &&
                                         TypeOfCard(request.cardDefId) == eCardType::Hero &&
                                         Owns(player, request.cardDefId));
            if (response.success)
                Hold(player.skinsEquipped, &CardSkinEquip::cardDefId, request.cardDefId)->skinDefId =
                    request.skinDefId;
            response.equippedSkins = player.skinsEquipped;
        });
}
