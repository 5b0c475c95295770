#pragma once
#include "engine/draw/Camera.hpp"
#include "ui/UIBase.hpp"

class Animator;
class Label;
class RenderTarget;
class SkeletonAnimation;
class Texture;
enum class eSoundFXType;

// Takes the colour out of its camera's picture, and then turns it white.
class CinematicPostProcess : public CameraFilter {
public:
    float intensity = 0;   // 0 to 1

    bool IsNeeded() const override { return intensity != 0; }
    void Filter(const Texture& picture, RenderTarget& target) override;
};

Routine WhitenMenusCR(float from, float to);   // by that filter

struct CinematicSound {
    eSoundFXType sound{};
    float delay = 0;   // seconds from the start
};

// The root of a hero's film. Its director moves camera, hero and light.
class CinematicRefs_World : public BaseRefs {
public:
    Ref<Camera> CinCamera3D;
    Ref<Animator> Director;
    Ref<SkeletonAnimation> Animation;
    std::vector<CinematicSound> sounds;
    std::vector<std::string> moves;   // of the hero: each once, the last one until the end

    bool IsValid() const { return CinCamera3D && Director && Animation; }
    float Play(const std::string& skin);   // answers its seconds
    void SetIntensity(float intensity);

private:
    void PlayMove(size_t index);
};

// The caption over a film.
class CinematicRefs_UI : public BaseRefs {
public:
    Ref<Camera> CinCameraUI;
    Ref<Label> CinLabel;

    bool IsValid() const { return CinCameraUI && CinLabel; }
    void SetIntensity(float intensity);
};
