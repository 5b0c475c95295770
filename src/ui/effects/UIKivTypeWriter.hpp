#pragma once
#include "engine/scene/Component.hpp"
#include <deque>
#include <string>

class Label;
class ScrollView;

// Writes the text of the label on this object letter by letter. Times are real seconds.
class UIKivTypeWriter : public Component {
public:
    static inline Ref<UIKivTypeWriter> current;   // whose onFinished is running

    int charsPerSecond = 20;
    float fadeInTime = 0;      // of each letter
    float delayOnPeriod = 0;   // after a sentence
    float delayOnNewLine = 0;
    bool keepFullDimensions = false;   // the label has room for the whole text from the start
    Ref<ScrollView> scrollView;        // follows the text as it grows
    std::function<void(std::string_view piece)> OnChanged;   // the letter that fades in, or all that is shown
    std::function<void()> onFinished;

    bool IsActive() const { return active; }
    void ResetToBeginning();               // a new text follows Finish, which puts the old one back
    void Finish(bool doCallback = true);   // shows the whole text

    void OnEnabled() override;
    void OnDisabled() override { Finish(); }
    void Update() override;

private:
    void WriteNext();
    void Show();

    struct Fading {
        size_t start;
        float alpha;
    };
    Ref<Label> label;
    std::string fullText;
    size_t written = 0;   // bytes
    double nextAt = 0;    // 0: not started
    std::deque<Fading> fading;
    bool active = false, hasText = false;
    bool hadMarkup = false;   // the letters to come are hidden by marks of our own
};
