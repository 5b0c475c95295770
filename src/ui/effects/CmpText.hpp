/*
 * Gives a floating text that runs by itself from Spawn on. A Ref kept by the caller becomes empty
 * when the lifetime is over, so test it before use.
 */
#pragma once
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
struct TextEffectConfig;

// A word that floats up, fades, and goes by itself.
class CmpText : public KivCmp {
public:
    static Ref<CmpText> Spawn(const Ref<Transform>& parent, Vec3 worldPos, const TextEffectConfig& config,
                              const std::string& text);

    Ref<Widget> CmpText_Widget;
    Ref<Label> text_Label;
    Ref<Sprite> LeftIcon1_Sprite, LeftIcon2_Sprite, RightIcon1_Sprite, RightIcon2_Sprite;

private:
    void ShowSideIcons(const TextEffectConfig& config);
    Routine ShowNumberEffectCR(TextEffectConfig config);
};
