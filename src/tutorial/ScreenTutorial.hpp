#pragma once
#include "ui/UIBase.hpp"

// Stands in for the battle's screen during the scripted battle, and holds the health bars of its dummies.
class ScreenTutorial : public UIBase {
public:
    static inline Ref<ScreenTutorial> instance;

    void OnCreated() override { instance = this; }
};
