#pragma once
#include "ui/UIBase.hpp"

class CmpSpinner;
class KivLabel;
class Label;

// What the player sees while the game loads: its name, and which step it is at.
class ScreenLoading : public UIBase {
public:
    static inline Ref<ScreenLoading> instance;

    void SetLoadingToken(std::string token);
    void SetLoadingProgress(float share);   // 0 to 1, behind the step's text
    void ShowLoadingLabels(bool show);
    Routine DetectLanguageCR();   // of the device, when the game is started for the first time

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void Cleanup() override;

    Ref<KivLabel> LoadingLabel_KivLabel;
    Ref<Label> InfoLabel_Label, playerIdLabel_Label, versionLabel_Label;
    Ref<Transform> SpinnerContainer_Transform;

private:
    Ref<CmpSpinner> spinner;
    std::string currentLoadingToken;
};
