#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/draw/Vertex.hpp"
#include <string_view>
#include <vector>

class SkeletonData;
struct Skin;

// A run of quads from one texture page.
struct SkeletonBatch {
    int page;
    uint32_t firstQuad, quads;
};

// Where one character's bones are now, and what it looks like.
class Skeleton {
public:
    explicit Skeleton(Ptr<SkeletonData> data);
    const SkeletonData& Data() const { return *data; }

    Color color;                   // of the slots that take it; its alpha fades all of them
    Color accent = Color::CLEAR;   // of those that take it in place of that colour
    bool flipX = false;            // mirrored about the root

    // False, and nothing changes, when there is no skin of that name.
    bool SetSkin(std::string_view name);
    const Skin& GetSkin() const { return *skin; }

    void ToRest();                                     // bones and slots as the data has them
    void UpdateWorld();                                // after the pose or the flip has changed
    uint32_t Version() const { return version; }       // grows with each such update
    void SizeSlot(std::string_view name, Vec2 size);   // for good, whatever animations say; 0 hides it

    // In the skeleton's own space, mirrored when it is. A bone that does not exist is at the origin.
    Vec2 BonePosition(int bone) const;
    float BoneRotation(int bone) const;

    // Four vertices for each visible slot, from back to front; the vectors keep their memory.
    void BuildMesh(std::vector<Vertex>& vertices, std::vector<SkeletonBatch>& batches) const;

    // Five numbers for each bone (x, y, rotation, scale x, scale y), then four for each slot (r, g, b, a).
    enum { X, Y, ROTATION, SCALE_X, SCALE_Y, PER_BONE, PER_SLOT = 4 };
    std::vector<float> pose;
    std::vector<int> pictures;   // by slot; -1 = none
    const uint16_t* order;       // slots from back to front

private:
    struct World {
        float a, b, c, d, x, y;   // columns: where the bone's x axis and y axis point
    };
    Ptr<SkeletonData> data;
    const Skin* skin;
    std::vector<float> restPose;
    std::vector<World> world;
    std::vector<Vec2> sizes;   // by slot
    uint32_t version = 0;
};
