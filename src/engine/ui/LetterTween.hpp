#pragma once
#include "engine/ui/Tween.hpp"

struct Vertex;

// Lets the letters of the label on this object appear one after the other: each grows, moves and fades to its place.
class LetterTween : public Tween {
public:
    float overlap = 0.6f;   // share of a letter's time in which the next one has begun
    Vec2 offset{0, -20};    // where a letter comes from, in units
    float startScale = 0.3f;
    bool fade = true;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    void Apply(float share) override;

private:
    void Shape(std::span<Vertex> vertices) const;
    float shown = 0;
};
