/*
 * Sets up enough of the game to show units and effects on the real arena without a match. The
 * constructor fills shared state in order: definitions, the effects bundle, the spawner and the
 * stage, and last the camera and the arena, whose content is looked up in the definitions. The
 * destructor clears that state again, because it is static and would reach into the next test.
 * Place then puts single units on the field.
 */
#include "tests/battle/BattleField.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/KSpawner.hpp"
#include "battle/KivBillboard.hpp"
#include "content/GameRes.hpp"
#include "content/KivObjectPooling.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/Definitions.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Light.hpp"
#include "engine/draw/Material.hpp"
#include "engine/scene/Template.hpp"

KV_RECORD(FieldUnit, ISpawnOwner)

int FieldUnit::SPN_SortOrder() const { return AutoDepth::Calculate(0, transform->Position().z); }

BattleField::BattleField() {
    GameRes::loadDefinitions = LoadJSONDefs;
    GameRes::EditorLoadDefsFromDisk();
    // The shared bundle is opened straight from disk and marked as loaded by hand, before the
    // spawner starts.
    KivBundle& effects = KivRes::GetBundle(eAssetBundleType::fx);
    effects.content = Bundle::Open("fx", Files::ResourceFolder() + "/../server/bundles/fx");
    effects.state = eAssetState::Loaded;
    KSpawner::Initialize();
    BattleStage::current = {.isRunning = true, .preferLeftSide = true, .myTeamId = 1};

    camera = Assets::Load<Template>("Arenas/Camera")->Instantiate()->GetComponent<Camera>();
    arena = Assets::Load<Template>("Arenas/Arena")->Instantiate()->GetComponent<Arena>();
    arena->SetContent(KivDefinition::LookupDefinition<ArenaDef>(1));
    arena->arenaDef->ApplyRenderSettings(arena->light.Get());
}

BattleField::~BattleField() {
    // Spawned effects go before the bundle they come from is unloaded.
    KSpawner::DestroyAll();
    BattleStage::current = {};
    Light::scene = {};
    KivObjectPooling::StaticCleanup();
    KivRes::UnloadBundle(eAssetBundleType::fx);
    GameRes::loadDefinitions = nullptr;
    LoadJSONDefs({});
}

Ref<FieldUnit> BattleField::Place(const Ptr<UnitDef>& def, const UnitSizeDef& size, int teamId, Vec2 place) {
    const auto unit = SceneObject::Make(def->niceName)->AddComponent<FieldUnit>();
    unit->teamId = teamId;
    unit->isFlipped = teamId == 0;
    // The ground is the x-z plane, so place.y becomes the depth.
    unit->transform->SetPosition({place.x, 0, place.y});
    unit->transform->SetLocalScale(Vec3(size.baseScale));

    const auto body = SceneObject::Make("Body", unit->transform);
    // The body is a child of the unit, so its scale multiplies with baseScale.
    body->transform->SetLocalScale(Vec3(size.skeletonScale));
    body->AddComponent<MeshRenderer>();
    body->AddComponent<KivBillboard>();
    body->AddComponent<SkeletonAutoDepth>();
    unit->skeleton = body->AddComponent<SkeletonAnimation>();
    unit->animations =
        std::make_unique<KivRiridArivationInst>(unit, def->animationDef, def, unit->skeleton, true);
    unit->animations->Initialize(unit->isFlipped ? eUnitFacingDirection::Left : eUnitFacingDirection::Right);
    // Team 0 wears pages of its own: "Characters/Common" gives way to "Characters/CommonOpponent".
    if (teamId == 0)
        for (const std::string page : {"Characters/Common", "Characters/Castle"})
            unit->skeleton->Replace(Assets::Load<Material>(page), Assets::Load<Material>(page + "Opponent"));
    unit->animations->PlayAnimation(eRiridArivationType::Idle, 0, 1, true);
    return unit;
}
