#pragma once
#include "engine/scene/Component.hpp"
#include <string>

class Morvane;
class ScreenMain;
class Template;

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

struct PreloadItem {
    std::string prefab;   // path of a template
    int count = 1;
};

// Fills pools, one item in a frame.
class WorkScript_FillsPools : public WorkScript {
public:
    std::vector<PreloadItem> Items;

    void HandOver(Morvane& application) override;

protected:
    using Store = void (*)(const Template& prefab);
    virtual Store StoreOne() const;   // makes a copy and gives it to the pool of its name
};

class WorkScript_PreloadUnits : public WorkScript_FillsPools {};
class WorkScript_PreloadFX : public WorkScript_FillsPools {};

// Components of the interface, whose templates are named like their classes.
class WorkScript_PreloadCMP : public WorkScript_FillsPools {
protected:
    Store StoreOne() const override;
};
