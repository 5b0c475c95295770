/*
 * Connects a popup list to a caption and a content object. SetContent copies the options and
 * colours into the list; a choice comes back through OnSelectionChange, which updates the label,
 * the stored index and the listener. curContent is shared between the two, so SetContent must come
 * before the player can choose.
 */
#include "ui/widgets/CmpDropDown.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/PopupList.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/Colors.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpDropDown, KivCmp, Button_Button, Button_PopupList, SelectedLabel_Label, TypeLabel_Label,
          Backing_Sprite)

constexpr int DYNAMIC_FONT = 3, LIST_FONT = 1;   // of the shared styles

Ref<CmpDropDown> CmpDropDown::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpDropDown>(parent);
}

void CmpDropDown::OnFirstSpawn() {
    // Wired once: the handler reads curContent, so new content needs no new wiring.
    Button_PopupList->onChange = [this] { OnSelectionChange(); };
    Button_Button->onClick = [] { KivAudio::PlaySound(eSoundFXType::UI_Click); };
}

void CmpDropDown::SetContent(const Ptr<Content>& content) {
    curContent = content;
    TypeLabel_Label->SetText(content->title);
    PopupList& list = *Button_PopupList;
    list.items = content->options;
    list.itemsDynamic = content->optionsDynamic;
    list.SetValue(GetValueClampedAt(content->options, content->currentSelectionIndex), false);
    SelectedLabel_Label->SetText(list.Value());
    // The first background colour counts, and purple stands in when there is none.
    list.backgroundColor = GetValueOrDefaultAt(content->popupBGColors, 0, Colors::activePurple);
    list.highlightColor = content->popupHighlightColor;
    const KivUIStyle& styles = KivUI::Styles();
    const KivUILabelFont& own = *styles.GetLabelFont(LIST_FONT);
    list.dynamicFont = styles.GetLabelFont(DYNAMIC_FONT)->dynamicFont;
    // A language that needs the dynamic font gets the shared one; otherwise the list style's own
    // font is used, or its dynamic font if it has no other.
    list.font = KivLoc::UsesDynamicFont() ? list.dynamicFont : own.font ? own.font : own.dynamicFont;
    Backing_Sprite->SetColor(content->bgColor);
}

void CmpDropDown::OnSelectionChange() {
    const std::string& chosen = Button_PopupList->Value();
    SelectedLabel_Label->SetText(chosen);
    const auto& options = curContent->options;
    const auto found = std::ranges::find(options, chosen);
    // The list reports text, not a position, so of two equal options the first one's index is
    // taken; text not found gives 0.
    const int index = found == options.end() ? 0 : int(found - options.begin());
    // Stores the new index and compares the old one: going from 1 to 2 continues, while choosing 2
    // again ends here without sound or callback.
    if (std::exchange(curContent->currentSelectionIndex, index) == index) return;
    KivAudio::PlaySound(eSoundFXType::UI_Click);
    SafeInvoke(curContent->onSelectionChange, index);
}
