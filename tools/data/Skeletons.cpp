/*
 * Works out, for the skeletons that units use, where the named bones are at the moment of each
 * typed animation event. ProcessSkeletons walks the unit definitions, loads a skeleton when its
 * path first turns up, lets Process pose it event by event, and validates the definition against
 * it. For units that do not move, the firing bones are looked up in the results gathered so far,
 * until one unit yields some. Validation messages join the problems together at the end.
 */
#include "Skeletons.hpp"
#include "Definitions.hpp"
#include "Records.hpp"
#include "content/KivDataMessage.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"

namespace {

std::vector<ProcessedSkelBoneData> BonesAt(Skeleton& skeleton, const Animation& animation, float time) {
    animation.Apply(skeleton, time);
    // Has to stand between Apply and the reading of positions, or these would belong to the pose
    // before.
    skeleton.UpdateWorld();
    std::vector<ProcessedSkelBoneData> bones;
    // Bones are found by the names of the enumeration's values; those a skeleton lacks are left
    // out, so the lists can differ in length.
    for (const EnumValue& type : TypeOf<eSkelBoneType>().values)
        if (const int bone = skeleton.Data().FindBone(type.name); bone >= 0)
            bones.push_back({eSkelBoneType(type.value), Vec3(skeleton.BonePosition(bone), 0)});
    return bones;
}

Ptr<ProcessedSkelFileData> Process(const std::string& path, const Ptr<SkeletonData>& data) {
    Skeleton skeleton(data);
    auto file = Ptr<ProcessedSkelFileData>::Make();
    file->skeletonDataPath = path;
    for (const Animation& animation : data->animations) {
        ProcessedRiridArivationData& processed = file->animationData.emplace_back();
        processed.animation = animation.name;
        processed.duration = animation.duration;
        for (const AnimationEvent& event : animation.events)   // those that are only for the eye have no type
            if (const auto type = ValueOf<eRiridArivationEventType>(event.name))
                processed.eventData.push_back({*type, event.text, event.intValue, event.floatValue,
                                               event.time, BonesAt(skeleton, animation, event.time)});
    }
    return file;
}

// Gives an empty list when the skeleton, its attack animation or the shot in it is missing; the
// caller then tries again with the next castle.
std::vector<ProcessedSkelBoneData> FiringBones(const ProcessedRiridArivationDataFile& all,
                                               const KivRiridArivationDef& castle) {
    const auto file =
        std::ranges::find(all.fileData, castle.skeletonDataPath, [](auto& f) { return f->skeletonDataPath; });
    if (file == all.fileData.end()) return {};
    const auto* attack = (*file)->GetAnimationData(castle.GetAnimationName(eRiridArivationType::Attack));
    const auto* shot = attack ? attack->GetEventData(eRiridArivationEventType::Attack) : nullptr;
    return shot ? shot->boneData : std::vector<ProcessedSkelBoneData>();
}

}   // namespace

ProcessedRiridArivationDataFile ProcessSkeletons(const Definitions& definitions, const std::string& resources,
                                                 Problems& problems) {
    ProcessedRiridArivationDataFile all;
    std::map<std::string, Ptr<SkeletonData>> known;
    std::vector<KivDataMessage> messages;
    // A copy, with the skeleton alone: its pictures are of no use here.
    const auto use = [&](const UnitDef& unit, KivRiridArivationDef def, const char* animationType) {
        const std::string& path = def.skeletonDataPath;
        const std::string file = resources + "/" + path + ".skeleton";
        // A path is tried once. Without a file its entry stays empty, and later units with that
        // path get the empty one too and are still validated.
        const auto [entry, isNew] = known.try_emplace(path);
        if (isNew && Files::Exists(file)) {
            entry->second = SkeletonData::Read(Files::ReadText(file));
            all.fileData.push_back(Process(path, entry->second));
        }
        def.skeletonData = entry->second;
        KivRiridArivationDef::Validate(NameOf(unit.GetUnitType()), def, unit.id, messages, animationType);
    };
    for (const Definitions::File& file : definitions.files)
        ForEachRecord(file.content.get(), *file.type, [&](const void* record, const TypeInfo& type) {
            // Lets classes derived from UnitDef through as well, and is what makes the cast below
            // valid.
            if (!type.IsA(TypeOf<UnitDef>())) return;
            const auto& unit = *static_cast<const UnitDef*>(record);
            if (!unit.animationDef) return;
            // Has to come before FiringBones, which searches what `use` adds to `all.fileData`.
            use(unit, *unit.animationDef, "animationDef");
            if (unit.transmutation && unit.transmutation->animationOverrideDef)
                use(unit, *unit.transmutation->animationOverrideDef, "animationOverrideDef");
            // All castles shoot from the same place.
            if (!unit.MobileUnit() && all.engineFiringBoneData.empty())
                all.engineFiringBoneData = FiringBones(all, *unit.animationDef);
        });
    for (const KivDataMessage& error : messages) problems.push_back(error.message);
    return all;
}
