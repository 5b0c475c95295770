/*
 * Turns a touch on a track into a value from 0 to 1 and lays out the parts that show it. Press and
 * drag both go through FollowFinger, which reads the touch as a share of the track, and on to
 * SetValue, which stores, draws and then notifies. The scroll bar replaces only the two ends of
 * that path, ValueAt and Show, and these must stay each other's inverse or the bar would jump
 * under the finger.
 */
#include "engine/ui/Slider.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/Widget.hpp"

KV_ENUM(eSliderDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)
KV_RECORD(Slider, Component, direction, foreground, thumb, steps, value)
KV_RECORD(ScrollBar, Slider, barSize)

void Slider::SetValue(float newValue, bool notify) {
    newValue = Clamp01(newValue);
    // With 5 steps there are 4 gaps: 0.6 becomes 2.4, rounds to 2 and gives 0.5.
    if (steps > 1) newValue = std::nearbyint(newValue * float(steps - 1)) / float(steps - 1);
    if (newValue == value) return;
    value = newValue;
    Show();
    if (!notify || !onChange) return;
    // Put back afterwards, so a slider that is changed inside another's onChange leaves the outer
    // one current.
    const auto before = std::exchange(current, this);
    Guarded("Slider::onChange", onChange);
    current = before;
}

void Slider::OnPressed(bool down) {
    if (down)
        FollowFinger();
    else if (onDragFinished)
        onDragFinished();
}

void Slider::OnDragged(Vec2) { FollowFinger(); }

void Slider::FollowFinger() {
    const auto track = GetComponent<Widget>();
    if (!track) return;
    const Rect box = track->LocalBox();
    // ValueAt's shares divide by both sides.
    if (box.width <= 0 || box.height <= 0) return;
    const Vec2 at = transform->ToLocal(UICamera::WorldAt(UICamera::Touch().position));
    SetValue(ValueAt({(at.x - box.x) / box.width, (at.y - box.y) / box.height}));
}

float Slider::ValueAt(Vec2 share) const {
    const float along = IsHorizontal() ? share.x : share.y;
    return IsInverted() ? 1 - along : along;
}

// Gives a part of the track to the foreground; `from` counts from the side where the value is 0.
static void CoverTrack(Widget& foreground, const Rect& track, bool horizontal, bool inverted, float from,
                       float length) {
    // A stretch from 0.2 with length 0.3 starts at 0.5 when counted from the other side.
    if (inverted) from = 1 - from - length;
    const Rect box = horizontal
                         ? Rect{track.x + track.width * from, track.y, track.width * length, track.height}
                         : Rect{track.x, track.y + track.height * from, track.width, track.height * length};
    foreground.SetSize(RoundToInt(box.width), RoundToInt(box.height));
    const Vec2 pivot = foreground.Pivot();
    foreground.transform->SetLocalPosition({box.x + pivot.x * box.width, box.y + pivot.y * box.height, 0});
}

void Slider::Show() {
    const auto track = GetComponent<Widget>();
    if (!track) return;
    const Rect box = track->LocalBox();
    if (foreground) CoverTrack(*foreground, box, IsHorizontal(), IsInverted(), 0, value);
    if (!thumb) return;
    const float along = IsInverted() ? 1 - value : value;
    thumb->SetPosition(transform->ToWorld(IsHorizontal()
                                              ? Vec3(box.x + box.width * along, box.Center().y, 0)
                                              : Vec3(box.Center().x, box.y + box.height * along, 0)));
}

void ScrollBar::SetBarSize(float share) {
    share = Clamp01(share);
    if (share == barSize) return;
    barSize = share;
    Show();
}

void ScrollBar::Show() {
    const auto track = GetComponent<Widget>();
    if (track && foreground)
        CoverTrack(*foreground, track->LocalBox(), IsHorizontal(), IsInverted(), Value() * (1 - barSize),
                   barSize);
}

float ScrollBar::ValueAt(Vec2 share) const {
    // With a bar of 0.2, the middle travels from 0.1 to 0.9, so a touch at 0.3 gives 0.2 / 0.8 =
    // 0.25. Touches nearer the ends fall outside 0 to 1 and SetValue clamps them.
    const float along = Slider::ValueAt(share);
    // The finger holds the bar's middle.
    return barSize >= 1 ? Value() : (along - barSize / 2) / (1 - barSize);
}
