/*
 * Tilts an object about the x axis by the pitch of the camera that is about to draw it.
 */
#include "battle/KivBillboard.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(KivBillboard, Component)

void KivBillboard::OnWillRender(Camera& camera) {
    const Vec3 forward = camera.Forward();
    const float pitch = std::atan2(-forward.y, std::hypot(forward.x, forward.z)) * RAD_TO_DEG;
    // A camera at negative z looks from the other side, so the tilt changes its sign there.
    const Quat turned = FromEuler({camera.transform->Position().z < 0 ? pitch : -pitch, 0, 0});
    // Setting it makes everything below it old.
    if (std::abs(glm::dot(turned, transform->Rotation())) < 0.999999f) transform->SetRotation(turned);
}
