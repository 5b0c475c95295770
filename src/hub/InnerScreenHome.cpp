#include "hub/InnerScreenHome.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(InnerScreenHome, UIInnerScreen, PlayButton_KivButton, ArenaBackground_KivButton, CrownContainer_Transform,
          TrainingContainer_Transform, TrophyContainer_Transform, CrownProgressLabel_Label, ArenaNameLabel_Label, LeagueLabel_Label,
          TrophyLabel_Label, ChestDescLabel_Label, ArenaIcon_Sprite, TrophyFill_Sprite, TrainingBar1_Sprite, TrainingBar2_Sprite,
          TrainingMatch1_Sprite, TrainingMatch2_Sprite, TrainingMatch3_Sprite, TrainingCheck1_Transform, TrainingCheck2_Transform,
          TrainingCheck3_Transform)

void InnerScreenHome::OnAwake() {
    instance = this;
    BindChildren(*object, *this);
    PlayButton_KivButton->clickCallback = [this] { OnPlayButtonClicked(); };
    ArenaBackground_KivButton->clickCallback = [this] { OnArenaClicked(); };
}

void InnerScreenHome::Init(bool initialInit) {
    UIInnerScreen::Init(initialInit);
    ScreenMain::ShowMainHudElements();
    RefreshCrownEnergy();
    SetInitialArenaComponent();
    initialized = true;
}

void InnerScreenHome::RefreshCrownEnergy() {
    const auto [current, total] = PlayerManager::GetCrownProgress();
    CrownProgressLabel_Label->SetNumber2(current, total);
}

void InnerScreenHome::Tick(float dt) {
    UIInnerScreen::Tick(dt);
    SetActiveTo(CrownContainer_Transform, PlayerManager::CrownEnergy() >= 1 && !PlayerManager::InTrainingArena());
}

void InnerScreenHome::OnPlayButtonClicked() {
    if (Morvane::instance->inPopupCrazyLand || KivUI::IsShowingPopup()) return;
    KivAudio::PlaySound(eSoundFXType::UI_PlayButtonFanfare);
    ScreenMain::ComingSoonPopup();
}

void InnerScreenHome::OnArenaClicked() {
    if (PlayerManager::InTrainingArena())
        ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("arena_unlocks_after_training"), ArenaIcon_Sprite->transform->Position());
    else if (ScreenMain::instance->NOT_IN_TRANSITION()) ScreenMain::ComingSoonPopup();
}

void InnerScreenHome::OnLanguageChanged() { SetInitialArenaComponent(); }

void InnerScreenHome::SetInitialArenaComponent() {
    const bool training = PlayerManager::InTrainingArena();
    SetActiveTo(TrainingContainer_Transform, training);
    SetActiveTo(TrophyContainer_Transform, !training);
    if (training) {
        const int won = PlayerManager::playerData->trainingBattlesWon;
        const auto mark = [won](int match, const Ref<Sprite>& marker, const Ref<Transform>& check, const Ref<Sprite>& bar) {
            marker->SetSprite(won >= match ? "Icon_TrainingFull" : "Icon_TrainingEmpty");
            SetActiveTo(check, won >= match);
            if (bar) bar->SetFillAmount(won >= match ? 1 : 0);
        };
        mark(1, TrainingMatch1_Sprite, TrainingCheck1_Transform, TrainingBar1_Sprite);
        mark(2, TrainingMatch2_Sprite, TrainingCheck2_Transform, TrainingBar2_Sprite);
        mark(3, TrainingMatch3_Sprite, TrainingCheck3_Transform, {});
    }
}
