/*
 * Lists collected rewards in a window that is sized to fit them. SetContent sorts them, works out
 * the grid and spawns hidden icons; the transition then reveals them. A tap on a card explains it
 * or closes the window, and closing calls back the owner of the content.
 */
#include "screens/rewards/PopupCollectedRecap.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/RewardOrder.hpp"
#include "screens/rewards/ScreenChestUnlock.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "ui/Flash.hpp"

KV_RECORD(CollectedRecapContent, void, title, rewards)
KV_RECORD(PopupCollectedRecap, PopupWindow, TitleLabel_Label, DescriptionLabel_Label, Rewards_Transform,
          Title_Transform, Backing_Sprite, Well_Sprite)

constexpr int MOST_COLUMNS = 6, LEAST_COLUMNS = 3, MOST_ROWS = 3;   // of the full size; more become smaller
constexpr Vec2 CELL{160, 136};
constexpr int MARGIN = 24, FOOT = 40, ICON_DEPTH = 1000, ONE_BY_ONE = 8;
constexpr float HURRY_SECONDS = 0.7f;   // after the last card appeared

void PopupCollectedRecap::SetContent(const UIContent& c) {
    currentContent = c.As<CollectedRecapContent>();
    if (!currentContent) return;
    auto& rewards = currentContent->rewards;
    // Sorts the content's own list in place; rewards of equal standing keep their order.
    std::ranges::stable_sort(rewards, [](auto& a, auto& b) { return IsListedBefore(*a, *b); });
    TitleLabel_Label->SetText(currentContent->title);

    // The window is as large as its rows, and those are as even as can be.
    const int count = std::max(int(rewards.size()), 1);
    // Widens the grid until its height, shrunk along with the width, fits three full rows. 18
    // rewards fit 6 across; 20 would need 4 rows, so they get 7 across, 3 rows and a scale of 6/7.
    // Counting at least 1 keeps the divisions below valid for an empty list.
    int across = MOST_COLUMNS;
    const auto inEach = [count](int lines) { return (count + lines - 1) / lines; };
    while (inEach(across) * MOST_COLUMNS > MOST_ROWS * across) ++across;
    const float scale = float(MOST_COLUMNS) / float(across);
    // Columns are worked out again from the rows to even them: 8 rewards make 4 and 4, not 6 and
    // 2.
    const int rows = inEach(across), columns = inEach(rows);
    // At least three columns wide, so that a single reward gets 480 x 136, a well of 504 x 160 and
    // a backing of 552 x 280.
    const Vec2 room = CELL * scale * Vec2(std::max(columns, LEAST_COLUMNS), rows);
    Well_Sprite->SetSize(int(room.x) + MARGIN, int(room.y) + MARGIN);
    Backing_Sprite->SetSize(int(room.x) + 3 * MARGIN, int(room.y) + 4 * MARGIN + 8 + FOOT);
    SetLocalY(Backing_Sprite->transform, 8 - FOOT / 2);
    SetLocalY(Title_Transform, room.y / 2 + 2.5f * MARGIN);
    SetLocalY(DescriptionLabel_Label->transform, -room.y / 2 - MARGIN - FOOT / 2);
    SetScale(Rewards_Transform, scale);
    for (int i = 0; i < int(rewards.size()); ++i) {
        // The last row may be shorter and is centred by its own number of cards.
        const int row = i / columns, inRow = std::min(columns, count - row * columns);
        const auto icon = CmpRewardIcon::Spawn(Rewards_Transform, ICON_DEPTH);
        icon->SetContent(
            rewards[size_t(i)],
            {.onClick = [this, icon] { CardTapped(*icon); }, .useLabel = true, .showNewFlag = true});
        // Four in a row stand at -240, -80, 80 and 240. The height is divided by the scale,
        // because the parent applies that again.
        icon->transform->SetLocalPosition({(float(i % columns) - float(inRow - 1) / 2) * CELL.x,
                                           room.y / 2 / scale - (float(row) + 0.38f) * CELL.y, 0});
        // Hidden until ShowCR has its turn.
        icon->Hide();
        cmps.push_back(icon);
    }
}

Routine PopupCollectedRecap::TransInCR() {
    const bool isFollowed = ScreenChestUnlock::instance && ScreenChestUnlock::instance->chestsLeft >= 1;
    DescriptionLabel_Label->SetText(
        KivLoc::GetTextPT(isFollowed ? "ui_chests_tap_for_next_chest" : "ui_tap_to_continue"));
    co_yield PopupWindow::TransInCR();
    co_yield ShowCR();
    if (InnerScreenEvents::instance) InnerScreenEvents::instance->InSomeTransition(false);
}

// The first eight cards appear 25 ms apart, the rest together after them. The last card leaves out
// the loop sound, since the shimmer follows.
Routine PopupCollectedRecap::ShowCR() {
    for (size_t i = 0; i < cmps.size(); ++i) {
        cmps[i]->Show();
        if (i >= ONE_BY_ONE) continue;
        FlashAll(cmps[i]->transform);
        KivCR::Pop(cmps[i]->transform, 0.2f, 0.3f);
        if (i + 1 < cmps.size()) KivAudio::PlaySound(eSoundFXType::CardCollectLoop);
        co_yield Seconds{0.025f};
    }
    hurriesUntil = Clock::time + HURRY_SECONDS;
    if (!cmps.empty()) KivAudio::PlaySound(eSoundFXType::FinalShimmer);
}

// Who has tapped quickly through the chest means to go on, and not to read about a card.
void PopupCollectedRecap::CardTapped(CmpRewardIcon& icon) {
    // Within that time the info popup isn't even tried. Later, a card with nothing to tell closes
    // the window, too.
    if (Clock::time < hurriesUntil || !icon.ShowInfoPopup()) Close();
}

void PopupCollectedRecap::Cleanup() { KivCmp::CleanupKivCmpList(cmps); }

void PopupCollectedRecap::OnClosed() {
    // The content is taken out before the call, so a repeated OnClosed finds none and the callback
    // runs once.
    if (const auto closed = std::exchange(currentContent, nullptr)) SafeInvoke(closed->onClosed);
}
