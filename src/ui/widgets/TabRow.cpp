/*
 * Switches between sections by tabs: the chosen tab rises while its section slides in and the last
 * one slides out. Select drives it all, and puts the handles of the routines it starts in moves.
 * IsSwitching reads that list to hold off taps, and the next Select stops whatever still runs. The
 * sizes and places of the tabs at rest are taken once in OnCreated, and every raise is worked out
 * from them.
 */
#include "ui/widgets/TabRow.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(TabRow, Component, tabs, sections, sectionWidth, tabSprite, selectedSprite, lockedSprite)

constexpr float RAISED = 28;   // units that the selected tab stands above the others
constexpr float RAISE_SECONDS = 0.1f, SLIDE_SECONDS = 0.2f;
constexpr Color LOCKED_COLOR{0.55f, 0.55f, 0.55f, 1};

void TabRow::OnCreated() {
    for (size_t i = 0; i < tabs.size(); ++i) {
        tabSprites.push_back(tabs[i]->GetComponent<Sprite>());
        // Taken before any tab is raised. Reading them later would add one raise to another.
        tabHeights.push_back(tabSprites[i]->Height());
        tabPlaces.push_back(tabs[i]->transform->LocalPosition().y);
        tabs[i]->clickCallback = [this, index = int(i)] {
            if (IsSwitching()) return;
            // The lock is only asked here, so code that calls Select directly can open a locked
            // tab.
            IsLocked(index) ? SafeInvoke(onLockedClick, index) : Select(index);
        };
    }
    // No section shows until the first Select.
    for (const auto& section : sections) SetActiveTo(section, false);
    RefreshTabs();
}

// What stands on a locked tab is dark, but for the lock.
static void ShowLock(const Transform& tab, bool isLocked) {
    // White undoes the dark colour, so the same call serves for locking and unlocking. Children
    // that a tab lacks are skipped.
    for (const char* name : {"Icon", "Label"})
        if (const auto child = tab.Find(name))
            child->object->GetComponent<Widget>()->SetColor(isLocked ? LOCKED_COLOR : Color::WHITE);
    if (const auto lock = tab.Find("Lock")) SetActiveTo(lock, isLocked);
}

void TabRow::RefreshTabs() {
    for (size_t i = 0; i < tabs.size(); ++i) {
        const bool isSelected = int(i) == selected;
        const bool isLocked = IsLocked(int(i));
        // Being selected wins over being locked for the sprite, though ShowLock still darkens the
        // tab and shows its lock.
        tabSprites[i]->SetSprite(isSelected ? selectedSprite : isLocked ? lockedSprite : tabSprite);
        const TabGradient& tint =
            isSelected ? GameDefinition().storeSelectedTab : GameDefinition().StoreNonSelectedTab;
        tabSprites[i]->SetGradient(tint.top, tint.bottom);
        ShowLock(*tabs[i]->transform, isLocked);
    }
}

bool TabRow::IsSwitching() const {
    // Handles stay in the list after their routines have ended, so each is asked whether it is
    // still running.
    return std::ranges::any_of(moves, [](const RoutineHandle& move) { return bool(move); });
}

// Everything on it moves up, and its foot stays where it was.
void TabRow::Raise(size_t tab, float units) {
    // A tab of height 100 raised by 28 becomes 128 high and sits 28 higher. Its pivot goes to
    // 28/128, about 0.22, which is 28 above the lower edge, so that edge does not move. At rest
    // the pivot is 0.
    const int raised = RoundToInt(units), height = tabHeights[tab] + raised;
    SetLocalY(tabs[tab]->transform, tabPlaces[tab] + float(raised));
    tabSprites[tab]->SetSize(tabSprites[tab]->Width(), height);
    tabSprites[tab]->SetPivot({0.5f, float(raised) / float(height)});
}

void TabRow::MoveTabs(bool instant) {
    const KivUICurves& curves = KivUI::CurrentSettings()->curves;
    for (size_t i = 0; i < tabs.size(); ++i) {
        const bool isSelected = int(i) == selected;
        // Starts from where the tab is now, so one that was stopped halfway goes on from there
        // without a jump.
        const float from = tabs[i]->transform->LocalPosition().y - tabPlaces[i], to = isSelected ? RAISED : 0;
        const auto raise = [self = Ref(this), i](float units) {
            if (self) self->Raise(i, units);
        };
        if (instant)
            raise(to);
        else
            moves.push_back(RoutineHost::StartCR(KivCR::FloatCounter(
                raise, from, to, RAISE_SECONDS, isSelected ? curves.transIn : curves.transOut)));
    }
}

void TabRow::Select(int index, bool instant) {
    // After the row has been disabled, the same index is let through once, so that onSelected runs
    // again for it. An index without a section is ignored.
    if (!InBounds(sections, index) || (index == selected && !isReopened)) return;
    isReopened = false;
    if (!instant) KivAudio::PlaySound(eSoundFXType::UI_Click);
    const int before = std::exchange(selected, index);
    RefreshTabs();
    RoutineHost::StopCRs(moves);
    // The first selection has no earlier tab to move away from, so it is shown without movement.
    MoveTabs(instant || before < 0);
    const float width = sectionWidth > 0 ? sectionWidth : KivUI::cachedSize.x;
    // From tab 0 to tab 2 the side is +width: the new section goes from +width to 0 and the old
    // one from 0 to -width. Going back, both signs turn round.
    const float side = index > before ? width : -width;
    for (size_t i = 0; i < sections.size(); ++i) {   // a section may still be on its way from the last change
        const bool slides =
            !instant && before >= 0 && before != index && (int(i) == index || int(i) == before);
        // The old section stays active while it slides out, and SlideCR hides it at the end. All
        // others but the new one are hidden here.
        SetActiveTo(sections[i], int(i) == index || slides);
        if (slides)
            moves.push_back(int(i) == index ? RoutineHost::StartCR(SlideCR(sections[i], side, 0))
                                            : RoutineHost::StartCR(SlideCR(sections[i], 0, -side)));
        else
            SetLocalX(sections[i], 0);
    }
    // Comes last, so the callback finds Selected() already changed and the new section active.
    SafeInvoke(onSelected, index);
}

// The section is taken by value, so the routine holds its own Ref across frames. It is tested
// again after each wait, since the section may have been destroyed meanwhile.
Routine TabRow::SlideCR(Ref<Transform> section, float from, float to) {
    const Curve curve = KivUI::CurrentSettings()->curves.transOut;
    for (float since = 0; section && since < SLIDE_SECONDS; since += RoutineHost::dt) {
        SetLocalX(section, LerpUnclamped(from, to, curve.At(since / SLIDE_SECONDS)));
        co_yield NextFrame{};
    }
    if (!section) co_return;
    // The loop ends without reaching the end of the curve exactly, so the final place is set here.
    SetLocalX(section, to);
    // Only a section that leaves has a target other than 0.
    if (to != 0) SetActiveTo(section, false);
}
