/*
 * Lets a skeleton play animations and hands its quads to the mesh renderer of the same object.
 * Initialize makes the skeleton and its materials from the data; each frame Advance moves the
 * animation state, applies it to the pose and updates the bones. The mesh is made only when
 * LocalBounds or Draw asks for it, and is kept in the object's own space until the skeleton's
 * version, colour or skin changes.
 */
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(SkeletonAnimation, Component, data, initialFlipX, initialSkin, animation, hiddenSlots, accent,
          shadowSize, timeScale, mixTime)

static EffectiveList<SkeletonAnimation> playing;

void SkeletonAnimation::OnCreated() {
    renderer = object->GetComponent<MeshRenderer>();
    if (!renderer) renderer = object->AddComponent<MeshRenderer>();
    renderer->SetShape(this);
    // An Initialize that ran before this had no renderer to give its materials to, so they are
    // handed over here.
    skeleton ? ShowMaterials() : Initialize();   // it can have one while its object is not active yet
}

void SkeletonAnimation::OnDestroyed() {
    // The renderer was given a pointer to this shape and must not keep it any longer.
    if (renderer) renderer->SetShape(nullptr);
}

void SkeletonAnimation::OnEnabled() { playing.Add(*this); }
void SkeletonAnimation::OnDisabled() { playing.Remove(*this); }

void SkeletonAnimation::UpdateAll() {
    playing.Walk("SkeletonAnimation", [](SkeletonAnimation& animation) { animation.Advance(Clock::dt); });
}

void SkeletonAnimation::Initialize() {
    state.Reset(data);
    state.mixTime = mixTime;
    skeleton.reset();
    materials.clear();
    vertices.clear();
    batches.clear();
    bounds = {};
    // A new skeleton counts its versions from the start and could reach the number last built, and
    // the cached mesh would then be kept. 0 rules that out, as the constructor already brings the
    // version to 1.
    versionBuilt = 0;
    if (!data) return;

    skeleton.emplace(data);
    skeleton->flipX = initialFlipX;
    skeleton->accent = accent;
    if (!initialSkin.empty()) skeleton->SetSkin(initialSkin);
    skeleton->SizeSlot("Shadow", shadowSize);
    // Comes after the shadow's size, so a hidden slot of that name stays hidden.
    for (const std::string& slot : hiddenSlots) skeleton->SizeSlot(slot, Vec2(0));
    for (const std::string& page : data->pages) materials.push_back(Assets::Load<Material>(page));
    ShowMaterials();
    if (!animation.empty()) state.Set(0, animation, true);
    // Puts the first pose on the bones without waiting for the next frame.
    Advance(0);
}

Skeleton& SkeletonAnimation::GetSkeleton() {
    if (!skeleton) ThrowNone("the skeleton of an animation without data");
    return *skeleton;
}

void SkeletonAnimation::Advance(float seconds) {
    if (!skeleton) return;
    state.Advance(seconds * timeScale);
    state.Apply(*skeleton);
    skeleton->UpdateWorld();
    // Last, so that code told of events finds the bones of this moment. Nothing here uses the
    // skeleton afterwards, should that code call Initialize.
    state.TellWhatHappened();
}

int SkeletonAnimation::FindBone(std::string_view name) const { return skeleton ? data->FindBone(name) : -1; }

Vec3 SkeletonAnimation::BonePosition(int bone) const {
    return transform->ToWorld(Vec3(skeleton ? skeleton->BonePosition(bone) : Vec2(0), 0));
}

Quat SkeletonAnimation::BoneRotation(int bone) const {
    return transform->Rotation() * FromEuler({0, 0, skeleton ? skeleton->BoneRotation(bone) : 0});
}

void SkeletonAnimation::Replace(const Ptr<Material>& original, const Ptr<Material>& shown) {
    // Keeps at most one entry for an original; without a new material the old entry is just taken
    // out.
    std::erase_if(replacements, [&](auto& r) { return r.first == original; });
    if (shown) replacements.emplace_back(original, shown);
    ShowMaterials();
}

bool SkeletonAnimation::IsReplaced(const Ptr<Material>& original) const {
    return std::ranges::any_of(replacements, [&](auto& r) { return r.first == original; });
}

void SkeletonAnimation::ShowMaterials() {
    if (!renderer) return;
    // Starts from the data's materials each time, so a replacement that has ended leaves no trace.
    // A page is looked up once: with A shown as B and B as C, A shows B.
    renderer->materials = materials;
    for (Ptr<Material>& material : renderer->materials) {
        const auto found = std::ranges::find(replacements, material, [](auto& r) { return r.first; });
        if (found != replacements.end()) material = found->second;
    }
}

void SkeletonAnimation::Build() const {
    if (!skeleton) return;
    const Skin* skin = &skeleton->GetSkin();
    // Accent and slot sizes are not compared, so a change of them shows after the next
    // UpdateWorld, which raises the version.
    if (versionBuilt == skeleton->Version() && colorBuilt == skeleton->color && skinBuilt == skin) return;
    versionBuilt = skeleton->Version();
    colorBuilt = skeleton->color;
    skinBuilt = skin;
    skeleton->BuildMesh(vertices, batches);

    Vec3 low(0), high(0);
    // Starting from a real vertex keeps the origin out of the box unless the picture reaches it.
    // With nothing visible the box is a point at the origin.
    if (!vertices.empty()) low = high = vertices[0].position;
    for (const Vertex& v : vertices) {
        low = glm::min(low, v.position);
        high = glm::max(high, v.position);
    }
    bounds = Bounds::FromMinMax(low, high);
}

Bounds SkeletonAnimation::LocalBounds() const {
    Build();
    return bounds;
}

void SkeletonAnimation::Draw(DrawList& list, const DrawOrder& order, const MeshRenderer& drawer) {
    Build();
    const Mat4 matrix = transform->Matrix();
    // The vertices have z 0, so the third column of the matrix is not needed.
    const Vec3 x(matrix[0]), y(matrix[1]), origin(matrix[3]);
    for (const SkeletonBatch& batch : batches) {
        const auto target = list.AddSprites(order, drawer.Style(nullptr, batch.page), int(batch.quads));
        // Four vertices to a quad: a batch with firstQuad 3 starts at vertex 12.
        const Vertex* from = &vertices[batch.firstQuad * 4];
        for (Vertex& v : target) {
            // Only the copy is moved into the world, so moving the object needs no new mesh.
            v = *from++;
            v.position = origin + x * v.position.x + y * v.position.y;
        }
    }
}
