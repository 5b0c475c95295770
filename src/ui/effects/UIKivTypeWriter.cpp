/*
 * Reveals a label's text over time. The first Update after enabling takes the full text from the
 * label; later ones call WriteNext for each letter that is due and Show to rebuild what the label
 * displays. Finish puts back the original text and markup setting.
 */
#include "ui/effects/UIKivTypeWriter.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Markup.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/ScrollView.hpp"

KV_RECORD(UIKivTypeWriter, Component, charsPerSecond, fadeInTime, delayOnPeriod, delayOnNewLine,
          keepFullDimensions, scrollView)

void UIKivTypeWriter::OnEnabled() {
    active = true;
    hasText = false;   // the label may get its text after this
}

// Finish comes first because the label may hold a half-written text with added marks, which the
// next Update would take for the whole.
void UIKivTypeWriter::ResetToBeginning() {
    Finish(false);
    OnEnabled();
    Update();
}

void UIKivTypeWriter::Finish(bool doCallback) {
    // Ends a run only once, so disabling after the end does not call onFinished again.
    if (!std::exchange(active, false)) return;
    if (hasText && label) {
        label->SetText(fullText);
        label->SetMarkup(hadMarkup);
    }
    fading.clear();
    if (keepFullDimensions && scrollView) scrollView->UpdatePosition();
    if (!doCallback) return;
    current = this;
    SafeInvoke(onFinished);
    current = nullptr;
}

void UIKivTypeWriter::Update() {
    if (!active) return;
    if (!std::exchange(hasText, true)) {
        label = GetComponent<Label>();
        fullText = label ? label->GetText() : "";
        hadMarkup = label && label->HasMarkup();
        if (label && (fadeInTime > 0 || keepFullDimensions)) label->SetMarkup(true);
        written = 0;
        nextAt = 0;
        fading.clear();
        if (keepFullDimensions && scrollView) scrollView->UpdatePosition();
    }
    if (fullText.empty()) {
        hasText = false;   // its text may still come
        return;
    }
    while (written < fullText.size() && nextAt <= Clock::realtime) WriteNext();
    if (written == fullText.size()) return Finish();
    // Letters are queued only when fadeInTime is above zero, so this never divides by it
    // otherwise. The oldest is in front and furthest along.
    for (Fading& piece : fading) piece.alpha += Clock::unscaledDt / fadeInTime;
    while (!fading.empty() && fading.front().alpha >= 1) fading.pop_front();
    Show();
}

void UIKivTypeWriter::WriteNext() {
    const size_t start = written;
    const size_t letter = hadMarkup ? Markup::Skip(fullText, written) : written;
    if (letter >= fullText.size()) {
        written = fullText.size();
        return;
    }
    const char c = fullText[letter];
    written = letter + 1;
    // UTF-8 continuation bytes have the top bits 10: é is C3 A9, and both bytes are written
    // together.
    while (written < fullText.size() && (fullText[written] & 0xC0) == 0x80)
        ++written;   // the rest of this letter

    float delay = 1 / float(std::max(charsPerSecond, 1));
    // The end of a word is required for the pause, so the point in 3.5 causes none.
    const bool endsWord = written == fullText.size() || uint8_t(fullText[written]) <= ' ';
    if (c == '\n') delay += delayOnNewLine;
    if (endsWord && (c == '.' || c == '!' || c == '?')) delay += delayOnPeriod;
    // Counted from the previous due time, not from now, so slow frames catch up: at 20 letters a
    // second, a frame of 0.1 seconds writes two.
    nextAt = (nextAt == 0 ? Clock::realtime : nextAt) + double(delay);
    if (fadeInTime > 0) {
        fading.push_back({start, 0});
        SafeInvoke(OnChanged, std::string_view(fullText).substr(start, written - start));
    } else if (OnChanged) {
        Show();
        OnChanged(label->GetText());
    }
}

// Finished letters come first, then each fading one behind its own alpha mark, where 0.5 gives
// [7F]. With keepFullDimensions the rest follows at alpha 00, so that it takes up its room unseen.
void UIKivTypeWriter::Show() {
    std::string text = fullText.substr(0, fading.empty() ? written : fading.front().start);
    for (size_t i = 0; i < fading.size(); ++i) {
        const size_t end = i + 1 < fading.size() ? fading[i + 1].start : written;
        char alpha[5];
        std::snprintf(alpha, sizeof alpha, "[%02X]", unsigned(Clamp01(fading[i].alpha) * 255));
        text += alpha + fullText.substr(fading[i].start, end - fading[i].start);
    }
    if (keepFullDimensions) text += "[00]" + fullText.substr(written);
    label->SetText(text);
    if (scrollView && !keepFullDimensions) scrollView->UpdatePosition();
}
