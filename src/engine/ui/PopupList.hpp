#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"

class Font;

// A choice that opens above everything when it is clicked, and closes on a choice or a tap outside.
class PopupList : public Component {
public:
    std::vector<std::string> items;
    std::vector<uint8_t> itemsDynamic;   // 1: written with the dynamic font
    Ptr<Font> font, dynamicFont;
    float fontSize = 22;
    int rowHeight = 48;
    std::string backgroundSprite = "Backing_Dropdown", highlightSprite = "White";
    Color backgroundColor, textColor, highlightColor{1, 1, 1, 0.25f};
    std::function<void()> onChange;

    const std::string& Value() const { return value; }
    void SetValue(std::string_view newValue, bool notify = true);
    bool IsOpen() const { return bool(opened); }
    void Open();
    void Close();

    void OnClicked() override { IsOpen() ? Close() : Open(); }
    void OnDisabled() override { Close(); }

private:
    void AddRow(int index, SceneObject& parent, int width);

    std::string value;
    Ref<SceneObject> opened;
};

// What an open list is made of: rows that choose, and the ground that closes.
class PopupListRow : public Component {
public:
    Ref<PopupList> list;
    int index = -1;   // -1: the ground
    void OnClicked() override;
};
