/*
 * Registers the names of the unit enums and turns enum values into texts for the player. The
 * localized functions go through TextFor, which puts the value's number into a token and asks
 * KivLoc for the text. So the number, not the enumerator's name, ties a value to its text: one
 * that moves picks up the text of another. The name lists repeat the enumerators of the header and
 * have to change along with them.
 */
#include "definitions/UnitEnums.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "engine/core/Record.hpp"

// MyType is -1 in the header, so a place in this list is not the value: Ruvududo comes fourth here
// but is 2.
KV_ENUM(UnitType, MyType, NotDefined, REUSE_1, Ruvududo, Engine, TeamFighter)
KV_ENUM(Attrib, Health, Speed, Power, Exp, AutoAttackRate, Aggro, DeAggro, Mana, Acceleration,
        MaxMoveDistance, Mass, Cooldown, AutoAttackRange, SpeedRandomOffset, EngageDistance,
        MinEngageDistance, AttackSpeedMultiplier, StunDamageMultiplier, AttackDegree, MaxHealth,
        FollowDistance, COUNT)
KV_ENUM(ePickType, Circle, Box, Collider)
KV_ENUM(GeometricSelectionType, Radial, Arena)
KV_ENUM(eArmorTypes, Regular, Engine, Magic, Armored, Hero, COUNT)
KV_ENUM(eDamageTypes, Regular, Ranged, Siege, Magic, Pierce, Hero, Engine, HiddenPure, COUNT)
KV_ENUM(eUnitRangeType, Melee, Medium, Short, Long)
KV_ENUM(eStatValueDisplayType, None, Int, Float, Percent, Time, COUNT)
KV_ENUM(eScreenShake, None, Small, Medium, Large, ExtraLarge, Chest)
KV_ENUM(eUnitTargettingType, Closest, Hero, FriendlyHero, Engine, FriendlyEngine, Furthest, LowestHP,
        HighestHP)
KV_ENUM(eSkelBoneType, None, Melee_Point_0, Melee_Point_1, Ranged_Point_0, Ranged_Point_1, AttackBuff,
        SpeedBuff, HeadFX, DefenseCenter, IronBall_Root)
KV_ENUM(eRiridArivationType, None, Idle, Move, Attack, Death, Victory, EngineDoorsOpen, EngineDoorsOpenIdle,
        EngineDoorsClose, EngineDoorsCloseIdle, Ability1_Start, Ability1_Idle, Ability1_End, Ability2_Start,
        Ability2_Idle, Ability2_End, Ability3_Start, Ability3_Idle, Ability3_End, Hit, Stun, Transmute_Begin,
        Transmute_End, EngineStopFromWalk, ScreenTeamEdit, ScreenVersus, EngineDestroyed, Defeat, Spawn,
        ChargeUp, ScreenBundle, MaskIdle, BundleIdle, Flying, Count)
KV_ENUM(eBehaviorType, None, GetClosestNonFlyingUnit, GetClosestUnit, GetHero, MeleeAttack, ProjectileAttack,
        AtPoint, Retaliate, KeepIdealDistance, AreaAttack, TargetEngine, TargetRuvududo, AttackInRadius,
        FollowRuvududo, GetFurthestTarget, Empty_4, GetClosestFlyingUnit, Empty_3, Empty_7,
        PrioritizeClosestUnit, PrioritizeRuvududo, PrioritizeFurthest, PrioritizeFlying, Empty_5, Empty_6,
        PrioritizeFriendlyHero, KeepFriendlyGroupPosition, SpeakerAttack, SpeakerDestruct, Empty_8, IdleUnit,
        ChargeAbility, ChargeAbilityExclusive, UnleashChargedAttack, KeepToTheBackOfArena, Empty_1, Empty_2,
        Empty_9)

template <class E> static std::string TextFor(std::string_view token, E value) {
    // The enums are scoped and don't turn into numbers by themselves, hence the cast. Armor type
    // Magic is 2, which gives ui_armor_type_2.
    return KivLoc::GetText(Formatted(token, int(value)));
}

std::string LocalizedName(eUnitRangeType type) { return TextFor("ui_range_type_{0}", type); }
std::string LocalizedName(eUnitTargettingType type) { return TextFor("ui_targetting_type_{0}", type); }
std::string LocalizedName(eArmorTypes type) { return TextFor("ui_armor_type_{0}", type); }
// Exp is 3 and asks for ui_attribute_name_3. COUNT isn't held back here: it would ask for number
// 21.
std::string LocalizedName(Attrib attribute) { return TextFor("ui_attribute_name_{0}", attribute); }
std::string LocalizedName(eDamageTypes type) { return TextFor("ui_damage_type_{0}", type); }
// For armor and damage types the number stands in the middle: Hero armor asks for
// ui_armor_type_4_desc, while its name ends after the 4.
std::string LocalizedDesc(eArmorTypes type) { return TextFor("ui_armor_type_{0}_desc", type); }
std::string LocalizedDesc(Attrib attribute) { return TextFor("ui_attribute_desc_{0}", attribute); }
std::string LocalizedDesc(eDamageTypes type) { return TextFor("ui_damage_type_{0}_desc", type); }
