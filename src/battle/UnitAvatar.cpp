#include "battle/UnitAvatar.hpp"
#include "app/Morvane.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/BattleStage.hpp"
#include "battle/Game.hpp"
#include "battle/KSpawner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/audio/KivAudio.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/scene/Template.hpp"
#include "tuning/GameDef.hpp"

KV_RECORD(UnitAvatar, ISpawnOwner)

constexpr float FOLLOW_RATE = 12;   // shares of the way to the server's place, a second

UnitAvatar::~UnitAvatar() = default;
int UnitAvatar::SPN_SortOrder() const { return AutoDepth::Calculate(0, transform->Position().z); }

static bool MustLoop(eRiridArivationType animation) {
    using enum eRiridArivationType;
    return animation == Idle || animation == Move || animation == Stun || animation == Flying ||
           animation == Ability1_Idle || animation == Ability2_Idle || animation == Ability3_Idle;
}

Ref<UnitAvatar> UnitAvatar::Spawn(const MatchUpdate::Unit& created) {
    Ptr<UnitDef> def;
    const UnitSizeDef* size = nullptr;
    if (created.unitType == UnitType::Ruvududo) {
        def = KivDefinition::LookupDefinition<RuvududoDef>(created.unitDefID);
        size = &DefManager::ruvududoData->sizeDef;
    } else if (created.unitType == UnitType::Engine) {
        def = KivDefinition::LookupDefinition<EngineDef>(created.unitDefID);
        size = &DefManager::engineData->sizeDef;
    } else {
        def = KivDefinition::LookupDefinition<TeamFighterDef>(created.unitDefID);
        size = &DefManager::teamFighterData->sizeDef;
    }
    if (!def) return {};
    const auto& prefab = Morvane::GameDefinition().GetUnitPrefab(created.unitType);
    const auto unit = prefab->Instantiate()->GetComponent<UnitAvatar>();
    unit->object->name = def->niceName;
    unit->unitId = created.unitId;
    unit->teamId = created.teamId;
    unit->type = created.unitType;
    unit->def = def;
    unit->serverPosition = unit->destination = Game::ToView(created.position);
    unit->transform->SetPosition(unit->serverPosition);
    unit->isFlipped = !Game::IsOwn(created.teamId);
    unit->Build(*def, size->baseScale, size->skeletonScale, created.skinDefId);
    if (created.unitType == UnitType::TeamFighter) KSpawner::Spawn(def->spawnEffect, unit);
    return unit;
}

void UnitAvatar::Build(const UnitDef& definition, float baseScale, float skeletonScale, int skinDefId) {
    transform->SetLocalScale(Vec3(baseScale));
    const auto body = transform->Find("Body");
    body->SetLocalScale(Vec3(skeletonScale));
    skeleton = body->GetComponent<SkeletonAnimation>();
    animations = std::make_unique<KivRiridArivationInst>(this, definition.animationDef, def, skeleton, true);
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(skinDefId);
    animations->Initialize(isFlipped ? eUnitFacingDirection::Left : eUnitFacingDirection::Right,
                           skin ? skin->SkelSkinName() : "");
    if (!Game::IsOwn(teamId))
        for (const std::string page : {"Characters/Common", "Characters/Castle"})
            skeleton->Replace(Assets::Load<Material>(page), Assets::Load<Material>(page + "Opponent"));
    Play(eRiridArivationType::Idle);
}

void UnitAvatar::Play(eRiridArivationType animation) {
    animations->PlayAnimation(animation, 0, 1, MustLoop(animation));
}

void UnitAvatar::Take(const MatchUpdate::Unit& unit) {
    const auto& changed = unit.serializedState;
    if (changed.positionChanged && !unit.isAttached) {
        serverPosition = Game::ToView(unit.position);
        velocity = Game::ToView(unit.velocity);
        destination = Game::ToView(unit.moveDestination);
    }
    if (changed.maxHealthChanged) maxHealth = unit.maxHealth;
    if (changed.curHealthChanged) health = unit.curHealth;
    if (isDead) return;
    const bool looksLeft = (unit.facing == eUnitFacingDirection::Left) != BattleStage::current.visuallyFlip;
    if (std::exchange(isFlipped, looksLeft) != looksLeft)
        animations->SetFacingDirection(looksLeft ? eUnitFacingDirection::Left : eUnitFacingDirection::Right);
    if (unit.hitFrame && unit.damageTaken > 0) ShowHit(unit);
    if (unit.isDead) {
        isDead = true;
        health = 0;
        Play(type == UnitType::Engine ? eRiridArivationType::EngineDestroyed : eRiridArivationType::Death);
        KivAudio::PlaySound(def->deathSound);
    } else if (changed.animChanged && unit.animationId != eRiridArivationType::None &&
               !(MustLoop(unit.animationId) && animations->IsPlaying(unit.animationId)))
        Play(unit.animationId);
}

void UnitAvatar::ShowHit(const MatchUpdate::Unit& unit) {
    const Vec3 middle = transform->Position() + def->projectilePersueOffset;
    KSpawner::Spawn(def->prefabHitSparkEffect, {}, {.useBlue = !Game::IsOwn(teamId), .atPos = middle});
    KivAudio::PlaySound(def->takeDamageSound);
    if (ScreenGame::instance) ScreenGame::instance->ShowDamage(middle, unit.damageTaken);
}

void UnitAvatar::Tick(float dt) {
    if (isDead)
        sinceDeath += dt;
    else {
        const Vec3 way = destination - serverPosition;
        serverPosition +=
            velocity *
            std::min(dt, glm::dot(way, velocity) > 0 ? glm::length(way) / glm::length(velocity) : 0);
        transform->SetPosition(Lerp(transform->Position(), serverPosition, 1 - std::exp(-FOLLOW_RATE * dt)));
    }
    if (animations->Tick(dt) == eRiridArivationType::None && !isDead) Play(eRiridArivationType::Idle);
    if (hpBar) hpBar->Follow(*this);
}

void UnitAvatar::Remove() {
    if (hpBar) hpBar->Destroy();
    hpBar = nullptr;
    object->Destroy();
}
