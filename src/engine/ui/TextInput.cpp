/*
 * Edits one line of UTF-8 text and shows it on a label with a blinking caret. One input at a time
 * is selected, and only that one reads the keyboard in Update. The caret is a byte offset that
 * must stay on the start of a character or at the end of the text, so movements go through Before
 * and After. Changes to text, caret or selection reach the screen through Show.
 */
#include "engine/ui/TextInput.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Utf8.hpp"
#include "engine/device/Input.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UICamera.hpp"

KV_RECORD(TextInput, Component, label, placeholder, characterLimit, caretColor, text)

constexpr float BLINK_SECONDS = 0.5f;
constexpr float PLACEHOLDER_ALPHA = 0.5f;

// The later bytes of a UTF-8 character have the form 10xxxxxx: é is C3 A9, and only A9 matches.
static bool IsInnerByte(char c) { return (uint8_t(c) & 0xC0) == 0x80; }   // not the first of its character

// Steps back at least one byte unless it is at 0: from the end of "aé", 3, it passes 2 and stops
// at 1.
static size_t Before(const std::string& text, size_t at) {
    while (at > 0 && IsInnerByte(text[--at])) continue;
    return at;
}

static size_t After(const std::string& text, size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && IsInnerByte(text[at])) ++at;
    return at;
}

static int CharacterCount(std::string_view text) {
    return int(std::ranges::count_if(text, [](char c) { return !IsInnerByte(c); }));
}

void TextInput::OnStarted() {
    if (!label) label = object->GetComponentInChildren<Label>(true);
    if (!label) return;
    // Read before the first Show, which may fade the label for the placeholder; read afterwards,
    // the faded colour would count as the normal one.
    textColor = label->GetColor();
    Show();
}

void TextInput::SetText(std::string_view value) {
    if (text == value) return;
    text = value;
    caret = text.size();
    Show();
    if (onChange) onChange();
}

void TextInput::Select(bool on) {
    if (on == (selected.Get() == this)) return;
    const auto before = selected;
    // Changed before the earlier input redraws, so that its Show finds it no longer selected and
    // hides its caret.
    selected = on ? Ref(this) : nullptr;
    if (on && before) before->Show();
    caret = text.size();
    blink = 0;
    Show();
}

void TextInput::OnPressed(bool down) {
    if (!down) return;
    Select(true);
    if (!label) return;
    const Vec2 at = label->transform->ToLocal(UICamera::WorldAt(UICamera::Touch().position));
    caret = text.empty()
                ? 0
                : std::min(label->Layout().ByteAt(at, label->LocalBox(), label->Align()), text.size());
}

void TextInput::Update() {
    if (selected.Get() != this) return;
    const UITouch& touch = UICamera::Touch();
    // A press on nothing at all leaves the input selected.
    if (touch.down && touch.pressed && touch.pressed != object) return Select(false);

    // Kept to notice movement: a caret that has moved starts its blink anew and so stays visible
    // while typing.
    const size_t caretBefore = caret;
    if (!Input::Text().empty()) Insert(Input::Text());
    if (Input::IsKeyTyped(eKey::Backspace)) Erase(Before(text, caret), caret);
    if (Input::IsKeyTyped(eKey::Delete)) Erase(caret, After(text, caret));
    if (Input::IsKeyTyped(eKey::Left)) caret = Before(text, caret);
    if (Input::IsKeyTyped(eKey::Right)) caret = After(text, caret);
    if (Input::IsKeyTyped(eKey::Home)) caret = 0;
    if (Input::IsKeyTyped(eKey::End)) caret = text.size();
    // The caret is on for the first half of each second and off for the second; Show is needed
    // only when that flips.
    const bool wasOn = blink < BLINK_SECONDS;
    blink = caret != caretBefore ? 0 : std::fmod(blink + Clock::unscaledDt, 2 * BLINK_SECONDS);
    if (caret != caretBefore || wasOn != (blink < BLINK_SECONDS)) Show();
    if (Input::IsKeyDown(eKey::Enter) && onSubmit) onSubmit();
}

void TextInput::Insert(std::string_view added) {
    const size_t before = text.size();
    // Utf8::Next moves `at` on, so the loop has no step of its own.
    for (size_t at = 0; at < added.size();) {
        char32_t character = Utf8::Next(added, at);
        // Leaves out control characters such as tabs and line breaks.
        if (character < ' ') continue;
        if (characterLimit > 0 && CharacterCount(text) >= characterLimit) break;
        // The validator sees the text with what has been added so far and the caret counted in
        // characters, not bytes. It may swap the character, or refuse it with 0.
        if (onValidate)
            character = onValidate(text, CharacterCount(std::string_view(text).substr(0, caret)), character);
        if (character == 0) continue;
        std::string bytes;
        Utf8::Append(bytes, character);
        text.insert(caret, bytes);
        caret += bytes.size();
    }
    // Text is only ever added above, so an equal size means that nothing was accepted. Otherwise
    // onChange runs once for the whole input.
    if (text.size() == before) return;
    Show();
    if (onChange) onChange();
}

void TextInput::Erase(size_t from, size_t to) {
    // Happens for Backspace at the start and Delete at the end.
    if (from == to) return;
    text.erase(from, to - from);
    caret = from;
    Show();
    if (onChange) onChange();
}

void TextInput::Show() {
    if (!label) return;
    const bool isSelected = selected.Get() == this, isEmpty = text.empty() && !isSelected;
    label->SetMarkup(false);
    label->SetText(isEmpty ? placeholder : text);
    label->SetColor({textColor.r, textColor.g, textColor.b, textColor.a * (isEmpty ? PLACEHOLDER_ALPHA : 1)});

    // The caret is made on the first Show and then reused, as a child of the label so that places
    // in the label's box can be used directly.
    if (!caretWidget) {
        const auto made = SceneObject::Make("Caret", label->transform);
        made->layer = object->layer;
        const auto sprite = made->AddComponent<Sprite>();
        sprite->SetSprite("White");
        sprite->SetDepth(label->Depth() + 1);
        caretWidget = sprite.Get();
    }
    auto& bar = static_cast<Sprite&>(*caretWidget);
    bar.object->SetActive(isSelected && blink < BLINK_SECONDS);
    bar.SetColor(caretColor);
    bar.SetSize(2, RoundToInt(label->FontSize()));
    // Asked for after SetText, so that the layout belongs to the text that the caret offset refers
    // to.
    const Vec2 place = label->Layout().PlaceOf(caret, label->LocalBox(), label->Align());
    bar.transform->SetLocalPosition({place.x, place.y + label->FontSize() * 0.35f, 0});
}
