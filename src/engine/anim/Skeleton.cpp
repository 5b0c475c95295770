/*
 * Turns a pose, a flat list of numbers for bones and slots, into bone matrices and then into
 * textured quads. ToRest fills the pose from the shared data, UpdateWorld computes the matrices
 * from it, and BuildMesh combines them with the skin, the colours and the slot sizes. After a
 * change of the pose UpdateWorld must run before BuildMesh or the bone queries, which otherwise
 * still see the old matrices.
 */
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/SkeletonData.hpp"

Skeleton::Skeleton(Ptr<SkeletonData> data) : data(std::move(data)) {
    // The parameter of the same name has been moved from, so the member must be read. There has to
    // be a skin, which SkeletonData::FindFault makes sure of.
    const SkeletonData& d = *this->data;
    skin = &d.skins.front();
    for (const BoneData& b : d.bones)
        restPose.insert(restPose.end(), {b.x, b.y, b.rotation, b.scaleX, b.scaleY});
    for (const SlotData& s : d.slots)
        restPose.insert(restPose.end(), {s.color.r, s.color.g, s.color.b, s.color.a});
    pictures.resize(d.slots.size());
    world.resize(d.bones.size());
    sizes.resize(d.slots.size(), Vec2(1));
    // Needs pictures at its full size, and UpdateWorld needs the pose that this sets.
    ToRest();
    UpdateWorld();
}

bool Skeleton::SetSkin(std::string_view name) {
    const Skin* found = data->FindSkin(name);
    if (found) skin = found;
    return found;
}

void Skeleton::ToRest() {
    pose = restPose;
    for (size_t i = 0; i < pictures.size(); ++i) pictures[i] = data->slots[i].picture;
    // Points into the shared data, which this skeleton holds through its Ptr. Slot sizes are not
    // reset here.
    order = data->order.data();
}

void Skeleton::SizeSlot(std::string_view name, Vec2 size) {
    if (const int slot = data->FindSlot(name); slot >= 0) sizes[size_t(slot)] = size;
}

void Skeleton::UpdateWorld() {
    // The constructor already counts one, so 0 can stand for nothing built yet.
    ++version;
    const float* p = pose.data();
    const World root{flipX ? -1.0f : 1.0f, 0, 0, 1, 0, 0};
    // Parents come earlier in the list, so a single pass finds the matrix of the parent done.
    for (size_t i = 0; i < world.size(); ++i, p += PER_BONE) {
        const int parent = data->bones[i].parent;
        const World& w = parent < 0 ? root : world[parent];
        const float angle = p[ROTATION] * DEG_TO_RAD, cos = std::cos(angle), sin = std::sin(angle);
        const float ax = cos * p[SCALE_X], ay = sin * p[SCALE_X], bx = -sin * p[SCALE_Y],
                    by = cos * p[SCALE_Y];
        // Parent times local. With a parent at (10, 0) turned by 90 degrees, a child at x 5 lands
        // at (10, 5).
        world[i] = {w.a * ax + w.c * ay, w.b * ax + w.d * ay,           w.a * bx + w.c * by,
                    w.b * bx + w.d * by, w.a * p[X] + w.c * p[Y] + w.x, w.b * p[X] + w.d * p[Y] + w.y};
    }
}

Vec2 Skeleton::BonePosition(int bone) const {
    return bone < 0 || bone >= int(world.size()) ? Vec2(0) : Vec2(world[bone].x, world[bone].y);
}

float Skeleton::BoneRotation(int bone) const {
    // The angle of the bone's x axis: with flipX a root bone at rotation 0 gives 180.
    return bone < 0 || bone >= int(world.size()) ? 0 : std::atan2(world[bone].b, world[bone].a) * RAD_TO_DEG;
}

void Skeleton::BuildMesh(std::vector<Vertex>& vertices, std::vector<SkeletonBatch>& batches) const {
    vertices.resize(data->slots.size() * 4);   // cut to what is visible below
    batches.clear();
    Vertex* v = vertices.data();
    const float* const colors = pose.data() + data->bones.size() * PER_BONE;
    const auto byte = [](float f) { return uint32_t(Clamp01(f) * 255 + 0.5f); };
    uint32_t quads = 0;
    for (size_t i = 0; i < data->slots.size(); ++i) {
        const int slot = order[i], picture = pictures[slot];
        const int found = picture < 0 ? -1 : skin->regions[picture];
        const float* const c = colors + slot * PER_SLOT;
        const eSlotTint takes = data->slots[slot].tint;
        const Color tint = takes == eSlotTint::Skeleton ? color
                           : takes == eSlotTint::Accent ? accent
                                                        : Color::WHITE;
        const float alpha = c[3] * color.a * (takes == eSlotTint::Accent ? accent.a : 1);
        // A skipped slot uses up no vertices, so v and quads stay in step.
        if (found < 0 || alpha <= 0 || sizes[slot] == Vec2(0)) continue;

        const Region& region = data->regions[found];
        // The draw order must be kept, so only neighbours share a batch: pages 0, 0, 1, 0 make
        // three batches, starting at quads 0, 2 and 3.
        if (batches.empty() || batches.back().page != region.page) batches.push_back({region.page, quads, 0});
        ++batches.back().quads;
        ++quads;

        const uint32_t rgba =
            byte(c[0] * tint.r) | byte(c[1] * tint.g) << 8 | byte(c[2] * tint.b) << 16 | byte(alpha) << 24;
        const World& w = world[data->slots[slot].bone];
        // The size scales about the bone's origin before the turn. The bone's position is left
        // out, as right and up are edges; only the corner adds it.
        const auto turned = [&w, size = sizes[slot]](Vec2 p) {
            p *= size;
            return Vec3(w.a * p.x + w.c * p.y, w.b * p.x + w.d * p.y, 0);
        };
        const Vec3 corner = Vec3(w.x, w.y, 0) + turned(region.corner), right = turned(region.right),
                   up = turned(region.up);
        *v++ = {corner, {region.uvMin.x, region.uvMax.y}, rgba, Vec2(0)};
        *v++ = {corner + up, region.uvMin, rgba, Vec2(0)};
        *v++ = {corner + up + right, {region.uvMax.x, region.uvMin.y}, rgba, Vec2(0)};
        *v++ = {corner + right, region.uvMax, rgba, Vec2(0)};
    }
    vertices.resize(quads * 4);
}
