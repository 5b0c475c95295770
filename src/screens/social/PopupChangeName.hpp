#pragma once
#include "ui/popups/PopupWindow.hpp"
#include <string>

class Label;
class TextInput;

// Lets the player choose another name. It stays open until the server takes one.
class PopupChangeName : public PopupWindow {
public:
    void OnCreated() override;
    void Init() override;

private:
    std::string NewName() const;
    void RefreshButton();
    void ChangeNameClicked();
    void ShowName(const std::string& name);
    void SetWaiting(bool waits) override;
    void ShowError(const std::string& token);

    Ref<TextInput> NameInput_TextInput;
    Ref<KivButton> SubmitButton_KivButton;
    Ref<Label> ErrorLabel_Label;
    std::string _originalName;
};
