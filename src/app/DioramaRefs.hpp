#pragma once
#include "engine/scene/Component.hpp"

class Animator;
class Renderers;

// The bank of clouds behind the loading screen, which parts over the player's arena.
class DioramaRefs : public Component {
public:
    Ref<Animator> animator;
    Ref<Renderers> renderers;

    void Leave();   // loading is complete: it plays its end, fades and destroys itself
};
