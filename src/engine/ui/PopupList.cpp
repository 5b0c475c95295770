/*
 * Shows the choices as a temporary tree of objects under the UI camera, built on opening and
 * destroyed on closing. The rows and the screen-wide ground both carry a PopupListRow that refers
 * back to the list, so a click on either reaches the same handler, which closes the list first and
 * sets the value after. Whether a list is showing is told by the reference in opened.
 */
#include "engine/ui/PopupList.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Font.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRoot.hpp"

KV_RECORD(PopupList, Component, items, itemsDynamic, font, dynamicFont, fontSize, rowHeight, backgroundSprite,
          highlightSprite, backgroundColor, textColor, highlightColor, value)
KV_RECORD(PopupListRow, Component, list, index)

constexpr int ABOVE_EVERYTHING = 100000;
constexpr int MARGIN = 8;   // around the rows, and between the list and what opened it

void PopupList::SetValue(std::string_view newValue, bool notify) {
    // Choosing the current value again ends here, without onChange. Otherwise the value is stored
    // first, so a callback that asks Value() gets the new one.
    if (value == newValue) return;
    value = newValue;
    if (notify && onChange) onChange();
}

static Ref<SceneObject> AddChild(const char* name, const Ref<Transform>& parent) {
    const auto made = SceneObject::Make(name, parent);
    made->layer = parent->object->layer;
    return made;
}

void PopupList::Open() {
    const auto own = GetComponent<Widget>();
    if (opened || items.empty() || !own || !UIRoot::current) return;
    opened = AddChild("OpenList", UICamera::current->transform);
    const auto panel = opened->AddComponent<Panel>();
    panel->sortingLayer = eSortingLayer::FG;
    panel->SetOrder(ABOVE_EVERYTHING);

    const Vec2 screen = UIRoot::current->ScreenSize();
    const auto ground = AddChild("Ground", opened->transform);
    ground->AddComponent<BoxCollider2D>()->size = screen;
    ground->AddComponent<PopupListRow>()->list = this;

    // Below what opened it, or above where the screen ends; over it when there is room on neither side.
    const Rect box = own->LocalBox();
    const int height = int(items.size()) * rowHeight + 2 * MARGIN;
    const Vec2 low = UICamera::UnitsAt(transform->ToWorld({box.Center().x, box.y, 0}));
    const Vec2 high = UICamera::UnitsAt(transform->ToWorld({box.Center().x, box.Top(), 0}));
    // Heights count from the middle of the screen; room is how far from it the list's centre may
    // lie. Three rows of 48 give height 160 and reach 88, so on a screen 640 high room is 232.
    // With the opener's lower edge at -200, below is -288 and does not fit, so the list goes above
    // if that does.
    const float reach = float(height / 2 + MARGIN), room = std::max(screen.y / 2 - reach, 0.0f);
    const float below = low.y - reach, above = high.y + reach;
    const auto back = AddChild("Back", opened->transform);
    back->transform->SetLocalPosition(
        {low.x, below < -room && above <= room ? above : std::max(below, -room), 0});
    const auto sprite = back->AddComponent<Sprite>();
    sprite->SetType(eSpriteType::Sliced);
    sprite->SetSprite(backgroundSprite);
    sprite->SetColor(backgroundColor);
    sprite->SetSize(int(box.width), height);
    for (int i = 0; i < int(items.size()); ++i) AddRow(i, *back, int(box.width) - 2 * MARGIN);
}

void PopupList::AddRow(int index, SceneObject& parent, int width) {
    const auto row = AddChild("Row", parent.transform);
    // Rows run downwards around the parent's centre: three rows of 48 give top 72 and row centres
    // at 48, 0 and -48.
    const float top = float(items.size()) * float(rowHeight) / 2;
    row->transform->SetLocalPosition({0, top - (float(index) + 0.5f) * float(rowHeight), 0});
    row->AddComponent<BoxCollider2D>()->size = {width, rowHeight};
    const auto choice = row->AddComponent<PopupListRow>();
    choice->list = this;
    choice->index = index;
    const std::string& text = items[size_t(index)];
    if (text == value) {
        // On a child, for its alpha is not for the text.
        const auto light = AddChild("Light", row->transform)->AddComponent<Sprite>();
        light->SetSprite(highlightSprite);
        light->SetColor(highlightColor);
        light->SetSize(width, rowHeight);
        light->SetDepth(1);
    }
    const auto label = AddChild("Text", row->transform)->AddComponent<Label>();
    // itemsDynamic may be shorter than items: entries past its end use the ordinary font.
    const bool isDynamic = size_t(index) < itemsDynamic.size() && itemsDynamic[size_t(index)];
    label->SetFont(isDynamic && dynamicFont ? dynamicFont : font);
    label->SetFontSize(fontSize);
    label->SetColor(textColor);
    label->SetSize(width - 2 * MARGIN, rowHeight);
    label->SetText(text);
    label->SetDepth(2);
}

void PopupList::Close() {
    if (opened) opened->Destroy();
    opened = nullptr;
}

void PopupListRow::OnClicked() {
    // List and index are copied first, because Close destroys the tree that this row belongs to.
    const auto owner = list;
    if (!owner) return;
    const int chosen = index;
    owner->Close();
    // The range check lets the ground, with index -1, close the list without choosing.
    if (chosen >= 0 && chosen < int(owner->items.size())) owner->SetValue(owner->items[size_t(chosen)]);
}
