#include "Skeletons.hpp"
#include "Definitions.hpp"
#include "Records.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"

namespace {

std::vector<ProcessedSkelBoneData> BonesAt(Skeleton& skeleton, const Animation& animation, float time) {
    animation.Apply(skeleton, time);
    skeleton.UpdateWorld();
    std::vector<ProcessedSkelBoneData> bones;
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

}   // namespace

ProcessedRiridArivationDataFile ProcessSkeletons(const Definitions& definitions, const std::string& resources,
                                                 Problems& problems) {
    ProcessedRiridArivationDataFile all;
    std::map<std::string, Ptr<SkeletonData>> known;
    const auto use = [&](const KivRiridArivationDef& def) {
        const std::string& path = def.skeletonDataPath;
        const std::string file = resources + "/" + path + ".skeleton";
        if (path.empty() || !Files::Exists(file)) return;   // told with everything else that is missing
        const auto [entry, isNew] = known.try_emplace(path);
        if (isNew) {
            entry->second = SkeletonData::Read(Files::ReadText(file));
            all.fileData.push_back(Process(path, entry->second));
        }
        for (const RiridArivationEntry& animation : def.animationEntries)
            if (!entry->second->FindAnimation(animation.riridArivationName))
                problems.push_back(path + ": there is no animation " + animation.riridArivationName);
    };
    for (const Definitions::File& file : definitions.files)
        ForEachRecord(file.content.get(), *file.type, [&](const void* record, const TypeInfo& type) {
            if (&type == &TypeOf<KivRiridArivationDef>())
                use(*static_cast<const KivRiridArivationDef*>(record));
            if (&type != &TypeOf<EngineDef>() || !all.engineFiringBoneData.empty()) return;
            // All castles shoot from the same place.
            const auto& castle = static_cast<const EngineDef*>(record)->animationDef;
            if (!castle) return;
            use(*castle);
            for (const auto& processed : all.fileData)
                if (processed->skeletonDataPath == castle->skeletonDataPath)
                    if (const auto* attack = processed->GetAnimationData(
                            castle->GetAnimationName(eRiridArivationType::Attack)))
                        if (const auto* shot = attack->GetEventData(eRiridArivationEventType::Attack))
                            all.engineFiringBoneData = shot->boneData;
        });
    return all;
}
