#pragma once
#include "definitions/SharedEnums.hpp"
#include "engine/core/Ptr.hpp"
#include <string>
#include <vector>

class CardDef;
class ChestDef;
class EmoteDef;

// What a player owns and has chosen. The server sends these records; whoever holds one sees later answers in it.
// An id of -1 names nothing. Def() answers none for an id that no definition has.

struct CardInst {
    CardInst() = default;
    explicit CardInst(int cardDefId) : cardDefId(cardDefId), level(1) {}

    int cardDefId = 0;
    int level = 0;
    int progress = 0;    // duplicates collected for the next level
    int timesUsed = 0;   // in matches

    Ptr<CardDef> Def() const;
    // Whether no further level follows. Else `cardsLeft` is what stays of cards and wildcards after the next one;
    // below 0 they don't suffice.
    bool MaxLevel(int& cardsLeft) const;
    bool NextLevelIsMax() const;
    int GetEquippedSkinId() const;
};

struct WildcardInst {
    eRarityType rarity = eRarityType::Common;
    int amount = 0;
};

struct TeamInst {
    static constexpr size_t SLOTS = 6;   // besides hero and engine

    int teamIndex = 0;
    int ruvududoCardDefId = 0;   // hero
    Ptr<CardInst> ruvududoCardInst;
    int engineCardDefId = 0;
    std::vector<int> equippedCardsDefIds;   // troops and spells by slot, -1 an empty one
    std::vector<Ptr<CardInst>> equippedCardInsts;

    void UpdateTeams(std::vector<int> teamIds) { equippedCardsDefIds = std::move(teamIds); }
    bool HasTeamFighterSelected(int cardDefId) const;   // in one of its slots
    std::string DeckURI() const;   // the link that lets others copy it, with the player's name
    // Its slots, with every card that the other deck has too at the place that it has there.
    std::vector<int> LinedUpWith(const TeamInst& other) const;
};

struct CardSkinEquip {
    int cardDefId = 0;
    int skinDefId = 0;
};

struct SkinInst {
    int defId = 0;
};

struct EmoteInst {
    int defId = 0;
    int slot = 0;   // on the emote wheel

    Ptr<EmoteDef> Def() const;
};

struct SettingsInst {
    SettingsInst() = default;
    SettingsInst(int settingId, int selectedIndex) : settingId(settingId), selectedIndex(selectedIndex) {}

    int settingId = 0;
    int selectedIndex = 0;   // of a toggle: 1 is on

    void SetToggle(bool on) { selectedIndex = on ? 1 : 0; }
    bool GetToggle() const { return selectedIndex == 1; }
};

struct ChestInst {
    static constexpr int NO_SLOT = -1;

    int64_t id = 0;
    int chestDefId = 0;
    int tier = 0;
    int progress = 0;   // crowns
    int goal = 0;

    int clientSideSlotIndex = NO_SLOT;   // its own until it is opened, whatever the order; not sent

    Ptr<ChestDef> Def() const;
    int UnlockTimeSeconds() const;
    int OpenImmediatelyGemCost() const;
    bool IsFull() const { return progress >= goal; }
    int CostToFill() const;   // gems for the crowns that it lacks
};

struct PlayerStat {
    ePlayerStatType stat = ePlayerStatType::None;
    int value = 0;
    bool changed = false;
};

enum class eSecretType {
    None,
    StarBurster,
    DummyBeater,
    ClickedAbout,
    YouOnTheNews,
    Famous,
    ChangeName,
    ShareDeck,
    AllSpells,
    DragonDrop,
    FreeGifts,
    ProfileIcon,
    MasterOfUnlocking,
    CrackEgg,
    FindSecrets,
    BeatFriend,
    Count
};

enum class eSecretState { NotSeen, SeenNotCollected, SeenAndCollected };

struct SecretInst {
    eSecretType Type = eSecretType::None;
    eSecretState State = eSecretState::NotSeen;

    bool IsSeen() const { return State != eSecretState::NotSeen; }
    bool IsReadyToCollect() const { return State == eSecretState::SeenNotCollected; }
    bool IsCollected() const { return State == eSecretState::SeenAndCollected; }
};
