/*
 * Changes widgets, tabs, tweens and cameras in place, and moves transforms over several frames.
 * HoverItWhileCR builds its swing from MoveItLocalCR, which asks Displacement::TargetFrom once, at
 * its start, for the place to reach. On a repeated call the scroll view helpers reuse the
 * component they find, while AddTweenFromTo adds another one.
 */
#include "ui/KivUITools.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/CenterOnChild.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/Tween.hpp"
#include "ui/Flash.hpp"
#include "ui/KivUI.hpp"
#include "ui/UIBase.hpp"

Vec3 Displacement::TargetFrom(Vec3 current) const {
    // One position is enough to switch both offsets off, and an axis without one keeps its value.
    // From (2, 3, 1), PositionX 5 leads to (5, 3, 1); OffsetY 4 alone leads to (2, 7, 1).
    if (PositionX || PositionY)
        return {PositionX.value_or(current.x), PositionY.value_or(current.y), current.z};
    return current + Vec3(OffsetX.value_or(0), OffsetY.value_or(0), 0);
}

std::string KivUITools::Colorize(std::string_view text, std::string_view hexColor) {
    return KivUtils::WrapInHexColor(text, hexColor);
}

std::string KivUITools::Colorize(std::string_view text, Color color) {
    return Colorize(text, KivUtils::ColorToHex(color));
}

void KivUITools::SetMaxDimensions(const Ref<Widget>& widget, int more) {
    if (widget) widget->SetSize(int(KivUI::cachedSize.x) + more, int(KivUI::cachedSize.y) + more);
}

void KivUITools::FlashAndPop(const Ref<Transform>& target, float popTime, float popAmount) {
    if (!target) return;
    FlashAll(target);
    KivCR::Pop(target, popTime, popAmount);
}

void KivUITools::SetTabSelected(bool selected, const Ref<Sprite>& tab) {
    tab->SetSprite(selected ? "tab_selected" : "tab");
}

void KivUITools::SetTabSelected(bool selected, const Ref<Sprite>& tab, const Ref<Transform>& icon,
                                const Ref<Tween>& tween) {
    SetTabSelected(selected, tab);
    icon->SetLocalPosition({0, selected ? 12 : 10, 0});
    tween->SetEnabled(selected);
    tween->ResetToBeginning();
}

Ref<TweenPosition> KivUITools::AddTweenFromTo(const Ref<SceneObject>& object, Vec2 from, Vec2 to,
                                              Curve curve) {
    const auto tween = object->AddComponent<TweenPosition>();
    tween->from = {from, 0};
    tween->to = {to, 0};
    tween->curve = std::move(curve);
    tween->style = eTweenStyle::Loop;
    return tween;
}

Ref<Widget> KivUITools::GetAnchoredWidget(eUIPosition position, const Ref<Transform>& target,
                                          bool updateAnchorsOnUpdate) {
    // Shares of the target's width and height, indexed by eUIPosition, so the order of that enum
    // has to match: entry 5, {0.5, 1}, is the middle of the top edge.
    constexpr Vec2 SHARES[] = {{1, 0}, {0, 0}, {0.5f, 0}, {1, 1}, {0, 1}, {0.5f, 1}, {0, 0.5f}, {1, 0.5f}};
    const auto object = SceneObject::Make(NameOf(position), target);
    object->layer = target->object->layer;
    const auto widget = object->AddComponent<Widget>();
    if (position == eUIPosition::Center) return widget;
    widget->anchorUpdate = updateAnchorsOnUpdate ? eAnchorUpdate::EveryFrame : eAnchorUpdate::OnEnable;
    if (size_t(position) >= std::size(SHARES)) return widget;
    const Vec2 share = SHARES[size_t(position)];
    // Offsets of -1 and 1 around the same share make a square of 2 units centred on that point.
    widget->leftAnchor = {target, share.x, -1};
    widget->rightAnchor = {target, share.x, 1};
    widget->bottomAnchor = {target, share.y, -1};
    widget->topAnchor = {target, share.y, 1};
    widget->ResetAnchors();
    widget->UpdateAnchors();
    return widget;
}

Ref<DragScrollView> KivUITools::MakeSVItem(const Ref<SceneObject>& item, const Ref<ScrollView>& list) {
    const auto drag = GetOrAddComponent<DragScrollView>(item);
    drag->scrollView = list;
    return drag;
}

void KivUITools::OneShotCenterOn(const Ref<SceneObject>& parent, const Ref<Transform>& target,
                                 std::function<void()> onFinished) {
    const auto centering = GetOrAddComponent<CenterOnChild>(parent);
    // A second call on the same parent, made before the centring ends, reuses the component and
    // replaces this callback, so the first onFinished is dropped.
    centering->onFinished = [centering, onFinished = std::move(onFinished)] {
        if (centering) centering->Destroy();
        SafeInvoke(onFinished);
    };
    centering->CenterOn(target);
}

void KivUITools::RenderCameraToTexture(const Ref<Camera>& camera, RenderTarget& texture, eClear clear) {
    const eClear before = std::exchange(camera->clear, clear);
    camera->RenderInto(texture);
    // The camera goes on with its usual work afterwards, so its own clear mode has to come back.
    camera->clear = before;
}

Ptr<Texture> KivUITools::ExtractTexFromAtlas(const Atlas& atlas, std::string_view spriteName) {
    Image pixels = atlas.CutOut(spriteName);
    return pixels ? Ptr<Texture>::Make(std::move(pixels), eTextureFilter::Point) : Ptr<Texture>();
}

Routine KivUITools::MoveItLocalCR(Ref<Transform> target, Displacement displacement, float duration,
                                  Curve curve, std::function<void()> onFinished) {
    if (!target) co_return;
    const Vec3 start = target->LocalPosition(), end = displacement.TargetFrom(start);
    // A duration of 0 or less skips the loop and jumps to the end at once. With 0.5 seconds and
    // frames of 0.2, t runs through 0.4, 0.8 and 1.2.
    for (float t = 0; duration > 0 && target && t < 1;) {
        t += Clock::unscaledDt / duration;
        target->SetLocalPosition(start + (end - start) * curve.At(t));
        co_yield NextFrame{};
    }
    // Since t can pass 1 and a curve need not end at 1, the exact end is set here. onFinished is
    // called even if the target vanished on the way.
    if (target) target->SetLocalPosition(end);
    SafeInvoke(onFinished);
}

Routine KivUITools::HoverItWhileCR(Ref<Transform> it, float amount, float speed,
                                   std::function<bool()> condition, std::function<void()> onDone) {
    const Vec3 rest = it->LocalPosition();
    const auto move = [&](float share) {
        // Doubling the share keeps the pace even: at speed 2 the half ways take 0.5 seconds each
        // and the full way 1, so a round lasts 2 seconds whatever the amount.
        return MoveItLocalCR(it, Displacement::ToOffsetY(amount * share), 2 * std::abs(share) / speed);
    };
    // The condition is asked between rounds, so a round once begun is finished first. Its shares
    // add up to 0: with an amount of 10 the object goes to -5, to +5 and back to 0.
    while (it && (condition ? condition() : it->object->IsActiveInHierarchy())) {
        co_yield move(-0.5f);
        co_yield move(1);
        co_yield move(-0.5f);
    }
    if (it) it->SetLocalPosition(rest);
    SafeInvoke(onDone);
}
