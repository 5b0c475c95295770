#pragma once
#include "engine/core/Curve.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/draw/Renderer.hpp"

enum class eParticleShape { Point, Circle, Box, Cone };
enum class eStopAction { None, DestroyObject };

struct ParticleBurst {
    float time = 0;   // seconds since the start of the round
    int count = 10;
};

// Sends out particles and moves them, in scaled time. Lengths are in the object's own units, ranges go from x to y.
class ParticleSystem : public Component {
public:
    float duration = 5;   // seconds of one round
    bool looping = true;
    bool playOnEnabled = true;
    // Once nothing is sent out any more and the last particle is gone.
    eStopAction stopAction = eStopAction::None;

    Vec2 startLife{1}, startSpeed{1}, startSize{1}, startRotation{0};   // seconds, ..., degrees
    ColorRange startColor, colorOverLife;                               // both multiply
    Curve sizeOverLife;                          // multiplies the size; always 1 without keys
    float gravity = 0;                           // units per second and second, downwards
    float ratePerSecond = 10, ratePerUnit = 0;   // the second one for each unit of the world that it moves
    std::vector<ParticleBurst> bursts;
    eParticleShape shape = eParticleShape::Cone;
    float radius = 0.5f, angle = 25;   // of circle and cone; the cone opens along the object's forward axis
    Vec3 boxSize{1};
    bool inWorldSpace = true;   // particles stay behind when the object moves
    int most = 500;             // alive at once

    void Play();
    void StopEmitting();   // those that are on their way finish it
    bool IsEmitting() const { return emitting; }
    int LiveCount() const { return int(particles.size()); }

    void OnEnabled() override;
    void OnDisabled() override;
    static void UpdateAll();   // called by the frame loop

private:
    friend class ParticleRenderer;
    struct Particle {
        Vec3 position, velocity;
        float age, life, size, rotation;
        Color color;
        float share;   // its place between the two colours of a range
    };
    void Step(float dt);
    void Emit(int count);
    void Start(Particle& particle) const;

    std::vector<Particle> particles;
    bool emitting = false;
    float time = 0, pending = 0;   // pending: shares of particles that are due
    Vec3 lastPosition{0};
};

// Draws the particles of the system on the same object, turned towards the camera.
class ParticleRenderer : public Renderer {
public:
    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override;

private:
    std::string spriteName;
    Ptr<Texture> texture;   // without a sprite
    AtlasLookup lookup;
};
