/*
 * Moves particles and draws them as quads that face the camera. The frame loop calls UpdateAll,
 * which steps each enabled system: Step ages and moves what lives, drops what is too old and then
 * sends out new particles through Emit and Start. ParticleRenderer finds the system on its own
 * object and reads its particles directly. Whether these lie in world or object space is settled
 * in Start, and both bounds and drawing must follow the same flag.
 */
#include "engine/draw/ParticleSystem.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/EffectiveList.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eParticleShape, Point, Circle, Box, Cone)
KV_ENUM(eStopAction, None, DestroyObject)
KV_RECORD(ParticleBurst, void, time, count)
KV_RECORD(ParticleSystem, Component, duration, looping, playOnEnabled, stopAction, startLife, startSpeed,
          startSize, startRotation, startColor, colorOverLife, sizeOverLife, gravity, ratePerSecond,
          ratePerUnit, bursts, shape, radius, angle, boxSize, inWorldSpace, most)
KV_RECORD(ParticleRenderer, Renderer, spriteName, texture)

static EffectiveList<ParticleSystem> systems;

static float Pick(Vec2 range) {
    // Equal ends take no number from the shared generator.
    return range.x == range.y ? range.x : Random::shared.Range(range.x, range.y);
}

void ParticleSystem::OnEnabled() {
    systems.Add(*this);
    if (playOnEnabled) Play();
}

void ParticleSystem::OnDisabled() {
    systems.Remove(*this);
    emitting = false;
    // Disabling drops all particles at once, while StopEmitting lets them live on.
    particles.clear();
}

void ParticleSystem::Play() {
    emitting = true;
    // A time of 0 also tells Step that this is the first frame of a round.
    time = pending = 0;
    // Without this, the way the object moved before Play would count for ratePerUnit.
    lastPosition = transform->Position();
}

void ParticleSystem::StopEmitting() { emitting = false; }

void ParticleSystem::UpdateAll() {
    if (Clock::dt <= 0) return;   // time stands still: what is due now would be sent out again and again
    systems.Walk("ParticleSystem", [](ParticleSystem& system) { system.Step(Clock::dt); });
}

void ParticleSystem::Start(Particle& p) const {
    Random& random = Random::shared;
    Vec3 place{0}, direction{0, 0, 1};
    switch (shape) {
    case eParticleShape::Point: direction = random.InUnitSphere(); break;
    case eParticleShape::Circle:
        direction = {random.InUnitCircle(), 0};
        place = direction * radius;
        break;
    case eParticleShape::Box:
        place = {random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)};
        place *= boxSize;
        break;
    case eParticleShape::Cone: {
        // One point gives both place and slant: in the middle a particle flies straight ahead, at
        // distance 1 it leans by the full angle. With 25 degrees that is 0.47 sideways for 1
        // forward.
        const Vec2 at = random.InUnitCircle();
        place = {at * radius, 0};
        direction = {at * std::tan(angle * DEG_TO_RAD), 1};
        break;
    }
    }
    // A random point may lie at the very middle; dividing by 0 would spoil the position for good.
    // Such a particle gets no speed.
    if (const float length = glm::length(direction); length > 0) direction /= length;
    p = {.position = place,
         .velocity = direction * Pick(startSpeed),
         .age = 0,
         .life = Pick(startLife),
         .size = Pick(startSize),
         .rotation = Pick(startRotation),
         .share = random.Value()};
    p.color = startColor.At(duration > 0 ? time / duration : 0, random.Value());
    // In object space the values stay as they are and the renderer transforms them when drawing,
    // so the particles follow the object.
    if (!inWorldSpace) return;
    p.position = transform->ToWorld(p.position);
    p.velocity = transform->ToWorldDirection(p.velocity);
}

void ParticleSystem::Emit(int count) {
    // What exceeds the limit is dropped, not sent later: with 495 of 500 alive, 20 due become 5.
    // If most was lowered below the live count, the result is negative and the loop does nothing.
    count = std::min(count, most - LiveCount());
    for (int i = 0; i < count; ++i) Start(particles.emplace_back());
}

void ParticleSystem::Step(float dt) {
    // Gravity is in the object's units, so world space needs its scale; in object space the
    // transform brings it in when drawing.
    const float fall = inWorldSpace ? gravity * transform->Scale().y : gravity;
    for (Particle& p : particles) {
        p.age += dt;
        p.velocity.y -= fall * dt;
        p.position += p.velocity * dt;
    }
    // Done before emitting, so that the dead make room under the limit and new particles are first
    // drawn at age 0.
    std::erase_if(particles, [](const Particle& p) { return p.age >= p.life; });

    if (emitting) {
        const Vec3 position = transform->Position();
        // Fractions carry over: 10 per second at 0.016 s adds 0.16 a step, so the seventh step
        // reaches 1.12, sends one and keeps 0.12.
        pending += ratePerSecond * dt + ratePerUnit * glm::distance(position, lastPosition);
        lastPosition = position;
        const int due = int(pending);
        pending -= float(due);
        Emit(due);
        // The first frame takes what is due at 0, each later one what has become due since.
        const float before = time == 0 ? -1 : time;
        time += dt;
        for (const ParticleBurst& burst : bursts) {
            // Open at the start and closed at the end, so neighbouring frames do not send the same
            // burst twice: one at 0.3 belongs to the step from 0.2 to 0.3, not to the next.
            if (burst.time > before && burst.time <= time) Emit(burst.count);
        }
        if (time >= duration) {
            // Back to exactly 0, not to the remainder, so that the next round sends its bursts at
            // 0 again.
            time = 0;
            emitting = looping;
        }
    }
    if (!emitting && particles.empty() && stopAction == eStopAction::DestroyObject) object->Destroy();
}

static ParticleSystem* SystemOf(const SceneObject& object) {
    return object.GetComponent<ParticleSystem>().Get();
}

Bounds ParticleRenderer::WorldBounds() const {
    const ParticleSystem* system = SystemOf(*object);
    if (!system || system->particles.empty()) return {transform->Position(), Vec3(0)};
    Bounds bounds{system->particles[0].position, Vec3(0)};
    float largest = 0;
    for (const auto& p : system->particles) {
        bounds.Encapsulate(p.position);
        largest = std::max(largest, p.size);
    }
    // The corner of a turned square lies about 0.71 of its size from the center, so the full size
    // leaves room for any rotation.
    bounds.extents += largest;
    return system->inWorldSpace ? bounds : TransformBounds(transform->Matrix(), bounds);
}

void ParticleRenderer::Draw(DrawList& list, const DrawOrder& order, const Camera& camera) {
    const ParticleSystem* system = SystemOf(*object);
    if (!system || system->particles.empty()) return;
    // A sprite brings its part of the atlas; without one the renderer's own texture is used whole.
    const AtlasSprite* sprite = lookup.Find(nullptr, spriteName);
    const Rect uv = sprite ? sprite->uv : Rect{0, 0, 1, 1};
    // Without the sign, a mirrored object does not turn its quads inside out.
    const float scale = std::abs(transform->Scale().x);
    const Vec3 right = camera.Right(), up = camera.Up();
    Vertex* to =
        list.AddSprites(order, Style(sprite ? &lookup.Picture() : texture.get()), system->LiveCount()).data();
    for (const auto& p : system->particles) {
        const float life = p.age / p.life;
        const float half =
            p.size * scale / 2 * (system->sizeOverLife.HasKeys() ? system->sizeOverLife.At(life) : 1);
        // Sine and cosine already contain half the size, so x and y below reach from the center to
        // the edges. At 90 degrees x points along the camera's up and y against its right.
        const float turn = p.rotation * DEG_TO_RAD, sine = std::sin(turn) * half,
                    cosine = std::cos(turn) * half;
        const Vec3 x = right * cosine + up * sine, y = up * cosine - right * sine;
        const Vec3 center = system->inWorldSpace ? p.position : transform->ToWorld(p.position);
        // share stays the same for a particle's whole life, so its colour does not jump within the
        // range.
        const uint32_t color = PackColor(p.color * system->colorOverLife.At(life, p.share));
        *to++ = {center - x - y, {uv.x, uv.Top()}, color, {0, 0}};
        *to++ = {center - x + y, {uv.x, uv.y}, color, {0, 0}};
        *to++ = {center + x + y, {uv.Right(), uv.y}, color, {0, 0}};
        *to++ = {center + x - y, {uv.Right(), uv.Top()}, color, {0, 0}};
    }
}
