#include "battle/UnitAvatar.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/query/Collider.hpp"
#include "tuning/GameDef.hpp"

KV_RECORD(UnitAvatar, ISpawnOwner, Visual_SkeletonAnimation, Visual_MeshRenderer, Visual_BoxCollider,
          Target_Transform, PassiveHealing_ParticleSystem)

constexpr int PREDICTED_RECORDS = 3;
constexpr float HEALING_RATE = 10;   // signs a second
constexpr Color HURT{1, 0.5f, 0.45f, 1};

UnitAvatar::~UnitAvatar() = default;
int UnitAvatar::SPN_SortOrder() const { return AutoDepth::Calculate(0, transform->Position().z); }
bool UnitAvatar::SPN_IsFlipped() const {
    return Visual_SkeletonAnimation->IsValid() && Visual_SkeletonAnimation->GetSkeleton().flipX;
}

static std::pair<Ptr<UnitDef>, const UnitSizeDef*> LookUp(UnitType type, int id) {
    if (type == UnitType::Ruvududo)
        return {KivDefinition::LookupDefinition<RuvududoDef>(id), &DefManager::ruvududoData->sizeDef};
    if (type == UnitType::Engine)
        return {KivDefinition::LookupDefinition<EngineDef>(id), &DefManager::engineData->sizeDef};
    return {KivDefinition::LookupDefinition<TeamFighterDef>(id), &DefManager::teamFighterData->sizeDef};
}

void UnitAvatar::SetContent(const MatchUpdate::Unit& unit, uint64_t packetId) {
    const auto [def, size] = LookUp(unit.unitType, unit.unitDefID);
    unitDef = def;
    unitId = unit.unitId;
    teamId = unit.teamId;
    level = unit.level;
    unitType = unit.unitType;
    ourUnit = Game::IsOurTeam(teamId);
    dead = useHighlight = doneRuvududoIntro = false;
    canMove = unit.canMove;
    lastUpdatedPacketId = packetId;
    health = unit.curHealth;
    maxHealth = unit.maxHealth;
    targetHealthPercent = HealthPercent();
    currentAnimation = serverAnimation = eRiridArivationType::None;
    damageFlash = 0;
    predictedRecords = 0;
    statusEffects = {};
    heroEffects = {};

    place.Begin(unit.position);
    transform->SetPosition(unit.position);
    transform->SetLocalScale(Vec3(size->baseScale));
    Visual_SkeletonAnimation->transform->SetLocalScale(Vec3(size->skeletonScale));
    SetActiveTo(object, unit.visible);
    SetActiveTo(Target_Transform, false);
    if (PassiveHealing_ParticleSystem) PassiveHealing_ParticleSystem->ratePerSecond = 0;
    ShowOverlay(Color::CLEAR);

    Visual_BoxCollider->size = Vec3(def->pickBoxDimensions, 0);
    Visual_BoxCollider->center = Vec3(def->pickColliderOffset + Vec2(0, def->pickBoxDimensions.y / 2), 0);
    Visual_BoxCollider->SetEnabled(!ourUnit && unit.visible && def->pickType == ePickType::Collider);

    animations =
        std::make_unique<KivRiridArivationInst>(this, def->animationDef, def, Visual_SkeletonAnimation, true);
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(unit.skinDefId);
    animations->Initialize(unit.facing, skin ? skin->SkelSkinName() : "");
    for (const UnitMaterialSwap& swap : def->materialSwaps)
        Visual_SkeletonAnimation->Replace(Assets::Load<Material>(swap.originalMaterialPath),
                                          ourUnit ? nullptr : Assets::Load<Material>(swap.newMaterialPath));
    animations->PlayAnimation(eRiridArivationType::Idle, 0, 1, true);

    const eGameState state = Game::instance->gameState;
    if (state == eGameState::Match || state == eGameState::Overtime) CreateHpBar();
    if (IsHero()) {
        if (state == eGameState::IntroAnimation) {
            Visual_SkeletonAnimation->GetSkeleton().color = Color::CLEAR;   // until its entrance
        } else {
            heroEffects.Begin(*this);
            if (ourUnit) PlayVoice(int(RuvududoVoiceType::Spawn));
        }
    } else if (!def->hideSpawnEffect) {
        HeroEffects::CreateSpawnEffect(*this, unit.isClone);
    }
    KSpawner::Spawn(def->spawnEffect, this);
}

void UnitAvatar::MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId) {
    if (dead) return;
    if (unit.damageTaken > 0) ShowHit(unit);
    if (unit.isDead) return PlayDeathAnimation();
    lastUpdatedPacketId = packetId;
    canMove = unit.canMove;
    ShowAnimation(unit);

    const bool heals = unit.isAutoHealing && unit.curHealth != health;
    if (unit.serializedState.curHealthChanged) health = unit.curHealth;
    if (unit.serializedState.maxHealthChanged) maxHealth = unit.maxHealth;
    targetHealthPercent = maxHealth > 0 ? unit.previousHealth / maxHealth : 0;
    SetActiveTo(object, unit.visible);
    if (unit.damageHealed > 0) CmpDamage::ShowHealed(transform, unit.damageHealed, ourUnit);
    if (unit.manaFrame && unit.manaGiven > 0) CmpDamage::ShowMana(transform, unit.manaGiven);
    if (!ourUnit && unitDef->pickType == ePickType::Collider)
        SetEnabledTo(Visual_BoxCollider, unit.targettable && !unit.intangible);

    statusEffects.Show(this, unit.statusEffects);
    ShowTargets(unit);
    if (!IsHero()) return;
    if (PassiveHealing_ParticleSystem)
        PassiveHealing_ParticleSystem->ratePerSecond = heals ? HEALING_RATE : 0;
    if (ourUnit) heroEffects.EnableUltEffects(*this, Game::instance->myPlayerData.HasUltimateReadyToUse());
}

void UnitAvatar::ShowTargets(const MatchUpdate::Unit& unit) {
    const bool isOurTarget =
        BattleStage::current.myTeamId == 0 ? unit.teamOneRuvududoTarget : unit.teamTwoRuvududoTarget;
    useHighlight = isOurTarget && health > 0;
    SetActiveTo(Target_Transform, isOurTarget);
    if (hpBar) hpBar->SetArmorTime(statusEffects.timeLeft);
}

void UnitAvatar::Tick(float dt) {
    if (!dead) {
        const Vec3 shown = place.Advance(dt);
        transform->SetPosition(shown);
        if (currentAnimation == eRiridArivationType::Move)
            animations->UpdateTimeScale(glm::length(place.velocity) * unitDef->moveAnimSpeedRatio);
        if (IsHero()) {
            const float perSnapshot =
                glm::length(place.velocity) / float(Game::instance->packetSendFrequency);
            heroEffects.SpawnWalkDust(*this, perSnapshot * perSnapshot > GameDefinition().dustMagnitudeSqr);
        }
        ShowColors(dt);
    }
    if (hpBar) hpBar->Tick(dt);
}

void UnitAvatar::TickAfterMatch(float dt) {
    statusEffects.Clear(this);
    useHighlight = false;
    if (!dead) ShowColors(dt);
}

Color UnitAvatar::DamageTint() const {
    return damageFlash > 0 ? Lerp(HURT, Color::WHITE, 1 - damageFlash / damageFlashLength) : Color::WHITE;
}

void UnitAvatar::ShowColors(float dt) {
    damageFlash = std::max(damageFlash - dt, 0.0f);
    Visual_SkeletonAnimation->GetSkeleton().color = statusEffects.Tick(dt, DamageTint());
    if (!useHighlight) return ShowOverlay(Color::CLEAR);
    const GameDef& tuning = GameDefinition();
    highlightTime += dt;
    const float wave = std::sin(highlightTime * tuning.inGameHighlightSpeed) / 2 + 0.5f;
    Color color = tuning.inGameColorHighlight;
    color.a = Lerp(tuning.inGameHighlightMin, tuning.inGameHighlightMax, wave);
    ShowOverlay(color);
}

void UnitAvatar::ShowOverlay(Color color) {
    static const int OVERLAY = PropertyId("_OverlayColor");
    if (color.a > 0)
        Visual_MeshRenderer->overrides.Set(OVERLAY, color);
    else
        Visual_MeshRenderer->overrides.Remove(OVERLAY);
}

// The server may still say for a few records that the own hero stands, after the player has sent it off.
void UnitAvatar::ShowAnimation(const MatchUpdate::Unit& unit) {
    using enum eRiridArivationType;
    if (unit.serializedState.animChanged) serverAnimation = unit.animationId;
    lastTimestamp = unit.animationTimestamp;
    animations->SetFacingDirection(unit.facing);
    const bool walksAhead = currentAnimation == Move && serverAnimation == Idle && predictedRecords > 0;
    predictedRecords = std::max(predictedRecords - 1, 0);
    if (!walksAhead) SetAnimation(serverAnimation, unit.animationTimestamp, unit.animationSpeed);
}

void UnitAvatar::SetAnimation(eRiridArivationType animation, float timestamp, float timeScale) {
    using enum eRiridArivationType;
    if (dead || (animation == currentAnimation && timestamp == lastStart)) return;
    lastStart = timestamp;
    currentAnimation = animation;
    if (animation == Victory) animations->ClearAdditiveAnimation();
    animations->PlayAnimation(animation, timestamp - Game::instance->MatchTime(), timeScale,
                              GameDefinition().AnimationLoops(animation));
    if (!ourUnit) return;
    if (animation == Attack) PlayVoice(int(RuvududoVoiceType::Attack));
    if (animation == Ability1_Start) PlayVoice(int(RuvududoVoiceType::Ability_1));
    if (animation == Ability2_Start) PlayVoice(int(RuvududoVoiceType::Ability_2));
    if (animation != Ability3_Start || !IsHero()) return;
    PlayVoice(int(RuvududoVoiceType::Ability_3));
    KivAudio::PlaySound(eSoundFXType::HeroPreUltimate);
}

void UnitAvatar::PlayDelayedAnimation(eRiridArivationType animation, float delay) {
    RoutineHost::DelayedFunction(
        [self = Ref(this), animation, id = unitId] {
            if (self && self->unitId == id) self->SetAnimation(animation, 0, 1);
        },
        delay);
}

void UnitAvatar::PredictionMove(Vec3 there, float speed) {
    using enum eRiridArivationType;
    const Vec3 way = there - place.position;
    if (dead || !canMove || glm::length(way) <= 0 || (currentAnimation != Idle && currentAnimation != Move))
        return;
    predictedRecords = PREDICTED_RECORDS;
    place.velocity = glm::normalize(way) * speed;
    place.destination = there;
    SetAnimation(Move, lastTimestamp, speed * unitDef->moveAnimSpeedRatio);
}

void UnitAvatar::PlayVoice(int line) const {
    if (IsHero())
        KivAudio::PlayVoice(static_cast<const RuvududoDef&>(*unitDef).GetVoice(RuvududoVoiceType(line)));
}

void UnitAvatar::ShowHit(const MatchUpdate::Unit& unit) {
    const GameDef& tuning = GameDefinition();
    const float damage = unit.damageTaken;
    if (unit.lastDamageData.sourceType != eDamageSourceType::Spell)
        ShowHitSpark(unit.lastDamageData.sourceId);
    CmpDamage::ShowDamage(transform, damage, ourUnit);
    ScreenGame::ShakeHPBar(*this, damage);

    const float more = std::max(damage - tuning.damageFlashMinDmg, 0.0f) /
                       (tuning.damageFlashMaxDmg - tuning.damageFlashMinDmg);
    damageFlash = damageFlashLength = tuning.damageFlashBaseTime * (1 + tuning.damageFlashMult * more);
    eSoundFXType sound = unitDef->takeDamageSound;
    for (const auto& effect : unit.statusEffects) {
        const auto def = KivDefinition::LookupDefinition<StatusEffectDef>(effect.defId);
        if (!def) continue;
        if (def->modifiedHitSound != eSoundFXType::None) sound = def->modifiedHitSound;
        if (!def->hitAnim.empty())
            KSpawner::PlayAnimation(KSpawner::GetItem(def->spawnFX, SPN_OwnerId()), def->hitAnim, false);
    }
    KivAudio::PlaySound(sound);
    PlayVoice(int(RuvududoVoiceType::TakeDamage));
}

void UnitAvatar::ShowHitSpark(int attackerId) {
    const auto attacker = Game::instance->GetUnit(uint32_t(attackerId));
    if (!attacker) return;
    const auto hit = [self = Ref(this), def = attacker->unitDef, isBlue = attacker->ourUnit,
                      fromLeft = attacker->SPN_Position().x < SPN_Position().x] {
        if (!self || self->dead) return;
        constexpr float SPREAD = 0.05f;
        const Vec3 spread{SPREAD * Random::shared.Value(), 0, SPREAD * Random::shared.Value()};
        const Vec3 body =
            fromLeft ? self->unitDef->leftProjectilePersueOffset : self->unitDef->projectilePersueOffset;
        KSpawner::Spawn(def->prefabHitSparkEffect, self,
                        {.useBlue = isBlue, .atPos = self->SPN_Position() + body + spread});
        KivAudio::PlaySound(def->hitSparkSound);
    };
    if (attacker->unitDef->hitEffectDelay > 0)
        RoutineHost::DelayedFunction(hit, attacker->unitDef->hitEffectDelay);
    else
        hit();
}

void UnitAvatar::CreateHpBar() {
    if (!ScreenGame::instance || hpBar || unitType == UnitType::Engine) return;
    hpBar = CmpHpBar::Spawn(ScreenGame::instance->HealthBars(), this);
}

void UnitAvatar::OnMatchStart() { CreateHpBar(); }

void UnitAvatar::OnPostMatch() {
    if (hpBar) std::exchange(hpBar, {})->Destroy();
    statusEffects.Clear(this);
}
