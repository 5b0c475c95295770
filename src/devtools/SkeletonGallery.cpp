/*
 * Builds four views of the same three characters, each with its own camera, field and layer, and
 * lets a tap pick one of them. OnStarted builds the views one after another, and AddCharacter
 * fills the shared list of markers as it goes. From then on Update turns a tap into a ray from the
 * camera whose view holds the pointer and hands what it meets to Select, while LateUpdate puts the
 * markers back onto their bones. The layer of a view ties its parts together: the camera draws it,
 * and the ray is limited to it.
 */
#include "devtools/SkeletonGallery.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/BattleStage.hpp"
#include "battle/KivBillboard.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/query/Collider.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"

KV_RECORD(SkeletonGallery, Component, selectedLabel)

constexpr int FIRST_LAYER = 20;       // each view has a field of its own, on a layer of its own
constexpr float UNIT_SCALE = 0.12f;   // of skeletons in a battle
constexpr float POINT_SCALE = 0.12f;
constexpr Color TINTED{1, 0.7f, 0.4f, 1};

void SkeletonGallery::OnStarted() {
    for (int i = 0; i < 4; ++i) BuildView(i);
}

static Ref<SceneObject> Add(const char* name, int layer, const Ref<Transform>& parent = {}) {
    const auto made = SceneObject::Make(name, parent);
    made->layer = layer;
    return made;
}

void SkeletonGallery::BuildView(int index) {
    // The low bit chooses the side and the next bit the turn of the field. Index 3 has both, so
    // its camera stands at z 6.6, looks back at a field turned by 180 degrees, and fills the
    // quarter that begins at {0.5, 0}.
    const bool fromBehind = index & 1, turned = index & 2;
    const int layer = FIRST_LAYER + index;
    const auto camera = Add("Camera", layer)->AddComponent<Camera>();
    camera->viewport = {fromBehind ? 0.5f : 0, turned ? 0 : 0.5f, 0.5f, 0.5f};
    // One bit only: index 2 has layer 22 and the mask 1 << 22. All views stand at the same place
    // in the world, so without it each camera would draw the other fields too.
    camera->cullingMask = 1u << layer;
    camera->depth = -0.5f;   // above the main camera, below the interface
    camera->fieldOfView = 32;
    camera->background = {0.16f, 0.42f, 0.24f, 1};
    camera->transform->SetPosition({0, 7.2f, fromBehind ? 6.6f : -6.6f});
    camera->transform->SetLocalEuler({42, fromBehind ? 180.0f : 0.0f, 0});
    cameras[size_t(index)] = camera;

    const auto field = Add("Field", layer)->transform;
    if (turned) field->SetLocalEuler({0, 180, 0});
    const auto ground = Add("Ground", layer, field);
    const auto picture = ground->AddComponent<SpriteRenderer>();
    picture->SetSprite("FxArrowBlue");
    picture->SetSortingOrder(-30000);
    ground->transform->SetLocalEuler({90, 0, 0});
    AddCharacter("Isaura", {-1.1f, 0, 0.4f}, 1, false, fromBehind, camera, field);
    AddCharacter("Holt", {0.5f, 0, -0.3f}, 1.25f, true, fromBehind, camera, field);
    AddCharacter("Tiger", {1.9f, 0, 0.6f}, 1, false, fromBehind, camera, field);
}

void SkeletonGallery::AddCharacter(const char* name, Vec3 place, float scale, bool looksLeft, bool fromBehind,
                                   const Ref<Camera>& camera, const Ref<Transform>& field) {
    const int layer = camera->object->layer;
    const auto body = Add(name, layer, field);
    body->transform->SetLocalPosition(place);
    body->transform->SetLocalScale(Vec3(scale * UNIT_SCALE));
    body->AddComponent<KivBillboard>();
    const auto skeleton = body->AddComponent<SkeletonAnimation>();
    skeleton->data = Assets::Load<SkeletonData>(std::string("Characters/") + name);
    skeleton->initialFlipX = looksLeft;
    skeleton->animation = "Idle";
    skeleton->Initialize();
    // The stage is shared by the whole program, so this view's side is set just for the
    // calculation and the earlier stage is put back right after it.
    const BattleStage before =
        std::exchange(BattleStage::current, {.isRunning = true, .visuallyFlip = fromBehind});
    // Takes the place in the world, so the parent and the local position must be set before. In a
    // turned field, a local z of 0.4 counts as -0.4.
    const int order = AutoDepth::Calculate(0, body->transform->Position().z);
    BattleStage::current = before;
    body->GetComponent<MeshRenderer>()->SetSortingOrder(order);

    const auto box = body->AddComponent<BoxCollider>();   // flat, as the boxes of units are
    // In units of the skeleton, which the body's scale shrinks. The centre at half the height lets
    // the box begin at the feet; at scale 1 it is 14 * 0.12 = 1.68 wide and 2.16 high.
    box->center = {0, 9, 0};
    box->size = {14, 18, 0};
    for (int bone = 0; bone < int(skeleton->data->bones.size()); ++bone) {
        // Points get no parent, so the scale of the body does not shrink them a second time;
        // LateUpdate has to move them instead.
        const auto point = Add("Point", layer)->AddComponent<SpriteRenderer>();
        point->SetSprite("Disc");
        // Neighbouring bones differ in colour: bone 7 gets green 2 / 4 and blue 1 / 2. The colours
        // repeat after 15 bones.
        point->color = {1, float(bone % 5) / 4, float(bone % 3) / 2, 1};
        point->SetSortingOrder(order + 1);
        point->transform->SetLocalScale(Vec3(POINT_SCALE));
        markers.push_back({skeleton, bone, point, camera});
    }
}

void SkeletonGallery::Update() {
    if (!Input::IsButtonDown(0)) return;
    static std::vector<RayHit> hits;
    for (const auto& camera : cameras) {
        // The pointer as a share of this camera's view, from 0 to 1 on both axes when it is
        // inside. Views whose quarter does not hold the pointer are passed over.
        const Vec3 share = camera->WorldToViewport(camera->ScreenToWorld({Input::Pointer(), 1}));
        if (share.x < 0 || share.x > 1 || share.y < 0 || share.y > 1) continue;
        CastRay(camera->ScreenRay(Input::Pointer()), camera->cullingMask, 400, hits);
        // A tap in a view that meets no box clears the selection.
        Select(hits.empty() ? nullptr : hits[0].object);
    }
}

void SkeletonGallery::Select(const Ref<SceneObject>& character) {
    // The old tint goes first, so that a second tap on the same character leaves it tinted.
    if (selected) selected->GetSkeleton().color = Color::WHITE;
    selected = character ? character->GetComponent<SkeletonAnimation>() : nullptr;
    if (selected) selected->GetSkeleton().color = TINTED;
    selectedLabel->SetText(character ? character->name : "Nobody");
}

void SkeletonGallery::LateUpdate() {
    for (const Marker& marker : markers) {
        marker.point->transform->SetPosition(marker.skeleton->BonePosition(marker.bone));
        // With the rotation of its own camera the flat disc faces the viewer, also from behind.
        marker.point->transform->SetRotation(marker.camera->transform->Rotation());
    }
}
