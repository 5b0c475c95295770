/*
 * Runs the hero side of the team screen: the figure on the stage, its sheet of abilities and
 * skins, the button leading there, and the practice dummy. PopulateHero is the centre: it records
 * hero and skin in HeroPreview, fills the sheet in hero mode or the change button otherwise, and
 * then shows the figure. Skin clicks and TickHero's delayed choice both go through it, so the
 * preview may show a hero or skin the player doesn't own. InitHero must run first, as it stores
 * the resting places and collects the skin buttons that the other methods use. The Trans routines
 * slide the panels in and out.
 */
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/CollectionRecords.hpp"
#include "battle/KSpawner.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/SpawnTypes.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/anim/AnimationState.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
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
#include "screens/cards/HeroFigure.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/KSecrets.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/TeamRefs.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TipTours.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUITools.hpp"
#include "ui/effects/CmpParticleEffect.hpp"
#include "ui/effects/UILiveEffect.hpp"

constexpr float HERO_FLASH_SECONDS = 0.5f;
constexpr float HERO_SLIDE_OFFSET = 50;   // to the middle of the stage, which the dummy has left
constexpr float HERO_SPRING = 16, LIGHT_SPRING = 6, ROW_SPRING = 18;
constexpr float ABILITIES_SECONDS = 0.15f, ABILITY_INTERVAL = 0.075f;
constexpr float SKINS_IN_SECONDS = 0.1f, SKINS_OUT_SECONDS = 0.075f, SKIN_INTERVAL = 0.05f;
constexpr Vec3 ABILITY_AWAY{-500, 0, 0}, SKIN_AWAY{0, -144, 0};   // from their cells
constexpr Color BLACK_HERO_COLOR{0.15f, 0.15f, 0.15f, 1};
constexpr int ABILITY_ROWS = 3;

// An id without a definition yields a standard skin made on the spot, so callers always get one.
// It is a new object on each such call, so compare skins by id and not by pointer.
static Ptr<SkinDef> GetSkinDef(int skinId, int heroCardId) {
    if (const auto skin = KivDefinition::LookupDefinition<SkinDef>(skinId)) return skin;
    const auto standard = Ptr<SkinDef>::Make();
    standard->id = SkinDef::STANDARD_ID;
    standard->heroCardId = heroCardId;
    standard->SetIcon(PlayerManager::GetDefaultSkinIcon(heroCardId));
    return standard;
}

// The entries of a grid spring one after the other. Both places count from their cells.
static Routine SlideCR(Ref<Grid> grid, Vec3 from, Vec3 to, float interval) {
    // Laying out first makes the current positions the cells, whatever an earlier slide left
    // behind.
    grid->Reposition();
    const auto entries = grid->Entries();
    std::vector<Vec3> cells;
    for (const auto& entry : entries) {
        // A spring still running from an earlier slide would pull the entry away from its starting
        // place.
        SetEnabledTo(entry->GetComponent<SpringPosition>(), false);
        // All entries are moved to their start before the first one springs. With from at x =
        // -500, an entry whose cell is at 0 waits at -500.
        entry->SetLocalPosition(cells.emplace_back(entry->LocalPosition()) + from);
    }
    // Stops early if an entry has been destroyed during a wait. At an interval of 0.075, three
    // entries set off at 0, 0.075 and 0.15 seconds.
    for (size_t i = 0; i < entries.size() && entries[i]; ++i) {
        SpringPosition::Begin(*entries[i]->object, cells[i] + to, ROW_SPRING);
        co_yield Seconds{interval};
    }
}

static Routine EmoteCR(Ref<Sprite> emote, Vec3 place) {
    constexpr float RISE = 75, RISE_SECONDS = 0.9f, FADE_IN = 0.15f, FADE_OUT = 0.2f;
    // The fade-out starts at 85% of the rise: 0.765 seconds in, for a total of 0.965. The last
    // 0.065 seconds are spent at full height.
    constexpr float SECONDS = 0.85f * RISE_SECONDS + FADE_OUT;
    SetActiveTo(emote, true);
    // The emote is tested again after each frame, since it may be destroyed while the routine
    // waits.
    for (float time = 0; emote && time < SECONDS; time += RoutineHost::dt) {
        emote->transform->SetLocalPosition(place + Vec3(0, RISE * Clamp01(time / RISE_SECONDS), 0));
        // The lower of the two ramps counts: at 0.075 seconds the fade-in gives 0.5, at 0.865 the
        // fade-out gives 0.5, and in between both exceed 1 and are clamped.
        emote->SetAlpha(Clamp01(std::min(time / FADE_IN, (SECONDS - time) / FADE_OUT)));
        co_yield NextFrame{};
    }
    if (emote) SetActiveTo(emote, false);
}

void InnerScreenTeam::InitHero() {
    // Both places are read before anything slides; TransHeroCR and ResetDummy measure from them
    // later.
    HeroPanelStartLocal = HeroPanel->LocalPosition();
    DummyStartP = PracticeDummyT->LocalPosition();
    // One handler serves three buttons, as ClickedHero decides by the edit mode what a tap means.
    HeroButton->clickCallback = UpgradeHeroButton->clickCallback =
        ChangeHeroButton->clickCallback = [this] { ClickedHero(); };
    PracticeDummyButton->clickCallback = [] { KSecrets::Tick(eSecretType::DummyBeater); };
    AbilityGrid->SetEnabled(false);   // or their start would undo the sliding in
    SkinsGrid->SetEnabled(false);
    // Inactive buttons are collected too, because PopulateHeroSkins switches them on and off as
    // needed. Their number is the limit of skins that can be shown.
    HeroSkinRefs = SkinsGrid->object->GetComponentsInChildren<UITeam_HeroSkinRefs>(true);
    // The handler holds the button and reads its SkinData at the click, so it stays right when the
    // buttons are filled for another hero.
    for (const auto& skin : HeroSkinRefs)
        skin->Button->clickCallback = [this, skin] { ClickedHeroSkin(*skin); };
}

void InnerScreenTeam::ResetDummy() {
    SetActiveTo(PracticeDummyT, true);
    PracticeDummyT->SetLocalPosition(DummyStartP);
    SetActiveTo(Emote, false);
    PracticeDummyAnim->timeScale = 1;
    PracticeDummyAnim->Initialize();
    SetDummyMat(true);
    // Attached after Initialize, to the state that call leaves in place.
    PracticeDummyAnim->State().AddEventHandler(OnDummyAnimEvent);
}

// The number carried by an event is a sound or a spawn type depending on the event's name. All
// events, these two included, are also passed on to the general handler.
void InnerScreenTeam::OnDummyAnimEvent(TrackEntry& entry, const AnimationEvent& event) {
    if (event.name == "Sound") KivAudio::PlaySound(event.intValue);
    if (event.name == "Spawn") KSpawner::Spawn(eSpawnType(event.intValue));
    GAME::HandleAnimationEvent(entry, event);
}

// For our team the replacement is null, which leaves the original material in use.
void InnerScreenTeam::SetDummyMat(bool ourTeam) {
    PracticeDummyAnim->Replace(TestDummyOrigMat, ourTeam ? nullptr : TestDummySwapMat);
}

void InnerScreenTeam::DummyEmote(int emoteId) {
    Emote->SetSprite("Icon_" + std::to_string(emoteId));
    // Two running emotes would both write the same sprite's place and alpha, and the older one
    // would hide it too early.
    GAME::StopCR(emoteCR);
    // EmoteCR works in local positions, so the top of the dummy's mesh is converted into the space
    // of the emote's parent. It is measured once, and the emote doesn't follow the dummy
    // afterwards.
    emoteCR =
        GAME::RunCR(EmoteCR(Emote, Emote->transform->Parent()->ToLocal(TopCenter(
                                       PracticeDummyAnim->GetComponent<MeshRenderer>()->WorldBounds()))));
}

// The id must be that of a hero's card, as its typeDefId is looked up as a hero. If the card is
// unknown or its details can't be shown, the screen and HeroPreview stay as they were.
void InnerScreenTeam::PopulateHero(int heroCardId, int skinId, HeroEffects effects) {
    const auto card = KivDefinition::LookupDefinition<CardDef>(heroCardId);
    if (!card || !CanShowCardDetails(*card)) return;
    HeroPreview.HeroCardId = heroCardId;
    HeroPreview.SkinId = skinId;
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId);
    const auto skin = GetSkinDef(skinId, heroCardId);
    if (IsHeroMode())
        PopulateHeroSheet(*card, *hero, *skin, effects);
    else
        PopulateChangeHeroButton(PlayerManager::GetCardInfo(*card, true).canUpgrade);

    Hero->Show(heroCardId, skin->SkelSkinName(), eRiridArivationType::Idle);
    // Both must be owned for full colour: an owned hero previewed in a skin the player lacks is
    // shown dark as well.
    const bool isOwned = PlayerManager::IsCardOwned(heroCardId) && PlayerManager::IsSkinOwned(skinId);
    Hero->SetTint(isOwned ? Color::WHITE : BLACK_HERO_COLOR);
    if (effects.flash) FlashHero();
}

// Used outside hero mode. The green look and the upgrade text are an invitation only; a tap still
// just opens hero mode, where the upgrade button is.
void InnerScreenTeam::PopulateChangeHeroButton(bool canUpgrade) {
    SetActiveTo(ChangeUpArrow, canUpgrade);
    ChangeHeroButton->GetComponent<Sprite>()->SetSprite(canUpgrade ? "Button_Green" : "Button_Blue");
    SetEnabledTo(ChangeHeroButton->GetComponent<UILiveEffect>(), canUpgrade);
    ChangeHeroLabel->SetText(KivLoc::GetText(canUpgrade ? "ui_common_upgrade" : "ui_team_chero"));
}

// A new hero replays both names and flashes the abilities, whatever the other effects say.
// Choosing an owned skin sets flash and skinName, so the skin's name replays and the upgrade
// button and progress bar flash, while the abilities stay still.
void InnerScreenTeam::PopulateHeroSheet(const CardDef& card, const RuvududoDef& hero, const SkinDef& skin,
                                        HeroEffects effects) {
    const CardInfo_t info = PlayerManager::GetCardInfo(card, true);
    SetActiveTo(HeroProgressBar, info.isOwned);
    SetActiveTo(UpgradeHeroButton, info.canUpgrade);
    SetActiveTo(HeroFoundIn, !info.isOwned);
    HeroFoundIn->SetText(card.GetFoundInString());
    HeroProgressBar->Populate(info);
    PopulateHeroAbilities(hero);
    PopulateHeroSkins(card.id, effects.isNewHero);
    // The texts are set before their tweens are replayed, so that the letters animated are the new
    // ones.
    HeroName->SetText(card.Name());
    HeroSkinName->SetText(skin.Name());
    if (effects.heroName || effects.isNewHero) Replay(*HeroName->GetComponent<LetterTween>());
    if (effects.skinName || effects.isNewHero) Replay(*HeroSkinName->GetComponent<LetterTween>());
    if (effects.isNewHero) FlashAll(AbilityGrid->transform);
    if (!effects.flash) return;
    FlashAll(UpgradeHeroButton->transform);
    FlashAll(HeroProgressBar->transform);
}

void InnerScreenTeam::FlashHero() {
    // An older fade would otherwise go on writing the same highlight.
    GAME::StopCR(FlashHeroCR);
    FlashHeroCR = GAME::RunCR(FadeHighlightCR(HeroAnim, 1, 0, HERO_FLASH_SECONDS));
}

void InnerScreenTeam::PopulateHeroSkins(int heroCardId, bool pop) {
    std::vector skins{GetSkinDef(SkinDef::STANDARD_ID, heroCardId)};
    // A skin the player has is listed even when it is not available at present; others must be
    // available or at least announced by their release state.
    for (const auto& skin : KivDefinition::GetDefs<SkinDef>())
        if (skin->heroCardId == heroCardId && skin->enabled &&
            (PlayerManager::HasSkin(skin->id) || !skin->IsNotAvailable(UtcNow())))
            skins.push_back(skin);
    std::ranges::stable_sort(skins, {}, [](const auto& skin) {
        // False sorts before true, so owned skins come first and the release state decides within
        // each group: an owned skin in state 2 precedes an unowned one in state 0. Being stable,
        // the sort keeps the definitions' order among equals.
        return std::pair(!PlayerManager::IsSkinOwned(skin->id), skin->CurrentReleaseState(UtcNow()));
    });

    // Hidden until a shown button proves to hold the equipped skin. For a hero the player doesn't
    // own, no skin is marked.
    SetActiveTo(SkinSelect, false);
    for (size_t i = 0; i < HeroSkinRefs.size(); ++i) {
        UITeam_HeroSkinRefs& button = *HeroSkinRefs[i];
        SetActiveTo(button.object, i < skins.size());
        button.SkinData = i < skins.size() ? skins[i] : nullptr;
        // Tells TickHero that no state has been seen yet, so that its next pass records one
        // without a flash or sound.
        button.LastReleaseState = -1;
        if (!button.SkinData) continue;
        button.Populate();
        SetEnabledTo(button.GetComponent<SpringPosition>(), false);
        GAME::StopCR(button.PopCR);
        // A pop stopped halfway would leave the button at a partial size.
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
    const auto abilities = hero.AbilitiesWithButtons();
    // The rows are spawned on the first call and reused for later heroes. Abilities beyond
    // ABILITY_ROWS are not shown.
    while (HeroAbilityRefs.size() < ABILITY_ROWS)
        HeroAbilityRefs.push_back(CmpBundleAbility::Spawn(AbilityGrid->transform));
    for (size_t i = 0; i < std::min(abilities.size(), HeroAbilityRefs.size()); ++i) {
        const AbilityDef& ability = *abilities[i];
        HeroAbilityRefs[i]->SetContent(ability);
        if (!ability.isUltimate) continue;
        const auto name =
            GetComponentInChildRecursive<Label>(HeroAbilityRefs[i]->transform, "AbilityTitleLabel");
        // Follows SetContent because it replaces the title, adding a coloured word that needs
        // markup switched on.
        name->SetMarkup(true);
        name->SetText(ability.Name() +
                      KivUITools::Colorize(" - " + KivLoc::GetText("ui_ultimate") + "!", Colors::HEX_Cyan));
    }
}

void InnerScreenTeam::ClickedHero() {
    if (!CanTap()) return;
    // The sound is chosen before the mode changes, or the tap that opens hero mode would get the
    // other sound.
    KivAudio::PlaySound(IsHeroMode() ? eSoundFXType::UI_ButtonSheathWhoosh
                                     : eSoundFXType::UI_ButtonSheathWind);
    IsHeroMode() ? ShowUnitUpgradeOrDetails(KivDefinition::LookupDefinition<CardDef>(HeroPreview.HeroCardId))
                 : SetEditMode(eTeamEditMode::Hero);
}

void InnerScreenTeam::ClickedHeroSkin(const UITeam_HeroSkinRefs& button) {
    const auto skin = button.SkinData;
    // Compared with the skin on show and not the equipped one, so that an equipped skin can be
    // chosen again after previewing another.
    if (!skin || skin->id == HeroPreview.SkinId) return;
    if (button.IsSkinAndHeroOwned()) {
        // Comes before PopulateHero, which asks PlayerManager for the equipped skin to place the
        // selection mark.
        PlayerManager::UpdateCardSkinEquipInstance(
            Ptr<CardSkinEquip>::Make(CardSkinEquip{skin->heroCardId, skin->id}));
        PlayerDataMediator::EquipSkin(skin->heroCardId, skin->id, nullptr);
        PopulateHero(skin->heroCardId, skin->id, {.flash = true, .skinName = true});
        PlayHeroAnim(eRiridArivationType::Attack);
        KivAudio::PlaySound(eSoundFXType::UI_MenuTroopSelect);
        CmpParticleEffect::Spawn(GameDefinition().whiteExplosion, Vec2(button.transform->Position()));
        return;
    }
    // From here on nothing is equipped: the skin is at most previewed. A locked one says when it
    // will be available, another unavailable one that it is coming soon, and a mystery skin isn't
    // shown on the hero.
    const DateTime now = UtcNow();
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    if (!skin->IsAvailable(now))
        ScreenOverlay::instance->ShowScrollingText(
            skin->IsLocked(now) ? skin->AvailableInString() : KivLoc::GetText("ui_common_coming_soon"),
            TopCenter(button.Icon->WorldBounds()));
    if (!skin->IsMystery(now)) PopulateHero(skin->heroCardId, skin->id, {.skinName = true});
}

void InnerScreenTeam::TickHero(float dt) {
    if (!IsHeroMode()) return;
    // The timer runs only while a hero is pending and must drop below zero: from 0.5 in steps of
    // 0.25 it reaches 0 on the second tick and fires on the third. The pending id is cleared even
    // if that hero is already on show.
    if (HeroPreview.PendingCardId != -1 && (HeroPreview.Timer -= dt) < 0) {
        const int id = std::exchange(HeroPreview.PendingCardId, -1);
        if (id != HeroPreview.HeroCardId)
            PopulateHero(id, PlayerManager::GetEquippedSkinId(id), {.flash = true, .isNewHero = true});
    }
    // Catches a skin whose release state changes while the screen is open. Its button is refreshed
    // in place; the order is sorted anew at the next PopulateHeroSkins.
    for (const auto& button : HeroSkinRefs) {
        if (!button->SkinData) continue;
        const int state = int(button->SkinData->CurrentReleaseState(UtcNow())),
                  before = std::exchange(button->LastReleaseState, state);
        if (before == state || before == -1) continue;
        button->Populate();
        KivUITools::FlashAndPop(button->transform);
        KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    }
}

void InnerScreenTeam::PlayHeroAnim(eRiridArivationType animation) { Hero->PlayOnce(animation); }

Routine InnerScreenTeam::TransHeroCR(bool in, float seconds) {
    const Vec3 place = HeroPanelStartLocal + Vec3(in ? HERO_SLIDE_OFFSET : 0, 0, 0);
    // Panel and light head for the same place, but the light's weaker spring makes it trail
    // behind.
    SpringPosition::Begin(*HeroPanel->object, place, HERO_SPRING);
    SpringPosition::Begin(*HeroSpotLight->object, place, LIGHT_SPRING);
    // Without a duration the springs still run, but inShowHeroTransition isn't touched.
    if (seconds <= 0) co_return;
    inShowHeroTransition = true;
    if (in) {
        // The shield lasts to the end of this block, so through the one-second wait and the tip.
        // Sliding in with 0.5 seconds thus keeps the transition flag set for 1.5 seconds, sliding
        // out for 0.5.
        const ClickShield shield;
        co_yield Seconds{1};
        // The screen may have been destroyed during the wait.
        if (object) TryShowingTip();
    }
    co_yield Seconds{seconds};
    inShowHeroTransition = false;
}

Routine InnerScreenTeam::TransAbsCR(bool in, bool isSlow) {
    // Started on its own and not awaited, so that the fade runs alongside the slide. When not
    // slow, it takes no time and the entries stay put.
    GAME::RunCR(ShowOrFadeCR(AbilitiesPanel, in, isSlow ? ABILITIES_SECONDS : 0));
    if (isSlow)
        co_yield SlideCR(AbilityGrid, in ? ABILITY_AWAY : Vec3(0), in ? Vec3(0) : ABILITY_AWAY,
                         ABILITY_INTERVAL);
}

Routine InnerScreenTeam::TransSkinsCR(bool in, bool isSlow) {
    GAME::RunCR(ShowOrFadeCR(SkinsW, in, !isSlow ? 0 : in ? SKINS_IN_SECONDS : SKINS_OUT_SECONDS));
    // Skins slide on the way in alone, from 144 below their cells; on the way out they just fade.
    if (in && isSlow) co_yield SlideCR(SkinsGrid, SKIN_AWAY, Vec3(0), SKIN_INTERVAL);
}

void InnerScreenTeam::TryShowingTip() {
    // The mode is tested here because TransHeroCR calls this after a wait, in which the player may
    // have left hero mode.
    if (TutorialManager::InAnyTutorial() || !IsHeroMode()) return;
    TipTours::ShowOnce(SeenFlag::FirstTimeEnteringHeroScreen, {{"collection", {RightBacking1}},
                                                               {"abilities", {AbilityGrid->transform}},
                                                               {"outfits", {SkinsGrid->transform}}});
}
