#include "ui/widgets/TabRow.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(TabRow, Component, tabs, sections, sectionWidth, tabSprite, selectedSprite, lockedSprite)

constexpr int RAISED = 28;   // units that the selected tab stands above the others
constexpr Color LOCKED_COLOR{0.55f, 0.55f, 0.55f, 1};

void TabRow::OnCreated() {
    for (size_t i = 0; i < tabs.size(); ++i) {
        tabSprites.push_back(tabs[i]->GetComponent<Sprite>());
        tabHeights.push_back(tabSprites[i]->Height());
        tabPlaces.push_back(tabs[i]->transform->LocalPosition().y);
        tabs[i]->clickCallback = [this, index = int(i)] {
            IsLocked(index) ? SafeInvoke(onLockedClick, index) : Select(index);
        };
    }
    for (const auto& section : sections) SetActiveTo(section, false);
    RefreshTabs();
}

// What stands on a locked tab is dark, but for the lock.
static void ShowLock(const Transform& tab, bool isLocked) {
    for (const char* name : {"Icon", "Label"})
        if (const auto child = tab.Find(name))
            child->object->GetComponent<Widget>()->SetColor(isLocked ? LOCKED_COLOR : Color::WHITE);
    if (const auto lock = tab.Find("Lock")) SetActiveTo(lock, isLocked);
}

void TabRow::RefreshTabs() {
    for (size_t i = 0; i < tabs.size(); ++i) {
        const bool isSelected = int(i) == selected;
        // Everything on it moves up, and its foot stays where it was.
        const int raised = isSelected ? RAISED : 0, height = tabHeights[i] + raised;
        SetLocalY(tabs[i]->transform, tabPlaces[i] + float(raised));
        tabSprites[i]->SetSize(tabSprites[i]->Width(), height);
        tabSprites[i]->SetPivot({0.5f, float(raised) / float(height)});
        const bool isLocked = IsLocked(int(i));
        tabSprites[i]->SetSprite(isSelected ? selectedSprite : isLocked ? lockedSprite : tabSprite);
        ShowLock(*tabs[i]->transform, isLocked);
    }
}

void TabRow::Select(int index, bool instant) {
    if (!InBounds(sections, index) || (index == selected && !isReopened)) return;
    isReopened = false;
    const int before = std::exchange(selected, index);
    RefreshTabs();
    RoutineHost::StopCRs(slides);
    const float side = index > before ? sectionWidth : -sectionWidth;
    for (size_t i = 0; i < sections.size(); ++i) {   // a section may still be on its way from the last change
        const bool moves =
            !instant && before >= 0 && before != index && (int(i) == index || int(i) == before);
        SetActiveTo(sections[i], int(i) == index || moves);
        if (moves)
            slides.push_back(int(i) == index ? RoutineHost::StartCR(SlideCR(sections[i], side, 0))
                                             : RoutineHost::StartCR(SlideCR(sections[i], 0, -side)));
        else
            SetLocalX(sections[i], 0);
    }
    SafeInvoke(onSelected, index);
}

Routine TabRow::SlideCR(Ref<Transform> section, float from, float to) {
    const KivUISettings& settings = *KivUI::CurrentSettings();
    const Curve& curve = to == 0 ? settings.curves.transIn : settings.curves.fastToSlow;
    for (float since = 0; section && since < settings.windowTransSpeed; since += RoutineHost::dt) {
        SetLocalX(section, LerpUnclamped(from, to, curve.At(since / settings.windowTransSpeed)));
        co_yield NextFrame{};
    }
    if (!section) co_return;
    SetLocalX(section, to);
    if (to != 0) SetActiveTo(section, false);
}
