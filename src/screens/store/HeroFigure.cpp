/*
 * Shows the animated figure of a hero card on this component's skeleton. Show replaces the
 * previous figure each time.
 */
#include "screens/store/HeroFigure.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(HeroFigure, Component)

HeroFigure::HeroFigure() = default;
// Defaulted here, where the animation's type is complete, as destroying it requires.
HeroFigure::~HeroFigure() = default;

// A card that is unknown or not a hero's hides the object and leaves no animation behind.
void HeroFigure::Show(int heroCardId, const std::string& skin, eRiridArivationType loop) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(heroCardId);
    const auto hero =
        card && card->IsHeroCard() ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    animation.reset();
    object->SetActive(hero != nullptr);
    if (!hero) return;
    animation = std::make_unique<KivRiridArivationInst>(Ref<ISpawnOwner>(), hero->animationDef, hero,
                                                        GetComponent<SkeletonAnimation>(), false);
    animation->Initialize(eUnitFacingDirection::Right, skin);
    // A result of 0 makes the figure fall back to Idle.
    if (animation->PlayAnimation(loop, 0, 1, true) == 0)
        animation->PlayAnimation(eRiridArivationType::Idle, 0, 1, true);
}
