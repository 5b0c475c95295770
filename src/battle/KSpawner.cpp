/*
 * Takes an effect's object from a pool or builds it from its template, places it by its owner and
 * runs it until it goes back to the pool. Spawn puts the item into the shared list `active`, and
 * Tick walks that list. Despawn takes an item from Alive to Dying, where it fades and plays out,
 * and DespawnNow makes it Dead. The parameters are copied into the item, so one showing may differ
 * from its template. Initialize has to come before the first Spawn, and without Tick nothing
 * follows its owner or ends by itself.
 */
#include "battle/KSpawner.hpp"
#include "battle/BattleStage.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/KivRes.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivLogger.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Template.hpp"

constexpr float DIE_TIMEOUT = 8;                 // seconds that an effect may take to go
constexpr auto GRAND_STAND = eSpawnType(4001);   // of the catalogue; no hero has brought its template yet

using eSkelState = KSpawnRiridAriv::eState;

static void LogFatal(const std::string& message) { KivLogger::LogError("[KSpawn::Fatal] {0}", message); }

std::string KSpawnItem::ToString() const { return refs ? refs->object->name : "<null>"; }

static void PlaySound(eSoundFXType sound) {
    if (sound != eSoundFXType{}) KivAudio::PlaySound(sound);
}

bool KSpawner::CanSpawn() { return KivRes::IsBundleLoaded(eAssetBundleType::fx); }

// Only the ending changes: "HitBlue" turns into "HitRed" for the other side, while a name without
// Blue at its end serves both sides.
std::string KSpawner::GetPrefabName(eSpawnType type, bool useBlue) {
    std::string name(NameOf(type));
    if (!useBlue && name.ends_with("Blue")) name.replace(name.size() - 4, 4, "Red");
    return name;
}

static bool IsOfOurSide(const Ref<ISpawnOwner>& owner) {
    const BattleStage& stage = BattleStage::current;
    return !owner || owner->SPN_TeamId() == (stage.isRunning ? stage.myTeamId : 0);
}

// Asks the pool first and builds from the template only when the pool has none. An empty name or a
// bundle that isn't loaded gives an empty result without a log.
static Ref<KSpawnRefs> Make(const std::string& name) {
    Ref<SceneObject> object;
    if (!KivObjectPooling::TrySpawnPooled(name, object)) {
        if (name.empty() || !KSpawner::CanSpawn()) return {};
        const auto prefab = KivRes::LoadResFromBundle<Template>(eAssetBundleType::fx, name);
        if (!prefab) {
            LogFatal("Couldn't find prefab for: " + name);
            return {};
        }
        if (!prefab->Root().GetComponent<KSpawnRefs>()) {
            LogFatal("Prefab doesn't have KSpawnRefs script attached to it!");
            return {};
        }
        object = KivObjectPooling::Instantiate(prefab, Vec3(0), Quat(1, 0, 0, 0));
        object->SetActive(true);
    }
    return object->GetComponent<KSpawnRefs>();
}

static Ref<ISpawnOwner> EngineOf(int teamId) {
    const Game* game = Game::Running();
    return game ? game->GetEngine(teamId) : nullptr;
}

// Looks the bone up by name once, so that Place can use the index in every frame. It is -1 when
// the effect sits at no bone or there is no skeleton.
static void FindBone(KSpawnItem& item) {
    const auto skeleton = item.params.IsAtBone() && item.owner ? item.owner->SPN_Skeleton() : nullptr;
    item.attachmentBone = skeleton ? skeleton->FindBone(item.params.attachmentBone) : -1;
}

// False when the effect needs a bone and its owner has none.
static bool Place(const KSpawnItem& item) {
    if (!item.owner) return true;
    const Ref<Transform>& transform = item.refs->transform;
    const Vec3 owner = item.owner->SPN_Position();
    if (item.params.IsAtBone()) {
        const auto skeleton = item.owner->SPN_Skeleton();
        if (!skeleton) return false;
        const bool hasBone = item.attachmentBone >= 0;
        transform->SetPosition(hasBone ? skeleton->BonePosition(item.attachmentBone) : owner);
        if (item.params.posType == eSpawnPosType::AtBonePosAndRot)
            transform->SetRotation(hasBone ? skeleton->BoneRotation(item.attachmentBone)
                                           : item.owner->transform->Rotation());
        return true;
    }
    if (item.params.posType == eSpawnPosType::AtOwner) {
        transform->SetPosition(owner + item.params.offset);
        return true;
    }
    // Both castle types take their height from the castle. With the castle at (10, 0, 5) and the
    // owner at (3, 1, 7), AtEngineXOwnerZ gives (10, 0, 7) and the other one (3, 0, 5). Without a
    // castle the origin stands in for it.
    const auto engineView = EngineOf(item.teamId);
    const Vec3 engine = engineView ? engineView->SPN_Position() : Vec3(0);
    transform->SetPosition(item.params.posType == eSpawnPosType::AtEngineXOwnerZ
                               ? Vec3(engine.x, engine.y, owner.z)
                               : Vec3(owner.x, engine.y, engine.z));
    return true;
}

static void Face(KSpawnItem& item) {
    if (item.params.posType == eSpawnPosType::AtBonePosAndRot) return;
    const auto looksAs = item.owner && item.params.Has(eSpawnFlags::FaceOwnerEngine)
                             ? EngineOf(item.owner->SPN_TeamId())
                             : item.owner;
    item.facingX = looksAs && looksAs->SPN_IsFlipped() ? -1.0f : 1.0f;
    // The absolute value makes this repeatable: under a flipped owner an x of -2 stays -2 and
    // doesn't switch back and forth with each call.
    const Vec3 scale = item.refs->transform->LocalScale();
    item.refs->transform->SetLocalScale({item.facingX * std::abs(scale.x), scale.y, scale.z});
}

static void FollowOwner(KSpawnItem& item) {
    if (!item.params.Has(eSpawnFlags::IsAttached) || !item.owner) return;
    SetActiveTo(item.refs, !item.owner->SPN_IsHidden());
    Place(item);
    Face(item);
    item.refs->SetSortOrder(item.owner->SPN_SortOrder());
}

static float Play(KSpawnRiridAriv& part, const std::string& animation, bool loop) {
    const auto& skeleton = part.skeleton;
    if (!skeleton || !skeleton->IsValid() || animation.empty() || !skeleton->data->FindAnimation(animation))
        return 0;
    const TrackEntryPtr entry = skeleton->State().Set(0, animation, loop);
    skeleton->Advance(0);
    // Real seconds, not those of the animation: 2 s on a skeleton with time scale 2 last 1 s if
    // the entry's own scale is 1.
    return entry->End() / (skeleton->timeScale * entry->timeScale);
}

static bool Enter(KSpawnRiridAriv& part, eSkelState state, const std::string& animation) {
    const float length = Play(part, animation, state == eSkelState::PlayingIdle);
    if (length <= 0) return false;
    part.timer = length;
    part.state = state;
    return true;
}

// May be called again without starting the end animation over. A part that has none is finished at
// once.
static void End(KSpawnRiridAriv& part) {
    if (part.state == eSkelState::PlayingEnd || part.state == eSkelState::Finished) return;
    if (!Enter(part, eSkelState::PlayingEnd, part.endAnim)) part.state = eSkelState::Finished;
}

// Only the start and the end run on the timer; idle and Manual last until End is called. A start
// of 0.5 s at ticks of 0.2 s leaves 0.3, 0.1 and then -0.1, so idle begins on the third. A part
// without an idle animation goes straight to its end.
static void Advance(KSpawnRiridAriv& part, float dt) {
    if (part.state != eSkelState::PlayingStart && part.state != eSkelState::PlayingEnd) return;
    part.timer -= dt;
    if (part.timer >= 0) return;
    if (part.state == eSkelState::PlayingEnd)
        part.state = eSkelState::Finished;
    else if (!Enter(part, eSkelState::PlayingIdle, part.finalIdleAnim))
        End(part);
}

// A stage behind the hero and two pairs of speakers beside it, from whichever side it is seen.
static void TurnSpeakers(const KSpawnRefs& refs) {
    constexpr size_t PARTS = 5;
    const auto& parts = refs.riridArivs;
    if (parts.size() < PARTS) return LogFatal("Hero speakers not setup right!");
    const bool flipped = BattleStage::current.visuallyFlip;
    const float sign = flipped ? 1.0f : -1.0f;
    for (size_t i = 0; i < PARTS; ++i) {
        // Works from the place in the template, not the current one: a pooled object may have been
        // turned before, and the factors below would pile up.
        Vec3 place = parts[i].part->startingLocalPos;
        if (i == 0)
            place.z = std::abs(place.z) * sign;
        else
            place.x = std::abs(place.x) * (i % 2 == 1 ? -sign : sign);
        if (flipped && i >= 3) place.z *= i == 3 ? 2 : 0.5f;
        parts[i].part->transform->SetLocalPosition(place);
    }
}

// An owner with as many of them as it may have gets its oldest one again.
KSpawner::Item KSpawner::TakeSurplus(const std::string& prefabName, int ownerId) {
    const auto isSame = [&](const Item& item) {
        return item->ownerId == ownerId && item->prefabName == prefabName;
    };
    const auto oldest = std::ranges::find_if(active, isSame);
    if (oldest == active.end() || !(*oldest)->IsValid()) return {};
    const int most = (*oldest)->params.maxSpawns;
    // The limit is that of the oldest one's parameters, and dying ones count. With a limit of 3,
    // the fourth call takes the first out of the list and Spawn adds it again as the newest, so
    // whoever held it now holds the new showing.
    if (most < 1 || std::ranges::count_if(active, isSame) < most) return {};
    const Item item = *oldest;
    active.erase(oldest);
    return item;
}

// Begins a new life for a fresh or reused item. hadValidOwnerAtSpawn is kept because Tick empties
// the owner when it is gone and must tell that from an effect that never had one. FindBone comes
// last, since it reads the parameters and the owner.
static void BeginLife(KSpawnItem& item, const Ref<ISpawnOwner>& owner, const KSpawnParams& params) {
    item.params = params;
    item.state = eSpawnState::Alive;
    item.infiniteLife = params.lifetime <= 0;
    item.timer = params.lifetime;
    item.owner = owner;
    item.ownerId = owner ? owner->SPN_OwnerId() : 0;
    item.hadValidOwnerAtSpawn = bool(owner);
    item.teamId = owner ? owner->SPN_TeamId() : -1;
    item.frame = 0;
    item.scaleT = item.fadeT = 0;
    FindBone(item);
}

static void StartParts(const KSpawnRefs& refs, const std::string& idleAnim) {
    for (const auto& [part, order, color] : refs.riridArivs) {
        if (!part || !part->skeleton) continue;
        part->finalIdleAnim = idleAnim.empty() ? part->idleAnim : idleAnim;
        part->timer = Play(*part, part->startAnim, false);
        part->state = eSkelState::PlayingStart;
    }
    for (const auto& [part, order, color] : refs.particles)
        if (part) part->Play();
}

KSpawner::Item KSpawner::Spawn(eSpawnType type, const Ref<ISpawnOwner>& owner, const KSpawnOptions& options) {
    if (!isInitialized) {
        LogFatal("System not properly initialized!");
        return {};
    }
    if (int(type) < 0) {
        LogFatal("Invalid spawn type: " + std::to_string(int(type)));
        return {};
    }
    if (type == eSpawnType::None) return {};
    const std::string name = GetPrefabName(type, options.useBlue.value_or(IsOfOurSide(owner)));
    Item item = TakeSurplus(name, owner ? owner->SPN_OwnerId() : 0);
    if (!item) {
        const auto refs = Make(name);
        if (!refs) return {};
        item = Item::Make();
        item->refs = refs;
        item->type = type;
        item->prefabName = name;
        item->ignoreTS = options.ignoreTS;
    }
    active.push_back(item);

    KSpawnRefs& refs = *item->refs;
    BeginLife(*item, owner, options.params.value_or(refs.params));
    const KSpawnParams& params = item->params;

    refs.Reset();
    refs.transform->SetParent(options.parent);
    // The scale has to be set before Face, which reads it and mirrors it.
    refs.transform->SetLocalScale(params.scaleDuration > 0 ? params.scaleFrom : Vec3(1));
    if (options.atPos) {
        refs.transform->SetPosition(*options.atPos);
    } else if (!Place(*item)) {
        LogFatal("Spawn Pos type is only supported for 'UnitAvatar' " + std::string(NameOf(params.posType)));
        DespawnNow(item);
        return {};
    }
    Face(*item);

    StartParts(refs, options.idleAnim);
    refs.SetSortOrder(owner ? owner->SPN_SortOrder() : 0);
    if (options.color) refs.SetColor(*options.color);
    if (type == GRAND_STAND) TurnSpeakers(refs);
    refs.object->SetActive(true);
    PlaySound(params.spawnSFX);
    return item;
}

static void Live(const KSpawner::Item& item, float dt) {
    KSpawnRefs& refs = *item->refs;
    const KSpawnParams& params = item->params;
    FollowOwner(*item);
    // The test comes before the step, so the last step may pass 1 and is clamped: with 0.5 s and
    // ticks of 0.2 s, scaleT is 0.4, 0.8 and 1.2, and the scale comes to rest at the curve's value
    // for 1.
    if (params.scaleDuration > 0 && item->scaleT <= 1) {
        item->scaleT += dt / params.scaleDuration;
        const Vec3 scale =
            LerpUnclamped(params.scaleFrom, params.scaleTo, params.scaleCurve.At(Clamp01(item->scaleT)));
        refs.transform->SetLocalScale({item->facingX * std::abs(scale.x), scale.y, scale.z});
    }
    for (const auto& [part, order, color] : refs.meshAnims) {
        if (!part || !part->renderer) continue;
        part->scrollTime += dt;
        part->renderer->OwnMaterial().textureOffset = part->animSpeed * part->scrollTime;
    }
    for (const auto& [part, order, color] : refs.riridArivs) {
        if (!part) continue;
        Advance(*part, dt);
        if (part->state == eSkelState::Finished) KSpawner::Despawn(item);
    }
    // The first tick has frame 0 and leaves the effect at its start. The jump comes in the second,
    // after FollowOwner, which would otherwise write over it.
    if (item->frame > 0 && item->tracerEnd) {
        refs.transform->SetPosition(*item->tracerEnd);
        item->tracerEnd.reset();
    }
}

// True when nothing of it is to be seen any more.
static bool Die(KSpawnItem& item, float dt) {
    FollowOwner(item);
    // While it fades, everything below waits. With 0.5 s and ticks of 0.1 s alpha falls by 0.2
    // each time; only near 0 are particles and end animations looked at.
    if (item.params.fadeDuration > 0) {
        item.fadeT += dt / item.params.fadeDuration;
        const float alpha = std::max(0.0f, 1 - item.fadeT);
        item.refs->SetAlpha(alpha);
        if (alpha > 0.001f) return false;
    }
    bool done = true;
    for (const auto& [part, order, color] : item.refs->particles)
        if (part && (part->IsEmitting() || part->LiveCount() > 0)) done = false;
    for (const auto& [part, order, color] : item.refs->riridArivs) {
        if (!part || part->state == eSkelState::Finished) continue;
        part->timer -= dt;
        if (part->timer < 0) part->state = eSkelState::Finished;
        done = false;
    }
    return done;
}

void KSpawner::Tick(float dtScaled, float dtUnscaled) {
    std::erase_if(active, [](const Item& item) { return !item->IsValid(); });
    for (size_t i = active.size(); i-- > 0;) {   // newest first: those that go leave the rest in place
        // A copy, because DespawnNow takes the item out of the list while it is still in use here.
        const Item item = active[i];
        if (item->owner && !item->owner->IsStill(item->ownerId))
            item->owner = {};   // it serves somebody else now
        const float dt = item->ignoreTS ? dtUnscaled : dtScaled;
        if (item->state == eSpawnState::Dying) {
            const bool done = Die(*item, dt);
            item->timer -= dt;
            if (done || item->timer <= 0) DespawnNow(item);
        } else {
            Live(item, dt);
            const bool ownerIsGone = item->hadValidOwnerAtSpawn &&
                                     !item->params.Has(eSpawnFlags::LivesIfOwnerDies) &&
                                     (!item->owner || item->owner->SPN_IsDisposed());
            // A lost owner ends even an effect with endless life, and in this same tick, as the
            // timer is at 0 for the test below.
            if (ownerIsGone) {
                item->timer = 0;
                item->infiniteLife = false;
            }
            // Live may just have called Despawn. The timer then holds the seconds left for dying
            // and must not be counted as lifetime.
            if (!item->infiniteLife && item->state == eSpawnState::Alive) {
                item->timer -= dt;
                if (item->timer <= 0) Despawn(item);
            }
        }
        ++item->frame;
    }
}

void KSpawner::Despawn(const Item& item) {
    if (!item || item->state != eSpawnState::Alive || !item->IsValid()) return;
    item->timer = DIE_TIMEOUT;
    item->state = eSpawnState::Dying;
    for (const auto& [part, order, color] : item->refs->particles)
        if (part) part->StopEmitting();
    for (const auto& [part, order, color] : item->refs->riridArivs)
        if (part) End(*part);
    PlaySound(item->params.despawnSFX);
}

// An item whose object is gone still leaves the list, but nothing goes to the pool. The pool gets
// the object under prefabName, the same name by which Make asks for it.
void KSpawner::DespawnNow(const Item& item) {
    if (!item || item->state == eSpawnState::Dead) return;
    item->timer = 0;
    item->state = eSpawnState::Dead;
    std::erase(active, item);
    if (!item->IsValid()) return;
    item->refs->transform->SetParent({});
    KivObjectPooling::Despawn(item->refs->object, item->prefabName);
}

// All filters that are given must fit, and flags fit when any one of them is set: IsAttached |
// FaceOwnerEngine is 5 and finds effects with either. missFlags needs no test for Nothing, since
// Has(Nothing) is false.
void KSpawner::DespawnAll(eSpawnType type, int ownerId, eSpawnFlags hasFlags, eSpawnFlags missFlags) {
    for (size_t i = active.size(); i-- > 0;) {
        const Item& item = active[i];
        if (ownerId != 0 && item->ownerId != ownerId) continue;
        if (type != eSpawnType::None && item->type != type) continue;
        if (hasFlags != eSpawnFlags::Nothing && !item->params.Has(hasFlags)) continue;
        if (!item->params.Has(missFlags)) Despawn(item);
    }
}

// Passes a copy, since DespawnNow erases from the list and a reference to its last element would
// not outlive that.
void KSpawner::DespawnAllNow() {
    while (!active.empty()) DespawnNow(Item(active.back()));
}

void KSpawner::DestroyAll() {
    for (const Item& item : active) {
        item->state = eSpawnState::Dead;
        if (item->IsValid()) item->refs->object->Destroy();
    }
    active.clear();
}

// Indices from the old skeleton may stand for other bones in the new one, so each effect of this
// owner looks up its bone again.
void KSpawner::FindBonesAgain(int ownerId) {
    for (const Item& item : active)
        if (item->ownerId == ownerId) FindBone(*item);
}

// Dying effects are still in the list and may be returned; a caller to whom that matters has to
// look at the state.
KSpawner::Item KSpawner::GetItem(eSpawnType type, int ownerId) {
    const auto found = std::ranges::find_if(
        active, [&](const Item& item) { return item->type == type && item->ownerId == ownerId; });
    return found == active.end() ? Item() : *found;
}

// Leaves the state and timer of the parts alone: a part still in its start goes on to idle when
// that time is over, whatever was played here.
void KSpawner::PlayAnimation(const Item& item, const std::string& animation, bool loop) {
    if (!item || !item->IsValid()) return;
    for (const auto& [part, order, color] : item->refs->riridArivs)
        if (part) Play(*part, animation, loop);
}

float KSpawner::PlayAnimEX(const Item& item, size_t index, const std::string& animation, bool loop) {
    if (!item || !item->IsValid() || index >= item->refs->riridArivs.size()) return 0;
    const auto& part = item->refs->riridArivs[index].part;
    return part ? Play(*part, animation, loop) : 0;
}

void KSpawner::SetColorEX(const Item& item, Color value) {
    if (item && item->IsValid()) item->refs->SetColor(value);
}

void KSpawner::SetColorAtEX(const Item& item, Color value, size_t index) {
    if (item && item->IsValid()) item->refs->SetColorAt(value, index);
}

void KSpawner::SetAlphaEX(const Item& item, float value) {
    if (item && item->IsValid()) item->refs->SetAlpha(value);
}
