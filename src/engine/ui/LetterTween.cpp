/*
 * Reshapes the label's quads after they are filled, by the share that the tween has reached. Apply
 * only stores the share and marks the label as changed, so that a step starts from fresh vertices
 * and not from those of the last step.
 */
#include "engine/ui/LetterTween.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"

KV_RECORD(LetterTween, Tween, overlap, offset, startScale, fade)

void LetterTween::OnEnabled() {
    if (const auto label = GetComponent<Label>())
        label->onFilled = [this](Widget&, std::span<Vertex> vertices) { Shape(vertices); };
}

void LetterTween::OnDisabled() {
    if (const auto label = GetComponent<Label>()) label->onFilled = nullptr;
}

void LetterTween::Apply(float share) {
    shown = share;
    if (const auto label = GetComponent<Label>()) label->MarkChanged();
}

// Edge and letter are different quads of one place: quads count by where their middle lies along the line.
void LetterTween::Shape(std::span<Vertex> vertices) const {
    if (shown >= 1 || vertices.empty()) return;
    float left = INFINITY, right = -INFINITY;
    for (const Vertex& v : vertices) {
        left = std::min(left, v.position.x);
        right = std::max(right, v.position.x);
    }
    // An overlap of 0.6 gives 1 / 3.4, about 0.29; an overlap of 1 gives 1, and all letters run
    // together.
    const float letterTime = 1 / (1 + 6 * (1 - overlap));   // share of the whole that one letter takes
    for (size_t i = 0; i + 3 < vertices.size(); i += 4) {
        const Vec3 middle = (vertices[i].position + vertices[i + 2].position) * 0.5f;
        // With 0.29, a quad in the middle begins at about 0.35 and is done at about 0.65. The
        // lower bound keeps a text without width from dividing by zero.
        const float turn = (middle.x - left) / std::max(right - left, 1.0f) * (1 - letterTime);
        const float own = Clamp01((shown - turn) / letterTime);
        for (size_t c = i; c < i + 4; ++c) {
            Vertex& v = vertices[c];
            v.position =
                middle + (v.position - middle) * Lerp(startScale, 1.0f, own) + Vec3(offset * (1 - own), 0);
            // Alpha is the top byte; the three colour bytes stay as they are.
            if (fade) v.color = (v.color & 0xFFFFFF) | uint32_t(float(v.color >> 24) * own) << 24;
        }
    }
}
