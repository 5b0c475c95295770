/*
 * Shows a row of daily rewards with the texts and pictures for the current day, and collects the
 * reward that is due. SetContent copies the content, picks the texts and spawns the tiles hidden;
 * TransInCR then reveals lines and tiles in turn and brings the button last. Button, back key and
 * dim lead to CollectClicked, which asks the server and starts HandOverCR with the reward. That
 * routine gives it out and closes the popup, while a failed request sets hasFailed, which lets the
 * player leave without collecting.
 */
#include "screens/home/PopupDailyBonus.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "screens/home/CmpDailyReward.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/HandOver.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/widgets/BundlePicture.hpp"

KV_RECORD(DailyBonusContent, void, DBIId, toCollectRewardIndex, rewards, dayContent)
KV_RECORD(PopupDailyBonus, PopupWindow, TitleLabel_Label, TitleLargeLabel_Label, DescriptionLabel_Label,
          BgImage_BundlePicture, HeroImage_BundlePicture, CollectButton_KivButton, RewardGrid_Transform,
          SpinnerContainer_Transform, CollectNumberLabel_Label, Stars_Transform, Shelf_Sprite)

constexpr float ITEM_SHOW_WAIT = 0.3f, LOOK_SECONDS = 0.6f;
constexpr float TILE_GAP = 16, ROW_WIDTH = 1200;
constexpr int SHELF_MARGIN = 24;
constexpr Vec3 HOST_ON_SHELF{-390, 140, 0}, HOST_ON_LAWN{-396, 10, 0};
constexpr int HIGHER_TICKS = 7;   // sounds that follow the first

void PopupDailyBonus::OnCreated() {
    CollectButton_KivButton->clickCallback = [this] { CollectClicked(); };
    for (const Ref<Transform> star : Stars_Transform->Children())
        star->GetComponent<KivButton>()->clickCallback = [star] { Rewards::ClickedStar(star, true, false); };
}

void PopupDailyBonus::SetContent(const UIContent& content) {
    const auto given = content.As<DailyBonusContent>();
    // A copy, so the popup does not depend on the content object later. Missing content gives
    // index 0 and empty lists.
    bonus = given ? *given : DailyBonusContent{};
    hasFailed = false;
    // The index counts from 0 and the label from 1: index 4 shows 5.
    CollectNumberLabel_Label->SetNumber(bonus.toCollectRewardIndex + 1);
    ShowDay();
    SpawnTiles();
}

void PopupDailyBonus::ShowDay() {
    if (bonus.dayContent.empty()) return;
    // Takes the first entry whose limit lies above the index. The search ends before the last
    // entry and returns that one when nothing matches, so it also serves all later days: with
    // limits 7 and 14, index 3 takes the first, index 7 the second, and so does index 20. An empty
    // list would break the "- 1", hence the check above.
    const DailyContent& day =
        *std::find_if(bonus.dayContent.begin(), bonus.dayContent.end() - 1,
                      [this](auto& entry) { return entry.maxDayToShowThis > bonus.toCollectRewardIndex; });
    TitleLabel_Label->SetText(KivLoc::GetText(day.titleToken));
    TitleLargeLabel_Label->SetText(KivLoc::GetText(day.subTitleToken));
    DescriptionLabel_Label->SetText(KivLoc::GetText(day.descStartToken) + " [FFD95A]" + day.descNumber +
                                    "[-] " + KivLoc::GetText(day.descEndToken));
    BgImage_BundlePicture->Show(eAssetBundleType::dailyrewards, day.heroBGImage);
    HeroImage_BundlePicture->Show(eAssetBundleType::dailyrewards, day.heroImage);
}

// In one row, which shrinks when the days are many.
void PopupDailyBonus::SpawnTiles() {
    // Starts one gap below zero because each tile adds a gap, though n tiles have only n - 1
    // between them: three tiles of 200 give -16 + 3 * 216 = 632.
    float width = -TILE_GAP;
    for (const auto& reward : bonus.rewards) {
        const auto tile = CmpDailyReward::Spawn(RewardGrid_Transform);
        // The size before the push is this tile's day, so the list has to be empty when the
        // spawning starts.
        tile->SetContent(reward, int(tiles.size()), bonus.toCollectRewardIndex);
        width += tile->Width() + TILE_GAP;
        tiles.push_back(tile);
    }
    // The divisor is at least ROW_WIDTH, so the row can shrink but not grow: a width of 1500 gives
    // 0.8, one of 900 gives 1.
    RewardGrid_Transform->SetLocalScale(Vec3(ROW_WIDTH / std::max(width, ROW_WIDTH)));
    Shelf_Sprite->SetSize(int(std::min(width, ROW_WIDTH)) + 2 * SHELF_MARGIN, Shelf_Sprite->Height());
    float left = -width / 2;
    // A row wider than 780 begins left of -390 and would run into the host, so he is put higher.
    // With a width of 800, left is -400 and he stands on the shelf.
    HeroImage_BundlePicture->transform->SetLocalPosition(left < HOST_ON_SHELF.x ? HOST_ON_SHELF
                                                                                : HOST_ON_LAWN);
    for (const auto& tile : tiles) {
        tile->transform->SetLocalPosition({left + tile->Width() / 2, 0, 0});
        left += tile->Width() + TILE_GAP;
        tile->Hide();
    }
}

Routine PopupDailyBonus::TransInCR() {
    SetActiveTo(CollectButton_KivButton, false);
    KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical);
    co_yield PopupWindow::TransInCR();
    // The sparkles take the stars' positions once, here, so they are attached after the base
    // transition has ended.
    for (const Ref<Transform> star : Stars_Transform->Children())
        sparkles.push_back(Rewards::AttachStarSparkle<PopupDailyBonus>(star, Vec2(star->Position())));
    for (const auto& line : std::array{TitleLabel_Label, TitleLargeLabel_Label, DescriptionLabel_Label}) {
        GAME::FlashAndPop(line);
        co_yield Seconds{ITEM_SHOW_WAIT};
    }
    const int days = int(tiles.size());
    for (int day = 0; day < days; ++day) {
        tiles[size_t(day)]->Show();
        GAME::FlashAndPop(tiles[size_t(day)]->BG_Sprite);
        // Days before today climb through the tick sounds, the others sound locked. The step stays
        // between 0 and 6 for any number of days, since day is less than days: with 14 days, day
        // 13 gives 7 * 13 / 14 = 6. The tick sounds must therefore be neighbours in the enum.
        KivAudio::PlaySound(day < bonus.toCollectRewardIndex
                                ? eSoundFXType(int(eSoundFXType::CardTick_1) + HIGHER_TICKS * day / days)
                                : eSoundFXType::UIUnitLocked);
        co_yield Seconds{ITEM_SHOW_WAIT};
    }
    SetActiveTo(CollectButton_KivButton, true);
    co_yield KivCR::Scale(CollectButton_KivButton->transform, Vec3(0), Vec3(1), ITEM_SHOW_WAIT,
                          KivUI::curves().hugeOverShoot);
}

void PopupDailyBonus::Tick(float dt) {
    // Until a request has failed the back key collects; CanCloseWithEscape refuses a plain closing
    // for just as long.
    if (!hasFailed && hasFocus && IsBackPressed()) CollectClicked();
    PopupWindow::Tick(dt);
}

void PopupDailyBonus::CollectClicked() {
    AskOnce(
        std::bind_front(PlayerDataMediator::CollectDailyBonusInitiativeReward, bonus.DBIId),
        [this](const Ptr<RewardData>& reward) {
            SetWaiting(true);   // until the player has seen it
            handOver = GAME::RunCR(HandOverCR(this, reward));
        },
        [this] {
            hasFailed = true;
            App::TellThatItFailed(this);
        });
}

// Static, with its own reference to the popup, because it can run on after the popup has gone. The
// tiles are reached through the popup and are therefore used only before the first wait.
Routine PopupDailyBonus::HandOverCR(Ref<PopupDailyBonus> popup, Ptr<RewardData> reward) {
    const auto& tiles = popup->tiles;
    const auto today = size_t(popup->bonus.toCollectRewardIndex);
    Ref<Transform> from;
    if (today < tiles.size()) {   // the server's rules may be newer, and have more days
        from = tiles[today]->BG_Sprite->transform;
        tiles[today]->TickOff();
    }
    SetActiveTo(popup->SpinnerContainer_Transform, false);
    if (!reward->chestRewards.empty()) co_yield Seconds{LOOK_SECONDS};
    if (!popup) co_return;
    co_yield HandOverRewards(reward, {.from = from});
    while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
    // By now the last pip has left the list, so the player sees the final state for a moment.
    co_yield Seconds{LOOK_SECONDS};
    // It may have been closed or destroyed during the waits.
    if (popup && popup->IsOpen()) popup->Close();
}

// The hand-over is not stopped here, as it may still be running for a chest.
void PopupDailyBonus::Cleanup() {
    KivCmp::CleanupKivCmpList(tiles);
    KivCmp::CleanupKivCmpList(sparkles);
}
