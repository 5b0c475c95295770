/*
 * Loads the shared data of one kind of character from JSON and checks it before it is handed out.
 * The loader passes the text of a .skeleton file to Read, which builds the records and then asks
 * FindFault whether their indices fit together. Skeleton uses these indices without testing their
 * upper bounds, so a new index in the format needs its check in FindFault as well.
 */
#include "engine/anim/SkeletonData.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(BoneData, void, name, parent, x, y, rotation, scaleX, scaleY)
KV_ENUM(eSlotTint, Skeleton, None, Accent)
KV_RECORD(SlotData, void, name, bone, picture, color, tint)
KV_RECORD(PictureData, void, name, slot)
KV_RECORD(Region, void, corner, right, up, uvMin, uvMax, page)
KV_RECORD(Skin, void, name, regions)
KV_RECORD(SkeletonData, Asset, name, pages, bones, slots, pictures, regions, skins, order, animations)

namespace {
template <class List> int IndexOf(const List& list, std::string_view name) {
    // The first of equal names counts.
    const auto found = std::find_if(list.begin(), list.end(), [name](auto& x) { return x.name == name; });
    return found == list.end() ? -1 : int(found - list.begin());
}
template <class List> auto* Find(const List& list, std::string_view name) {
    const int i = IndexOf(list, name);
    return i < 0 ? nullptr : &list[i];
}
}   // namespace

static const AssetLoader<SkeletonData> loader({".skeleton"}, [](const Bytes& file, const std::string&) {
    return SkeletonData::Read(AsText(file));
});

Ptr<SkeletonData> SkeletonData::Read(std::string_view json) {
    std::string problem;
    auto data = Json::Make<SkeletonData>(json, &problem);
    // Replaces the parser's text, so an empty one now means that the data is sound. Without data
    // the parser's text stays and is thrown.
    if (data) problem = data->FindFault();
    if (!problem.empty()) throw std::runtime_error("damaged skeleton: " + problem);
    return data;
}

int SkeletonData::FindBone(std::string_view name) const { return IndexOf(bones, name); }
int SkeletonData::FindSlot(std::string_view name) const { return IndexOf(slots, name); }
const Skin* SkeletonData::FindSkin(std::string_view name) const { return Find(skins, name); }
const Animation* SkeletonData::FindAnimation(std::string_view name) const { return Find(animations, name); }

// Files arrive with downloads, and nothing checks an index again while it draws.
std::string SkeletonData::FindFault() const {
    // Compared as signed 64-bit numbers, so that -1 stays negative; beside an unsigned size it
    // would become a huge number.
    const auto within = [](int64_t index, const auto& list) {
        return index >= 0 && index < int64_t(list.size());
    };
    const auto isOrder = [&](const std::vector<uint16_t>& list) {
        // Skeleton::BuildMesh reads one entry for each slot, so a shorter list would be read past
        // its end.
        return list.size() == slots.size() &&
               std::all_of(list.begin(), list.end(), [&](uint16_t slot) { return within(slot, slots); });
    };
    // A picture must belong to the very slot that shows it.
    const auto shows = [&](int slot, int picture) {
        return within(slot, slots) &&
               (picture == -1 || (within(picture, pictures) && pictures[picture].slot == slot));
    };
    // A Skeleton puts on the first skin as soon as it is made.
    if (skins.empty()) return "it has no skin";
    if (!isOrder(order)) return "the draw order does not fit the slots";
    for (size_t i = 0; i < bones.size(); ++i) {
        // Bone 2 may have -1, 0 or 1 as its parent. Skeleton::UpdateWorld goes through the list
        // once, and for a later parent it would read a matrix that is not computed yet.
        if (bones[i].parent < -1 || bones[i].parent >= int(i))
            return "bone " + bones[i].name + " comes before its parent";
    }
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!within(slots[i].bone, bones) || !shows(int(i), slots[i].picture)) return "slot " + slots[i].name;
    }
    for (const Region& r : regions) {
        if (!within(r.page, pages)) return "a region lies on page " + std::to_string(r.page);
    }
    for (const Skin& s : skins) {
        // A skin is indexed by picture, so it needs an entry for each of them, even where that is
        // -1.
        const bool sound = s.regions.size() == pictures.size() &&
                           std::all_of(s.regions.begin(), s.regions.end(),
                                       [&](int r) { return r == -1 || within(r, regions); });
        if (!sound) return "skin " + s.name;
    }
    // Channels address the pose as one flat list: 2 bones and 3 slots make 2 * 5 + 3 * 4 = 22
    // numbers, so targets run from 0 to 21.
    const size_t poseSize = bones.size() * Skeleton::PER_BONE + slots.size() * Skeleton::PER_SLOT;
    for (const Animation& a : animations) {
        const auto channelIsSound = [&](const AnimationChannel& c) {
            // Added in 64 bits, so that a large first cannot wrap round to a small sum and pass. A
            // first of 8 and a count of 4 need at least 12 times.
            return c.target < poseSize && c.count > 0 && uint64_t(c.first) + c.count <= a.times.size();
        };
        // Channels are checked against times alone; the equal length makes the same range hold for
        // curves.
        const bool sound =
            a.duration >= 0 && a.times.size() == a.curves.size() &&
            std::all_of(a.channels.begin(), a.channels.end(), channelIsSound) &&
            std::all_of(a.pictureKeys.begin(), a.pictureKeys.end(),
                        [&](auto& k) { return shows(k.slot, k.picture); }) &&
            std::all_of(a.orderKeys.begin(), a.orderKeys.end(), [&](auto& k) { return isOrder(k.order); });
        if (!sound) return "animation " + a.name;
    }
    return {};
}
