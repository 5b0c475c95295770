/*
 * Keeps a countdown on a label and slides its container into view when the start time is first
 * learnt and again when a warning threshold is reached. SetStartTime fills warningsDue, Tick
 * empties it as the seconds run down, and both call SlideOut, which does nothing while a slide is
 * under way. A tap only sets a flag that the routine reads during the stay.
 */
#include "ui/SlideOutBanner.hpp"
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivButton.hpp"

constexpr int WARNINGS[] = {60, 120, 300, 600};           // seconds before
constexpr Vec3 HIDDEN{0, 200, 0}, SHOWING{0, -110, 0};    // from the upper edge of the screen
constexpr float SLIDE_SECONDS = 0.5f, STAY_SECONDS = 3;   // a tap ends the stay

SlideOutBanner::SlideOutBanner(const Ref<KivButton>& background, const Ref<Transform>& container,
                               const Ref<Label>& label, std::string localizationToken)
    : container(container), label(label), localizationToken(std::move(localizationToken)) {
    background->clickCallback = [this] { BannerClicked(); };
    SetActiveTo(container, false);
}

void SlideOutBanner::SetStartTime(int64_t startTime) {
    if (startTime == -1) return;
    const bool isFirst = std::exchange(time, startTime) == -1;
    if (!isFirst) return;
    // Thresholds not below the time left are skipped, as the banner slides out now anyway: with
    // 400 seconds left, 60, 120 and 300 are kept and 600 is not.
    for (const int warning : WARNINGS)
        if (warning < KivApiServer::GetSecondsUntil(time)) warningsDue.insert(warning);
    SlideOut();
}

void SlideOutBanner::Tick() {
    if (time == -1) return;
    const int seconds = KivApiServer::GetSecondsUntil(time);
    if (std::exchange(lastSeconds, seconds) == seconds) return;
    label->SetText(
        TextWith(localizationToken, "{TIMESPAN}", ToTimeLeftString(TimeSpan::FromSeconds(seconds))));
    // Thresholds passed in one jump, say from 310 to 100 seconds, are removed together and cause
    // one slide.
    const size_t passed = std::erase_if(warningsDue, [&](int warning) { return warning >= seconds; });
    if (passed > 0) SlideOut();
}

void SlideOutBanner::SlideOut() {
    if (sliding) return;
    SetActiveTo(container, true);
    sliding = RoutineHost::StartCR(SlideOutBannerCR());
}

Routine SlideOutBanner::SlideOutBannerCR() {
    // A tap from before this showing must not cut its stay short.
    clicked = false;
    co_yield KivCR::Move(container, HIDDEN, SHOWING, SLIDE_SECONDS);
    for (float since = 0; since < STAY_SECONDS && !clicked; since += RoutineHost::dt) co_yield NextFrame{};
    co_yield KivCR::Move(container, SHOWING, HIDDEN, SLIDE_SECONDS);
    SetActiveTo(container, false);
}
