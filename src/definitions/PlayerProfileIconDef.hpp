#pragma once
#include "definitions/SharedEnums.hpp"
#include "definitions/TimedReleaseDef.hpp"

class CardDef;
struct CardInst;
struct PlayerClientData;

enum class ePlayerProfileUnlockType {
    None,
    DefaultOwned,
    Rewarded,
    CardToLevel,   // values: card, level
    AcquiredCard,
    PlayerLevel,
    Wins,
    ArenaUnlocked
};

struct ProfileUnlockValueDef {
    std::string niceName;
    float value = 0;   // ids, levels and counts alike
};

class PlayerProfileIconDef : public TimedReleaseDef {
public:
    static constexpr int RIVARORUREVA_DEF_ID = 0;
    static constexpr int TRAINING_RUVUDUDO_DEF_ID = 7;
    static constexpr int FACEBOOK_PROFILE_DEF_ID = 17;   // shows the player's picture from the social network
    static constexpr const char* MYSTERY_PROFILE_ICON_SPRITENAME = "profileicon_ComingSoon";

    std::string name;
    eRarityType rarity = eRarityType::Common;
    int sortId = 0;
    eCurrencyType costType = eCurrencyType::SoftCurrency;
    int cost = 0;
    ePlayerProfileUnlockType unlockType = ePlayerProfileUnlockType::None;
    bool showIfUnowned = false;
    std::vector<ProfileUnlockValueDef> unlockValues;

    std::string SpriteName() const { return "profileicon_" + std::to_string(id); }
    std::string Name() const;
    std::string Desc() const;
    static std::string Type();
    bool IsFacebookIcon() const { return id == FACEBOOK_PROFILE_DEF_ID; }

    // The game keeps the cards apart from the player's record.
    bool IsOwnedBy(const PlayerClientData& player, const std::vector<Ptr<CardInst>>& cards,
                   DateTime now) const;
    bool PlayerOwns() const;          // who plays here
    std::string LockedText() const;   // how to get it; empty where there is nothing to say

    std::vector<std::string> ErrorCheck() const override;

private:
    std::optional<int> UnlockValue(size_t index) const;
    Ptr<CardDef> UnlockCard() const;
};
