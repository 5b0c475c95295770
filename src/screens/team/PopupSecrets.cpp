/*
 * Shows the secrets as a scrolling list with a progress bar and an egg that can be tapped.
 * KSecrets holds the state of each secret; the popup only paints it and sends changes there.
 * SetContent builds the list once and then fills it, and Tick compares each row with the state it
 * was last painted in and repaints those that differ. Collecting therefore needs no repaint of its
 * own: it changes the state, and the next Tick picks that up.
 */
#include "screens/team/PopupSecrets.hpp"
#include "account/Ask.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/SecretDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/Rewards.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivHotGrid.hpp"
#include "ui/KivUITools.hpp"
#include "ui/UIBase.hpp"
#include "ui/UIContent.hpp"
#include "ui/effects/UILiveEffect.hpp"
#include "ui/popups/PopupWindow.hpp"

class UISecretItemRefs : public BaseRefs, public ISvItem {
public:
    Ref<KivButton> Button;
    Ref<Label> Number, Title, Desc, RewardValue;
    Ref<UILiveEffect> CollectFX;
    Ref<Sprite> CheckIcon, BG, RewardIcon;

    // The state this row was last painted in. PopupSecrets::Tick repaints the row when KSecrets
    // reports another one.
    eSecretState PreviousState = eSecretState::NotSeen;

    Ref<Transform> SvTrans() const override { return transform; }
    void SvReset() override {}
};
KV_RECORD(UISecretItemRefs, BaseRefs, Button, Number, Title, Desc, RewardValue, CollectFX, CheckIcon, BG,
          RewardIcon)
KV_RECORD(PopupSecrets, PopupWindow, ProgressValue_Label, ProgressFill_Sprite, EggIcon_Sprite,
          EggButton_KivButton, Items_Panel, Items_ScrollView, ItemsGrid_KivHotGrid)

constexpr Color COLLECTED_COLOR{0.5f, 0.5f, 0.5f, 1};

// It counts as collected while the server answers, so a second tap does nothing.
void PopupSecrets::ClickedSecret(eSecretType type, const Ref<Transform>& row) {
    if (KSecrets::GetState(type) != eSecretState::SeenNotCollected) return;
    KSecrets::SetState(type, eSecretState::SeenAndCollected);
    const auto request = Ptr<CollectSecretRequest>::Make();
    request->secret = type;
    // The answer may come after the popup has closed, so the reward flies only from a row that is
    // still there and active.
    const auto pay = [row](const CollectSecretResponse& answer) {
        if (row && row->object->IsActiveInHierarchy())
            Rewards::SpawnVisualRewards(
                RewardInst{.rewardType = eRewardType::HardCurrency, .amount = answer.shardAmount}, row);
    };
    // The failure callback undoes the early change of state, which makes the row ready again so
    // that the player can retry.
    Ask<CollectSecretResponse>(
        "player/collectSecret", request, pay,
        [type] {
            KSecrets::SetState(type, eSecretState::SeenNotCollected);
            App::TellThatItFailed(Instance);
        },
        [type](auto&) { KSecrets::SetState(type, eSecretState::SeenAndCollected); });
}

void PopupSecrets::ShakeEgg() {
    GAME::RunCR(KivCR::ShakeIt(EggIcon_Sprite->transform, 4, 0.15f));
    KivAudio::PlaySound(eSoundFXType::SecretEggKnock);
}

void PopupSecrets::CrackEgg() {
    EggIcon_Sprite->SetSprite("Icon_Egg_Cracked");
    // No further taps reach the egg once it's cracked.
    EggButton_KivButton->EnableButton(false);
    KivUITools::FlashAndPop(EggIcon_Sprite->transform);
    KivAudio::PlaySound(eSoundFXType::SecretEggCrack);
}

void PopupSecrets::SetContent(const UIContent&) {
    Instance = this;
    // Rows and grid are set up at the first showing only. Later ones reuse them and just fill them
    // again, so the list of secrets is also read only once.
    if (!ItemsGrid_KivHotGrid->IsInitialized()) InitList();
    PopulateProgress();
    ItemsGrid_KivHotGrid->Populate();
}

void PopupSecrets::InitList() {
    SecretDataList = KSecrets::EnabledDefs();
    // Stable, so secrets with an equal SortOrder keep the order in which KSecrets lists them.
    std::ranges::stable_sort(SecretDataList, {}, [](const auto& secret) { return secret->SortOrder; });
    SecretRefs = object->GetComponentsInChildren<UISecretItemRefs>(true);
    const auto populate = [this](ISvItem& row) { PopulateSecretItem(static_cast<UISecretItemRefs&>(row)); };
    // Further rows are copies of the first, so the popup's layout must contain at least one. Each
    // copy also goes into SecretRefs, because Tick looks for changed states only there.
    const auto addRow = [this] {
        SecretRefs.push_back(
            SecretRefs[0]->object->Copy(ItemsGrid_KivHotGrid->transform)->GetComponent<UISecretItemRefs>());
        return SecretRefs.back().Get();
    };
    ItemsGrid_KivHotGrid->Initialize({SecretRefs[0].Get()}, int(SecretDataList.size()), Items_ScrollView,
                                     Items_Panel, populate, nullptr, addRow);
    // The tap is only reported to KSecrets. Shaking and cracking are separate public methods, not
    // called from this callback.
    EggButton_KivButton->clickCallback = [] { KSecrets::Tick(eSecretType::CrackEgg); };
}

void PopupSecrets::PopulateProgress() {
    const auto progress = KSecrets::GetProgress();
    ProgressFill_Sprite->SetFillAmount(progress.Share());
    ProgressFill_Sprite->SetSprite(progress.Share() >= 1 ? "FillBarOverdriveYellow" : "FillBarSeasonGreen");
    ProgressValue_Label->SetNumber2(progress.found, progress.total);
}

void PopupSecrets::PopulateSecretItem(UISecretItemRefs& row) {
    // SvIndex is the row's place in the sorted list, so it must be from 0 to one below the list's
    // size here.
    const SecretDef& secret = *SecretDataList[size_t(row.SvIndex)];
    // Remembering the state while painting is what stops Tick from painting the row again in the
    // next frame.
    const eSecretState state = row.PreviousState = KSecrets::GetState(secret.Type);
    const bool isHidden = state == eSecretState::NotSeen, isReady = state == eSecretState::SeenNotCollected,
               isCollected = state == eSecretState::SeenAndCollected;
    row.Number->SetText(std::to_string(row.SvIndex + 1) + ".");
    // A hidden secret shows question marks and a hint. Once seen, it shows its name and either the
    // call to collect or the note that it's completed.
    row.Title->SetText(isHidden ? "???" : secret.GetName());
    row.Desc->SetText(isHidden ? TextWith("secret_hint", "{HINT}", secret.GetHint())
                               : KivLoc::GetText(isReady ? "ui_secrets_collect" : "ui_common_completed"));
    row.BG->SetSprite(isReady ? "ListRow_Green" : "ListRow");
    row.BG->SetColor(isCollected ? COLLECTED_COLOR : Color::WHITE);
    row.RewardValue->SetText(PlusMinusString(secret.ShardReward));
    SetActiveTo(row.RewardIcon, isReady);
    SetActiveTo(row.CheckIcon, isCollected);
    SetEnabledTo(row.CollectFX, isReady);
    row.Button->isEnabled = isReady;   // its collider stays, for scrolling
    // The secret's type is captured by value, so the click doesn't depend on the row's index at
    // that time.
    row.Button->Subscribe([type = secret.Type, from = row.transform] { ClickedSecret(type, from); },
                          int(eSoundFXType::UI_Click_Positive));
}

void PopupSecrets::Tick(float dt) {
    PopupWindow::Tick(dt);
    ItemsGrid_KivHotGrid->Tick();
    for (const auto& row : SecretRefs) {
        // A row with a negative index holds no secret. It must be skipped before the cast, which
        // would turn -1 into a huge index.
        if (row->SvIndex < 0 ||
            KSecrets::GetState(SecretDataList[size_t(row->SvIndex)]->Type) == row->PreviousState)
            continue;
        PopulateProgress();
        PopulateSecretItem(*row);
        // Runs once per change, as PopulateSecretItem has just stored the new state.
        KivUITools::FlashAndPop(row->BG->transform);
    }
}

Routine PopupSecrets::TransInCR() {
    // Opening the popup counts towards a secret itself, so the progress is drawn again after this
    // tick. The row follows through Tick if its state has changed.
    KSecrets::Tick(eSecretType::FindSecrets);
    PopulateProgress();
    co_yield PopupWindow::TransInCR();
}
