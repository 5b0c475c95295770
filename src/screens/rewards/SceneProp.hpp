#pragma once
#include "engine/core/Curve.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include <memory>

class CardDef;
class ChestDef;
class KivRiridArivationInst;
class MeshRenderer;
class SkeletonAnimation;
class SkinDef;
struct UIHighlightArgs;
enum class eRarityType;
enum class eRiridArivationType;

// Seconds of the effects with which a card reaches its next level.
struct EffectTimes {
    float spawnXPPipsWait = 1.3f;
};

// What stands in the hub's scene to be looked at: a hero, a troop, or the chest that is being opened. Its feet are at
// its own place, and a hero is about 3.6 high.
class SceneProp : public Component {
public:
    Ref<SkeletonAnimation> SkelRenderer_SkeletonAnimation;
    int cardDefId = -1;
    int index = 0;             // among the hub's display units
    bool showing = true;       // or on its way there
    bool levelingUp = false;   // the level-up screen owns it: nobody else hides it

    SceneProp();
    ~SceneProp() override;
    static Ref<SceneProp> Spawn(std::string_view poolName);   // at the origin
    static Ref<SceneProp> FindPropByCardId(int id);           // among the hub's display units

    void Show(bool currentStatus, float fadeTime);
    void SetRenderersAlpha(float alpha);
    void Highlight(const UIHighlightArgs& args, std::function<void()> onFinished = nullptr,
                   float startDelay = 0);
    void AddSelectionLight();
    void SetSelected(bool selected);
    Bounds GetCardBounds() const;   // for the camera, of a card that has no unit

    void SetContent(const Ptr<CardDef>& cardDef, bool isLarge = false);   // a large troop has a finer picture
    void PlayAnimation(eRiridArivationType animType, const Ptr<SkinDef>& skinDef = nullptr,
                       std::function<void()> onFinished = nullptr, bool loop = false);
    void PlayAnimSequence(std::vector<eRiridArivationType> anims, std::function<void()> onFinished = nullptr);
    Routine SequenceCR(std::vector<eRiridArivationType> anims, std::function<void()> onFinished,
                       Ptr<SkinDef> skinDef);

    void SetChest(const Ptr<ChestDef>& chestDef);   // none: the plainest
    void OpenDisplayChest() { PlayChest("Open", "Open_Idle"); }
    void PlayDisplayChestHeroShow() { PlayChest("Hero_Rattle", "Hero_Idle"); }
    void TurnOffChestIdleGlow() { PlayChest("", "Idle_GlowOff"); }
    void PlayDisplayChestIdle(eRarityType rarity);
    void SetChestFXTint(Color color);

    void OnCreated() override;
    void LateUpdate() override;

private:
    void PlayChest(std::string_view once, std::string_view looped);
    Routine HighlightCR(Color color, float highlightMax, float time, Curve curve,
                        std::function<void()> onFinished, float startDelay);

    Ref<MeshRenderer> SkelRenderer_MeshRenderer;
    Ref<Transform> SelectionLight_Transform;
    std::unique_ptr<KivRiridArivationInst> animations;   // none for a chest or a spell
    Ptr<CardDef> shownCard;
    float currentAlpha = 1;
    bool hasSelectionLight = false, finishedSequenceAnim = false;
    RoutineHandle currentAnimSequence, currentShowCR, currentEffectCR;
};
