/*
 * Shows one animated figure in the scene, a hero, a troop or a chest, and fades, highlights and
 * animates it. SetContent or SetChest loads the skeleton. PlayAnimation and the sequences work
 * through `animations`, which SetContent makes for hero and troop cards and SetChest drops;
 * PlayChest drives the skeleton directly. Show and LateUpdate share `showing` and currentAlpha:
 * one starts the fade, the other switches the object off once it has ended.
 */
#include "screens/rewards/SceneProp.hpp"
#include "account/PlayerManager.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/KivRes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ColorExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivLogger.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/scene/Template.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(EffectTimes, void, spawnXPPipsWait)
KV_RECORD(SceneProp, Component, SkelRenderer_SkeletonAnimation, SkelRenderer_MeshRenderer,
          SelectionLight_Transform)

constexpr Vec3 CARD_BOUNDS_OFFSET{0, 0.7411f, 0.2f}, CARD_BOUNDS_SIZE{0.2975f, 0.5302f, 0.1437f};

SceneProp::SceneProp() = default;
SceneProp::~SceneProp() = default;

Ref<SceneProp> SceneProp::Spawn(std::string_view poolName) {
    return KivObjectPooling::Spawn(KivRes::LoadRes<Template>("Units/SceneProp"), poolName, Vec3(0),
                                   Quat(1, 0, 0, 0))
        ->GetComponent<SceneProp>();
}

// Empty places in the list are skipped; with several props of the same card the first one wins,
// and without a match the Ref is empty.
Ref<SceneProp> SceneProp::FindPropByCardId(int id) {
    for (const auto& prop : ScreenMain::currentDisplayUnits)
        if (prop && prop->cardDefId == id) return prop;
    return {};
}

void SceneProp::OnCreated() { BindChildren(*object, *this); }

void SceneProp::LateUpdate() {
    // Both tests are needed: at the start of a fade in the alpha may still be 0, and switching the
    // object off then would hide it again.
    if (currentAlpha <= 0 && !showing) SetActiveTo(object, false);
}

void SceneProp::Show(bool currentStatus, float fadeTime) {
    // During a level-up a request to hide is dropped before the exchange, so `showing` stays as it
    // was and a later hide still works. Asking for the present state again leaves a running fade
    // alone.
    if ((levelingUp && !currentStatus) || std::exchange(showing, currentStatus) == currentStatus) return;
    GAME::StopCR(currentShowCR);
    if (currentStatus) SetActiveTo(object, true);
    if (!currentStatus) SetSelected(false);
    const float target = currentStatus ? 1 : 0;
    // Without a fade time or a valid skeleton there is nothing to animate, so the alpha jumps to
    // its target.
    if (fadeTime <= 0 || !SkelRenderer_SkeletonAnimation->IsValid()) return SetRenderersAlpha(target);
    // The fade may outlive the prop, so it holds a Ref and checks it at each step.
    const auto fade = [self = Ref(this)](float alpha) {
        if (self) self->SetRenderersAlpha(alpha);
    };
    // Starting from currentAlpha lets a fade that is turned round halfway, say at 0.4, go on from
    // there without a jump.
    currentShowCR =
        GAME::RunCR(KivCR::Fade(fade, currentAlpha, target, fadeTime, KivUI::curves().fastToSlow));
}

void SceneProp::SetRenderersAlpha(float alpha) {
    // Stored even without a valid skeleton, so that SetContent and SetChest can apply it to the
    // next one.
    currentAlpha = alpha;
    if (SkelRenderer_SkeletonAnimation->IsValid())
        SkelRenderer_SkeletonAnimation->GetSkeleton().color.a = alpha;
}

void SceneProp::Highlight(const UIHighlightArgs& args, std::function<void()> onFinished, float startDelay) {
    // Two pulses would write the same overlay colour, so the earlier one is stopped first.
    GAME::StopCR(currentEffectCR);
    currentEffectCR = GAME::RunCR(HighlightCR(args.color(), args.highlightMax, args.time, args.curve,
                                              std::move(onFinished), startDelay));
}

Routine SceneProp::HighlightCR(Color color, float highlightMax, float time, Curve curve,
                               std::function<void()> onFinished, float startDelay) {
    static const int overlayColor = PropertyId("_OverlayColor");
    // The routine works on its own Ref and its parameters, not on members, so it can notice that
    // the renderer has gone while it was waiting.
    const Ref<MeshRenderer> renderer = SkelRenderer_MeshRenderer;
    const auto show = [=](float share) {
        // The share scales the peak: with highlightMax 0.8 a share of 0.5 gives an alpha of 0.4.
        if (renderer) renderer->overrides.Set(overlayColor, SetAlpha(color, share * highlightMax));
    };
    const Routine pulse = KivCR::FloatCounter(show, 0, 1, time, curve, startDelay);
    co_yield pulse;
    if (!renderer) co_return;
    // Removing the override, rather than setting it to zero, gives the material its own colour
    // back. onFinished comes after that, and not at all if the renderer has gone.
    renderer->overrides.Remove(overlayColor);
    SafeInvoke(onFinished);
}

void SceneProp::AddSelectionLight() { hasSelectionLight = true; }

void SceneProp::SetSelected(bool selected) {
    // Props without AddSelectionLight ignore this, and while ScreenLevelUp is showing the light
    // stays as it is, also when it should be turned off.
    if (hasSelectionLight && !KivUI::IsShowingUI<ScreenLevelUp>())
        SetActiveTo(SelectionLight_Transform, selected);
}

Bounds SceneProp::GetCardBounds() const {
    // Bounds takes half the size, so a width of 0.2975 reaches 0.14875 to either side. The offset
    // is added as it is, without the prop's rotation or scale.
    return {transform->Position() + CARD_BOUNDS_OFFSET, CARD_BOUNDS_SIZE / 2.0f};
}

// Gives null for a card that is neither hero nor troop; SetContent then leaves the skeleton empty.
static Ptr<UnitDef> UnitOf(const CardDef& card) {
    if (card.IsHeroCard()) return KivDefinition::LookupDefinition<RuvududoDef>(card.typeDefId);
    if (card.IsTroopCard()) return KivDefinition::LookupDefinition<TeamFighterDef>(card.typeDefId);
    return nullptr;
}

void SceneProp::SetContent(const Ptr<CardDef>& cardDef, bool isLarge) {
    const auto& skeleton = SkelRenderer_SkeletonAnimation;
    // Has to be worked out before shownCard is replaced below, or the comparison would find the
    // same card each time.
    const bool isOtherTroop = cardDef != shownCard && cardDef->IsTroopCard();
    object->name = RemoveWhitespaces(cardDef->cardName);
    cardDefId = cardDef->id;
    shownCard = cardDef;
    // Dropped before the skeleton changes. If the card has no unit it stays empty, which turns
    // PlayAnimation into a no-op.
    animations.reset();
    const auto unit = UnitOf(*cardDef);
    if (!unit) {
        skeleton->data = nullptr;
        return skeleton->Initialize();
    }
    auto moves = unit->animationDef;
    if (isLarge && cardDef->IsTroopCard()) {
        moves->Initialize();
        // The larger figure needs other skeleton data. It goes into a copy, because the definition
        // is shared and would otherwise change for its other users too.
        moves = Ptr<KivRiridArivationDef>::Make(*moves);
        moves->skeletonData =
            KivRes::LoadRes<SkeletonData>(Replaced(moves->skeletonDataPath, "Characters", "Figures"));
    }
    animations = std::make_unique<KivRiridArivationInst>(Ref<ISpawnOwner>(), moves, unit, skeleton, false);
    animations->Initialize(
        eUnitFacingDirection::Right,
        cardDef->IsHeroCard() ? PlayerManager::GetEquippedSkinNameForHeroCardDefId(cardDefId) : "");
    animations->PlayAnimation(eRiridArivationType::Idle, 0, 1, true);
    // A troop that wasn't shown before appears at full alpha at once; anything else keeps the
    // present alpha, so a hidden hero stays hidden.
    SetRenderersAlpha(isOtherTroop ? 1 : currentAlpha);
}

void SceneProp::PlayAnimation(eRiridArivationType animType, const Ptr<SkinDef>& skinDef,
                              std::function<void()> onFinished, bool loop) {
    // Without animations onFinished isn't called either, so a caller must not wait for it.
    if (!animations) return;
    if (skinDef) animations->Initialize(eUnitFacingDirection::Right, skinDef->SkelSkinName());
    animations->PlayAnimation(animType, 0, 1, loop, std::move(onFinished));
}

void SceneProp::PlayAnimSequence(std::vector<eRiridArivationType> anims, std::function<void()> onFinished) {
    // Both sequences would wait on the same finishedSequenceAnim, so only one may run at a time.
    Routines::Stop(currentAnimSequence);
    currentAnimSequence = StartRoutine(SequenceCR(std::move(anims), std::move(onFinished), nullptr));
}

Routine SceneProp::SequenceCR(std::vector<eRiridArivationType> anims, std::function<void()> onFinished,
                              Ptr<SkinDef> skinDef) {
    for (const eRiridArivationType anim : anims) {
        if (!animations || animations->GetAnimationLength(anim) <= 0) continue;   // it would never complete
        // Cleared before the animation starts, so that the loop below waits for this one and not
        // for the end of the one before. If all animations are skipped, onFinished follows at
        // once.
        finishedSequenceAnim = false;
        PlayAnimation(anim, skinDef, [this] { finishedSequenceAnim = true; });
        while (!finishedSequenceAnim) co_yield NextFrame{};
    }
    SafeInvoke(onFinished);
}

void SceneProp::SetChest(const Ptr<ChestDef>& chestDef) {
    const auto& skeleton = SkelRenderer_SkeletonAnimation;
    animations.reset();
    skeleton->data =
        KivRes::LoadResFromBundle<SkeletonData>(eAssetBundleType::chests, "RewardChest_SkeletonData");
    skeleton->Initialize();
    if (!skeleton->IsValid()) return;
    // Without a chestDef the skeleton keeps the skin it starts with. A missing skin is only
    // logged, and the chest is still shown.
    if (chestDef && !skeleton->GetSkeleton().SetSkin(std::to_string(chestDef->skinId)))
        KivLogger::LogError("SetChest ==> no skin found for skinName: {0}  chestName: {1}", chestDef->skinId,
                            chestDef->GetLocalizedName());
    SetRenderersAlpha(currentAlpha);
    PlayChest("", "Idle");
    // Advancing by no time puts the chest into its idle pose now instead of at the next update.
    skeleton->Advance(0);
}

void SceneProp::PlayDisplayChestIdle(eRarityType rarity) {
    // The rarity's number is the index, so the names must stay in the order of eRarityType. A
    // number outside 0 to 4 falls back to Open_Idle.
    constexpr std::array IDLES{"Idle_Common", "Idle_Rare", "Idle_Epic", "Idle_Legendary", "Idle_Hero"};
    PlayChest("", GetValueOrDefaultAt(IDLES, int(rarity), "Open_Idle"));
}

// Plays `once` and then repeats `looped`; an empty `once` starts the loop directly. The callback
// keeps only a view of `looped`, so that text must last until `once` has ended, as a literal does.
void SceneProp::PlayChest(std::string_view once, std::string_view looped) {
    if (!SkelRenderer_SkeletonAnimation->IsValid()) return;
    AnimationState& state = SkelRenderer_SkeletonAnimation->State();
    if (once.empty())
        state.Set(0, looped, true);
    else
        state.Set(0, once, false)->onComplete = [&state, looped](TrackEntry&) { state.Set(0, looped, true); };
}

void SceneProp::SetChestFXTint(Color color) {
    static const int tint = PropertyId("_Color");
    const auto& materials = SkelRenderer_MeshRenderer->materials;
    // Matches by the start of the name, so numbered variants are tinted too. OwnMaterial gives
    // this renderer a material of its own, which keeps the tint off other chests.
    for (size_t i = 0; i < materials.size(); ++i)
        if (materials[i] && materials[i]->name.starts_with("ChestFX_Material"))
            SkelRenderer_MeshRenderer->OwnMaterial(i).properties.Set(tint, color);
}
