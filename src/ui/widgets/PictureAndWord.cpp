/*
 * Shifts a picture and a text sideways so that the two, with their gap, are centred as one. The
 * component repeats this when the printed width of its word changes.
 */
#include "ui/widgets/PictureAndWord.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"

KV_RECORD(PictureAndWord, Component, picture, word, mark)

constexpr float WORD_GAP = 10;

void CenterTogether(const Ref<Sprite>& picture, const Ref<Label>& text, float gap) {
    if (!IsActive(picture)) return SetLocalX(text->transform, 0);
    // A picture of 40, a gap of 10 and a text of 100 put the text at 25 and the picture at -55.
    // With centred pivots they reach from -75 to 75.
    SetLocalX(text->transform, (float(picture->Width()) + gap) / 2);
    SetLocalX(picture->transform, -(text->PrintedSize().x + gap) / 2);
}

void PictureAndWord::LateUpdate() {
    const float width = word->PrintedSize().x;
    if (std::exchange(centeredWidth, width) == width) return;
    CenterTogether(picture, word, WORD_GAP);
    if (mark) SetLocalX(mark, picture->transform->LocalPosition().x);
}
