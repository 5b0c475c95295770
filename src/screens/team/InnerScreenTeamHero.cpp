#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/CollectionRecords.hpp"
#include "battle/HeroEffects.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KSpawner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/SpawnTypes.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/anim/AnimationState.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/LetterTween.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ClickShield.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/cards/CmpBundleAbility.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/TeamRefs.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUITools.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/UILiveEffect.hpp"

constexpr float IDLE_SPEED = 0.8f, HERO_FLASH_SECONDS = 0.5f;
constexpr float HERO_SLIDE_OFFSET = 50;   // to the middle of the stage, which the dummy has left
constexpr float HERO_SPRING = 16, LIGHT_SPRING = 6, ROW_SPRING = 18, ROW_INTERVAL = 0.075f;
constexpr Color BLACK_HERO_COLOR{0.15f, 0.15f, 0.15f, 1};
constexpr int ABILITY_ROWS = 3;

static Ptr<SkinDef> GetSkinDef(int skinId, int heroCardId) {
    if (const auto skin = KivDefinition::LookupDefinition<SkinDef>(skinId)) return skin;
    const auto standard = Ptr<SkinDef>::Make();
    standard->id = SkinDef::STANDARD_ID;
    standard->heroCardId = heroCardId;
    standard->SetIcon(PlayerManager::GetDefaultSkinIcon(heroCardId));
    return standard;
}

// The entries of a grid come to their cells one after the other.
static Routine SlideInCR(Ref<Grid> grid, Vec3 from) {
    grid->Reposition();
    const auto entries = grid->Entries();
    std::vector<Vec3> cells;
    for (const auto& entry : entries)
        entry->SetLocalPosition(cells.emplace_back(entry->LocalPosition()) + from);
    for (size_t i = 0; i < entries.size() && entries[i]; ++i) {
        SpringPosition::Begin(*entries[i]->object, cells[i], ROW_SPRING);
        co_yield Seconds{ROW_INTERVAL};
    }
}

static Routine EmoteCR(Ref<Sprite> emote, Vec3 place) {
    constexpr float SECONDS = 0.9f, FADE_IN = 0.15f, FADE_OUT = 0.2f, RISE = 75;
    SetActiveTo(emote, true);
    for (float time = 0; emote && time < SECONDS; time += RoutineHost::dt) {
        emote->transform->SetLocalPosition(place + Vec3(0, RISE * time / SECONDS, 0));
        emote->SetAlpha(Clamp01(std::min(time / FADE_IN, (SECONDS - time) / FADE_OUT)));
        co_yield NextFrame{};
    }
    if (emote) SetActiveTo(emote, false);
}

void InnerScreenTeam::InitHero() {
    HeroPanelStartLocal = HeroPanel->LocalPosition();
    DummyStartP = PracticeDummyAnim->transform->Parent()->LocalPosition();
    HeroButton->clickCallback = UpgradeHeroButton->clickCallback =
        ChangeHeroButton->clickCallback = [this] { ClickedHero(); };
    PracticeDummyButton->clickCallback = [this] {
        if (IsTroopsMode()) KSecrets::Tick(eSecretType::DummyBeater);
    };
    AbilityGrid->SetEnabled(false);   // or their start would undo the sliding in
    SkinsGrid->SetEnabled(false);
    HeroSkinRefs = SkinsGrid->object->GetComponentsInChildren<UITeam_HeroSkinRefs>(true);
    for (const auto& skin : HeroSkinRefs)
        skin->Button->clickCallback = [this, skin] { ClickedHeroSkin(*skin); };
}

void InnerScreenTeam::ResetDummy() {
    const auto place = PracticeDummyAnim->transform->Parent();
    SetActiveTo(place, true);
    place->SetLocalPosition(DummyStartP);
    SetActiveTo(Emote, false);
    PracticeDummyAnim->timeScale = 1;
    PracticeDummyAnim->Initialize();
    SetDummyMat(true);
    PracticeDummyAnim->State().AddEventHandler([](TrackEntry& entry, const AnimationEvent& event) {
        if (event.name == "Sound") KivAudio::PlaySound(event.intValue);
        if (event.name == "Spawn") KSpawner::Spawn(eSpawnType(event.intValue));
        GAME::HandleAnimationEvent(entry, event);
    });
}

void InnerScreenTeam::SetDummyMat(bool ourTeam) {
    PracticeDummyAnim->Replace(Assets::Load<Material>("Characters/Dummy"),
                               ourTeam ? nullptr : Assets::Load<Material>("Characters/DummyAngry"));
}

void InnerScreenTeam::DummyEmote(int emoteId) {
    Emote->SetSprite("Icon_" + std::to_string(emoteId));
    GAME::StopCR(emoteCR);
    emoteCR =
        GAME::RunCR(EmoteCR(Emote, Emote->transform->Parent()->ToLocal(TopCenter(
                                       PracticeDummyAnim->GetComponent<MeshRenderer>()->WorldBounds()))));
}

void InnerScreenTeam::PopulateHero(int heroCardId, int skinId, HeroEffects effects) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(heroCardId);
    if (!card || !CanShowCardDetails(*card)) return;
    HeroPreview.HeroCardId = heroCardId;
    HeroPreview.SkinId = skinId;
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId);
    const auto skin = GetSkinDef(skinId, heroCardId);
    const CardInfo info = PlayerManager::GetCardInfo(*card, true);

    ChangeHeroButton->GetComponent<Sprite>()->SetSprite(info.canUpgrade ? "Button_Green" : "Button_Blue");
    SetEnabledTo(ChangeHeroButton->GetComponent<UILiveEffect>(), info.canUpgrade);
    ChangeHeroLabel->SetText(KivLoc::GetText(info.canUpgrade ? "ui_common_upgrade" : "ui_team_chero"));
    if (IsHeroMode()) {
        SetActiveTo(HeroProgressBar, info.isOwned);
        SetActiveTo(UpgradeHeroButton, info.canUpgrade);
        HeroProgressBar->Populate(info);
        PopulateHeroAbilities(*hero);
        PopulateHeroSkins(heroCardId, effects.isNewHero);
        HeroName->SetText(card->Name());
        HeroSkinName->SetText(skin->Name());
        if (effects.heroName || effects.isNewHero) Replay(*HeroName->GetComponent<LetterTween>());
        if (effects.skinName || effects.isNewHero) Replay(*HeroSkinName->GetComponent<LetterTween>());
        if (effects.isNewHero) WidgetEffects::HighlightClick(AbilityGrid->object);
    }

    GAME::StopCR(PlaySkinEquipAnimCR);
    HeroAnimInst.reset();
    HeroAnimInst = std::make_unique<KivRiridArivationInst>(Ref<ISpawnOwner>(), hero->animationDef, hero,
                                                           HeroAnim, false);
    HeroAnimInst->Initialize(eUnitFacingDirection::Right, skin->SkelSkinName());
    HeroAnimInst->PlayAnimation(eRiridArivationType::Idle, 0, IDLE_SPEED, true);
    HeroAnim->GetSkeleton().color = effects.isDark ? BLACK_HERO_COLOR : Color::WHITE;
    if (!effects.flash) return;
    GAME::StopCR(FlashHeroCR);
    FlashHeroCR = GAME::RunCR(FadeHighlightCR(HeroAnim, 1, 0, HERO_FLASH_SECONDS));
}

void InnerScreenTeam::PopulateHeroSkins(int heroCardId, bool pop) {
    std::vector skins{GetSkinDef(SkinDef::STANDARD_ID, heroCardId)};
    for (const auto& skin : KivDefinition::GetDefs<SkinDef>())
        if (skin->heroCardId == heroCardId && skin->enabled &&
            (PlayerManager::HasSkin(skin->id) || !skin->IsNotAvailable(UtcNow())))
            skins.push_back(skin);
    std::ranges::stable_sort(skins, {}, [](const auto& skin) {
        return std::pair(!PlayerManager::IsSkinOwned(skin->id), skin->CurrentReleaseState(UtcNow()));
    });

    SetActiveTo(SkinSelect, false);
    for (size_t i = 0; i < HeroSkinRefs.size(); ++i) {
        UITeam_HeroSkinRefs& button = *HeroSkinRefs[i];
        SetActiveTo(button.object, i < skins.size());
        button.SkinData = i < skins.size() ? skins[i] : nullptr;
        button.LastReleaseState = -1;
        if (!button.SkinData) continue;
        button.Populate();
        SetEnabledTo(button.GetComponent<SpringPosition>(), false);
        GAME::StopCR(button.PopCR);
        ResetScale(button.transform);
        if (pop) button.PopCR = GAME::RunCR(GrowInCR(button.transform));
        if (button.SkinData->id != PlayerManager::GetEquippedSkinId(heroCardId) ||
            !PlayerManager::IsCardOwned(heroCardId))
            continue;
        SkinSelect->SetParent(button.transform, false);
        SetActiveTo(SkinSelect, true);
    }
    SkinsGrid->Reposition();
}

void InnerScreenTeam::PopulateHeroAbilities(const RuvududoDef& hero) {
    std::vector<Ptr<AbilityDef>> abilities;
    for (const int id : hero.abilityDefIds)
        if (const auto ability = KivDefinition::LookupDefinition<AbilityDef>(id);
            ability && ability->activatedFromUi)
            abilities.push_back(ability);
    std::ranges::stable_sort(abilities, {}, [](const auto& ability) { return ability->uiSortOrder; });
    while (HeroAbilityRefs.size() < ABILITY_ROWS)
        HeroAbilityRefs.push_back(CmpBundleAbility::Spawn(AbilityGrid->transform));
    for (size_t i = 0; i < std::min(abilities.size(), HeroAbilityRefs.size()); ++i) {
        const AbilityDef& ability = *abilities[i];
        HeroAbilityRefs[i]->SetContent(ability);
        if (!ability.isUltimate) continue;
        const auto name =
            GetComponentInChildRecursive<Label>(HeroAbilityRefs[i]->transform, "AbilityTitleLabel");
        name->SetMarkup(true);
        name->SetText(ability.Name() +
                      KivUITools::Colorize(" - " + KivLoc::GetText("ui_ultimate") + "!", Colors::HEX_Cyan));
    }
}

void InnerScreenTeam::ClickedHero() {
    if (!CanTap()) return;
    KivAudio::PlaySound(IsHeroMode() ? eSoundFXType::UI_ButtonSheathWhoosh
                                     : eSoundFXType::UI_ButtonSheathWind);
    IsHeroMode() ? ShowUnitUpgradeOrDetails(KivDefinition::LookupDefinition<CardDef>(HeroPreview.HeroCardId))
                 : SetEditMode(eTeamEditMode::Hero);
}

void InnerScreenTeam::ClickedHeroSkin(const UITeam_HeroSkinRefs& button) {
    const auto skin = button.SkinData;
    if (!skin || skin->id == HeroPreview.SkinId) return;
    if (button.IsSkinAndHeroOwned()) {
        PlayerManager::skinsEquipped.AddInst(
            Ptr<CardSkinEquip>::Make(CardSkinEquip{skin->heroCardId, skin->id}), true);
        PlayerDataMediator::EquipSkin(skin->heroCardId, skin->id, nullptr);
        PopulateHero(skin->heroCardId, skin->id, {.flash = true, .skinName = true});
        PlayHeroAnim(eRiridArivationType::Attack);
        KivAudio::PlaySound(eSoundFXType::UI_MenuTroopSelect);
        CmpParticleEffect::Spawn(GameDefinition().whiteExplosion, Vec2(button.transform->Position()));
        return;
    }
    const DateTime now = UtcNow();
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    if (!skin->IsAvailable(now))
        ScreenOverlay::instance->ShowScrollingText(
            skin->IsLocked(now) ? skin->AvailableInString() : KivLoc::GetText("ui_common_coming_soon"),
            TopCenter(button.Icon->WorldBounds()));
    if (!skin->IsMystery(now)) PopulateHero(skin->heroCardId, skin->id, {.skinName = true, .isDark = true});
}

void InnerScreenTeam::TickHero(float dt) {
    if (!IsHeroMode()) return;
    if (HeroPreview.PendingCardId != -1 && (HeroPreview.Timer -= dt) < 0) {
        const int id = std::exchange(HeroPreview.PendingCardId, -1);
        if (id != HeroPreview.HeroCardId)
            PopulateHero(id, PlayerManager::GetEquippedSkinId(id),
                         {.flash = true, .isNewHero = true, .isDark = !PlayerManager::IsCardOwned(id)});
    }
    for (const auto& button : HeroSkinRefs) {
        if (!button->SkinData) continue;
        const int state = int(button->SkinData->CurrentReleaseState(UtcNow())),
                  before = std::exchange(button->LastReleaseState, state);
        if (before == state || before == -1) continue;
        button->Populate();
        FlashAndPop(button->transform);
        KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    }
}

void InnerScreenTeam::PlayHeroAnim(eRiridArivationType animation) {
    GAME::StopCR(PlaySkinEquipAnimCR);
    PlaySkinEquipAnimCR = GAME::RunCR(HeroAnimCR(animation));
}

Routine InnerScreenTeam::HeroAnimCR(eRiridArivationType animation) {
    co_yield Seconds{0.9f * HeroAnimInst->PlayAnimation(animation)};
    if (HeroAnim) HeroAnimInst->PlayAnimation(eRiridArivationType::Idle, 0, IDLE_SPEED, true);
}

Routine InnerScreenTeam::TransHeroCR(bool in, float seconds) {
    const Vec3 place = HeroPanelStartLocal + Vec3(in ? HERO_SLIDE_OFFSET : 0, 0, 0);
    SpringPosition::Begin(*HeroPanel->object, place, HERO_SPRING);
    SpringPosition::Begin(*HeroSpotLight->object, place, LIGHT_SPRING);
    if (seconds <= 0) co_return;
    inShowHeroTransition = true;
    if (in) {
        GAME::RunCR(SlideInCR(AbilityGrid, {-60, 0, 0}));
        GAME::RunCR(SlideInCR(SkinsGrid, {0, -140, 0}));
        const ClickShield shield;
        co_yield Seconds{1};
        if (object) TryShowingTip();
    }
    co_yield Seconds{seconds};
    inShowHeroTransition = false;
}

void InnerScreenTeam::TryShowingTip() {
    if (TutorialManager::InAnyTutorial() || !IsHeroMode()) return;
    TipTours::ShowOnce(
        eSeenFlag::FirstTimeEnteringHeroScreen,
        std::vector<Ref<Transform>>{{}, RightBacking1, AbilityGrid->transform, SkinsGrid->transform});
}
