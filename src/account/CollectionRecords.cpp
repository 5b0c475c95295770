/*
 * Lists, for the engine's record macros, the fields of the records in a player's collection and
 * the values of two enums. The names are those of the members themselves, so renaming a member
 * means changing it here too. Of a chest's fields, clientSideSlotIndex alone is marked NotSaved.
 */
#include "account/CollectionRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(CardInst, void, cardDefId, level, progress, timesUsed)
KV_RECORD(WildcardInst, void, rarity, amount)
KV_RECORD(TeamInst, void, teamIndex, ruvududoCardDefId, ruvududoCardInst, engineCardDefId,
          equippedCardsDefIds, equippedCardInsts)
KV_RECORD(CardSkinEquip, void, cardDefId, skinDefId)
KV_RECORD(SkinInst, void, defId)
KV_RECORD(EmoteInst, void, defId, slot)
KV_RECORD(SettingsInst, void, settingId, selectedIndex)
KV_RECORD(ChestInst, void, id, chestDefId, tier, progress, goal, (clientSideSlotIndex, NotSaved))
KV_RECORD(PlayerStat, void, stat, value, changed)
KV_ENUM(eSecretType, None, StarBurster, DummyBeater, ClickedAbout, YouOnTheNews, Famous, ChangeName,
        ShareDeck, AllSpells, DragonDrop, FreeGifts, ProfileIcon, MasterOfUnlocking, CrackEgg, FindSecrets,
        BeatFriend, Count)
KV_ENUM(eSecretState, NotSeen, SeenNotCollected, SeenAndCollected)
KV_RECORD(SecretInst, void, Type, State)
