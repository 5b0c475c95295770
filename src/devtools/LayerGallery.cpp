/*
 * Sets up a blurred sprite, turns a group of trails and can put a still picture of the screen in
 * front of them. OnStarted prepares the blur and ties the button to Freeze, while Update goes on
 * turning the trails, also after a freeze.
 */
#include "devtools/LayerGallery.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/draw/TrailRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(LayerGallery, Component)

constexpr float DEGREES_PER_SECOND = 400;
constexpr float BLUR = 3;

void LayerGallery::OnStarted() {
    const auto blurred = Place("Blurred/Cut")->GetComponent<Sprite>();
    // The sprite gets a material of its own, so that the blur amount set on it doesn't reach
    // others.
    blurred->material = Ptr<Material>::Make("Backdrop");
    blurred->material->properties.Set(PropertyId("_BlurAmount"), BLUR);
    Place("Upper/FreezeButton")->GetComponent<KivButton>()->clickCallback = [this] { Freeze(); };
}

void LayerGallery::Update() {
    // Goes by unscaled time, so slowing the game down doesn't slow the trails. A full turn takes
    // 360 / 400 = 0.9 seconds.
    turned += DEGREES_PER_SECOND * Clock::unscaledDt;
    Place("Trails")->SetLocalEuler({0, 0, turned});
}

// As a warning does that covers everything: what flies on disappears behind the picture.
void LayerGallery::Freeze() {
    const auto picture = Place("Frozen");
    // Captured before the picture is switched on, which would otherwise cover what it is to show.
    picture->Find("Picture")->GetComponent<TextureWidget>()->SetTexture(Screen::CaptureTexture());
    picture->object->SetActive(true);
    for (const auto& trail : Place("Trails")->object->GetComponentsInChildren<TrailRenderer>())
        trail->sortingLayer = eSortingLayer::MidBG;
}
