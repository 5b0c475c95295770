#include "ui/effects/UIAnimation.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(UIAnimation, Component, frames, frameTime)

void UIAnimation::Update() {
    since += Clock::dt;
    if (since <= frameTime || frames.empty()) return;
    since -= frameTime;   // what a slow frame missed is caught up one sprite a frame
    current = (current + 1) % frames.size();
    if (const auto sprite = GetComponent<Sprite>()) sprite->SetSprite(frames[current]);
}
