/*
 * Throws a square body into the air in fixed steps and checks its flight, where it comes to rest,
 * and that edges hold only bodies of their own layer. StepAll moves all bodies at once, so a
 * second body on another layer serves as the comparison.
 */
#include "engine/query/Body2D.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Scene.hpp"
#include <doctest/doctest.h>

constexpr float STEP = 0.02f;

// A square of 0.2 in the middle of a screen that is 2 high.
static Ref<Body2D> MakePage(int layer) {
    const auto page = SceneObject::Make("Page");
    page->layer = layer;
    page->AddComponent<BoxCollider2D>()->size = Vec2(0.2f);
    const auto body = page->AddComponent<Body2D>();
    body->gravityScale = 30;
    // The scale is set from code here, so the body has to be told that its fields were written.
    body->OnFieldsWritten();
    return body;
}

TEST_CASE("a thing that is thrown flies up, falls, and stays within the edges of its layer") {
    const auto edges = SceneObject::Make("Edges");
    edges->layer = int(eLayer::Edges);
    // Inactive while the points are filled in, so that the collider becomes active with its whole
    // outline: two walls and a floor, open at the top.
    edges->SetActive(false);
    edges->AddComponent<EdgeCollider2D>()->points = {{-1.5f, 3}, {-1.5f, -1}, {1.5f, -1}, {1.5f, 3}};
    edges->SetActive(true);
    const auto page = MakePage(int(eLayer::UI)), other = MakePage(int(eLayer::UI));
    page->object->layer = int(eLayer::Edges);   // as soon as it flies
    page->Push({2, 1});
    page->Twist(1);
    float highest = 0;
    for (float time = 0; time < 6; time += STEP) {
        Body2D::StepAll(STEP);
        highest = std::max(highest, page->transform->Position().y);
    }
    CHECK(highest > 0.1f);
    CHECK(highest < 0.5f);
    // The floor is at -1 and half of the square is 0.1, so its middle comes to rest at -0.9.
    CHECK(page->transform->Position().y == doctest::Approx(-0.9).epsilon(0.05));
    CHECK(std::abs(page->transform->Position().x) < 1.5f);
    CHECK(other->transform->Position().y < -2);   // no edge on its layer
}
