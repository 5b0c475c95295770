#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class Button;
class Label;
class PopupList;
class Sprite;

// A choice from a list that opens over the screen.
class CmpDropDown : public KivCmp {
public:
    struct Content {
        std::string title;
        std::vector<std::string> options;
        std::vector<uint8_t> optionsDynamic;   // 1: written with the dynamic font
        std::vector<Color> popupBGColors;      // the first one counts
        Color popupHighlightColor{1, 1, 1, 0.25f};
        int currentSelectionIndex = 0;   // follows the player's choice
        std::function<void(int index)> onSelectionChange;
        Color bgColor;
    };
    static Ref<CmpDropDown> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<Content>& content);

    Ref<Button> Button_Button;
    Ref<PopupList> Button_PopupList;
    Ref<Label> SelectedLabel_Label, TypeLabel_Label;
    Ref<Sprite> Backing_Sprite;

protected:
    void OnFirstSpawn() override;

private:
    void OnSelectionChange();
    Ptr<Content> curContent;
};
