#pragma once
#include "engine/scene/Component.hpp"

class CmpEmoteButton;
class Grid;
class KivButton;

// The player's emotes, on a bar that slides down from under the portrait and pushes its own button ahead.
class EmoteMenu : public Component {
public:
    float emoteButtonClosedY = 0, emoteButtonOpenY = 0;
    float emoteBarClosedY = 0, emoteBarOpenY = 0;   // open is lower
    float emoteMenuSpeed = 0;                       // units a second

    void SetUp(bool isOurs);   // the opponent's stays hidden
    void Toggle() { isOpen ? Close() : Open(); }
    void Open();
    void Close();

    Ref<KivButton> RuvududoEmoteButton_KivButton;

private:
    Routine SlideCR();
    void Place(float barY);
    void ShowState(bool open);

    Ref<Transform> EmotePanel_Transform, EmoteBar_Transform, EmoteIcon_Transform, CloseIcon_Transform;
    Ref<Grid> RuvududoEmoteContainer_Grid;
    std::vector<Ref<CmpEmoteButton>> emoteButtons;
    RoutineHandle slide;
    bool isOpen = false;   // from the start of opening to the start of closing
};
