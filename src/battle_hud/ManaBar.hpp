#pragma once
#include "engine/scene/Component.hpp"

class CmpManaChunk;
class KivCmpDivider;
class KivLabel;
class Sprite;

// The player's mana, point by point. It breaks when the own castle falls and the match goes on.
class ManaBar : public Component {
public:
    void SetUp(int maxMana);   // for a new battle: whole and empty
    void InitManaContainers(int count);
    void Empty();

    // Once a frame. `broken`: the castle has been dead for long enough to show it.
    void Show(float dt, float currentMana, float maxMana, bool engineDied, bool broken);
    void ShowBroken(Color tint);
    void GlowChunks(Color color, float alpha);
    void Explode() const;
    void Spark() const;

    Vec3 LabelPosition() const;

private:
    void UpdateMaxMana(float dt);

    Ref<Sprite> ManaBarBg_Sprite, ManaBarBehindFill_Sprite, ManaBarFill_Sprite, ManaIcon_Sprite;
    Ref<KivLabel> ManaLabel_KivLabel;
    Ref<KivCmpDivider> ManaBarDivider_KivCmpDivider;

    std::vector<Ref<CmpManaChunk>> manaChunks;
    float lastMana = 0, manaDepleteV = 0;   // the first in whole points
    float curManaFlash = 0;                 // seconds since the last one
    size_t curManaFlashIndex = 0;
};
