/*
 * Plays a small animated box from a template and checks its fields, its state and its clip times
 * as the clock is moved by hand. BoxInScene reads the template, copies the box into the scene and
 * clears the scene afterwards. Run sets the clock's step and updates all animators, so a case
 * decides exactly how much time passes.
 */
#include "engine/anim/Animator.hpp"
#include "engine/core/Clock.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/TemplateReader.hpp"
#include <doctest/doctest.h>

// A box that pops in, stands, and leaves once its flag is set; its light is on in the middle of the arrival.
constexpr const char* BOX = R"(
<obj name="Box">
  <Animator>
    <clips>
      <clip name="Pop" length="0.4">
        <tracks>
          <track component="Transform" field="localScale" value="0 0, 0.4 1"/>
          <track path="Light" value="0 0, 0.1 0, 0.2 1, 0.3 0"/>
        </tracks>
      </clip>
      <clip name="Turn" length="1"><tracks><track component="Transform" field="localRotation" value="0 0, 1 90"/></tracks></clip>
    </clips>
    <states>
      <state name="In" clip="Pop" next="Stand"/>
      <state name="Stand" clip="Turn" loop="1" next="Out" when="Leaves"/>
      <state name="Out" clip="Pop"/>
    </states>
  </Animator>
  <obj name="Light"/>
</obj>)";

struct BoxInScene {
    Ref<SceneObject> box;
    Ref<Animator> animator;

    BoxInScene() {
        TemplateReader reader("Box", BOX);
        // Finish hands out the objects, so the reader has to come to its end first.
        while (reader.ReadNext()) {
        }
        SceneObject* original = reader.Finish().at(0);
        CHECK(reader.Faults().empty());
        // The cases play the copy, so its animator must have been set up by copying alone.
        box = original->Copy();
        animator = box->GetComponent<Animator>();
    }
    ~BoxInScene() {
        // Unloading comes first, so that the objects it kills are freed here and do not reach the
        // next case.
        Scene::UnloadAll();
        Object::FreeKilled();
    }
    void Run(float seconds) {
        Clock::dt = seconds;
        Animator::UpdateAll();
    }
    bool IsLit() const { return box->transform->Child(0)->object->IsActive(); }
};

TEST_CASE_FIXTURE(BoxInScene, "an animator moves fields through its states") {
    CHECK(animator->StateName() == "In");   // from the moment it is there
    CHECK(box->transform->LocalScale() == Vec3(0));
    CHECK(!IsLit());
    // Reading the matrix here makes the later check meaningful: a remembered matrix must be
    // renewed when the animator changes the scale.
    CHECK(box->transform->Matrix()[0][0] == 0);   // and is remembered from now on
    // Halfway through the 0.4 seconds of "Pop": the scale is 0.5, and the light's key at 0.2 is
    // on.
    Run(0.2f);
    CHECK(IsLit());
    CHECK(box->transform->Matrix()[0][0] == doctest::Approx(0.5));

    Run(0.2f);
    CHECK(animator->StateName() == "Stand");
    CHECK(box->transform->LocalScale() == Vec3(1));   // what the new clip does not move stays
    // The time counts loops, so it reads 2.5, while the clip is shown at its middle: half of 90
    // degrees.
    Run(2.5f);
    CHECK(animator->NormalizedTime() == doctest::Approx(2.5));
    CHECK(box->transform->LocalEuler().z == doctest::Approx(45));

    animator->Set("Leaves", true);
    // No time passes, yet the state changes, because the flag is looked at in each update.
    Run(0);
    CHECK(animator->StateName() == "Out");
}

TEST_CASE_FIXTURE(BoxInScene, "a state takes effect in the call that plays it, also when it stands still") {
    animator->speed = 0;
    // Starts at half of the clip, so 0.4 * (1 - 0.5) = 0.2 seconds are left. The scale is checked
    // before any update, and with a speed of 0 a whole second does not change it.
    animator->Play("Out", 0.5f);
    CHECK(animator->Length() * (1 - animator->NormalizedTime()) == doctest::Approx(0.2));
    CHECK(box->transform->LocalScale().x == doctest::Approx(0.5));
    Run(1);
    CHECK(box->transform->LocalScale().x == doctest::Approx(0.5));
    CHECK(animator->ClipLength("Turn") == 1);
    // A clip that does not exist has length 0 and is no error.
    CHECK(animator->ClipLength("Fall") == 0);
}
