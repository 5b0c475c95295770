/*
 * Moves, turns, scales and tints an object endlessly with waves over unscaled time. OnEnabled
 * records the resting pose, Update computes each enabled effect from that pose and the time since
 * enabling, and OnDisabled puts the pose back. As nothing accumulates from frame to frame, errors
 * do not add up, but changes made elsewhere to an animated property are overwritten.
 */
#include "ui/effects/UILiveEffect.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Widget.hpp"

KV_RECORD(UILiveEffect, Component, rotate, rotationSpeed, rotationAmout, rotateConstant, rotSpeedConstant,
          floatUpDown, onlyFloatUp, floatLeftRight, floatSpeed, floatAmount, bulge, bulgeSpeed, bulgeAmount,
          useAlphaPulse, alphaMin, alphaMax, alphaPulseSpeed, useColorPulse, color1, color2, colorPulseSpeed,
          useHighlight, highlightMin, highlightMax, highlightSpeed)

void UILiveEffect::OnEnabled() {
    accumTime = 0;
    position = Vec2(transform->LocalPosition());
    scale = Vec2(transform->LocalScale());
    // The rotation is kept in world space, unlike position and scale, and is written back the same
    // way.
    rotation = transform->Rotation();
    sprite = GetComponent<SpriteRenderer>();
    widget = GetComponent<Widget>();
}

void UILiveEffect::OnDisabled() {
    // On destruction the transform may already be gone.
    if (!transform) return;
    transform->SetRotation(rotation);
    transform->SetLocalScale(Vec3(scale, 1));
    transform->SetLocalPosition(Vec3(position, 0));
    if (useColorPulse) SetColor(color1);
    if (useHighlight && widget) {
        widget->SetEffect(UIEffectType::Highlight, false);
        widget->SetHighlight(0);
    }
}

Color UILiveEffect::GetColor() const {
    return sprite ? sprite->color : widget ? widget->GetColor() : Color();
}
void UILiveEffect::SetColor(Color color) {
    if (sprite)
        sprite->color = color;
    else if (widget)
        widget->SetColor(color);
}

void UILiveEffect::Update() {
    const float t = accumTime += Clock::unscaledDt;
    // Maps the sine to 0 to 1, so a pulse starts halfway: from 0.2 to 1 it begins at 0.6.
    const auto pulse = [t](float min, float max, float speed) {
        return Lerp(min, max, std::sin(t * speed) * 0.5f + 0.5f);
    };
    // Constant turning wins over swinging. The remainder keeps the angle small: 100 seconds at 45
    // degrees give 4500, which becomes 180.
    if (rotateConstant)
        transform->SetRotation(FromEuler({0, 0, std::fmod(t * rotSpeedConstant, 360.0f)}));
    else if (rotate)
        transform->SetRotation(FromEuler({0, 0, rotationAmout * std::sin(t * rotationSpeed)}));

    // With onlyFloatUp the wave is halved and raised by 1: a floatAmount of 2 moves between 0 and
    // 2 above the start.
    const float drift = std::sin(t * floatSpeed) * floatAmount;
    if (floatUpDown)
        transform->SetLocalPosition(
            Vec3(position.x, position.y + (onlyFloatUp ? drift * 0.5f + 1 : drift), 0));
    else if (floatLeftRight)
        transform->SetLocalPosition(Vec3(position.x + drift, position.y, 0));
    if (bulge)
        transform->SetLocalScale(
            Vec3(scale + glm::vec2(std::sin(t * bulgeSpeed.x), std::sin(t * bulgeSpeed.y)) * bulgeAmount, 1));

    if (useAlphaPulse) {
        const Color now = GetColor();
        SetColor({now.r, now.g, now.b, pulse(alphaMin, alphaMax, alphaPulseSpeed)});
    }
    if (useColorPulse) {
        const float way = std::fmod(t * colorPulseSpeed, 1.0f);
        const Color mix = Lerp(color1, color2, std::min(way, 1 - way));
        // Reads the alpha back, so that the alpha pulse set just above survives.
        SetColor({mix.r, mix.g, mix.b, GetColor().a});
    }
    if (useHighlight && widget) {
        widget->SetEffect(UIEffectType::Highlight, true);
        widget->SetHighlight(pulse(highlightMin, highlightMax, highlightSpeed));
    }
}
