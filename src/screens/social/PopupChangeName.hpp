#pragma once
#include "ui/popups/PopupWindow.hpp"
#include <string>

class CmpSpinner;
class Label;
class TextInput;

// Lets the player choose another name. It stays open until the server takes one.
class PopupChangeName : public PopupWindow {
public:
    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;

private:
    void ChangeNameClicked();
    void ShowName(const std::string& name);
    void SetWaiting(bool waits);
    void ShowError(const std::string& token);

    Ref<TextInput> NameInput_TextInput;
    Ref<KivButton> SubmitButton_KivButton;
    Ref<Label> ErrorLabel_Label;
    Ref<Transform> Spinner_Transform;
    Ref<CmpSpinner> _spinner;
    std::string _originalName;
};
