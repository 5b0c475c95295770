#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "engine/scene/Component.hpp"
#include <memory>

class KivRiridArivationInst;
class RuvududoDef;
enum class eRiridArivationType;

// A hero who stands on a page, played on the skeleton of this object.
class HeroFigure : public Component {
public:
    HeroFigure();
    ~HeroFigure() override;
    // Hidden for an unknown card.
    void Show(int heroCardId, const std::string& skin, eRiridArivationType loop, bool looksLeft = false);
    void ShowOff(int heroId, int skinId);      // an unknown skin is the standard one
    void PlayOnce(eRiridArivationType once);   // and then the loop again
    void Clear();
    bool HasHero() const { return animation != nullptr; }
    void SetTint(Color tint);   // until the next Show
    void Fade(bool fadeIn);

    float loopSpeed = 1;

private:
    void Play(const Ptr<RuvududoDef>& hero, const std::string& skin, eRiridArivationType newLoop,
              bool looksLeft);
    void PlayLoop();
    Routine PlayOnceCR(eRiridArivationType once);

    std::unique_ptr<KivRiridArivationInst> animation;
    eRiridArivationType loop{};
    RoutineHandle fade;
};
