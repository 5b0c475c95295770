#pragma once
#include "definitions/SharedEnums.hpp"
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CardDef;
class CmpParticleEffect;
class CmpUnitProgressBar;
class Label;
class LetterTween;
class Sprite;
struct ChestPipArgs;
struct RewardInst;

// The large card of a reward that is being revealed, 156 x 204 at rest.
class CmpUnlockedItem : public KivCmp {
public:
    Ptr<RewardInst> rewardInst;
    eRarityType rarity = eRarityType::Null;
    int destinationIndex = 0;   // its place in the dock of the chest screen

    static Ref<CmpUnlockedItem> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<RewardInst>& reward, int backingSortOrder = 0);
    void SetDepthOffset(int offset) override;
    bool IsCard() const;

    // It appears at that point of the interface's world, with sound and flash, and counts its amount.
    void Reveal(const ChestPipArgs& args, Vec2 point, float countTime, bool isNew);
    Routine SlamDownCR(const ChestPipArgs& args, float seconds);
    void Dock(const ChestPipArgs& args, float seconds);   // becomes small: picture and amount
    void Settle(const ChestPipArgs& args);                // has arrived there
    void AddGlow(std::function<bool()> isVisible);        // around the rarer ones
    void TurnOnBacking();
    void Destroy() override;

protected:
    void OnFirstSpawn() override;

private:
    void ShowCardProgress(const CardDef& card);
    void PlayPipSound() const;
    void CountUpFinalRewards(float countTime);
    void ShowDocked(float share);
    void Resize(Routine change);
    void EndEffects();

    Ref<Sprite> Frame_Sprite, TeamFighterSprite_Sprite, ShineStar_Sprite, rarityBorder_Sprite;
    Ref<Label> nameLabel_Label, rarityLabel_Label, amountLabel_Label;
    Ref<LetterTween> nameLabel_LetterTween;
    Ref<Widget> BottomContainer_Widget;
    Ref<Transform> NewContainer_Transform, ProgressContainer_Transform, AmountContainer_Transform;
    Ref<CmpUnitProgressBar> progressBar;
    Ref<CmpParticleEffect> glowEffect, backingEffect;
    int backingSortOrder = 0;
    RoutineHandle countCR, sizeCR, dockCR;
};
