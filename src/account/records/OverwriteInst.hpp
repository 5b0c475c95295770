#pragma once

struct AdData;
struct CardInst;
struct CardSkinEquip;
struct ChestInst;
struct DailyBonusInitiativeData;
struct EmoteInst;
struct FreeItemData;
struct PlayerFacebookLink;
struct PlayerQuestInst;
struct PlayerScheduledOfferData;
struct PlayerSeasonInst;
struct PlayerVIPData;
struct SeasonChallengeInst;
struct SecretInst;
struct SettingsInst;
struct SkinInst;
struct TeamInst;
struct WildcardInst;

// Take over what the server changes in a record, and leave alone what tells records apart and what only this device
// knows.
void OverwriteInst(CardInst& held, const CardInst& incoming);
void OverwriteInst(WildcardInst& held, const WildcardInst& incoming);
void OverwriteInst(TeamInst& held, const TeamInst& incoming);
void OverwriteInst(SkinInst& held, const SkinInst& incoming);
void OverwriteInst(CardSkinEquip& held, const CardSkinEquip& incoming);
void OverwriteInst(EmoteInst& held, const EmoteInst& incoming);
void OverwriteInst(SettingsInst& held, const SettingsInst& incoming);
void OverwriteInst(DailyBonusInitiativeData& held, const DailyBonusInitiativeData& incoming);
void OverwriteInst(PlayerQuestInst& held, const PlayerQuestInst& incoming);
void OverwriteInst(SecretInst& held, const SecretInst& incoming);
void OverwriteInst(PlayerVIPData& held, const PlayerVIPData& incoming);
void OverwriteInst(AdData& held, const AdData& incoming);
void OverwriteInst(FreeItemData& held, const FreeItemData& incoming);
void OverwriteInst(ChestInst& held, const ChestInst& incoming);
void OverwriteInst(PlayerScheduledOfferData& held, const PlayerScheduledOfferData& incoming);
void OverwriteInst(SeasonChallengeInst& held, const SeasonChallengeInst& incoming);
void OverwriteInst(PlayerFacebookLink& held, const PlayerFacebookLink& incoming);
// Announces challenges that are complete now, and marks those that came as new on this device.
void OverwriteInst(PlayerSeasonInst& held, const PlayerSeasonInst& incoming);
