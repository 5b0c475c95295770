#pragma once
#include "definitions/DailyBonusDef.hpp"
#include "ui/popups/PopupWindow.hpp"

class BundlePicture;
class CmpDailyReward;
class CmpParticleEffect;
class Label;
class Sprite;
struct RewardData;

struct DailyBonusContent {
    int DBIId = 0;
    int toCollectRewardIndex = 0;
    std::vector<Ptr<RewardInst>> rewards;   // one a day
    std::vector<DailyContent> dayContent;
};

// The days of a daily bonus. Every way out of it collects today's reward; when that fails it may be left, too.
class PopupDailyBonus : public PopupWindow {
public:
    static inline RoutineHandle handOver;   // of the last reward; with a chest it outlasts the popup

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    bool CanCloseWithEscape() override { return hasFailed && PopupWindow::CanCloseWithEscape(); }
    void Tick(float dt) override;
    Routine TransInCR() override;
    void Cleanup() override;

private:
    void OnDimClicked() override { hasFailed ? Close() : CollectClicked(); }
    void ShowDay();
    void SpawnTiles();
    void CollectClicked();
    static Routine HandOverCR(Ref<PopupDailyBonus> popup, Ptr<RewardData> reward);

    Ref<Label> TitleLabel_Label, TitleLargeLabel_Label, DescriptionLabel_Label, CollectNumberLabel_Label;
    Ref<BundlePicture> BgImage_BundlePicture, HeroImage_BundlePicture;
    Ref<KivButton> CollectButton_KivButton;
    Ref<Transform> RewardGrid_Transform, SpinnerContainer_Transform, Stars_Transform;
    std::vector<Ref<CmpParticleEffect>> sparkles;
    Ref<Sprite> Shelf_Sprite;
    std::vector<Ref<CmpDailyReward>> tiles;
    DailyBonusContent bonus;
    bool hasFailed = false;
};
