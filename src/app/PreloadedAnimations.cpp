/*
 * Loads the skeletons of known paths and of the player's heroes ahead of their use and holds them
 * in one map by path. A card id is resolved to a path through the definitions, and both public
 * ways of preloading end in PreloadAnimationAsset, which drops repeats and logs failures.
 * PlayerManager::playerData must be filled before PreloadPlayerAnimations runs.
 */
#include "app/PreloadedAnimations.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/StoreRecords.hpp"
#include "core/KivLogger.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Assets.hpp"

// Goes from the card through its typeDefId to a definition of type T, and from there to the
// skeleton. The caller chooses T to fit the kind of card. A gap anywhere on the way gives an empty
// path.
template <class T> static std::string AnimationOfCard(int cardId) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(cardId);
    const auto unit = card ? KivDefinition::LookupDefinition<T>(card->typeDefId) : nullptr;
    return unit && unit->animationDef ? unit->animationDef->skeletonDataPath : "";
}

std::string PreloadedAnimations::GetHeroAnimationAsset(int cardId) {
    return AnimationOfCard<RuvududoDef>(cardId);
}
std::string PreloadedAnimations::GetFighterAnimationAsset(int cardId) {
    return AnimationOfCard<TeamFighterDef>(cardId);
}

void PreloadedAnimations::PreloadAnimationAsset(const std::string& path) {
    // A hero who is both in the store and in the team is loaded once. Failed paths are not
    // entered, so they are tried and logged again.
    if (loadingSet.contains(path)) return;
    // An empty path, as from an unknown card, never reaches Assets::Load but is logged like a
    // failed load.
    const auto data = path.empty() ? nullptr : Assets::Load<SkeletonData>(path);
    if (!data) return KivLogger::LogError("Attempted to preload a null animation asset");
    // The map holds a Ptr, which keeps the skeleton loaded as long as this object lives.
    loadingSet[path] = data;
}

void PreloadedAnimations::PreloadStaticAnimations(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) PreloadAnimationAsset(path);
}

void PreloadedAnimations::PreloadPlayerAnimations() {
    const PlayerClientData& player = *PlayerManager::playerData;
    for (const auto& offered : player.dailyStoreData->skins) {
        const auto skin = KivDefinition::LookupDefinition<SkinDef>(offered->skinDefId);
        // An unknown skin ends this loop, so the skins after it are not preloaded; offers and the
        // team still follow.
        if (!skin) {
            KivLogger::LogError("Error preloading shop skin animations: there is no skin {0}",
                                offered->skinDefId);
            break;
        }
        PreloadAnimationAsset(GetHeroAnimationAsset(skin->heroCardId));
    }
    for (const auto& offered : player.scheduledOfferData) {
        const auto offer = KivDefinition::LookupDefinition<IAPOfferDef>(offered->offerDefId);
        // Known offers of another type are passed over. An unknown offer is let through on purpose
        // of the test, to be logged below.
        if (offer && offer->offerType != eIAPOfferType::Hero) continue;
        const auto hero =
            offer ? KivDefinition::LookupDefinition<IAPHeroOfferDef>(offer->offerTypeDefId) : nullptr;
        // Catches both a missing offer and a hero offer whose own definition is missing. Either
        // ends the loop, but the team's hero is still loaded.
        if (!hero) {
            KivLogger::LogError("Error preloading shop bundle animations: there is no offer {0}",
                                offered->offerDefId);
            break;
        }
        PreloadAnimationAsset(GetHeroAnimationAsset(hero->heroCardId));
    }
    if (const auto team = PlayerManager::CurrentTeam())
        PreloadAnimationAsset(GetHeroAnimationAsset(team->ruvududoCardDefId));
    else
        KivLogger::LogError("Error preloading team hero animations: the player has no team");
}
