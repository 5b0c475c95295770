#pragma once
#include <string>
#include <vector>

enum class eSoundFXType;

// One line of the arena master.
struct DialogData {
    std::string token;
    eSoundFXType voiceCallout{};
    std::string text;   // if any, in place of the token's
};

struct PopupTutorialDialogContent {
    std::vector<DialogData> dialog;
    bool showPreviousOverlayElements = false;   // when it has closed
};
