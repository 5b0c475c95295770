#pragma once
#include "engine/scene/Component.hpp"
#include <string>

class Label;

// A field that the player types into, once it was touched.
class TextInput : public Component {
public:
    Ref<Label> label;          // shows the text; the one on or below this object when none
    std::string placeholder;   // shown while the field is empty
    int characterLimit = 0;    // 0: none
    Color caretColor{1, 1, 1, 0.8f};

    const std::string& Text() const { return text; }
    void SetText(std::string_view value);   // as it is: neither validated nor cut
    static inline Ref<TextInput> selected;
    void Select(bool on);

    // Asked for each typed or pasted character; returns the one to insert, or 0 for none.
    std::function<char32_t(const std::string& text, int index, char32_t added)> onValidate;
    std::function<void()> onChange, onSubmit;

    void OnStarted() override;
    void OnPressed(bool down) override;
    void OnDisabled() override { Select(false); }
    void Update() override;

private:
    void Insert(std::string_view added);
    void Erase(size_t from, size_t to);
    void Show();

    std::string text;
    size_t caret = 0;   // bytes
    Ref<Component> caretWidget;
    float blink = 0;
    Color textColor;
};
