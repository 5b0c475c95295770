/*
 * Small components that give scenery and characters some life and variety. RotateOverTime and
 * ScrollTexture work in Update, frame after frame; the rest choose once in OnStarted and leave the
 * result to the skeleton. Where the renderer or skeleton that one of them needs is absent, it does
 * nothing.
 */
#include "battle/SceneMotion.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(RotateOverTime, Component, rotationDirection, smoothTime)
KV_RECORD(ScrollTexture, Component, scrollX, scrollY)
KV_RECORD(RiridArivationRandomize, Component, animationName, speed, loop)
KV_RECORD(SkelObjectRandomize, Component)
KV_RECORD(SwapMaterial, Component, originalMaterial, replacementMaterials)
KV_RECORD(SwapMaterialToRed, Component, originalMaterialA, originalMaterialB, replacementMaterialA,
          replacementMaterialB)

constexpr float TURNS_PER_SECOND = 200;
constexpr int IDLE_CHOICES = 3;

void RotateOverTime::Update() {
    // At a smoothTime of 0.5 and a frame of 0.02 s, 1 degree in rotationDirection becomes 0.02 *
    // 0.5 * 200 = 2 degrees.
    const Vec3 degrees = rotationDirection * (Clock::dt * smoothTime * TURNS_PER_SECOND);
    transform->SetLocalRotation(transform->LocalRotation() * FromEuler(degrees));
}

void ScrollTexture::Update() {
    // Taken from the clock rather than added up, so uneven frames cause no drift; at 5 s and a
    // speed of 0.5 the offset is 2.5, kept as 0.5.
    if (const auto renderer = GetComponent<Renderer>())
        renderer->OwnMaterial().textureOffset = {float(std::fmod(Clock::time * scrollX, 1)),
                                                 float(std::fmod(Clock::time * scrollY, 1))};
}

void RiridArivationRandomize::OnStarted() {
    const auto skeleton = GetComponent<SkeletonAnimation>();
    if (!skeleton || animationName.empty()) return;
    // Of five names the first three can come up, of two both; the list is not empty here.
    const int chosen = Random::shared.Range(0, std::min(int(animationName.size()), IDLE_CHOICES));
    skeleton->State().Set(0, animationName[size_t(chosen)], loop)->timeScale = speed;
}

void SkelObjectRandomize::OnStarted() {
    const auto animation = GetComponent<SkeletonAnimation>();
    if (!animation || !animation->IsValid()) return;
    if (Random::shared.Range(0, 2) == 0) animation->GetSkeleton().flipX = true;
    animation->State().timeScale = Random::shared.Range(0.8f, 1.2f);
    // Starts somewhere within the first minute, so that equal animations are out of step from the
    // beginning.
    if (const auto& entry = animation->State().Current(0)) entry->SetTime(float(Random::shared.Range(0, 60)));
}

void SwapMaterial::OnStarted() {
    const auto skeleton = GetComponent<SkeletonAnimation>();
    if (!skeleton || replacementMaterials.empty()) return;
    const int chosen = Random::shared.Range(0, int(replacementMaterials.size()));
    skeleton->Replace(originalMaterial, replacementMaterials[size_t(chosen)]);
}

void SwapMaterialToRed::OnStarted() {
    const auto skeleton = GetComponent<SkeletonAnimation>();
    if (!skeleton) return;
    if (originalMaterialA) skeleton->Replace(originalMaterialA, replacementMaterialA);
    if (originalMaterialB) skeleton->Replace(originalMaterialB, replacementMaterialB);
}
