#include "definitions/PlayerProfileIconDef.hpp"
#include "content/KivLoc.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(ePlayerProfileUnlockType, None, DefaultOwned, Rewarded, CardToLevel, AcquiredCard, PlayerLevel, Wins,
        ArenaUnlocked)
KV_RECORD(ProfileUnlockValueDef, void, niceName, value)
KV_RECORD(PlayerProfileIconDef, TimedReleaseDef, name, rarity, sortId, costType, cost, unlockType,
          showIfUnowned, unlockValues)

std::string PlayerProfileIconDef::Name() const {
    return KivLoc::GetText("ui_profile_icon_name_" + std::to_string(id));
}
std::string PlayerProfileIconDef::Desc() const {
    return KivLoc::GetText("ui_profile_icon_desc_" + std::to_string(id));
}
std::string PlayerProfileIconDef::Type() { return KivLoc::GetText("ui_profile_icon"); }

std::vector<std::string> PlayerProfileIconDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Add(TimedReleaseDef::ErrorCheck());
    if (unlockType == ePlayerProfileUnlockType::AcquiredCard)
        problems.UnlessEnabled<CardDef>(unlockValues.empty() ? -1 : int(unlockValues[0].value),
                                        "unlockValues");
    return problems.found;
}
