#pragma once
#include "account/records/CollectionRecords.hpp"
#include "engine/core/Math.hpp"
#include "engine/core/Routine.hpp"
#include <variant>

class CardDef;
class SkeletonAnimation;
class Sprite;
class UISecretFoundRefs;
class UITeam_PageSlotRefs;
struct PageBlowParams;
struct SecretDef;

// Small things that players find by playing around. Screens report what happened; this decides when that is a find,
// shows the banner and tells the server.
class KSecrets {
public:
    static constexpr int PROFILE_ICON_ID = 6;
    static constexpr int DRAGON_CARD_ID = 32;

    enum class eDummyState { NormalIdle, Walking, AngryIdle1, Stunned, AngryIdle2, Dead };

    using Context = std::variant<std::monostate, int, Ptr<CardDef>>;   // a deck's index, or a dropped card

    // Answers whether this report is a find, also of a secret that the player had found before.
    static bool Tick(eSecretType type, const Context& context = {});
    static void Reset(eSecretType type);   // how far the player has come towards it

    static Ptr<SecretDef> GetDef(eSecretType type);
    static std::vector<Ptr<SecretDef>> EnabledDefs();   // on this device
    static eSecretState GetState(eSecretType type);
    static void SetState(eSecretType type, eSecretState state);
    static bool IsSeen(eSecretType type) { return GetState(type) != eSecretState::NotSeen; }
    static bool HasCollectable();

    struct Progress {
        int found = 0, total = 0;
        float Share() const { return total > 0 ? float(found) / float(total) : 0; }
    };
    static Progress GetProgress();
    static int GetTotalSecrets() { return GetProgress().total; }
    static int GetFoundSecrets() { return GetProgress().found; }

    static void SecretFoundFN(SecretDef& secret);

    // SecretScenes.cpp. The deck buttons fly about and come back the way they went.
    static void BlowPages(const PageBlowParams& params);

    // The dummy takes six hits, then hits back, is stunned, follows the pointer and falls at last.
    static Routine DummySecretCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton);   // one hit
    static Routine DummyLoopCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton);
    static Routine DummyStunCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton);
    static Routine DummyDeathCR(Ptr<SecretDef> secret, Ref<SkeletonAnimation> skeleton);

    static void FlashSkel(const Ref<SkeletonAnimation>& skeleton, float duration,
                          std::function<void()> atPeak = nullptr);
    static void HighlightSkel(const Ref<SkeletonAnimation>& skeleton, Color color, float duration);
    static void HighlightSprite(const Ref<Sprite>& sprite, Color color, float duration);
    static void FadeSkel(const Ref<SkeletonAnimation>& skeleton, bool fadeIn, float duration);
    static void Vibrate(float intensity, float duration);   // a pad; phones keep still

    // Each logs an error, and the game goes on.
    static void fatal(const std::string& message);
    static void Assert(bool expression, const std::string& message = "");
    static void echo(const std::string& message);

private:
    static void SecretFoundFX(const SecretDef& secret);
    static Routine BlowPageCR(Ref<UITeam_PageSlotRefs> page, PageBlowParams params);
    static Routine RecordPageCR(Ref<UITeam_PageSlotRefs> page, float duration);
    static Routine GetThePageBackCR(Ref<UITeam_PageSlotRefs> page, float duration);
    static Routine FlashSkelCR(Ref<SkeletonAnimation> skeleton, float duration, std::function<void()> atPeak);
    static Routine HighlightSkelCR(Ref<SkeletonAnimation> skeleton, Color color, float duration);
    static Routine HighlightSpriteCR(Ref<Sprite> sprite, Color color, float duration);
    static Routine FadeSkelCR(Ref<SkeletonAnimation> skeleton, bool fadeIn, float duration);

    static Ref<UISecretFoundRefs> SecretUI;
    static inline RoutineHandle SecretCR;
};
