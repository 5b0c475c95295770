/*
 * Puts single scenery components on objects of their own, lets the Framework run for a moment and
 * looks at the materials or the animation that result. The components do their work while frames
 * pass, so each check comes after a Run.
 */
#include "battle/SceneMotion.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/draw/Material.hpp"
#include "tests/framework/Framework.hpp"
#include <doctest/doctest.h>

// The skeleton data has to be set before Initialize, which builds the animation from it.
static Ref<SkeletonAnimation> MakeRam() {
    const auto ram = SceneObject::Make("Ram")->AddComponent<SkeletonAnimation>();
    ram->data = Assets::Load<SkeletonData>("Characters/Ram");
    ram->Initialize();
    return ram;
}

TEST_CASE_FIXTURE(Framework, "a texture scrolls with the time, on its own object alone") {
    const auto water = SceneObject::Make("Water")->AddComponent<MeshRenderer>();
    const auto shared = Assets::Load<Material>("Characters/Common");
    water->materials = {shared};
    water->AddComponent<ScrollTexture>()->scrollY = 0.25f;
    Run(0.1f);
    const Vec2 before = water->OwnMaterial().textureOffset;
    Run(1);
    // Only the part after the point counts, as a texture looks the same after each whole turn. One
    // second moves it by 0.5 across and 0.25 along.
    const Vec2 moved = glm::fract(water->OwnMaterial().textureOffset - before);
    CHECK(glm::distance(moved, Vec2(0.5f, 0.25f)) < 0.001f);
    // The movement must stay out of the shared material, or everything drawn with it would scroll
    // too.
    CHECK(shared->textureOffset == Vec2(0));
}

TEST_CASE_FIXTURE(Framework, "scenery takes the opponent's colours") {
    const auto ram = MakeRam();
    const auto swap = ram->AddComponent<SwapMaterialToRed>();
    swap->originalMaterialB = Assets::Load<Material>("Characters/Common");
    swap->replacementMaterialB = Assets::Load<Material>("Characters/CommonOpponent");
    Run(0.1f);
    const auto& shown = ram->GetComponent<MeshRenderer>()->materials;
    CHECK(std::ranges::count(shown, swap->originalMaterialB) == 0);
    CHECK(std::ranges::count(shown, swap->replacementMaterialB) == 1);
}

TEST_CASE_FIXTURE(Framework, "onlookers play one of their first three animations") {
    // The choice is random, so one round says little. If all four names were equally likely, Death
    // would stay away in 20 rounds with a chance of only 0.75^20, about 0.3 percent.
    for (int i = 0; i < 20; ++i) {
        const auto ram = MakeRam();
        const auto random = ram->AddComponent<RiridArivationRandomize>();
        random->animationName = {"Idle", "Walk", "Victory", "Death"};
        random->speed = 2;
        random->loop = true;
        Run(0.05f);
        const auto entry = ram->State().Current(0);
        REQUIRE(bool(entry));
        CHECK(entry->GetAnimation().name != "Death");
        CHECK(entry->timeScale == 2);
        CHECK(entry->loop);
    }
}
