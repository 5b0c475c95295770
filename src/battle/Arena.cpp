/*
 * Sets up the field of a battle: its look, its direction, and the two planes for the ground and
 * for aiming spells. SetContent has to come first, since the spell area and KeepRadiallyBound are
 * computed from the dimensions it stores. EnableSpellCollider switches between the planes, so one
 * is off while the other is on.
 */
#include "battle/Arena.hpp"
#include "battle/BattleStage.hpp"
#include "content/KivRes.hpp"
#include "core/KivLogger.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/SpellDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Light.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Template.hpp"

KV_RECORD(Arena, Component, light, SpellPlane_Transform, GroundPlane_Transform)

constexpr Vec3 GROUND_SCALE{2, 1, 2};   // touches beside the field count, too

void Arena::SetContent(const Ptr<ArenaDef>& def) {
    arenaDef = def;
    globalDimensions = def->dimensions;
    if (GroundPlane_Transform) GroundPlane_Transform->SetLocalScale(GROUND_SCALE);
    EnableSpellCollider(false);

    // Dimensions and planes are set by now, so a missing template costs only the look.
    const auto look = KivRes::LoadRes<Template>(def->prefabName);
    if (!look) {
        KivLogger::LogError("Arena {0} has no template {1}: its field stays empty", def->id, def->prefabName);
        return;
    }
    look->Instantiate(transform);
}

void Arena::SetFlip(bool visuallyFlipped) {
    transform->SetLocalEuler({0, visuallyFlipped ? 180.0f : 0.0f, 0});
}

void Arena::EnableSpellCollider(bool enable) {
    if (SpellPlane_Transform) SpellPlane_Transform->object->SetActive(enable);
    if (GroundPlane_Transform) GroundPlane_Transform->object->SetActive(!enable);
}

void Arena::SetupSpellGroundCollider(const SpellDef& spell) {
    // Bounds are shares of half the field. On a field of 20 by 10, a spell from (-1, -1) to (0, 1)
    // covers x from -10 to 0 and y from -5 to 5, with its middle at (-5, 0).
    const Vec2 half = globalDimensions * 0.5f;
    Vec2 low = spell.minTargetBounds * half, high = spell.maxTargetBounds * half;
    const Vec2 middle = (low + high) * 0.5f;
    // Mirrors x and swaps the ends, so that low stays below high: -10 to 0 becomes 0 to 10.
    if (BattleStage::current.myTeamId == 0)
        low.x = -std::exchange(high.x, -low.x);   // spells are made for team 1
    // The depth of the field is stored as y here, while the plane below is placed along z.
    currentSpellBounds = Bounds::FromMinMax(Vec3(low, 0), Vec3(high, 0));

    if (SpellPlane_Transform) {
        const float side = BattleStage::current.preferLeftSide ? -1 : 1;
        // Half the extent in shares: a spell for the full field, -1 to 1, gets 1, and one for half
        // of it gets 0.5.
        const Vec2 scale = glm::abs(spell.minTargetBounds - spell.maxTargetBounds) * 0.5f;
        // The side comes from preferLeftSide alone, so the sign of the middle is dropped: -5 lands
        // at -5 on the left and at 5 on the right.
        SpellPlane_Transform->SetLocalPosition(
            {side * std::abs(middle.x), 0, BattleStage::current.visuallyFlip ? -middle.y : middle.y});
        SpellPlane_Transform->SetLocalScale({scale.x, SpellPlane_Transform->LocalScale().y, scale.y});
    }
    EnableSpellCollider(true);
}

Vec3 Arena::KeepRadiallyBound(Vec3 position, float radius) const {
    // Keeps a circle inside the field: 20 by 10 with radius 1 allows x up to 9 and z up to 4
    // either way. The radius must not exceed half the shorter side, or std::clamp would get its
    // limits in the wrong order.
    const Vec2 most = globalDimensions * 0.5f - radius;
    return {std::clamp(position.x, -most.x, most.x), position.y, std::clamp(position.z, -most.y, most.y)};
}

void Arena::Cleanup() { object->Destroy(); }
