#pragma once
#include "ui/KivCmp.hpp"

class Sprite;

// Hands the strength of a blurred backdrop to the material that draws it.
class UIBlur : public Component {
public:
    float blurAmount = 0;
    void Update() override;

private:
    float lastVal = -1;
};

// What lies behind a popup, blurred: it grows with the opening and falls with the closing.
class CmpBlur : public KivCmp {
public:
    Ref<Transform> CmpBlur_Transform;
    Ref<UIBlur> CmpBlur_UIBlur;
    Ref<Sprite> CmpBlur_Sprite;
    // May hold one more than once: it is only read to hide them all.
    static std::vector<Ref<CmpBlur>> activeBlurs;

    static Ref<CmpBlur> Spawn(const Ref<Transform>& parent, int depth);
    Routine BlurCR(bool on);
    void Enable(bool on);
    void SetBlurAmount(float amount);
    void Destroy() override;
    static void StaticClean() { activeBlurs.clear(); }

protected:
    void OnFirstSpawn() override;
};
