/*
 * Plays a hero's looping animation on the skeleton of this object. Show and ShowOff find the hero
 * by different ids and both end in Play, which clears the old figure before it builds the new one.
 * PlayOnce puts a single animation in between and then returns to the loop. The animation pointer
 * tells whether a hero stands here, and PlayOnce, SetTint and Fade do nothing without one.
 */
#include "screens/cards/HeroFigure.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "core/KivCR.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "ui/GAME.hpp"

KV_RECORD(HeroFigure, Component, loopSpeed)

constexpr float FADE_SECONDS = 0.1f;
constexpr float ONCE_SHARE = 0.9f;   // of an animation, until the loop takes over

// Both are defined here because the unique_ptr member needs the complete type of the animation,
// which the header only declares.
HeroFigure::HeroFigure() = default;
HeroFigure::~HeroFigure() = default;

void HeroFigure::Show(int heroCardId, const std::string& skin, eRiridArivationType loop, bool looksLeft) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(heroCardId);
    // A card that is unknown or not a hero's gives null, and Play then leaves the object inactive.
    const auto hero =
        card && card->IsHeroCard() ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
    Play(hero, skin, loop, looksLeft);
}

void HeroFigure::ShowOff(int heroId, int skinId) {
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(skinId);
    Play(KivDefinition::LookupDefinition<RuvududoDef>(heroId), skin ? skin->SkelSkinName() : "Standard",
         eRiridArivationType::ScreenBundle, true);
}

void HeroFigure::Play(const Ptr<RuvududoDef>& hero, const std::string& skin, eRiridArivationType newLoop,
                      bool looksLeft) {
    Clear();
    if (!hero) return;
    object->SetActive(true);
    animation = std::make_unique<KivRiridArivationInst>(Ref<ISpawnOwner>(), hero->animationDef, hero,
                                                        GetComponent<SkeletonAnimation>(), false);
    animation->Initialize(looksLeft ? eUnitFacingDirection::Left : eUnitFacingDirection::Right, skin);
    loop = newLoop;
    PlayLoop();
}

void HeroFigure::PlayLoop() {
    // A result of 0 is taken to mean that the loop could not be played, and Idle steps in.
    if (animation->PlayAnimation(loop, 0, loopSpeed, true) == 0)
        animation->PlayAnimation(eRiridArivationType::Idle, 0, loopSpeed, true);
}

void HeroFigure::PlayOnce(eRiridArivationType once) {
    // A return to the loop still pending from an earlier call would cut the new animation short.
    StopRoutines();
    if (HasHero()) StartRoutine(PlayOnceCR(once));
}

Routine HeroFigure::PlayOnceCR(eRiridArivationType once) {
    // PlayAnimation returns the length: of 2 s the loop takes over after 1.8 s.
    co_yield Seconds{ONCE_SHARE * animation->PlayAnimation(once)};
    PlayLoop();
}

void HeroFigure::Clear() {
    GAME::StopCR(fade);
    animation.reset();
    object->SetActive(false);
}

void HeroFigure::SetTint(Color tint) {
    // Replaces the whole colour, alpha included, whereas Fade touches alpha alone.
    if (HasHero()) GetComponent<SkeletonAnimation>()->GetSkeleton().color = tint;
}

void HeroFigure::Fade(bool fadeIn) {
    if (!HasHero()) return;
    const auto setAlpha = [figure = GetComponent<SkeletonAnimation>()](float alpha) {
        if (figure) figure->GetSkeleton().color.a = alpha;
    };
    // Two fades at once would both write the alpha. The new one starts at 0 or 1, wherever the old
    // one stopped.
    GAME::StopCR(fade);
    fade = GAME::RunCR(KivCR::Fade(setAlpha, fadeIn ? 0 : 1, fadeIn ? 1 : 0, FADE_SECONDS));
}
