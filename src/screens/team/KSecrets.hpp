#pragma once
#include "account/records/CollectionRecords.hpp"
#include "engine/core/Routine.hpp"
#include <variant>

class CardDef;
class UISecretFoundRefs;
struct SecretDef;

// Small things that players find by playing around. Screens report what happened; this decides when that is a find,
// shows the banner and tells the server.
class KSecrets {
public:
    static constexpr int PROFILE_ICON_ID = 6;
    static constexpr int DRAGON_CARD_ID = 21;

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

private:
    static void SecretFoundFX(const SecretDef& secret);

    static Ref<UISecretFoundRefs> SecretUI;
    static inline RoutineHandle SecretCR;
};
