/*
 * Each frame sets the camera's vertical angle from the screen's aspect, so that screens narrower
 * than 16:9 still see its full width.
 */
#include "battle/AspectRatioFixer.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(AspectRatioFixer, Component)

constexpr float WIDE = 16 / 9.0f;
constexpr float WIDE_FIELD_OF_VIEW = 20;

float AspectRatioFixer::FieldOfView(float aspect) {
    // At 4:3 this is 20 * 1.778 / 1.333, about 26.7 degrees.
    return aspect < WIDE ? WIDE_FIELD_OF_VIEW * WIDE / aspect : WIDE_FIELD_OF_VIEW;
}

void AspectRatioFixer::Update() {
    if (const auto camera = GetComponent<Camera>()) camera->fieldOfView = FieldOfView(Screen::Aspect());
}
