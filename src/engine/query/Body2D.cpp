/*
 * Runs a Box2D world for bodies with weight and the edges they bounce off. Enabling a component
 * makes its simulated body and disabling destroys it. Each step first passes on changed layers,
 * then simulates, then writes the poses back to the transforms. Lengths are multiplied by METERS
 * on the way in and divided by it on the way out.
 */
#include "engine/query/Body2D.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include <box2d/box2d.h>

KV_RECORD(Body2D, Component, mass, gravityScale)
KV_RECORD(EdgeCollider2D, Component, points)

constexpr float METERS = 10;   // of the simulation in a unit of the world: it is made for things of about one
constexpr float GRAVITY = 0.1f;   // world units
constexpr float BOUNCE = 0.5f, FRICTION = 0.3f;
constexpr int VELOCITY_ROUNDS = 8, POSITION_ROUNDS = 3;

static std::vector<Body2D*> bodies;

// Made with the first body: most of the game has none.
static b2World& World() {
    // Never deleted, so components that are disabled while the program exits still find it.
    static b2World& world = *new b2World({0, -GRAVITY * METERS});
    return world;
}

static b2Vec2 ToMeters(Vec2 v) { return {v.x * METERS, v.y * METERS}; }

static b2Filter OnLayer(int layer) {
    b2Filter filter;
    // Category and mask are the same single bit, so two shapes collide only when their bits match.
    // Box2D has 16 such bits, hence the wrap: layer 17 shares the bit of layer 1.
    filter.categoryBits = filter.maskBits = uint16_t(1u << (layer & 15));
    return filter;
}

static b2Body* MakeBody(b2BodyType type, const Transform& place) {
    b2BodyDef made;
    made.type = type;
    made.bullet = type == b2_dynamicBody;   // none flies through an edge within one step
    made.position = ToMeters(place.Position());
    made.angle = ToEuler(place.Rotation()).z * DEG_TO_RAD;
    return World().CreateBody(&made);
}

void Body2D::OnEnabled() {
    body = MakeBody(b2_dynamicBody, *transform);
    layer = object->layer;
    const auto collider = GetComponent<BoxCollider2D>();
    const Rect box = collider ? collider->LocalBox() : Rect{-0.5f, -0.5f, 1, 1};
    const Vec2 scale = glm::abs(Vec2(transform->Scale()));
    // Box2D knows no scale, so it is worked into the shape here. The lower limit keeps a flat or
    // zero-scaled box from having no area, by which the density is divided below.
    const b2Vec2 half = ToMeters(glm::max(Vec2(box.width, box.height) * scale / 2.0f, Vec2(0.001f)));
    b2PolygonShape shape;
    shape.SetAsBox(half.x, half.y, ToMeters(box.Center() * scale), 0);
    b2FixtureDef fixture;
    fixture.shape = &shape;
    // Box2D derives the mass from density times area. A box of 1 by 1 has halves of 5 and an area
    // of 100, so a mass of 1 needs a density of 0.01.
    fixture.density = std::max(mass, 0.001f) / (4 * half.x * half.y);
    fixture.restitution = BOUNCE;
    fixture.friction = FRICTION;
    fixture.filter = OnLayer(layer);
    body->CreateFixture(&fixture);
    body->SetGravityScale(gravityScale);
    bodies.push_back(this);
}

void Body2D::OnDisabled() {
    std::erase(bodies, this);
    // Destroys the fixtures as well. The pointer becomes null, which the other methods take as the
    // sign that there is nothing to act on.
    World().DestroyBody(std::exchange(body, nullptr));
}

// Mass, gravity and shape are read only while enabling, so the body is made anew, and starts at
// rest.
void Body2D::OnFieldsWritten() {
    if (!body) return;
    OnDisabled();
    OnEnabled();
}

void Body2D::Push(Vec2 impulse) {
    if (body) body->ApplyLinearImpulseToCenter(ToMeters(impulse), true);
}

void Body2D::Twist(float impulse) {
    if (body) body->ApplyAngularImpulse(impulse, true);
}

void Body2D::FreezePosition() {
    if (!body) return;
    body->SetType(b2_kinematicBody);   // which neither falls nor is pushed
    body->SetLinearVelocity({0, 0});
}

void Body2D::ReadObject() {
    if (layer == object->layer) return;
    layer = object->layer;
    // The first fixture is the only one, since enabling creates just one.
    body->GetFixtureList()->SetFilterData(OnLayer(layer));
}

// The simulation owns x, y and the turn about z: a position set on the transform in between is
// overwritten here. Depth is left as it was.
void Body2D::MoveObject() {
    const b2Vec2 place = body->GetPosition();
    transform->SetPosition({place.x / METERS, place.y / METERS, transform->Position().z});
    transform->SetRotation(FromEuler({0, 0, body->GetAngle() * RAD_TO_DEG}));
}

void Body2D::StepAll(float seconds) {
    if (bodies.empty()) return;
    for (Body2D* body : bodies) body->ReadObject();
    World().Step(seconds, VELOCITY_ROUNDS, POSITION_ROUNDS);
    for (Body2D* body : bodies) body->MoveObject();
}

void EdgeCollider2D::OnEnabled() {
    if (points.size() < 2) return;
    body = MakeBody(b2_staticBody, *transform);
    const Vec2 scale = transform->Scale();
    // Neighbouring points are joined and the line is not closed: 4 points make 3 edges. With fewer
    // than 2 there is no body, which disabling has to allow for.
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        b2EdgeShape edge;
        edge.SetTwoSided(ToMeters(points[i] * scale), ToMeters(points[i + 1] * scale));
        b2FixtureDef fixture;
        fixture.shape = &edge;
        fixture.restitution = BOUNCE;
        fixture.filter = OnLayer(object->layer);
        body->CreateFixture(&fixture);
    }
}

void EdgeCollider2D::OnDisabled() {
    if (body) World().DestroyBody(std::exchange(body, nullptr));
}
