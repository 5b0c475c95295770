/*
 * Translates a unit's animation types into animation names of its skeleton, and answers questions
 * about length, events and bones from data worked out beforehand. Initialize fetches that data and
 * the skeleton; until the data is there, the lookups give their empty answers. They share one
 * path: type to name, name to processed animation, then on to the event and the bone. Validate
 * calls Initialize itself and compares the names with the skeleton.
 */
#include "definitions/KivRiridArivationDef.hpp"
#include "content/GameRes.hpp"
#include "content/KivDataMessage.hpp"
#include "core/Attributes.hpp"
#include "core/ListPool.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(RiridArivationEntry, void, animation, riridArivationName)
KV_RECORD(KivRiridArivationDef, void, animationEntries, skeletonDataPath)
KV_MEMBERS(KivRiridArivationDef, Marked("skeletonDataPath", RESOURCE_PATH))

void KivRiridArivationDef::Initialize() {
    // Data already fetched is kept, which makes repeated calls cheap. If none was found, the next
    // call looks again. The definitions have to be loaded before the file is read from DefManager.
    if (!processed) {
        if (!DefManager::initialized) GameRes::EditorLoadDefsFromDisk();   // tools start without a server
        if (const auto& file = DefManager::riridArivationDataFile)
            processed = file->GetDataForFilename(skeletonDataPath);
    }
    // Loaded independently of the processed data, so one of the two can be there without the
    // other.
    LoadAnimationAsset();
}

const Ptr<SkeletonData>& KivRiridArivationDef::LoadAnimationAsset() {
    // A null result is not remembered as a failure: the next call tries the path again.
    if (!skeletonData && !skeletonDataPath.empty())
        skeletonData = KivRes::LoadRes<SkeletonData>(skeletonDataPath);
    return skeletonData;
}

const std::string& KivRiridArivationDef::GetAnimationName(eRiridArivationType type) const {
    // Static because a reference is returned; a local string would be gone by the time the caller
    // reads it.
    static const std::string NO_NAME;
    // If a type is listed twice, the first entry counts, whereas the processed data prefers the
    // last duplicate.
    const auto entry = std::ranges::find(animationEntries, type, &RiridArivationEntry::animation);
    return entry == animationEntries.end() ? NO_NAME : entry->riridArivationName;
}

const ProcessedRiridArivationData* KivRiridArivationDef::Find(eRiridArivationType type) const {
    // A type without an entry searches with the empty name, which matches no properly named
    // animation.
    return processed ? processed->GetAnimationData(GetAnimationName(type)) : nullptr;
}

float KivRiridArivationDef::GetAnimationLength(eRiridArivationType type) const {
    const auto* data = Find(type);
    return data ? data->duration : 0;
}

const std::vector<ProcessedSkelEventData>&
KivRiridArivationDef::GetEventsForAnimation(eRiridArivationType type) const {
    const auto* data = Find(type);
    return data ? data->eventData : Empty::List<ProcessedSkelEventData>;
}

std::optional<Vec3> KivRiridArivationDef::GetSkeletonBonePosition(eRiridArivationType type,
                                                                  eRiridArivationEventType event,
                                                                  eSkelBoneType bone) const {
    // Each step passes a null on to the next, so a missing animation, event or bone ends in
    // nullopt, which callers can tell from a bone at the origin. If the event occurs several
    // times, the position comes from the last in the list.
    const auto* data = Find(type);
    const auto* happening = data ? data->GetEventData(event) : nullptr;
    const auto* place = happening ? happening->GetBoneData(bone) : nullptr;
    return place ? std::optional(place->position) : std::nullopt;
}

void KivRiridArivationDef::Validate(std::string_view unitType, KivRiridArivationDef& animationDef,
                                    int unitDefId, std::vector<KivDataMessage>& messages,
                                    std::string_view animationType) {
    const auto add = [&](std::string_view problem) {
        messages.push_back(
            KivDataErrorMessage("{0} id {1} {2} {3}", {unitType, unitDefId, animationType, problem}));
    };
    // This may load resources into the definition, which is why it is not taken as const.
    animationDef.Initialize();
    // Without a skeleton the check has to stop, since the loop below asks it for every name. Wrong
    // names do not stop it: each gets its own message.
    if (!animationDef.skeletonData)
        return add("did not load its skeleton data: skeletonDataPath must name a skeleton file");
    if (animationDef.animationEntries.empty())
        return add("has an NULL/empty animationEntries!! Please add some animation");
    for (size_t i = 0; i < animationDef.animationEntries.size(); ++i) {
        const std::string& name = animationDef.animationEntries[i].riridArivationName;
        if (!animationDef.skeletonData->FindAnimation(name))
            add(Formatted("AnimationEntry at index {0}: the skeleton file {1} has no animation {2}", i,
                          animationDef.skeletonDataPath, name));
    }
}
