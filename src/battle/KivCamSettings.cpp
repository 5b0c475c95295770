/*
 * Copies a camera's place and view into a value and writes them back, so that one camera can
 * change between stored views.
 */
#include "battle/KivCamSettings.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Transform.hpp"

KivCamSettings KivCamSettings::Get(const Camera& camera, const Ref<Transform>& transform) {
    const Ref<Transform>& place = transform ? transform : camera.transform;
    return {place->Position(), place->LocalEuler(), camera.fieldOfView, camera.cullingMask,
            camera.nearPlane,  camera.farPlane,     camera.depth};
}

void KivCamSettings::Apply(Camera& camera, const Ref<Transform>& transform) const {
    const Ref<Transform>& place = transform ? transform : camera.transform;
    place->SetPosition(position);
    // Relative to the parent: the same value looks elsewhere under a parent that is turned
    // differently.
    place->SetLocalEuler(rotation);
    camera.fieldOfView = fieldOfView;
    camera.cullingMask = cullingMask;
    camera.nearPlane = nearZ;
    camera.farPlane = farZ;
    camera.depth = depth;
}
