/*
 * Shows a hero in a chosen skin by looking both up and driving this object's skeleton with a fresh
 * animation.
 */
#include "screens/seasons/SeasonHero.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "content/KivDefinition.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(SeasonHero, Component)

SeasonHero::SeasonHero() = default;
// Defaulted here because the header only forward-declares KivRiridArivationInst, and unique_ptr
// needs the complete type to destroy it.
SeasonHero::~SeasonHero() = default;

void SeasonHero::Show(int heroId, int skinId) {
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(heroId);
    const auto skin = KivDefinition::LookupDefinition<SkinDef>(skinId);
    SetActiveTo(object, bool(hero));
    // Goes before the new one is built, as both would drive the same skeleton component.
    animation.reset();
    if (!hero) return;
    animation = std::make_unique<KivRiridArivationInst>(Ref<ISpawnOwner>(), hero->animationDef, hero,
                                                        GetComponent<SkeletonAnimation>(), false);
    animation->Initialize(eUnitFacingDirection::Left, skin ? skin->SkelSkinName() : "Standard");
    animation->PlayAnimation(eRiridArivationType::ScreenBundle, 0, 1, true);
}
