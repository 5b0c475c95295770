/*
 * Decides when something the player did counts as finding a secret, then celebrates and records
 * it. Tick looks up the definition, lets IsFind judge the report by the secret's type, and hands a
 * find to SecretFoundFN, which shows the banner, stores the new state and tells the server the
 * first time only. How far the player has come is kept in the shared SecretDef, so several of the
 * checks count as they test, and asking twice is not the same as asking once. Until the
 * definitions are loaded, lookups come back null and Tick answers false.
 */
#include "screens/team/KSecrets.hpp"
#include "account/Ask.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/CollectionRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "content/KivDefinition.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/KivLogger.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SecretDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/LetterTween.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/team/InnerScreenTeam.hpp"
#include "screens/team/MenuEffects.hpp"
#include "screens/team/PopupSecrets.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/UIBase.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

// The banner.
class UISecretFoundRefs : public BaseRefs {
public:
    Ref<class Widget> Widget;
    Ref<Label> TitleLabel, DescLabel;
    Ref<LetterTween> DescLabelFX;
    std::vector<Ref<Sprite>> Stars;
};
KV_RECORD(UISecretFoundRefs, BaseRefs, Widget, TitleLabel, DescLabel, DescLabelFX, Stars)

Ref<UISecretFoundRefs> KSecrets::SecretUI;

// With the 0.3 seconds that GrowInCR takes, the banner is on screen for about 5 seconds.
constexpr float BANNER_SECONDS = 4, BANNER_FADE_SECONDS = 0.75f;
// The fade outlasts the interval, so the stars overlap: the third starts at 0.25 seconds and is
// done at 1.1.
constexpr float STAR_FADE_SECONDS = 0.85f, STAR_INTERVAL = 0.125f;

// A null definition counts as disabled, so callers can pass what GetDef returns without a test of
// their own.
static bool IsEnabled(const Ptr<SecretDef>& secret) {
    return secret && !secret->IsDisabled(KivPlatform::Instance().GetPlatformType());
}

// The count must reach DECK_SLOTS, so a deck with one troop, or with an id that has no card
// definition, does not qualify.
static bool HasOnlySpells(const Ptr<TeamInst>& team) {
    const auto isSpell = [](int id) {
        const auto card = KivDefinition::LookupDefinition<CardDef>(id);
        return card && card->IsSpellCard();
    };
    return team && std::ranges::count_if(team->equippedCardsDefIds, isSpell) == PlayerManager::DECK_SLOTS;
}

// With a goal of 3, two knocks shake the egg and the third cracks it. The find then raises Finds
// in SecretFoundFN, so later knocks do nothing.
static bool KnockOnEgg(SecretDef& secret) {
    if (secret.Finds != 0 || !PopupSecrets::Instance) return false;
    const bool cracks = ++secret.Ticks >= secret.GoalTicks;
    cracks ? PopupSecrets::Instance->CrackEgg() : PopupSecrets::Instance->ShakeEgg();
    return cracks;
}

// The deck buttons are a safe. Answers whether that one opens it.
static bool TurnSafe(SecretDef& secret, int pageIndex) {
    const auto team = InnerScreenTeam::instance;
    // Presses do not count while the first page is flying.
    if (!team || team->PageSlotRefs[0]->IsFlying()) return false;
    const std::string code = Settings::Get("SAFE_CODE", "12321");
    const char turned = char('1' + pageIndex);
    // Ticks is the number of digits matched so far, and so the place of the next one; the length
    // test comes first to keep that index inside the code. A wrong digit starts over, but counts
    // as the first of a new try if the code begins with it: after 1 and 2, where 3 is due, a 1
    // leaves Ticks at 1, not 0.
    if (secret.Ticks >= std::ssize(code) || code[size_t(secret.Ticks)] != turned) {
        secret.Ticks = 0;
        if (!code.starts_with(turned)) return false;
    }
    // GoalTicks, not the length of the code, decides when the safe opens, so a change to one must
    // suit the other.
    if (++secret.Ticks != secret.GoalTicks) return false;
    KSecrets::BlowPages(team->BlowParams);
    return true;
}

// While InSequence is set, a hit starts no further routine.
static void HitDummy(const Ptr<SecretDef>& secret) {
    const auto team = InnerScreenTeam::instance;
    if (team && team->PracticeDummyAnim->IsValid() && !secret->InSequence)
        GAME::RunCR(KSecrets::DummySecretCR(secret, team->PracticeDummyAnim));
}

static bool IsFind(const Ptr<SecretDef>& secret, const KSecrets::Context& context) {
    using enum eSecretType;
    const PlayerClientData& player = *PlayerManager::playerData;
    switch (secret->Type) {
    case ClickedAbout:
    case YouOnTheNews:
    case ChangeName:
    case ShareDeck:
    case FindSecrets:
    case BeatFriend: return true;
    // Answers true on the report that reaches the goal; SecretFoundFN then sets Ticks back to 0,
    // and the count can begin again.
    case StarBurster: return secret->Ticks < secret->GoalTicks && ++secret->Ticks == secret->GoalTicks;
    case Famous: return std::ssize(player.friendData->friends) >= secret->GoalTicks;
    case AllSpells: return HasOnlySpells(PlayerManager::CurrentTeam());
    case DragonDrop: {
        // get_if gives null when the context holds no card, and the card in it may itself be null,
        // so both are tested before the id is read.
        const auto* card = std::get_if<Ptr<CardDef>>(&context);
        return card && *card && (*card)->id == KSecrets::DRAGON_CARD_ID;
    }
    case FreeGifts: return player.currentFreeItemData->totalCollected >= secret->GoalTicks;
    case ProfileIcon: return player.profileIconId == KSecrets::PROFILE_ICON_ID;
    case DummyBeater: HitDummy(secret); return false;   // the dummy tells when it has had enough
    case MasterOfUnlocking:
        // The first test keeps std::get from throwing on a report that carries no deck index.
        return std::holds_alternative<int>(context) && TurnSafe(*secret, std::get<int>(context));
    case CrackEgg: return KnockOnEgg(*secret);
    default: KSecrets::fatal(Formatted("Not Implemented: {0}", secret->Type)); return false;
    }
}

// Each star fades in by a routine of its own, so this one waits only for the interval. The banner
// is tested on every pass, since it may go during a wait.
static Routine ShowStarsCR(Ref<UISecretFoundRefs> banner) {
    for (size_t i = 0; banner && i < banner->Stars.size(); ++i) {
        Show(banner->Stars[i]);
        banner->Stars[i]->SetAlpha(0);
        GAME::RunCR(KivCR::FadeInCR(banner->Stars[i], 1, STAR_FADE_SECONDS));
        co_yield Seconds{STAR_INTERVAL};
    }
}

static Routine SecretFoundCR(Ref<UISecretFoundRefs> banner, std::string name) {
    CmpParticleEffect::Spawn(GameDefinition().wildCardHitExplosion, Vec2(banner->T->Position()));
    KivAudio::PlaySound(eSoundFXType::CardLevelupAvailable);
    KivAudio::PlaySound(eSoundFXType::SecretFound);
    Show(banner);
    banner->TitleLabel->SetText(KivLoc::GetText("secret_found"));
    banner->DescLabel->SetText(name);
    Replay(*banner->DescLabelFX);
    // An earlier find may have left the banner faded and its stars shown, so both are put back
    // before it grows. The stars return at the peak, when GrowInCR calls the function it is given.
    banner->Widget->SetAlpha(1);
    SetAllActiveTo(banner->Stars, false);
    const Routine grow = GrowInCR(banner->T, [banner] { GAME::RunCR(ShowStarsCR(banner)); });
    co_yield grow;
    co_yield Seconds{BANNER_SECONDS};
    if (banner) co_yield KivCR::FadeCR(banner->Widget, 1, 0, BANNER_FADE_SECONDS);
    if (banner) SetActiveTo(banner, false);
}

bool KSecrets::Tick(eSecretType type, const Context& context) {
    const auto secret = GetDef(type);
    // IsFind comes last because it uses the secret and playerData untested and may advance the
    // count.
    if (!IsEnabled(secret) || !PlayerManager::playerData || !IsFind(secret, context)) return false;
    SecretFoundFN(*secret);
    return true;
}

// Finds stays as it is, so an egg that has cracked does not crack again after a reset.
void KSecrets::Reset(eSecretType type) {
    const auto secret = GetDef(type);
    if (!IsEnabled(secret)) return;
    secret->State = secret->Ticks = 0;
    secret->InSequence = false;
}

Ptr<SecretDef> KSecrets::GetDef(eSecretType type) {
    return DefManager::secretsDataFile ? DefManager::secretsDataFile->GetSecretDef(type) : nullptr;
}

std::vector<Ptr<SecretDef>> KSecrets::EnabledDefs() {
    std::vector<Ptr<SecretDef>> enabled;
    if (DefManager::secretsDataFile)
        std::ranges::copy_if(DefManager::secretsDataFile->secretDefs, std::back_inserter(enabled), IsEnabled);
    return enabled;
}

eSecretState KSecrets::GetState(eSecretType type) {
    const auto held = PlayerManager::secrets.GetInst(type);
    return held ? held->State : eSecretState::NotSeen;
}

void KSecrets::SetState(eSecretType type, eSecretState state) {
    PlayerManager::secrets.AddInst(Ptr<SecretInst>::Make(SecretInst{type, state}), true);
}

bool KSecrets::HasCollectable() {
    return std::ranges::any_of(PlayerManager::secrets.GetList(),
                               [](const auto& secret) { return secret->IsReadyToCollect(); });
}

// Secrets disabled on this device count in neither number, so found cannot exceed total: with 12
// enabled and 3 of them seen, Share gives 0.25.
KSecrets::Progress KSecrets::GetProgress() {
    Progress progress;
    if (!DefManager::secretsDataFile) return progress;
    for (const auto& secret : DefManager::secretsDataFile->secretDefs) {
        if (!IsEnabled(secret)) continue;
        ++progress.total;
        progress.found += IsSeen(secret->Type);
    }
    return progress;
}

void KSecrets::SecretFoundFN(SecretDef& secret) {
    secret.Ticks = 0;
    ++secret.Finds;
    // A secret seen before only has its count restarted and Finds raised. This must be asked
    // before SetState, which would make every find look like an old one.
    if (IsSeen(secret.Type)) return;
    SecretFoundFX(secret);
    SetState(secret.Type, eSecretState::SeenNotCollected);
    const auto request = Ptr<FoundSecretRequest>::Make();
    request->secret = secret.Type;
    KivApiServer::SendRequest("player/foundSecret", request, {});
}

void KSecrets::fatal(const std::string& message) { KivLogger::LogError("[KSecrets::Fatal] {0}", message); }

void KSecrets::Assert(bool expression, const std::string& message) {
    if (!expression) KivLogger::LogError("[KSecrets::Assert]{0}", message.empty() ? "" : " " + message);
}

void KSecrets::echo(const std::string& message) { KivLogger::LogError("[KSecrets::Echo] {0}", message); }

void KSecrets::SecretFoundFX(const SecretDef& secret) {
    // Without an overlay there is no banner, but SecretFoundFN still stores the find and reports
    // it.
    if (!ScreenOverlay::instance) return;
    // The banner is made once and kept for later finds; it is made again only if it has gone
    // since.
    if (!SecretUI) {
        const auto prefab = KivRes::LoadRes<Template>("UI/Components/CmpSecretFound");
        if (!prefab) return fatal("Couldn't load secrets prefab");
        SecretUI = prefab->Instantiate(ScreenOverlay::instance->transform)
                       ->GetComponentInChildren<UISecretFoundRefs>(true);
    }
    // Otherwise the routine of an earlier find would go on and fade the banner out in the middle
    // of the new one.
    GAME::StopCR(SecretCR);
    SecretCR = GAME::RunCR(SecretFoundCR(SecretUI, secret.GetName()));
}
