#include "screens/team/ScreenLevelUp.hpp"
#include "app/Morvane.hpp"
#include "battle/CamBoundsFocus.hpp"
#include "battle/KSpawner.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "definitions/SpawnTypes.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/InputManager.hpp"
#include "screens/cards/CardPicture.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/rewards/SceneProp.hpp"
#include "screens/team/CardValues.hpp"
#include "screens/team/PopupLevelUp.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/OverlayElement.hpp"
#include "ui/UIBase.hpp"
#include "ui/UIContent.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/UILiveEffect.hpp"

constexpr float SLIDE_SECONDS = 0.3f, COUNT_UP_SECONDS = 1, COUNT_DOWN_SECONDS = 0.5f,
                HURRIED_SECONDS = 0.01f;
constexpr float FILL_SECONDS = 0.5f, HURRIED_PIP_SECONDS = 0.5f;
constexpr float ROW_PITCH = 112, ROW_OUTSIDE = 700;
constexpr Vec3 FIGURE_PLACE{0, -2.1f, 0};   // in the world, as the next ones
constexpr Vec2 FOCUS_CENTER{0, -0.3f}, FOCUS_SIZE{11.2f, 6.3f}, FIGURE_ROOM{3.6f, 3.2f};

// One value that has grown.
class CmpStatIncrease : public KivCmp {
public:
    void SetContent(const StatIncreaseContent& stat) {
        content = stat;
        ShowFitted(statIcon_Sprite, nullptr, stat.statIcon, 76);
        statName_Label->SetText(stat.statName);
        currentValue_Label->SetText(Text(stat.currentAmount));
        currentValue_Label->SetColor(Color::WHITE);
        amountLabel_Label->SetText("");
    }

    Routine CountUpCR(float seconds) {
        const float gain = content.finalValue - content.currentAmount;
        const auto show = [this](float value) {
            const std::string text = (value < 0 ? "" : "+") + Text(value);
            if (text != amountLabel_Label->GetText()) KivAudio::PlaySound(eSoundFXType::StatIncreaseTicker);
            amountLabel_Label->SetText(text);
        };
        const Routine count = KivCR::FloatCounter(show, 0, gain, seconds, KivUI::curves().reallyFastToSlow);
        co_yield count;
        currentValue_Label->SetText(Text(content.finalValue));
        currentValue_Label->GetComponent<KivLabel>()->SetColor(eLabelColorType::UpgradeGreen);
        KivCR::Pop(amountLabel_Label->transform, 0.1f, 0.5f);
        KivCR::Pop(currentValue_Label->transform, 0.1f, 0.5f);
        KivAudio::PlaySound(eSoundFXType::StatFinalTicker);
    }

private:
    std::string Text(float amount) const {
        return content.displayType == eStatValueDisplayType::Int
                   ? ToCommaString(RoundToInt(amount))
                   : FormatDisplayValue(content.displayType, amount);
    }

    Ref<Sprite> statIcon_Sprite;
    Ref<Label> statName_Label, currentValue_Label, amountLabel_Label;
    StatIncreaseContent content;
};
KV_RECORD(CmpStatIncrease, KivCmp, statIcon_Sprite, statIcon_Sprite, statName_Label, currentValue_Label,
          amountLabel_Label)
KV_RECORD(LevelUpContent, void, currentLevel, finalLevel)
KV_RECORD(ScreenLevelUp, UIBase, LeftSide_Widget, SpellCardContainer_Widget, WildcardUsedContainer_Widget,
          level_Transform, nameBar_Transform, MaxLevel_Transform, increasedStatsGrid_Transform,
          levelValLabel_Label, cardVal_Label, nameLabel_Label, WildcardUsedLabel_Label, ContinueLabel_Label,
          levelBarFill_Sprite, WildcardUsedIcon_Sprite, SpellCard_CardPicture, ContinueLabel_UILiveEffect)

void ScreenLevelUp::OnCreated() {
    instance = this;
    _wildcardUsedStartPos = WildcardUsedContainer_Widget->transform->LocalPosition();
}

void ScreenLevelUp::OnDestroyed() {
    UIBase::OnDestroyed();
    inLevelUpSequence = false;
}

void ScreenLevelUp::SetContent(const UIContent& given) { content = given.As<LevelUpContent>(); }

void ScreenLevelUp::Init() {
    UIBase::Init();
    finishedTransition = clickedToSpeedupTransition = canClickToSkip = false;
    GAME::ShowOverlayBits(OverlayElementType::playerProfileTab);
    const auto& stats = content->statsIncreased;
    SetScale(increasedStatsGrid_Transform, stats.size() > 4 ? 0.9f : 1);
    for (size_t i = 0; i < stats.size(); ++i) {
        const auto row = increasedStatCmps.emplace_back(
            KivCmp::ObjFromPrefab<CmpStatIncrease>(increasedStatsGrid_Transform));
        Reset(row->transform);
        SetLocalXY(row->transform, ROW_OUTSIDE, (float(stats.size() - 1) / 2 - float(i)) * ROW_PITCH);
        row->SetContent(stats[i]);
    }
    LeftSide_Widget->SetAlpha(0);
    nameLabel_Label->SetText(content->card->Name());
    levelValLabel_Label->SetNumber(content->currentLevel);
    ShowCount(content->currentCardCount, content->maxCardCount);
    currentGoalFill = 1;
    currentFillV = 0;
    levelBarFill_Sprite->SetSprite("BarFill_Green");
    levelBarFill_Sprite->SetFillAmount(1);
    for (const auto& later : std::initializer_list<Ref<Component>>{MaxLevel_Transform, ContinueLabel_Label,
                                                                   WildcardUsedContainer_Widget})
        SetActiveTo(later, false);
    ShowFigure();
    ScreenMain::instance->FocusOn(FOCUS_CENTER, FOCUS_SIZE, [self = Ref(this)] {
        if (IsActive(self)) self->StartRoutine(self->LevelUpCR());
    });
}

void ScreenLevelUp::ShowFigure() {
    const bool isSpell = content->card->IsSpellCard();
    stage = Assets::Load<Template>("Arenas/LevelUpStage")->Instantiate();
    if (!screenProp) screenProp = SceneProp::Spawn("display unit");
    SetActiveTo(screenProp, true);
    Reset(screenProp->transform);
    screenProp->transform->SetPosition(FIGURE_PLACE);
    screenProp->SkelRenderer_SkeletonAnimation->hiddenSlots = {"Ring"};
    screenProp->SetContent(content->card);
    screenProp->SetRenderersAlpha(1);
    SetActiveTo(SpellCardContainer_Widget, isSpell);
    if (isSpell) return SpellCard_CardPicture->Show(content->card);
    const auto& figure = screenProp->SkelRenderer_SkeletonAnimation;
    figure->Advance(0);
    const Vec2 fit = FIGURE_ROOM / Vec2(figure->GetComponent<MeshRenderer>()->WorldBounds().Size());
    SetScale(screenProp->transform, std::min({fit.x, fit.y, 3.0f}));
}

void ScreenLevelUp::ShowCount(int count, int needed) {
    cardVal_Label->SetText(ToCommaString(count) + "/" + ToCommaString(needed));
}

Routine ScreenLevelUp::TransInCR() {
    inLevelUpSequence = true;
    co_yield FadeInCR(panel);
}

void ScreenLevelUp::SpawnLevelUpEffect() {
    using enum eSpawnType;
    constexpr std::array EFFECTS{BattleRank_LevelUp, BattleRank_LevelUpRare, BattleRank_LevelUpEpic,
                                 BattleRank_LevelUpLegendary, BattleRank_LevelUpLegendary};
    GAME::LargeDisplayCamShake();
    KSpawner::Spawn(EFFECTS.at(size_t(content->card->rarity)), {}, {.atPos = FIGURE_PLACE});
}

void ScreenLevelUp::SpawnXPPips() {
    const GameDef& tuning = GameDefinition();
    const auto star = FindChildRecursive(ScreenOverlay::instance->transform, "XPIcon");
    int left = content->xpAmountToSpawn;
    for (const auto& [worth, scale] :
         {std::pair{500, tuning.xpScale3}, {10, tuning.xpScale2}, {1, tuning.xpScale1}}) {
        const auto land = [isLarge = worth == 500] {
            if (isLarge) KivAudio::PlaySound(eSoundFXType::StarCollect);
            ScreenOverlay::instance->canUpdateLevelFill = true;
            ScreenOverlay::instance->GainXPEffect();
        };
        for (; left >= worth; left -= worth)
            CmpChestPip::Spawn(tuning.levelUpPipArgs,
                               {.worldParent = SpellCardContainer_Widget->transform,
                                .end = Vec2(star->Position()),
                                .gradient = tuning.xpStarGradient,
                                .icon = "Currency_XP_Particle",
                                .onDeath = land,
                                .pathTime = clickedToSpeedupTransition ? HURRIED_PIP_SECONDS : -1,
                                .scaleMult = scale});
    }
}

void ScreenLevelUp::ShowNewLevel() {
    levelValLabel_Label->SetNumber(content->finalLevel);
    currentFillV = 0;
    currentGoalFill = KivMath::Share(float(content->finalCardCount), 0, float(content->nextCardCount));
    ShowCount(content->finalCardCount, content->nextCardCount);
    levelBarFill_Sprite->SetSprite(content->maxed         ? "BarFill_Yellow"
                                   : currentGoalFill >= 1 ? "BarFill_Green"
                                                          : "BarFill_Violet");
    if (content->maxed) {
        const Vec2 place(cardVal_Label->transform->Position());
        CmpParticleEffect::Spawn(GameDefinition().wildCardHitExplosion, place);
        maxLevelGlowCmp =
            CmpParticleEffect::Spawn(GameDefinition().starSparkles, place, {.infiniteLife = true});
        cardVal_Label->SetText(KivLoc::GetText("ui_maxed"));
        levelBarFill_Sprite->SetFillAmount(1);
        SetActiveTo(MaxLevel_Transform, true);
    }
    KivCR::Pop(cardVal_Label->transform, 0.1f, 0.5f);
    KivCR::Pop(level_Transform, 0.4f, 0.5f);
    KivCR::Pop(nameBar_Transform, 0.4f, 0.5f);
    WidgetEffects::HighlightClick(LeftSide_Widget->object);
    if (content->wildcardsUsed < 1) return;
    SetActiveTo(WildcardUsedContainer_Widget, true);
    WildcardUsedLabel_Label->SetText("-" + ToCommaString(content->wildcardsUsed));
    WildcardUsedIcon_Sprite->SetSprite(GetWildcardIcon(content->card->rarity));
    StartRoutine(KivCR::Move(WildcardUsedContainer_Widget->transform, _wildcardUsedStartPos,
                             _wildcardUsedStartPos + Vec3(0, 100, 0), 1));
    StartRoutine(KivCR::FadeCR(WildcardUsedContainer_Widget, 1, 0, 0.2f, {}, 0.8f));
}

Routine ScreenLevelUp::LevelUpCR() {
    using enum eRiridArivationType;
    const auto time = [this](float seconds) {
        return clickedToSpeedupTransition ? HURRIED_SECONDS : seconds;
    };
    const bool isCommon = content->card->rarity == eRarityType::Common;
    canClickToSkip = true;
    KivAudio::PlaySound(eSoundFXType::UI_LevelupFanfare);
    StartRoutine(KivCR::FadeCR(LeftSide_Widget, 0, 1, 0.05f));
    KivCR::Pop(LeftSide_Widget->transform, 0.15f, 1);
    if (!isCommon) SpawnLevelUpEffect();
    currentGoalFill = 0;
    const Routine drain =
        KivCR::IntCounter([this](int count) { ShowCount(count, content->maxCardCount); },
                          content->currentCardCount, content->finalCardCount, time(COUNT_DOWN_SECONDS));
    co_yield drain;
    ShowNewLevel();
    if (isCommon) SpawnLevelUpEffect();
    screenProp->PlayAnimSequence({Victory, Attack},
                                 [prop = screenProp] { prop->PlayAnimation(Idle, nullptr, nullptr, true); });
    // The popup of the player's new level lowers it.
    if (content->gainsPlayerLevel && !TutorialManager::InAnyTutorial())
        ScreenOverlay::instance->EnableTutorialClickShield(true);
    if (!isCommon) co_yield Seconds{EffectTimes().spawnXPPipsWait};

    KivAudio::PlaySound(eSoundFXType::LevelupBurst);
    screenProp->Highlight(GameDefinition().fullFlashLongHighlight);
    FullFlash(SpellCardContainer_Widget->transform);
    GAME::LargeDisplayCamShake();
    GAME::TextEffectUI(KivLoc::GetText("ui_level_up"), transform->ToWorld({0, 200, 0}),
                       GameDefinition().rankUpEffect);
    SpawnXPPips();
    for (size_t i = 0; i < increasedStatCmps.size(); ++i) {
        const auto row = increasedStatCmps[i];
        KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
        co_yield KivCR::MoveIt(row->transform, {0, row->transform->LocalPosition().y, 0}, time(SLIDE_SECONDS),
                               eSpace::Self, KivUI::curves().transIn);
        FlashAll(row->transform);
        StartRoutine(row->CountUpCR(time(COUNT_UP_SECONDS)));
    }
    SetActiveTo(ContinueLabel_Label, true);
    SetEnabledTo(ContinueLabel_UILiveEffect, false);
    co_yield FadeInCR(ContinueLabel_Label);
    SetEnabledTo(ContinueLabel_UILiveEffect, true);
    finishedTransition = true;
}

void ScreenLevelUp::Tick(float dt) {
    UIBase::Tick(dt);
    WidgetExtensions::SmoothFillTo(levelBarFill_Sprite, currentGoalFill, currentFillV, FILL_SECONDS);
    if (!Morvane::input->SystemClicked() && !IsBackPressed()) return;
    if (!finishedTransition) {
        clickedToSpeedupTransition |= canClickToSkip;
    } else if (IsOpen() && hasFocus && !KivUI::IsShowingUI<PopupLevelUp>() &&
               (!ScreenOverlay::instance->IsClickShieldUp() || TutorialManager::InAnyTutorial())) {
        KivAudio::PlaySound(eSoundFXType::UI_Click);
        Close();
    }
}

Routine ScreenLevelUp::TransOutCR() {
    SetActiveTo(ContinueLabel_Label, false);
    while (!CmpChestPip::currentChestPips.empty()) co_yield NextFrame{};
    ScreenMain::managementCamFocus->CenterOnBounds(ScreenMain::totalDisplayBounds);
    SafeInvoke(content->onClose);
    co_yield FadeOutCR(panel);
    inLevelUpSequence = false;
}

void ScreenLevelUp::Cleanup() {
    inLevelUpSequence = false;
    StopRoutines();
    KivCmp::CleanupKivCmpList(increasedStatCmps);
    if (maxLevelGlowCmp) std::exchange(maxLevelGlowCmp, {})->Destroy();
    if (stage) stage->Destroy();
    if (screenProp) SetActiveTo(screenProp, false);
    if (ScreenOverlay::instance) ScreenOverlay::instance->canUpdateLevelFill = true;
    UIBase::Cleanup();
}
