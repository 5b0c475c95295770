/*
 * Takes a new name, checks its length here and then asks the server for it. Typing filters the
 * characters and recolours the button; a tap on the button and a submit in the field both run
 * ChangeNameClicked. The answer either closes the popup through ShowName or leaves it open with an
 * error.
 */
#include "screens/social/PopupChangeName.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextInput.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/social/PopupPlayerProfile.hpp"
#include "screens/team/KSecrets.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupChangeName, PopupWindow, NameInput_TextInput, SubmitButton_KivButton, ErrorLabel_Label)

static char32_t OnValidateInput(const std::string&, int, char32_t added) {
    return IsNameCharacter(added) ? added : 0;
}

void PopupChangeName::OnCreated() {
    SubmitButton_KivButton->clickCallback = NameInput_TextInput->onSubmit = [this] { ChangeNameClicked(); };
    NameInput_TextInput->onValidate = &OnValidateInput;
    NameInput_TextInput->onChange = [this] { RefreshButton(); };
}

void PopupChangeName::Init() {
    PopupWindow::Init();
    // Has to be set before RefreshButton, which compares the field with it. As the field starts
    // with the same name, the button starts grey.
    _originalName = PlayerManager::Name();
    NameInput_TextInput->characterLimit = DefManager::globalGameDefs->maxNameLength;
    NameInput_TextInput->SetText(_originalName);
    RefreshButton();
    SetWaiting(false);
}

// Empty while there is nothing to save.
std::string PopupChangeName::NewName() const {
    // With "Anna" as the original, " Anna " gives an empty string and "Anna2 " gives "Anna2".
    const std::string name(Trimmed(NameInput_TextInput->Text()));
    return name == _originalName ? "" : name;
}

void PopupChangeName::RefreshButton() {
    SubmitButton_KivButton->GetComponent<Sprite>()->SetSprite(NewName().empty() ? "Button_Grey"
                                                                                : "Button_Green");
}

void PopupChangeName::SetWaiting(bool waits) {
    PopupWindow::SetWaiting(waits);
    SubmitButton_KivButton->EnableButton(!waits);
    NameInput_TextInput->GetComponent<BoxCollider2D>()->SetEnabled(!waits);
    NameInput_TextInput->Select(!waits);
    // Each change of the waiting state clears the error, so a message has to be set after it to
    // stay visible.
    ErrorLabel_Label->SetText("");
}

void PopupChangeName::ShowError(const std::string& token) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    // Both limits are filled in for every token, the server's included, so callers need not know
    // which of them a text names.
    const std::string text = TextWith(token, "{MIN_AMOUNT}", std::to_string(rules.minNameLength));
    ErrorLabel_Label->SetText(Replaced(text, "{MAX_AMOUNT}", std::to_string(rules.maxNameLength)));
    NameInput_TextInput->Select(true);
}

void PopupChangeName::ChangeNameClicked() {
    const std::string name = NewName();
    // Covers a blank field as well as an unchanged name: neither gets an error, only the focus
    // back.
    if (name.empty()) return NameInput_TextInput->Select(true);
    if (int(name.size()) < DefManager::globalGameDefs->minNameLength) return ShowError("ui_name_too_short");
    if (int(name.size()) > DefManager::globalGameDefs->maxNameLength) return ShowError("ui_name_too_long");
    // The request and the handler each keep their own copy of the name, so what is shown on
    // success is what was sent, whatever the field holds by then.
    AskOnce(
        std::bind_front(PlayerDataMediator::ChangeName, name),
        [this, name](const ChangeNameResponse& answer) {
            answer.errorToken.empty() ? ShowName(name) : ShowError(answer.errorToken);
        },
        [this] { ShowError("ui_social_no_answer"); });
}

void PopupChangeName::ShowName(const std::string& name) {
    ScreenOverlay::instance->RefreshPlayerDataUI();
    // The profile may not be there, as this popup does not depend on it.
    if (PopupPlayerProfile::instance) PopupPlayerProfile::instance->RefreshName(name);
    Close();
    KSecrets::Tick(eSecretType::ChangeName);
}
