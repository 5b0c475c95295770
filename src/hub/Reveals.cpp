/*
 * Plays the moments in which a reward is revealed, and decides which rewards count as new. Item
 * reveals wait for one another and end with their popup. A hero's film runs as nested routines:
 * PlayCinCR holds off clicks, ShowFilmCR plays the film up to white, and FilmSet gives the cameras
 * back before the menus return from white. The rest are small rules for marks, coins and order in
 * lists, which share what the account says the player owns.
 */
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/RewardRecords.hpp"
#include "app/Morvane.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ClickShield.hpp"
#include "screens/rewards/Cinematic.hpp"
#include "screens/rewards/PopupItemReveal.hpp"
#include "screens/rewards/RewardOrder.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

constexpr Vec3 FILM_SET{1000, 1000, 1000}, CAPTION_SET{0, 100, 0};   // far from what other cameras see

// Takes its arguments by value, since the caller's are gone by the time a waiting coroutine goes
// on.
static Routine ShowItemRevealCR(Vec2 position, Ptr<RewardInst> reward, bool showCardReveal) {
    while (KivUI::IsShowingUI<PopupItemReveal>()) co_yield NextFrame{};
    // Asked after the wait, during which a battle may have begun.
    if (Morvane::instance->InBattle()) co_return;   // the hub has been left: the account has it anyway
    // Settled before the popup is made, so the mark follows the account as it is at this moment.
    const bool isNew = reward->IsNew() || Rewards::ShowUnownedNewOnReward(reward->rewardType, reward->defId);
    KivUI::Show<PopupItemReveal>(ItemRevealContent{reward, position, isNew, showCardReveal},
                                 {.disableUiBelow = false});
    // Lets a frame pass before the first test, so that the popup has time to appear.
    do co_yield NextFrame{};
    while (KivUI::IsShowingUI<PopupItemReveal>());
}

RoutineHandle Rewards::ShowItemReveal(Vec2 position, const Ptr<RewardInst>& reward, bool showCardReveal) {
    return GAME::RunCR(ShowItemRevealCR(position, reward, showCardReveal));
}

// What a film needs of the scene, given back however it ends.
class FilmSet {
public:
    explicit FilmSet(const Template& cinematic) : film(cinematic.Instantiate(FILM_SET, Quat(1, 0, 0, 0))) {}
    // Also runs when the coroutine that holds the set is destroyed halfway, so a film that is
    // broken off leaves no dark interface behind.
    ~FilmSet() {
        for (const auto& object : {film, caption})
            if (object) object->Destroy();
        for (const auto& camera : resting) SetEnabledTo(camera, true);
    }
    // Neither the interface nor the hub's scene is drawn meanwhile, and their cameras stay where they are.
    void RestCameras() {
        for (const auto& camera : {KivUI::camera, KivUI::cameraWorld}) {
            // Only cameras that were on are noted, so one that was off before the film stays off
            // after it.
            if (!camera || !camera->IsEnabled()) continue;
            camera->SetEnabled(false);
            resting.push_back(camera);
        }
    }
    Ref<CinematicRefs_UI> ShowCaption(const std::string& text, std::optional<Color> color) {
        const auto& prefab = GameDefinition().CinematicUI;
        if (text.empty() || !prefab) return {};
        // Stored before the refs are checked: a caption without valid refs is still destroyed with
        // the set.
        caption = prefab->Instantiate(CAPTION_SET, Quat(1, 0, 0, 0));
        const auto refs = caption->GetComponent<CinematicRefs_UI>();
        if (!refs || !refs->IsValid()) return {};
        refs->CinLabel->SetText(text);
        if (color) refs->CinLabel->SetColor(*color);
        return refs;
    }

    Ref<SceneObject> film, caption;

private:
    std::vector<Ref<Camera>> resting;
};

static Routine ShowFilmCR(Ptr<Template> cinematic, std::string text, std::string skin,
                          std::optional<Color> color) {
    FilmSet set(*cinematic);
    const auto world = set.film->GetComponent<CinematicRefs_World>();
    // Leaves before RestCameras, so a film without valid refs never darkens the interface.
    if (!world || !world->IsValid()) co_return;
    const auto caption = set.ShowCaption(text, color);
    set.RestCameras();
    co_yield Seconds{world->Play(skin)};
    KivAudio::PlaySound(eSoundFXType::GentleLongWhoosh);
    // A camera's filter takes all that was drawn before.
    const auto whiten = [world, caption](float intensity) {
        // With a caption, its camera does the whitening, as it is drawn over the film; without one
        // the film's own camera does.
        if (caption)
            caption->SetIntensity(intensity);
        else if (world)
            world->SetIntensity(intensity);
    };
    const Routine fade =
        KivCR::FloatCounter(whiten, 0, 1, GameDefinition().fadeToWhiteTime, KivUI::curves().slowToFast);
    co_yield fade;
}

Routine Rewards::PlayCinCR(Ptr<Template> cinematic, std::string text, std::string skin,
                           std::optional<Color> textColor) {
    if (!cinematic) co_return;
    // Lives in the coroutine's frame, and so covers the film and the return from white alike.
    const ClickShield shield;
    const Routine film = ShowFilmCR(cinematic, text, skin, textColor);
    co_yield film;
    // By now the film's coroutine has ended and its FilmSet is gone, so the cameras of the
    // interface are on again for this.
    co_yield WhitenMenusCR(1, 0);
}

Ref<CmpParticleEffect> Rewards::AttachStarSparkle(const Ref<Transform>& parent, Vec2 position,
                                                  std::function<bool()> isVisible) {
    const auto effect = CmpParticleEffect::Spawn(
        GameDefinition().starSparkles, position,
        {.infiniteLife = true, .isVisible = [isVisible] { return SafeInvoke(isVisible); }});
    if (effect) effect->transform->SetParent(parent);
    return effect;
}

// An empty `also` counts as true, unlike an empty test given to AttachStarSparkle directly. The
// TypeInfo is kept by reference and must outlive the returned function.
std::function<bool()> Rewards::WhileOnlyPopup(const TypeInfo& popup, std::function<bool()> also) {
    return [&popup, also] { return !KivUI::IsShowingOtherPopup(popup) && (!also || also()); };
}

void Rewards::ClickedStar(const Ref<Transform>& star, bool playSound, bool hideIt) {
    if (playSound) KivAudio::PlaySound(eSoundFXType::StarCollect);
    KivCR::Pop(star, 0.2f, 1, hideIt);
    CmpParticleEffect::Spawn(GameDefinition().whiteExplosion, Vec2(star->Position()));
}

bool Rewards::ShowNewOnReward(eRewardType type, int defId) { return RewardInst{type, defId}.IsNew(); }

bool Rewards::ShowNewOnReward(const RewardInst& held) { return held.IsNew(); }

// Asks another question than the overloads for held rewards: whether the player still lacks it,
// not whether it is unseen.
bool Rewards::ShowNewOnReward(const SeasonRewardDef& offered) {
    return ShowUnownedNewOnReward(offered.rewardType, offered.typeDefId);
}

bool Rewards::ShowUnownedNewOnReward(eRewardType type, int defId) {
    switch (type) {
    case eRewardType::Skin: return !PlayerManager::HasSkin(defId);
    case eRewardType::Card: return !PlayerManager::IsCardOwned(defId);
    case eRewardType::Emote: return !PlayerManager::emotes.ContainsKey(defId);
    // An icon without a definition is never marked.
    case eRewardType::ProfileIcon:
        return KivDefinition::LookupDefinition<PlayerProfileIconDef>(defId) &&
               !PlayerManager::HasProfileIcon(defId);
    default: return false;
    }
}

// Before a prize is taken, ownership decides: a skin that the player already has will come as
// coins. Afterwards the player owns it either way, so the note in prizesInCoins decides instead.
// ShowUnownedNewOnReward answers false for types it does not list, so any other type that is owned
// once would show as coins until taken.
Ptr<RewardInst> Rewards::AsBrought(const Ptr<RewardInst>& reward, const std::string& prize, bool isTaken) {
    const bool isInCoins =
        reward->IsOwnedOnce() &&
        (isTaken ? Contains(PlayerManager::playerData->prizesInCoins, reward->NoteOf(prize))
                 : !ShowUnownedNewOnReward(reward->rewardType, reward->defId));
    return isInCoins ? Ptr<RewardInst>::Make(reward->InCoins()) : reward;
}

int Rewards::SortSeasonRewards(const SeasonRewardDef& a, const SeasonRewardDef& b) {
    return SortSeasonRewardInsts(*a.ToRewardInst(), *b.ToRewardInst());
}

// When only `a` is listed before `b` this gives 0 - 1 = -1, the other way round 1 - 0 = 1, and 0
// when neither goes first.
int Rewards::SortSeasonRewardInsts(const RewardInst& a, const RewardInst& b) {
    return int(IsListedBefore(b, a)) - int(IsListedBefore(a, b));
}
