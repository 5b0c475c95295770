#pragma once
#include "engine/scene/Transform.hpp"

class b2Body;

// Moves its object as a thing with weight: it falls, turns, and bounces off edges and other bodies on its own layer. Its
// shape is that of the object's box collider. Lengths are in the world, where the screen is 2 high.
class Body2D : public Component {
public:
    float mass = 1;
    float gravityScale = 1;   // times a fall of 0.1 per second and second

    void Push(Vec2 impulse);     // 1 makes a mass of 1 faster by 1 per second
    void Twist(float impulse);   // counter-clockwise
    void FreezePosition();       // it stays where it is, and goes on turning

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override;
    static void StepAll(float seconds);   // called with every physics step

private:
    void ReadObject();   // what may have changed since the last step
    void MoveObject();

    b2Body* body = nullptr;   // of the simulation, from being enabled on
    int layer = -1;
};

// A line that bodies on its layer bounce off. It stands still.
class EdgeCollider2D : public Component {
public:
    std::vector<Vec2> points;   // in the object's own space

    void OnEnabled() override;
    void OnDisabled() override;

private:
    b2Body* body = nullptr;
};
