/*
 * Holds what was worked out in advance about skeleton files: the length of their animations, the
 * events in them and where bones are at those events. A search descends from file to animation to
 * event to bone, one call for each level. Files are found through a map that OnEnabled fills, so
 * it must run before GetDataForFilename; the levels below are plain lists.
 */
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "core/ListExtensions.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eRiridArivationEventType, None, Finished, Attack, Cast, Sound, Appear, Burrow, StartTransform,
        EndTransform, Explode, DroneSpawn, MineSpawn, MissileSpawn, Spawn_Star, Effect, Attack2, Attack3,
        Attack4)
KV_RECORD(ProcessedSkelBoneData, void, boneType, position)
KV_RECORD(ProcessedSkelEventData, void, eventType, stringValue, intValue, floatValue, frameTimeSeconds,
          boneData)
KV_RECORD(ProcessedRiridArivationData, void, animation, duration, eventData)
KV_RECORD(ProcessedSkelFileData, void, skeletonDataPath, animationData)
KV_RECORD(ProcessedRiridArivationDataFile, void, fileData, engineFiringBoneData)

// A skeleton has few animations, and these few events and bones: looking through them is quick.
template <class T, class K>
static const T* FindLast(const std::vector<T>& list, auto T::*field, const K& key) {
    // Goes from the back, so the last of several equal keys wins.
    const auto found =
        std::find_if(list.rbegin(), list.rend(), [&](const T& item) { return item.*field == key; });
    // The pointer leads into the list itself, so it is good only while the list lives and is not
    // changed.
    return found == list.rend() ? nullptr : &*found;
}

const ProcessedSkelBoneData* ProcessedSkelEventData::GetBoneData(eSkelBoneType bone) const {
    return FindLast(boneData, &ProcessedSkelBoneData::boneType, bone);
}

const ProcessedSkelEventData* ProcessedRiridArivationData::GetEventData(eRiridArivationEventType type) const {
    return FindLast(eventData, &ProcessedSkelEventData::eventType, type);
}

const ProcessedRiridArivationData* ProcessedSkelFileData::GetAnimationData(std::string_view animation) const {
    return FindLast(animationData, &ProcessedRiridArivationData::animation, animation);
}

void ProcessedRiridArivationDataFile::OnEnabled() {
    // If two records name the same path, the later one replaces the earlier.
    for (const auto& file : fileData) byPath[file->skeletonDataPath] = file;
}

Ptr<ProcessedSkelFileData>
ProcessedRiridArivationDataFile::GetDataForFilename(const std::string& skeletonDataPath) const {
    return ValueOrDefault(byPath, skeletonDataPath);
}

const ProcessedSkelBoneData*
ProcessedRiridArivationDataFile::GetEngineFiringBoneData(eSkelBoneType bone) const {
    // These bones belong to the data file as a whole, so neither a skeleton nor an animation has
    // to be named.
    return FindLast(engineFiringBoneData, &ProcessedSkelBoneData::boneType, bone);
}
