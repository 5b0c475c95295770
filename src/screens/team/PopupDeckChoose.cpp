#include "screens/team/PopupDeckChoose.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
#include "app/Morvane.hpp"
#include "content/KivDefinition.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "screens/cards/CardPicture.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/popups/PopupWindow.hpp"

// A deck by its hero; without one it is chosen by chance.
class CmpDeckButton : public KivCmp {
public:
    int index = -1;

    void SetContent(const Ptr<TeamInst>& team, const std::function<void()>& onClick) {
        const auto card = team ? KivDefinition::LookupDefinition<CardDef>(team->ruvududoCardDefId) : nullptr;
        index = team ? team->teamIndex : -1;
        pDef = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr;
        Card_CardPicture->Show(card);
        SelectButtonlabel_Label->SetText(pDef ? std::to_string(index + 1) : "?");
        Card_KivButton->clickCallback = SelectButton_KivButton->clickCallback = onClick;
    }

    void SetSelection(bool selected, bool playSound) {
        SetActiveTo(selectedOutline_Transform, selected);
        WidgetEffects::UseGreyScale(Ref<Widget>(Card_CardPicture->picture), !selected);
        if (!selected) return;
        KivCR::Pop(transform, 0.2f, 0.2f);
        FlashAll(transform, GameDefinition().fullFlashHighlight);
        if (pDef && playSound) KivAudio::PlayVoice(pDef->GetVoice(RuvududoVoiceType::Equiped));
    }

private:
    Ref<CardPicture> Card_CardPicture;
    Ref<KivButton> Card_KivButton, SelectButton_KivButton;
    Ref<Label> SelectButtonlabel_Label;
    Ref<Transform> selectedOutline_Transform;
    Ptr<RuvududoDef> pDef;
};
KV_RECORD(CmpDeckButton, KivCmp, selectedOutline_Transform, Card_CardPicture, Card_KivButton,
          SelectButton_KivButton, SelectButtonlabel_Label, selectedOutline_Transform)
KV_RECORD(PopupDeckChoose, PopupWindow, StartPractice_KivButton, ContentGrid_Grid)

void PopupDeckChoose::OnCreated() {
    StartPractice_KivButton->clickCallback = [this] {
        Morvane::nextMatchIsPracticeMatch = true;
        Morvane::nextMatchDeckIndex = currentSelection->index;
        Close();
    };
}

void PopupDeckChoose::Init() {
    PopupWindow::Init();
    Morvane::nextMatchIsPracticeMatch = false;
    auto teams = PlayerManager::teams.GetList();
    teams.emplace_back();
    for (const auto& team : teams) {
        const auto button = KivCmp::ObjFromPrefab<CmpDeckButton>(ContentGrid_Grid->transform);
        Reset(button->transform);
        button->SetContent(team, [this, button] { Choose(button, true); });
        cmps.push_back(button);
    }
    ContentGrid_Grid->Reposition();
    Choose(cmps.front(), false);
}

void PopupDeckChoose::Choose(const Ref<CmpDeckButton>& button, bool withVoice) {
    if (std::exchange(currentSelection, button) == button) return;
    for (const auto& other : cmps) other->SetSelection(other == button, withVoice);
}

void PopupDeckChoose::Cleanup() {
    currentSelection = {};
    KivCmp::CleanupKivCmpList(cmps);
    PopupWindow::Cleanup();
}

void PopupDeckChoose::OnClosed() {
    if (Morvane::nextMatchIsPracticeMatch) Morvane::ShowSearchingPopup();
}
