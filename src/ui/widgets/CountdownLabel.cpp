/*
 * Asks a function for the seconds left and writes them on the label of the same object. CountTo is
 * Count with a function that asks for the server's time, and Update does the work for both. It
 * does nothing until one of them has been called.
 */
#include "ui/widgets/CountdownLabel.hpp"
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"

KV_ENUM(eTimeFormat, Clock, Condensed, Largest)
KV_RECORD(CountdownLabel, Component, format, token, placeholder, expiredToken)

void CountdownLabel::CountTo(int64_t unixTime, std::function<void()> newOnExpired) {
    Count([unixTime] { return KivApiServer::GetSecondsUntil(unixTime); }, std::move(newOnExpired));
}

void CountdownLabel::Count(std::function<int()> newSecondsLeft, std::function<void()> newOnExpired) {
    secondsLeft = std::move(newSecondsLeft);
    onExpired = std::move(newOnExpired);
    // No clamped count can equal -1, so the Update below writes the text at once.
    shown = -1;
    expired = false;
    Update();
}

void CountdownLabel::Update() {
    if (!secondsLeft) return;
    // A moment that has already passed gives a negative count, which is shown as 0 and ends the
    // countdown.
    const int seconds = std::max(secondsLeft(), 0);
    // The language counts too: the same number of seconds must be written anew after a change of
    // language.
    if (seconds == shown && shownIn == KivLoc::currentLanguage) return;
    shown = seconds;
    shownIn = KivLoc::currentLanguage;
    GetComponent<Label>()->SetText(TextFor(seconds));
    // The flag is set and the callback taken out before it runs, so it is called once, and it may
    // itself start a new count on this label.
    if (seconds == 0 && !std::exchange(expired, true)) SafeInvoke(std::exchange(onExpired, nullptr));
}

std::string CountdownLabel::TextFor(int seconds) const {
    if (seconds == 0 && !expiredToken.empty()) return KivLoc::GetText(expiredToken);
    const TimeSpan span = TimeSpan::FromSeconds(seconds);
    const std::string time = format == eTimeFormat::Clock       ? ToTimeLeftString(span)
                             : format == eTimeFormat::Condensed ? KivLoc::ToCondensedHMSLeftString(span)
                                                                : KivLoc::LocalizedFormattedSpan(span);
    return token.empty() ? time : TextWith(token, placeholder, time);
}
