#pragma once
#include "ui/KivCmp.hpp"

class Sprite;

// One step of a hero's rank within a battle.
class CmpRankChevron : public KivCmp {
public:
    static Ref<CmpRankChevron> Spawn(const Ref<Transform>& parent) {
        return ObjFromPrefab<CmpRankChevron>(parent);
    }
    // `colorT` is its place in the row, 0 to 1.
    void SetActive(bool active, float colorT, bool playActiveEffect);

private:
    void OnFirstSpawn() override { SetActive(false, 0, false); }

    Ref<Sprite> CmpRankChevron_Sprite;
};
