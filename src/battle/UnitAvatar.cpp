/*
 * Shows a unit on the field as the server's records describe it. SetContent dresses a pooled
 * avatar from its first record, MoveToNewUpdate takes in the later ones, and Tick moves and
 * colours it in between. Records set such things as place.destination, healthPercent and the shown
 * effects; Tick and ShowColors turn them into a position and a tint. Once dead is set, both
 * records and ticks are ignored until SetContent clears it. Cleanup ends the use, after which
 * whoever still waits on the avatar has to find out through IsStill.
 */
#include "battle/UnitAvatar.hpp"
#include "account/PlayerManager.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/BattleHud.hpp"
#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/MatchEvaluator.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SettingType.hpp"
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

KV_RECORD(UnitAvatar, ISpawnOwner, Visual_SkeletonAnimation, Visual_SkeletonAutoDepth, Visual_MeshRenderer,
          Visual_BoxCollider, Target_Transform, PassiveHealingHeals_ParticleSystem,
          PassiveHealingGlow_ParticleSystem, startBlue, startRed, startGlowBlue, startGlowRed)

constexpr Color OUR_RIM{0.18f, 0.66f, 1, 1}, THEIR_RIM{1, 0.29f, 0.36f, 1};   // as their discs
constexpr float HEALS_RATE = 10, GLOW_RATE = 1;                               // particles a second
constexpr Color HURT{1, 0.7f, 0.65f, 1};   // light enough to know the unit by its colours
constexpr Vec3 FLASH_HEIGHT{0, 0.6f, 0};   // of the flash in which units appear
constexpr float SPARK_SPREAD = 0.05f;

// Of the area in which a tap picks a unit, as the player has set it.
static float PickScale() {
    const float chosen = PlayerManager::GetSettingRealValue(int(eSettingType::UnitPickRadiusModifier));
    return chosen > 0 ? chosen : 1;
}

void SwapMaterials(const UnitDef& def, SkeletonAnimation& body, bool swap) {
    for (const UnitMaterialSwap& entry : def.materialSwaps)
        body.Replace(Assets::Load<Material>(entry.originalMaterialPath),
                     swap ? Assets::Load<Material>(entry.newMaterialPath) : nullptr);
}

// Defined here because animations are held by unique_ptr, and the header knows their class by
// declaration alone.
UnitAvatar::UnitAvatar() = default;
UnitAvatar::~UnitAvatar() = default;

Ptr<UnitDef> UnitAvatar::DefinitionOf(const MatchUpdate::Unit& unit) {
    switch (unit.unitType) {
    case UnitType::Ruvududo: return KivDefinition::LookupDefinition<RuvududoDef>(unit.unitDefID);
    case UnitType::Engine: return KivDefinition::LookupDefinition<EngineDef>(unit.unitDefID);
    case UnitType::TeamFighter: return KivDefinition::LookupDefinition<TeamFighterDef>(unit.unitDefID);
    default: return nullptr;
    }
}

static const UnitSizeDef& SizeOf(UnitType type) {
    return type == UnitType::Ruvududo ? DefManager::ruvududoData->sizeDef
           : type == UnitType::Engine ? DefManager::engineData->sizeDef
                                      : DefManager::teamFighterData->sizeDef;
}

void UnitAvatar::CreateSpawnEffect(Vec3 place, const TeamColorDef& colors, bool clone) {
    KSpawnOptions there{.atPos = place + FLASH_HEIGHT, .color = colors.ruvududoSpawnColor};
    KSpawner::Spawn(clone ? eSpawnType::GE_CloneSpawn : eSpawnType::GE_RuvududoSpawn, {}, there);
    if (!clone) there.color.reset();
    KSpawner::Spawn(clone ? eSpawnType::GE_CloneSpawnOverlay : eSpawnType::GE_RuvududoSpawnOverlay, {},
                    there);
}

Vec2 UnitAvatar::HpBarOffset() const {
    return transmuteAnimations ? unitDef->transmutation->hpBarOffset : unitDef->hpBarOffset;
}

bool UnitAvatar::UIHpBarOnLeft() const { return ourUnit == BattleStage::current.preferLeftSide; }

Vec3 UnitAvatar::GetBonePosition(eSkelBoneType type) const {
    // A bone type of None and a name the skeleton lacks both end below 0, and so at the unit's own
    // place.
    const int bone = type == eSkelBoneType::None ? -1 : Visual_SkeletonAnimation->FindBone(NameOf(type));
    return bone < 0 ? Position() : Visual_SkeletonAnimation->BonePosition(bone);
}

size_t UnitAvatar::FindBonesContainingName(std::string_view part, std::vector<int>& bones) const {
    if (const auto& data = Visual_SkeletonAnimation->data)
        for (size_t i = 0; i < data->bones.size(); ++i)
            if (data->bones[i].name.find(part) != std::string::npos) bones.push_back(int(i));
    return bones.size();
}

bool UnitAvatar::SPN_IsHidden() const { return !IsActive(transform); }

int UnitAvatar::SPN_SortOrder() const {
    // Riders are sorted by their mount's depth instead of their own, so that the two keep
    // together.
    const Ref<Transform>& mount = Visual_SkeletonAutoDepth->parentTransform;
    return mount ? AutoDepth::Calculate(1, mount->Position().z) : AutoDepth::Calculate(0, Position().z);
}

bool UnitAvatar::SPN_IsFlipped() const {
    return Visual_SkeletonAnimation->IsValid() && Visual_SkeletonAnimation->GetSkeleton().flipX;
}

void UnitAvatar::SetContent(const MatchUpdate::Unit& unit, uint64_t packetId) {
    // Comes before all else, so that delayed work from the last use no longer takes this avatar
    // for its own.
    BeginNextUse();
    unitId = unit.unitId;
    teamId = unit.teamId;
    level = unit.level;
    unitType = unit.unitType;
    ourUnit = Game::IsOurTeam(teamId);
    dead = useHighlight = isTeam0Target = isTeam1Target = doneRuvududoIntro = false;
    canMove = unit.canMove;
    lastUpdatedPacketId = packetId;
    // Taken whole here, as ShowHealth copies health solely when the record marks it as changed.
    lastHealth = unit.curHealth;
    maxHealth = unit.maxHealth;
    ShowHealth(unit);
    lastHPPercent = healthPercent;
    damageFlash = highlightTime = 0;
    statusEffects = {};
    heroEffects = {};
    // Needs ourUnit and unitType from above, and sets the unitDef on which the lines below rely.
    Dress(unit);

    // Has to precede TakeAttachment, which moves a rider on to its mount and otherwise leaves this
    // place standing.
    place.Begin(unit.position);
    transform->SetPosition(unit.position);
    TakeAttachment(unit);
    SetActiveTo(object, unit.visible);
    SetActiveTo(Target_Transform, false);
    Visual_BoxCollider->size = Vec3(unitDef->pickBoxDimensions * PickScale(), 0);
    // Half the height lifts the box so that it stands on the offset: a height of 2 puts the centre
    // at 1 and the reach from 0 to 2. PickScale changes the size alone, so at 1.5 it reaches from
    // -0.5 to 2.5.
    Visual_BoxCollider->center =
        Vec3(unitDef->pickColliderOffset + Vec2(0, unitDef->pickBoxDimensions.y / 2), 0);
    Visual_BoxCollider->SetEnabled(!ourUnit && unit.visible && unitDef->pickType == ePickType::Collider);

    // A hero whose entrance is still to come starts with an appearance of 0, and ShowColors makes
    // it invisible at once instead of a frame later.
    const bool entersLater = IsHero() && Game::instance->gameState == eGameState::IntroAnimation;
    appearance = entersLater ? 0 : 1;
    ShowColors(0);
    if (Game::IsBeingFought()) CreateHpBar();
    if (IsHero() && !entersLater) {
        heroEffects.Begin(*this);
        doneRuvududoIntro = true;
        if (ourUnit) PlayVoice(RuvududoVoiceType::Spawn);
    } else if (unitType == UnitType::TeamFighter) {
        if (!unitDef->hideSpawnEffect)
            CreateSpawnEffect(Position(), Game::GetTeamColor(teamId), unit.isClone);
        if (ourUnit && !isAttached) MatchEvaluator::ReportSummon(maxHealth, unitDef->GetFinalDPS(level));
    }
    KSpawner::Spawn(unitDef->spawnEffect, this);
}

// Its skeleton, size and colours, in place of those of its last use.
void UnitAvatar::Dress(const MatchUpdate::Unit& unit) {
    SkeletonAnimation& body = *Visual_SkeletonAnimation;
    // The old definition has to undo its own swaps before it is replaced, or the last unit's
    // materials would stay on this one.
    if (unitDef) SwapMaterials(*unitDef, body, false);
    unitDef = DefinitionOf(unit);
    ruvududoDef = std::dynamic_pointer_cast<RuvududoDef>(unitDef);
    if (!ourUnit) SwapMaterials(*unitDef, body, true);
    body.accent = ourUnit ? OUR_RIM : THEIR_RIM;

    const UnitSizeDef& size = SizeOf(unitType);
    transform->SetLocalScale(Vec3(size.baseScale));
    body.transform->SetLocalScale(Vec3(size.skeletonScale));
    body.shadowSize = unitType == UnitType::Engine ? Vec2(1) : Vec2(size.shadowScale);
    body.hiddenSlots.clear();
    if (unit.isAttached) body.hiddenSlots = {"Shadow", "Ring"};   // it does not stand on the ground
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(unit.skinDefId);
    skinName = !IsHero() ? "" : skin ? skin->SkelSkinName() : "Standard";
    facingDirection = unit.facing;
    serverAnimation = additiveAnimation = eRiridArivationType::None;
    predictedRecords = 0;
    transmuteAnimations = nullptr;
    animations = std::make_unique<KivRiridArivationInst>(this, unitDef->animationDef, unitDef, &body, true);
    Transmute(unit.transmutated);

    PassiveHealingHeals_ParticleSystem->startColor = ourUnit ? startBlue : startRed;
    PassiveHealingGlow_ParticleSystem->startColor = ourUnit ? startGlowBlue : startGlowRed;
    EnablePassiveHealingEffect(false);
}

void UnitAvatar::MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId) {
    if (dead) return;
    // Comes before the check for death, so that the fatal blow still gets its spark and number.
    if (unit.damageTaken > 0) ShowDamage(unit);
    if (unit.isDead) return PlayDeathAnimation();
    lastUpdatedPacketId = packetId;
    canMove = unit.canMove;
    place.destination = unit.moveDestination;
    ShowAnimation(unit);
    TakeAttachment(unit);

    // Kept before ShowHealth overwrites it, because healing particles depend on a real change: a
    // hero whose health stays the same gives off none, even while isAutoHealing is set.
    const float healthBefore = lastHealth;
    ShowHealth(unit);
    SetActiveTo(object, unit.visible);
    if (!unit.visible)
        DestroyHpBar();
    else if (Game::IsBeingFought())
        CreateHpBar();
    if (unit.hitFrame) ShowHit(unit);
    if (unit.visible && unit.damageHealed > 0) BattleHud::HealNumber(*this, unit.damageHealed);
    if (unit.visible && unit.manaFrame && unit.manaGiven > 0) BattleHud::ManaNumber(*this, unit.manaGiven);
    if (!ourUnit && unitDef->pickType == ePickType::Collider)
        SetEnabledTo(Visual_BoxCollider, unit.targettable && !unit.intangible);

    // ShowTargets passes timeLeft on to the bar, so the effects have to be brought up to date
    // first.
    statusEffects.Show(this, unit.statusEffects);
    ShowTargets(unit);
    if (!IsHero()) return;
    const bool heals = unit.isAutoHealing && lastHealth != healthBefore;
    EnablePassiveHealingEffect(heals);
    BattleHud::SetBarParticles(UIHpBarOnLeft(), heals ? 1 : 0);
    if (ourUnit) heroEffects.EnableUltEffects(*this, Game::instance->hasUltimateReady);
}

void UnitAvatar::ShowHealth(const MatchUpdate::Unit& unit) {
    // Unmarked fields keep their last value. With a maximum of 200, health of 150 and 180 before
    // the blow, the two shares are 0.75 and 0.9; without a maximum both are 0.
    if (unit.serializedState.curHealthChanged) lastHealth = unit.curHealth;
    if (unit.serializedState.maxHealthChanged) maxHealth = unit.maxHealth;
    healthPercent = maxHealth > 0 ? lastHealth / maxHealth : 0;
    targetHealthPercent = maxHealth > 0 ? unit.previousHealth / maxHealth : 0;
}

void UnitAvatar::EnablePassiveHealingEffect(bool enable) {
    PassiveHealingHeals_ParticleSystem->ratePerSecond = enable ? HEALS_RATE : 0;
    PassiveHealingGlow_ParticleSystem->ratePerSecond = enable ? GLOW_RATE : 0;
}

void UnitAvatar::ShowTargets(const MatchUpdate::Unit& unit) {
    isTeam0Target = unit.teamOneRuvududoTarget;
    isTeam1Target = unit.teamTwoRuvududoTarget;
    // The record counts teams from one and the game from 0, so our team 0 reads
    // teamOneRuvududoTarget.
    const bool isOurTarget = Game::instance->OurTeamId() == 0 ? isTeam0Target : isTeam1Target;
    useHighlight = isOurTarget && healthPercent > 0;
    if (SetActiveTo(Target_Transform, isOurTarget))
        MatchEvaluator::Report(MatchEvaluationAction::MadeTarget, 1);
    if (!hpBar) return;
    BattleHud::ShowSelected(*hpBar, isOurTarget);
    hpBar->SetArmorTime(statusEffects.timeLeft);
}

void UnitAvatar::TakeAttachment(const MatchUpdate::Unit& unit) {
    isAttached = unit.isAttached;
    if (!isAttached) {
        Visual_SkeletonAutoDepth->parentTransform = {};
        return;
    }
    parentId = unit.parentId;
    if (unit.serializedState.positionChanged) attachOffset = unit.attachOffset;
    PlaceOnParent();
}

// Skeletons lean back towards the viewer, so "up" is the parent's. Without a parent it stays where it is.
void UnitAvatar::PlaceOnParent() {
    const auto parent = Game::instance->GetUnit(parentId);
    // A unit that names itself as parent would chase its own position, so it counts as not
    // carried.
    const bool isCarried = parent && parent.Get() != this;
    Visual_SkeletonAutoDepth->parentTransform =
        isCarried ? parent->Visual_SkeletonAnimation->transform : nullptr;
    if (!isCarried) return;
    const Transform& body = *Visual_SkeletonAutoDepth->parentTransform;
    const Vec3 back{-GetSignEX(parent->FacingDirection()), 0, 0};
    // A parent facing right has its back at x = -1, so an attachOffset of (0.5, 1) puts the rider
    // 0.5 to the left and 1 along the parent's leaning "up". Begin also clears velocity and error,
    // so no old drift is left when the rider gets off.
    place.Begin(body.Position() + body.Rotation() * Vec3(0, attachOffset.y, 0) + back * attachOffset.x);
    transform->SetPosition(place.position);
}

void UnitAvatar::Tick(float dt) {
    if (dead) return;
    if (isAttached)
        PlaceOnParent();
    else
        transform->SetPosition(place.Advance(dt));
    UpdateMoveAnimation();
    if (IsHero() && doneRuvududoIntro)
        heroEffects.SpawnWalkDust(*this, glm::dot(place.velocity, place.velocity) >
                                             GameDefinition().dustMagnitudeSqr);
    ShowColors(dt);
    if (hpBar) hpBar->Tick(dt);
}

void UnitAvatar::TickAfterMatch(float dt) {
    if (!dead) ShowColors(dt);
}

void UnitAvatar::ShowColors(float dt) {
    damageFlash = std::max(damageFlash - dt, 0.0f);
    // With a damageFlashLength of 0.2 and 0.1 left, the tint is halfway between white and HURT.
    // Asking for time left first keeps a length of 0 out of the division.
    const Color tint =
        damageFlash > 0 ? Lerp(Color::WHITE, HURT, damageFlash / damageFlashLength) : Color::WHITE;
    // This Tick also advances the effects' pulse, so ShowColors with a full dt belongs once in a
    // frame. An appearance of 0 leaves nothing of the colour.
    Visual_SkeletonAnimation->GetSkeleton().color =
        Lerp(Color{0, 0, 0, 0}, statusEffects.Tick(dt, tint), appearance);
    // While a flash runs, the overlay is its own, and highlightTime stands still.
    if (currentEffectCR) return;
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
    // Removing the override, not setting it transparent, hands the property back to the material.
    if (color.a > 0)
        Visual_MeshRenderer->overrides.Set(OVERLAY, color);
    else
        Visual_MeshRenderer->overrides.Remove(OVERLAY);
}

void UnitAvatar::ShowDamage(const MatchUpdate::Unit& unit) {
    const GameDef& tuning = GameDefinition();
    // Bars of heroes and castles shake even for a blow out of sight, as this stands before the
    // visibility check.
    if (unitType != UnitType::TeamFighter)
        BattleHud::ShakeHPBar(*this, ImpactOf(unit.damageTaken, tuning.minRuvududoAndEngineDmgHpShake,
                                              tuning.maxRuvududoAndEngineDmgHpShake));
    if (!unit.visible && !unit.isDead) return;   // spark and number would give it away
    if (unit.lastDamageData.sourceType != eDamageSourceType::Spell) HitEffect(unit.lastDamageData.sourceId);
    BattleHud::DamageNumber(*this, unit.damageTaken);
}

// Also of a blow that does no harm.
void UnitAvatar::ShowHit(const MatchUpdate::Unit& unit) {
    const GameDef& tuning = GameDefinition();
    const float range = tuning.damageFlashMaxDmg - tuning.damageFlashMinDmg;
    // With limits of 10 and 60, a blow of 35 gives 25 / 50 = 0.5, and one below 10 gives 0. The
    // upper limit does not cap it: 110 gives 2 and, with a positive damageFlashMult, a longer
    // flash.
    const float more = range > 0 ? std::max(unit.damageTaken - tuning.damageFlashMinDmg, 0.0f) / range : 0;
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
    PlayVoice(RuvududoVoiceType::TakeDamage);
}

void UnitAvatar::HitEffect(int attackerId) {
    // A negative id stands for no attacker and must not reach the cast, which would make a huge
    // number of it.
    const auto attacker = attackerId < 0 ? nullptr : Game::instance->GetUnit(uint32_t(attackerId));
    if (!attacker) return;
    // Players who see the field mirrored have left and right exchanged: an attacker at the smaller
    // x then counts as coming from the right.
    const bool fromLeft = (attacker->Position().x < Position().x) != Game::IsVisuallyFlipped();
    // Runs after a delay in which either unit may die and its avatar be reused. So the attacker's
    // definition and side are copied now, and the one hit is checked with the owner id of this
    // use.
    const auto spark =
        [self = Ref(this), use = SPN_OwnerId(), def = attacker->unitDef, isBlue = attacker->ourUnit,
         body = fromLeft ? unitDef->leftProjectilePersueOffset : unitDef->projectilePersueOffset] {
            if (!self || !self->IsStill(use)) return;
            const Vec3 spread = SPARK_SPREAD * Vec3(Random::shared.Value(), 0, Random::shared.Value());
            KSpawner::Spawn(def->prefabHitSparkEffect, self,
                            {.useBlue = isBlue, .atPos = self->Position() + body + spread});
            KivAudio::PlaySound(def->hitSparkSound);
        };
    Game::instance->After(attacker->unitDef->hitEffectDelay, spark);
}

void UnitAvatar::OnMatchStart() {
    CreateHpBar();
    if (IsHero() && !dead) heroEffects.Begin(*this);   // in case the server has not waited for its entrance
    doneRuvududoIntro = IsHero();
    // Reveals heroes who were to enter in the intro and have not been shown yet.
    appearance = 1;
}

void UnitAvatar::OnPostMatch() {
    SetActiveTo(object, true);   // one who was hiding comes out to cheer, or to fall
    DestroyHpBar();
    statusEffects.Clear(this);
    // ShowColors goes on after the match, and without this a target would keep pulsing.
    useHighlight = false;
    SetActiveTo(Target_Transform, false);
    EnablePassiveHealingEffect(false);
    if (IsHero()) BattleHud::SetBarParticles(UIHpBarOnLeft(), 0);
}

void UnitAvatar::CreateHpBar() {
    // May be called with each record: an existing bar stays, and dead or hidden units and castles
    // get none.
    if (!hpBar && !dead && unitType != UnitType::Engine && !SPN_IsHidden())
        hpBar = BattleHud::SpawnHpBar(*this);
}

void UnitAvatar::DestroyHpBar() {
    if (hpBar) std::exchange(hpBar, {})->Destroy();
}

void UnitAvatar::Cleanup() {
    CommonDeathCleanup();
    // From here IsStill fails for those who kept the old owner id, such as a spark still waiting
    // in HitEffect.
    BeginNextUse();
    transmuteAnimations = nullptr;
    animations = nullptr;   // with its looped sounds and handlers
    SetActiveTo(object, false);
}
