#pragma once
#include "definitions/UnitEnums.hpp"
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include <optional>
#include <vector>

class SkeletonData;
enum class eRiridArivationEventType;
struct KivDataMessage;
struct ProcessedRiridArivationData;
struct ProcessedSkelEventData;
struct ProcessedSkelFileData;

struct RiridArivationEntry {
    eRiridArivationType animation = eRiridArivationType::None;
    std::string riridArivationName;   // in the skeleton
};

// A skeleton, and which of its animations are a unit's. What happens when in them was worked out with the definitions,
// so it is known without playing them.
struct KivRiridArivationDef {
    std::vector<RiridArivationEntry> animationEntries;
    std::string skeletonDataPath;

    Ptr<SkeletonData> skeletonData;   // none until Initialize, or without such a file
    Ptr<ProcessedSkelFileData> processed;

    void Initialize();                               // as often as you like
    const Ptr<SkeletonData>& LoadAnimationAsset();   // the skeleton alone

    // A unit that lacks the animation has an empty name, length 0, no events and no bones for it.
    const std::string& GetAnimationName(eRiridArivationType type) const;
    float GetAnimationLength(eRiridArivationType type) const;   // seconds
    const std::vector<ProcessedSkelEventData>& GetEventsForAnimation(eRiridArivationType type) const;
    std::optional<Vec3> GetSkeletonBonePosition(eRiridArivationType type, eRiridArivationEventType event,
                                                eSkelBoneType bone) const;

    // For the tools: adds an error for a missing skeleton and for each animation that it lacks. `animationType` says
    // which of the unit's sets this is.
    static void Validate(std::string_view unitType, KivRiridArivationDef& animationDef, int unitDefId,
                         std::vector<KivDataMessage>& messages, std::string_view animationType);

private:
    const ProcessedRiridArivationData* Find(eRiridArivationType type) const;
};
