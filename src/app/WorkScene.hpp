#pragma once
#include "engine/scene/Component.hpp"

class Morvane;
class ScreenMain;

// Heavy things are made in small scenes of their own, spread over the frames of the loading screen. The script on the
// first object of such a work scene hands them to the game, and the scene is unloaded again.
class WorkScript : public Component {
public:
    virtual void HandOver(Morvane& application) = 0;
};

// The hub and its pages, which are all that lie below the script. It is made once, and shown from the pool.
class WorkScript_PreloadScreens : public WorkScript {
public:
    Ref<ScreenMain> Main;

    void HandOver(Morvane& application) override;
};
