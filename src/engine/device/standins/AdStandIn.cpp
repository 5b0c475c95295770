/*
 * Plays an advertisement as a plain card with one word on it, then reports a result chosen by a
 * setting. Show starts a routine that puts an object with an AdCard into the scene, waits in real
 * time, removes it and calls back. Meanwhile AdCard draws itself to the size of the camera that
 * looks at it.
 */
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Font.hpp"
#include "engine/text/GlyphAtlas.hpp"
#include "engine/text/TextLayout.hpp"

constexpr float AD_LENGTH = 2;   // real seconds

// Covers all that the interface's camera sees.
class AdCard : public Renderer {
public:
    Bounds WorldBounds() const override { return {transform->Position(), Vec3(1000)}; }

protected:
    // The corners span the whole view: orthographicSize is half its height, so 360 at an aspect of
    // 16:9 gives 640 to each side.
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override {
        const float high = camera.orthographicSize, wide = high * camera.Aspect();
        const auto card = list.AddQuads(order, Style(), 1);
        const Vec2 corners[] = {{-wide, -high}, {-wide, high}, {wide, high}, {wide, -high}};
        for (size_t i = 0; i < 4; ++i)
            card[i] = {Vec3(corners[i], 0), {}, PackColor({0.08f, 0.06f, 0.16f, 1}), {0, 0}};

        const auto font = Assets::Load<Font>("Fonts/Bitmap");
        // Without the font the card stays, just without the word.
        if (!font) return;
        TextLayout text;
        text.Set("Advertisement", {.font = font, .size = high / 6});
        const auto letters = list.AddQuads(order, Style(&GlyphAtlas::Picture()), text.QuadCount({}));
        // Letter size and scale change against each other: a half height of 360 gives 60 and 1,
        // one of 180 gives 30 and 2.
        text.Fill(letters, {}, {0, 0, 0, 0}, {0.5f, 0.5f}, 360 / high);
    }
};
KV_RECORD(AdCard, Renderer)

// A card that stays for a moment. The setting "ads" decides how it ends: finished (or nothing), skipped, failed, or
// none, when no advertisement is ever ready.
class AdStandIn : public AdService {
public:
    void Start(const std::string&) override {}
    bool IsReady(const std::string&) const override { return !Settings::Is("ads", "none"); }
    void Show(const std::string&, std::function<void(eAdResult)> onEnded) override {
        Routines::Start(ShowCR(std::move(onEnded)));
    }

private:
    // The callback is taken by value, because the routine goes on long after Show has returned.
    static Routine ShowCR(std::function<void(eAdResult)> onEnded) {
        const auto object = SceneObject::Make("Advertisement");
        object->layer = int(eLayer::UI);
        const auto card = object->AddComponent<AdCard>();
        card->sortingLayer = eSortingLayer::FG;
        card->SetSortingOrder(1'000'000);   // above everything
        co_yield RealSeconds{AD_LENGTH};
        if (object) object->Destroy();
        // Read after the wait, so a change made while the card is up still counts. A value not
        // named below ends as finished.
        const std::string& outcome = Settings::Get("ads");
        if (onEnded) {
            onEnded(outcome == "skipped"  ? eAdResult::Skipped
                    : outcome == "failed" ? eAdResult::Failed
                                          : eAdResult::Finished);
        }
    }
};

AdService& Services::Ads() {
    static AdStandIn service;
    return service;
}
