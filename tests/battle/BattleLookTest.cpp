/*
 * Puts units, effects and cameras on the real battlefield and checks them by position, state and
 * picture. All cases but the last build a BattleField and mostly fill it with Place. Time is moved
 * by hand: field.Run passes frames, and where effects matter KSpawner::Tick is called after each
 * of them. The pictures kept on the way are for the eye, while the checks rest mainly on bounds,
 * sort orders, spawn states and events.
 */
#include "battle/AspectRatioFixer.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/CamBoundsFocus.hpp"
#include "battle/KSpawner.hpp"
#include "battle/SceneMotion.hpp"
#include "battle/SkelBoneParticleJunction.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/Run.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/scene/Template.hpp"
#include "tests/battle/BattleField.hpp"
#include "tests/draw/Picture.hpp"
#include <doctest/doctest.h>

TEST_CASE("everybody on the field is within the picture, and who is nearer lies above") {
    DrawScene(1280, 720);   // the camera sees as much as the window is wide
    BattleField field;
    const auto hero = [&](int id, int team, Vec2 place) {
        return field.Place(KivDefinition::LookupDefinition<RuvududoDef>(id),
                           DefManager::ruvududoData->sizeDef, team, place);
    };
    const auto troop = [&](int id, int team, Vec2 place) {
        return field.Place(KivDefinition::LookupDefinition<TeamFighterDef>(id),
                           DefManager::teamFighterData->sizeDef, team, place);
    };
    const auto castle = KivDefinition::LookupDefinition<EngineDef>(0);
    REQUIRE(castle);
    std::vector<Ref<FieldUnit>> units;
    for (const PlayerSpawnInfo& side : field.arena->arenaDef->spawnInfo)
        units.push_back(
            field.Place(castle, DefManager::engineData->sizeDef, side.teamId, side.enginePosition));
    const auto isaura = hero(0, 1, {-2.1f, -0.7f}), grumm = hero(6, 0, {2.2f, -0.2f});
    const auto ram = troop(41, 1, {-0.7f, -2}), scorpion = troop(8, 0, {0.9f, -1.9f});
    const auto turtle = troop(1, 1, {-0.6f, 1.4f}), owl = troop(9, 1, {-2.8f, 2.1f});
    const auto ghost = troop(18, 0, {1.1f, 1.6f}), pumpkin = troop(17, 0, {3.4f, 1.9f});
    units.insert(units.end(), {isaura, grumm, ram, scorpion, turtle, owl, ghost, pumpkin});
    field.Run(30);
    KSpawner::Tick(0, 0);

    KSpawner::Spawn(eSpawnType::GE_RuvududoIndicator_Blue, isaura, {.idleAnim = "Ultimate"});
    KSpawner::Spawn(eSpawnType::HitSpark_M_Blue, {}, {.atPos = Vec3(0.1f, 0, -2.05f)});
    KSpawner::Spawn(eSpawnType::MageMissile_Blue, {}, {.atPos = Vec3(-1.2f, 0.7f, 0.7f)});
    KSpawner::Spawn(eSpawnType::SmallExplosion_Blue, grumm, {.atPos = Vec3(3.8f, 0, -1.9f)});
    for (int i = 0; i < 7; ++i) {
        field.Run(1);
        KSpawner::Tick(Clock::dt, Clock::dt);
    }
    const Image picture = DrawScene(1280, 720);
    KeepPicture(picture, "battle");

    // The viewport runs from 0 to 1 in both directions; a tenth is kept free above and below.
    for (const auto& unit : units) {
        INFO(unit->object->name);
        const Bounds body = unit->skeleton->GetComponent<MeshRenderer>()->WorldBounds();
        const Vec3 low = field.camera->WorldToViewport(body.Min()),
                   high = field.camera->WorldToViewport(body.Max());
        CHECK(low.x > 0);
        CHECK(high.x < 1);
        CHECK(low.y > 0.1f);
        CHECK(high.y < 0.9f);
    }
    CHECK(IsNear(picture.At(640, 425), 0xE6, 0xC4, 0x82, 20));   // the road between the castles
    // Their z is -0.7 against -0.2, and the smaller z is nearer, so isaura is drawn over grumm.
    CHECK(isaura->SPN_SortOrder() > grumm->SPN_SortOrder());
}

TEST_CASE("effects suit their side, are used again, and end with an animation or their owner") {
    BattleField field;
    const auto ours =
        field.Place(KivDefinition::LookupDefinition<RuvududoDef>(0), {1, 0.1f, Vec3(1)}, 1, {0, 0});
    const auto theirs =
        field.Place(KivDefinition::LookupDefinition<RuvududoDef>(2), {1, 0.1f, Vec3(1)}, 0, {1, 0});
    // One type gives the blue or the red prefab, depending on the owner's team; without an owner
    // the id is 0.
    CHECK(KSpawner::Spawn(eSpawnType::HitSpark_S_Blue, ours)->prefabName == "HitSpark_S_Blue");
    CHECK(KSpawner::Spawn(eSpawnType::HitSpark_S_Blue, theirs)->prefabName == "HitSpark_S_Red");
    CHECK(KSpawner::Spawn(eSpawnType::HitSpark_S_Blue)->ownerId == 0);
    CHECK_FALSE(KSpawner::Spawn(eSpawnType::None, ours));

    // As many as the owner may have, then the oldest one again.
    const KSpawnParams two{.flags = eSpawnFlags::KilledIfAnimChanges, .maxSpawns = 2};
    const auto spawn = [&] { return KSpawner::Spawn(eSpawnType::Dust_Skid, ours, {.params = two}); };
    const auto first = spawn(), second = spawn();
    KSpawner::Despawn(first);
    // The despawned first is taken up again, which leaves second as the older of two living ones.
    // The next call finds the limit of two reached and therefore returns second.
    CHECK(spawn() == first);
    CHECK(first->state == eSpawnState::Alive);
    CHECK(spawn() == second);

    // Those that suit one animation end with it, others with their owner.
    const auto aura = KSpawner::Spawn(eSpawnType::PS_PoisonFX, ours);
    // The skid dust was spawned with KilledIfAnimChanges and dies with the change to Attack; the
    // aura was spawned without it and lives on.
    ours->animations->PlayAnimation(eRiridArivationType::Attack);
    CHECK(first->state == eSpawnState::Dying);
    CHECK(aura->state == eSpawnState::Alive);
    // The spawner can ask for this through SPN_IsDisposed, so a tick has to pass before the check.
    ours->isDisposed = true;
    KSpawner::Tick(0.01f, 0.01f);
    CHECK(aura->state == eSpawnState::Dying);
    for (int i = 0; i < 120; ++i) {
        field.Run(1);
        KSpawner::Tick(Clock::dt, Clock::dt);
    }
    CHECK(aura->state == eSpawnState::Dead);
    CHECK_FALSE(aura->refs->object->IsActive());
}

TEST_CASE("every effect is there, and goes when it is told to") {
    constexpr size_t ON_A_PICTURE = 60;
    DrawScene(1280, 720);
    BattleField field;
    std::vector<std::pair<eSpawnType, bool>> effects;   // and whether it is the blue one
    // Goes through the enum itself, so a type added later is tested without a change here. A name
    // ending in _Blue is entered twice, once for each side.
    for (const EnumValue& type : TypeOf<eSpawnType>().values) {
        if (type.value % 1000 == 0) continue;   // marks a block
        effects.emplace_back(eSpawnType(type.value), true);
        if (type.name.ends_with("_Blue")) effects.emplace_back(eSpawnType(type.value), false);
    }
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            field.Run(1);
            KSpawner::Tick(Clock::dt, Clock::dt);
        }
    };
    for (size_t first = 0; first < effects.size(); first += ON_A_PICTURE) {
        std::vector<KSpawner::Item> items;
        for (size_t i = first; i < std::min(first + ON_A_PICTURE, effects.size()); ++i) {
            const auto& [type, isBlue] = effects[i];
            const std::string name = KSpawner::GetPrefabName(type, isBlue);
            INFO(name);
            // Loaded on its own first, so that a missing or faulty prefab is reported under its
            // name before Spawn needs it.
            const auto prefab = Assets::Load<Template>("fx:" + name);
            REQUIRE(prefab);
            CHECK(prefab->faults == 0);
            const int place = int(i - first);
            // Twelve columns and five rows hold the 60 effects of a picture. place / 12 is a whole
            // division, so number 13 stands in the second row, at x = -4.7 and z = 1.6.
            items.push_back(KSpawner::Spawn(
                type, {}, {.useBlue = isBlue, .atPos = Vec3(place % 12 - 5.7f, 0, 3 - place / 12 * 1.4f)}));
            REQUIRE(items.back());
        }
        run(8);
        KeepPicture(DrawScene(1280, 720), ("effects-" + std::to_string(first / ON_A_PICTURE + 1)).c_str());
        // Ends this picture's effects before the next ones are spawned, so that pictures do not
        // mix.
        KSpawner::DespawnAll();
        run(120);
        for (const auto& item : items) CHECK_MESSAGE(item->state == eSpawnState::Dead, item->prefabName);
    }
}

TEST_CASE("moments of an animation come once, in time and in their order") {
    BattleField field;
    const auto hero =
        field.Place(KivDefinition::LookupDefinition<RuvududoDef>(0), {1, 0.1f, Vec3(1)}, 1, {0, 0});
    KivRiridArivationInst& player = *hero->animations;
    struct Listener {
        std::vector<eRiridArivationEventType> heard;
        void Hear(const ProcessedSkelEventData& event) { heard.push_back(event.eventType); }
    } listener;
    player.onEvent.Add(&listener, &Listener::Hear);

    const float length = player.GetAnimationLength(eRiridArivationType::Attack);
    REQUIRE(length > 0);
    CHECK(player.PlayAnimation(eRiridArivationType::Attack, 0, 2, true) == doctest::Approx(length * 2));
    const auto place =
        player.GetSkeletonBonePosition(eRiridArivationEventType::Attack, eSkelBoneType::Melee_Point_0);
    REQUIRE(place);
    // At double speed 0.13 s is 0.26 s of the animation, just short of the blow; the next 0.02 s
    // bring it to 0.30 and past it.
    player.Tick(0.13f);   // the blow falls 0.28 s after the start, at double speed
    CHECK(listener.heard.empty());
    player.Tick(0.02f);
    CHECK(listener.heard ==
          std::vector{
              eRiridArivationEventType::Attack});   // without the sound, which the skeleton has for itself
    // These ticks run past the end, and Finished must still come only once.
    for (int i = 0; i < 10; ++i) player.Tick(0.1f);
    CHECK(listener.heard ==
          std::vector{eRiridArivationEventType::Attack, eRiridArivationEventType::Finished});

    player.PlayAnimation(eRiridArivationType::Attack, 0.28f);
    // Advance(0) applies the pose at 0.28 s without letting time pass. The bone must then be where
    // GetSkeletonBonePosition foretold it for the blow, to within 0.1.
    hero->skeleton->Advance(0);
    const int sword = hero->skeleton->FindBone("Melee_Point_0");
    CHECK(glm::distance(Vec3(hero->skeleton->GetSkeleton().BonePosition(sword), 0), *place) < 0.1f);

    bool ended = false;
    // Here the frames drive the animation instead of direct calls to Tick, and the callback
    // reports its end.
    player.PlayAnimation(eRiridArivationType::Hit, 0, 1, false, [&] { ended = true; });
    field.Run(120);
    CHECK(ended);
    CHECK(player.CurrentAnimation() == eRiridArivationType::None);
    CHECK(player.PlayAnimation(eRiridArivationType::EngineDestroyed) == 0);
}

TEST_CASE("sparks sit at their bone, and a figure of the scenery has its own pace") {
    BattleField field;
    const auto hero =
        field.Place(KivDefinition::LookupDefinition<RuvududoDef>(0), {1, 0.1f, Vec3(1)}, 1, {3, 0});
    const auto figure = hero->SPN_Skeleton();
    figure->AddComponent<SkelObjectRandomize>();
    const auto sparks = SceneObject::Make("Sparks")->AddComponent<ParticleSystem>();
    // Bones and particle systems go in pairs: sparks takes bone 1, raised by the offset of 1, and
    // bone 2 finds no partner.
    const SkelBoneParticleJunction junction(figure, {1, 2}, {sparks}, {0, 1, 0});   // a bone too many
    CHECK(sparks->transform->Position() == figure->BonePosition(1) + Vec3(0, 1, 0));
    RunFrame();
    CHECK(figure->State().timeScale != 1);
}

TEST_CASE("places on the field") {
    BattleField field;
    auto def = Ptr<ArenaDef>::Make();
    def->dimensions = {20, 30};
    def->prefabName = "Arenas/Vale";
    field.arena->SetContent(def);
    // Half of 20 by 30 is 10 by 15; less the radius of 2 the limits are 8 and 13, so 12 becomes 8
    // and -20 becomes -13. The height of 5 stays.
    CHECK(field.arena->KeepRadiallyBound({12, 5, -20}, 2) == Vec3(8, 5, -13));

    SpellDef spell;
    // Target bounds are fractions of half the field: x from 0 to 1 becomes 0 to 10, and y from -1
    // to 1 becomes -15 to 15. For team 0 the x range is mirrored.
    spell.minTargetBounds = {0, -1};
    spell.maxTargetBounds = {1, 1};
    field.arena->SetupSpellGroundCollider(spell);
    CHECK(field.arena->GetSpellBounds() == Bounds::FromMinMax({0, -15, 0}, {10, 15, 0}));
    BattleStage::current.myTeamId = 0;
    field.arena->SetupSpellGroundCollider(spell);
    CHECK(field.arena->GetSpellBounds() == Bounds::FromMinMax({-10, -15, 0}, {0, 15, 0}));

    CHECK(AutoDepth::Calculate(0, 1) == -3200);   // farther away
    BattleStage::current = {};
    // With the stage reset, a greater z sorts higher instead of lower. Even -0.01 gives a full
    // -100, and large values stop at 32767, the most that 16 signed bits hold.
    CHECK(AutoDepth::Calculate(0, 0.04f) == 100);
    CHECK(AutoDepth::Calculate(0, -0.01f) == -100);
    CHECK(AutoDepth::Calculate(500, 2000) == 32767);
    // 26.67 is 20 times 4/3, the ratio of 16:9 to 4:3; a wide window of 2:1 keeps 20.
    CHECK(AspectRatioFixer::FieldOfView(4 / 3.0f) == doctest::Approx(26.67f).epsilon(0.001));
    CHECK(AspectRatioFixer::FieldOfView(2) == 20);
}

TEST_CASE("the home camera glides until a box is in the middle") {
    DrawScene(900, 600);
    GameFrames game;
    const auto camera = SceneObject::Make("Camera")->AddComponent<Camera>();
    camera->transform->SetPosition({0, 10, -20});
    camera->nearPlane = 1;
    const auto focus = SceneObject::Make("Focus")->AddComponent<CamBoundsFocus>();
    focus->cam = camera;
    game.Run(1);
    // The window is 900 by 600, so the width is 1.5 times the height of 24.25 checked next.
    CHECK(focus->camBounds.Size().x == doctest::Approx(36.37f).epsilon(0.001));
    CHECK(focus->camBounds.Size().y == doctest::Approx(24.25f).epsilon(0.001));
    CHECK(focus->camBounds.center.y == doctest::Approx(10));
    CHECK(focus->Contains({0, 10, 0}));
    CHECK_FALSE(focus->Contains({0, 10, -20}));   // behind the near plane
    CHECK_FALSE(focus->Contains({40, 10, 0}));

    int arrived = 0;
    focus->focusTime = 0.1f;
    // The box is given as centre and size, so the camera has to reach x = 5. 300 frames are far
    // more than the focusTime of 0.1 s, and the callback must have come once, not again in each
    // frame after arrival.
    focus->CenterOnBounds({{5, 2, 0}, {18, 5, 0}}, [&] { ++arrived; });
    game.Run(300);
    CHECK(arrived == 1);
    CHECK_FALSE(focus->centeringToBounds);
    CHECK(camera->transform->Position().x == doctest::Approx(5).epsilon(0.01));
}
