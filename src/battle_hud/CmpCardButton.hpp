#pragma once
#include "battle_hud/HudButton.hpp"
#include "engine/core/Ptr.hpp"

class CardDef;
class KivLabel;
class SpellDef;
struct MorvaneCardButtonData;
struct RuvududoPlayerData;
namespace KV::Morvane::fb {
struct SummonTeamFighterResponse;
}

// One of the three cards in hand. What is still missing of its mana lies dark over the picture. A tap plays it, or says
// that it is to be played as soon as it can be; a spell that has to be aimed waits for a place on the field. Once the
// server agrees the card counts down to its troop and makes room for the next one.
class CmpCardButton : public HudButton {
public:
    static Ref<CmpCardButton> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpCardButton>(parent);
    }
    void SetContent(const RuvududoPlayerData& playerData, const Ptr<MorvaneCardButtonData>& buttonData,
                    int slotIndex);
    void Tick(float dt);
    void Summon();
    void UnQueue() { queuedForSummon = false; }
    void SendCastSpell(Vec3 position);
    void ShowAiming(bool aims);   // lifted, with the icon that takes it back
    void HandleSummonTeamFighterResponse(const KV::Morvane::fb::SummonTeamFighterResponse& answer);
    void ShowEngineDead(Color tint, float manaAlpha);   // from then on the screen owns its look
    void Cleanup() override;
    void Destroy() override;

    static void SetTooltip(const Ptr<CardDef>& card, const Ref<SceneObject>& target, const Ref<Widget>& icon);

    void TutorialActivate();
    void TutorialClick(float tutorialSummonTime);
    void SetFtueTipData(const TutorialBattleTips& tipData);
    void TickFtue(float dt);

private:
    enum class eAnimationState { None, Countdown, Shrinking, SlidingIn };

    void OnFirstSpawn() override;
    void UpdateSpritesAndSetDefs();
    void ShowPicture();
    void ShowCost(bool usable);
    void TryShowCardPoof();
    Ptr<CardDef> RepeatedCard() const;
    Ptr<SpellDef> PlayedSpell() const;
    int FullManaCost() const;
    void StartSummon(float summonTime);
    Routine SummonCR(float summonTime);
    Routine ShowManaUseCR(int manaAmount);

    Ref<Sprite> IconBorder_Sprite, Sprite_Sprite, SpriteDim_Sprite, ManaIcon_Sprite, ArchetypeIcon_Sprite;
    Ref<KivButton> IconBorder_KivButton;
    Ref<Transform> MoveContainer_Transform, CancelIcon_Transform;
    Ref<Widget> ManaContainer_Widget, ManaUseContainer_Widget;
    Ref<Label> ManaReqLabel_Label, CountDownLabel_Label, ManaUseLabel_Label;
    Ref<KivLabel> ManaReqLabel_KivLabel;
    Ref<SkeletonAnimation> ReadyAnim_SkeletonAnimation, TapAnim_SkeletonAnimation;
    std::vector<Ref<Widget>> iconEffects;   // turn grey and flash together

    const RuvududoPlayerData* playerData = nullptr;   // of the battle, which outlasts its buttons
    Ptr<MorvaneCardButtonData> buttonData;
    Ptr<CardDef> cardDef;   // that is shown; none in an empty slot
    Ptr<SpellDef> spellDef;
    int slotIndex = 0, cachedUseNumber = -1;
    int shownLastCard = 0;   // what a repeating spell shows
    bool summonEnabled = false, earlyEnabled = false, queuedForSummon = false, firedOffCardPoof = false;
    eAnimationState animationState = eAnimationState::None;
    float awaitsAnswer = 0;   // seconds, to an order that is under way
    RoutineHandle summonCR, spellMoveCR, manaUseCR;
};
