#pragma once
#include "engine/scene/Component.hpp"

class KivRiridArivationInst;

#include <memory>

// A hero who shows off in a popup, with the skeleton on this object.
class SeasonHero : public Component {
public:
    SeasonHero();
    ~SeasonHero() override;
    void Show(int heroId, int skinId);   // an unknown hero hides him, an unknown skin is the standard one

private:
    std::unique_ptr<KivRiridArivationInst> animation;
};
