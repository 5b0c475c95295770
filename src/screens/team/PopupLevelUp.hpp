#pragma once
#include "ui/popups/PopupWindow.hpp"

class KivButton;
class Label;
class Sprite;
class UIContent;
struct PlayerLevelDef;

struct PlayerLevelUpContent {
    Ptr<PlayerLevelDef> lastLevelDef;   // with the bonus; none at the last level
    int newLevel = 0;
    std::function<void()> onClose;   // lets the overlay's bar go on; may come again
};

// The player's new level and its bonus. Further levels play in the same popup, as the overlay's bar reaches them.
class PopupLevelUp : public PopupWindow {
public:
    static inline Ref<PopupLevelUp> instance;

    void LevelUpEffect();
    void ShowNextButton();
    void ShowCloseButton();   // after the last level
    void NextLevelup();       // hands back to the overlay's bar, and stays open

    void OnCreated() override;
    void SetContent(const UIContent& given) override;
    Routine TransInCR() override;
    void Cleanup() override;

private:
    void OnCloseClicked() override;
    Routine AfterEffectCR();
    Routine ShowNextCR();
    Routine ShowCloseCR();

    Ref<Label> levelLabel_Label, messageLabel_Label, statsLabel_Label;
    Ref<Sprite> iconLevelUp_Sprite;
    Ref<Transform> Stars_Transform;
    Ref<Sprite> collectButton_Sprite;
    Ref<KivButton> collectButton_KivButton;
    Ptr<PlayerLevelUpContent> content;
    std::function<void()> onClick;   // of the button and the dim; none while an effect plays
};
