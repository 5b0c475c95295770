#pragma once
#include "engine/core/Routine.hpp"
#include "ui/KivCmp.hpp"
#include <optional>

class Label;
class Sprite;
struct TipContent;

// A bubble that points the player at something in a battle. It goes after its lifetime, or without one when the battle
// says that its reason is gone.
class CmpTip : public KivCmp {
public:
    struct Options {
        Vec3 place{0};           // in the interface's world
        Ref<Transform> follow;   // on the field, in its stead
        bool rightFacing = true;
        int depth = 0;
        float deathTime = -1;   // above 0 in place of the kind's, like the token
        std::string descToken;
        std::optional<Color> labelColor, bgColor;   // of a small label
    };
    // The kind belongs to the tuning, which stays.
    static Ref<CmpTip> Spawn(const Ref<Transform>& parent, const TipContent& kind, const Options& options);
    static void TickCurrent(float dt);

    static bool ShowingTip(const TipContent& kind);
    static bool TipPassesTrophyCheck(const TipContent& kind, int64_t trophies);
    static void KillTip(const TipContent& kind);   // at once, like the next
    static void KillAll();
    static void HideAll();
    static void StaticCleanup() { KillAll(); }

    bool Is(const TipContent& kind) const;
    void Destroy() override;

    Ref<Transform> IconContainer_Transform, BubbleContainer_Transform, MiniLabelContainer_Transform;
    Ref<Label> IconDesc_Label, BubbleDesc_Label, MiniLabelDesc_Label;
    Ref<Sprite> Icon_Sprite, MiniLabelBgShadow_Sprite, MiniLabelArrowShadow_Sprite;

private:
    void SetContent(const Options& options);
    void Place(Vec3 anchor);
    void Tick(float dt);
    void HideEffect();
    Routine ShowEffectCR();
    Routine HideEffectCR();

    static inline std::vector<Ref<CmpTip>> currentTips;   // oldest first

    const TipContent* c = nullptr;
    Ref<Transform> followT;
    bool dead = false, hiding = false, rightFacing = true, useDeathTime = false;
    float currentDeathTime = 0;
    RoutineHandle currentCR;   // while it pops in or out
};
