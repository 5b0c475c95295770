#pragma once
#include "engine/anim/Animation.hpp"
#include "engine/core/Asset.hpp"
#include "engine/core/Math.hpp"
#include <string>
#include <string_view>
#include <vector>

// One bone as it stands at rest, in the space of its parent.
struct BoneData {
    std::string name;
    int parent = -1;   // always earlier in the list
    float x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1;
};

// Which colour of its skeleton a slot takes. All of them fade with it.
enum class eSlotTint { Skeleton, None, Accent };

// A place in the draw order. It shows one of its pictures, or none.
struct SlotData {
    std::string name;
    int bone = 0;
    int picture = -1;   // at rest; -1 = none
    Color color;
    eSlotTint tint = eSlotTint::Skeleton;
};

// A picture has one name in all skins, and each skin may draw something else under it.
struct PictureData {
    std::string name;
    int slot = 0;
};

// A part of a texture as it lies on a bone: its lower left corner, and its lower and its left edge from there.
struct Region {
    Vec2 corner{0}, right{0}, up{0};
    Vec2 uvMin{0}, uvMax{0};   // v grows downwards
    int page = 0;
};

struct Skin {
    std::string name;
    std::vector<int16_t> regions;   // by picture; -1 = nothing to draw
};

// What all characters of one kind share: bones, pictures, skins and animations.
class SkeletonData : public Asset {
public:
    // Text that is no sound skeleton throws a runtime_error.
    static Ptr<SkeletonData> Read(std::string_view json);
    std::string FindFault() const;   // empty when every index inside points to something

    int FindBone(std::string_view name) const;   // -1 = none
    int FindSlot(std::string_view name) const;
    const Skin* FindSkin(std::string_view name) const;
    const Animation* FindAnimation(std::string_view name) const;

    std::string name;
    std::vector<std::string> pages;   // resource paths of the materials
    std::vector<BoneData> bones;
    std::vector<SlotData> slots;
    std::vector<PictureData> pictures;
    std::vector<Region> regions;
    std::vector<Skin> skins;       // the first is worn until another is chosen
    std::vector<uint16_t> order;   // slots from back to front
    std::vector<Animation> animations;
};
