#pragma once
#include "engine/anim/AnimationState.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include <optional>

class Material;

// A character: its skeleton, what it plays, and its picture, which the mesh renderer of the same object draws.
class SkeletonAnimation : public Component, public DrawnShape {
public:
    // All but timeScale take effect with Initialize, which also runs when the object is first active.
    Ptr<SkeletonData> data;   // may be none
    bool initialFlipX = false;
    std::string initialSkin;                // the first one when empty
    std::string animation;                  // loops from the start when it is set
    std::vector<std::string> hiddenSlots;   // what this place does without, as the ring on the ground
    Vec2 shadowSize{1};
    Color accent = Color::CLEAR;   // see Skeleton
    float timeScale = 1;
    float mixTime = 0;   // seconds in which a new animation takes over; see AnimationState

    // Builds the skeleton anew: in white, without subscriptions.
    void Initialize();
    bool IsValid() const { return skeleton.has_value(); }

    // Throws without valid data. Borrowed for the moment: Initialize makes a new one.
    Skeleton& GetSkeleton();
    AnimationState& State() { return state; }

    void Advance(float seconds);   // 0 shows at once what was changed

    // In the world, with flip and transform; none are at the place of the object. -1 = no such bone.
    int FindBone(std::string_view name) const;
    Vec3 BonePosition(int bone) const;
    Quat BoneRotation(int bone) const;

    // Draws another material wherever the data has `original`, none ends that. Initialize keeps it.
    void Replace(const Ptr<Material>& original, const Ptr<Material>& shown);
    bool IsReplaced(const Ptr<Material>& original) const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    static void UpdateAll();   // called by the frame loop

    Bounds LocalBounds() const override;   // of what is to be seen
    void Draw(DrawList& list, const DrawOrder& order, const MeshRenderer& renderer) override;

private:
    void ShowMaterials();
    void Build() const;

    std::optional<Skeleton> skeleton;
    AnimationState state;
    Ref<MeshRenderer> renderer;
    std::vector<Ptr<Material>> materials;   // by page of the data
    std::vector<std::pair<Ptr<Material>, Ptr<Material>>> replacements;

    // The picture, in the object's own space, and what it was made from.
    mutable std::vector<Vertex> vertices;
    mutable std::vector<SkeletonBatch> batches;
    mutable Bounds bounds;
    mutable uint32_t versionBuilt = 0;
    mutable Color colorBuilt;
    mutable const Skin* skinBuilt = nullptr;
};
