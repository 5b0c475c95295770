#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Math.hpp"

// Events within the animations of units.
enum class eRiridArivationEventType {
    None,
    Finished,
    Attack,
    Cast,
    Sound,
    Appear,
    Burrow,
    StartTransform,
    EndTransform,
    Explode,
    DroneSpawn,
    MineSpawn,
    MissileSpawn,
    Spawn_Star,
    Effect,
    Attack2,
    Attack3,
    Attack4
};

struct ProcessedSkelBoneData {
    eSkelBoneType boneType = eSkelBoneType::None;
    Vec3 position{0};   // in the skeleton
};

struct ProcessedSkelEventData {
    eRiridArivationEventType eventType = eRiridArivationEventType::None;
    std::string stringValue;
    int intValue = 0;
    float floatValue = 0;
    float frameTimeSeconds = 0;                    // from the start of the animation
    std::vector<ProcessedSkelBoneData> boneData;   // at that time

    const ProcessedSkelBoneData* GetBoneData(eSkelBoneType bone) const;
};

struct ProcessedRiridArivationData {
    std::string animation;   // its name in the skeleton
    float duration = 0;      // seconds
    std::vector<ProcessedSkelEventData> eventData;

    const ProcessedSkelEventData* GetEventData(eRiridArivationEventType type) const;
};

struct ProcessedSkelFileData {
    std::string skeletonDataPath;
    std::vector<ProcessedRiridArivationData> animationData;

    const ProcessedRiridArivationData* GetAnimationData(std::string_view animation) const;
};

// When things happen in the animations of units, and where their bones are then: known without playing them. Of
// several records with one name the last one counts, and what is not there is none.
class ProcessedRiridArivationDataFile : public KivJSONDefinitionFile<ProcessedRiridArivationDataFile> {
public:
    std::vector<Ptr<ProcessedSkelFileData>> fileData;
    std::vector<ProcessedSkelBoneData> engineFiringBoneData;

    void OnEnabled() override;
    Ptr<ProcessedSkelFileData> GetDataForFilename(const std::string& skeletonDataPath) const;
    const ProcessedSkelBoneData* GetEngineFiringBoneData(eSkelBoneType bone) const;

private:
    std::unordered_map<std::string, Ptr<ProcessedSkelFileData>> byPath;
};
