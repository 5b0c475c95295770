#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include <memory>

class KivRiridArivationInst;
enum class eRiridArivationType;

// A hero on sale, played on the skeleton of this object.
class HeroFigure : public Component {
public:
    HeroFigure();
    ~HeroFigure() override;
    void Show(int heroCardId, const std::string& skin,
              eRiridArivationType loop);   // hidden for an unknown card

private:
    std::unique_ptr<KivRiridArivationInst> animation;
};
