/*
 * Works out where each part of the overlay stands when shown and when hidden, and moves it between
 * the two. Measuring comes first: it takes the present place as the showing one, so the element
 * has to stand there at that moment. After that the instant methods jump, while the transition
 * methods return a routine for the caller to run. A jump sets `showing` at once; a slide leaves
 * that to the callback it gives to KivCR::Move.
 */
#include "ui/OverlayElement.hpp"
#include "core/KivCR.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Widget.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_FLAGS(OverlayElementType, None, currencies, playerProfileTab, debugButton, debugSlideout, backButton,
         leftInfo, rightInfo, timer, abilities, teamFighters, overtime, KOContainers, settingsContainer,
         leaderboardContainer, UNUSED_0, wildcardContainer, inviteFriendContainer)

constexpr float GUI_TRANSITION_IN_SPEED = 0.175f;

std::string ToString(OverlayElementType mask) {
    std::string names;
    // None has no bit to test and is skipped. A mask of 5 gives "currencies, debugButton".
    for (const EnumValue& bit : TypeOf<OverlayElementType>().values)
        if (bit.value != 0 && int(mask) & bit.value)
            names += (names.empty() ? "" : ", ") + std::string(bit.name);
    return names.empty() ? "None" : names;
}

static std::vector<OverlayElement*> ElementsOfType(OverlayElementType type,
                                                   const OverlayElement::List& elements) {
    std::vector<OverlayElement*> found;
    // The type is compared as a whole, so a combination doesn't find elements that have just one
    // of its bits. The pointers are borrowed and last as long as the list keeps its elements.
    for (const auto& element : elements)
        if (element->type == type) found.push_back(element.get());
    if (found.empty())
        KivLogger::LogError("UpdatePositionsOfType() ==> Element Type Not In Dictionary! ({0})",
                            ToString(type));
    return found;
}

void OverlayElement::UpdateAllPositions(const List& elements, int size) {
    for (const auto& element : elements) element->Measure(size);
}

void OverlayElement::UpdatePositionsOfType(OverlayElementType type, const List& elements, int size) {
    for (OverlayElement* element : ElementsOfType(type, elements)) element->Measure(size);
}

OverlayElement* OverlayElement::GetElementAtIndex(OverlayElementType type, const List& elements, int index) {
    const auto ofType = ElementsOfType(type, elements);
    if (InBounds(ofType, index)) return ofType[size_t(index)];
    // An empty result has already been logged by ElementsOfType.
    if (!ofType.empty())
        KivLogger::LogError("UpdatePositionsOfType() ==> Element index out of bounds! ({0})", ToString(type));
    return nullptr;
}

void OverlayElement::InstantShowAll(const List& elements) {
    for (const auto& element : elements) element->InstantShow();
}

void OverlayElement::InstantHideAll(const List& elements) {
    for (const auto& element : elements) element->InstantHide();
}

// The container must exist, as its transform is read here. Both positions stay 0 until the element
// is measured.
OverlayElement::OverlayElement(OverlayElementType type, HUDHideDirection direction,
                               const Ref<Widget>& container, float showDelay, float hideModifier)
    : type(type), hideDirection(direction), transform(container->transform),
      transitionSpeed(GUI_TRANSITION_IN_SPEED), showDelay(showDelay), hideModifier(hideModifier) {}

// Places count from the corner or edge that the element belongs to: mirrored, they lie beyond it.
void OverlayElement::UpdatePositions() {
    showingPosition = hiddenPosition = transform->LocalPosition();
    float& away = MovesSideways() ? hiddenPosition.x : hiddenPosition.y;
    // With a modifier of 1.5, an x of 30 hides at -45. A coordinate of 0 stays 0, which leaves the
    // element no way to slide.
    away *= -hideModifier;
}

void OverlayElement::UpdatePositionsFromSize(int size) {
    showingPosition = hiddenPosition = transform->LocalPosition();
    // Left and Down lead to negative coordinates: a size of 200 hides a Left element at x = -200
    // and an Up one at y = 200. hideModifier plays no part here.
    const bool isBelowZero =
        hideDirection == HUDHideDirection::Left || hideDirection == HUDHideDirection::Down;
    (MovesSideways() ? hiddenPosition.x : hiddenPosition.y) = float(isBelowZero ? -size : size);
}

void OverlayElement::InstantShow() {
    transform->SetLocalPosition({showingPosition, 0});
    SetActiveTo(transform, true);
    showing = true;
}

void OverlayElement::InstantHide() {
    transform->SetLocalPosition({hiddenPosition, 0});
    SetActiveTo(transform, false);
    showing = false;
}

void OverlayElement::KeepOtherAxis(Vec2& position) const {
    // The element may have been shifted across its slide since it was measured; taking the present
    // value keeps the slide straight.
    const Vec2 now = transform->LocalPosition();
    (MovesSideways() ? position.y : position.x) = MovesSideways() ? now.y : now.x;
}

Routine OverlayElement::ShowTransitionCR(float& longest) {
    // This method is no coroutine itself, so its steps happen during the call and `longest` can be
    // read before the routine runs. A delay of 0.1 makes it at least 0.175 + 0.1 = 0.275.
    SetActiveTo(transform, true);
    longest = std::max(longest, transitionSpeed + showDelay);
    KeepOtherAxis(showingPosition);
    // The slide starts from the present place, so an element that was halfway out turns round
    // there. The callback holds `this`, so the element has to outlive the routine.
    return KivCR::Move(transform, transform->LocalPosition(), Vec3(showingPosition, 0), transitionSpeed,
                       KivUI::curves().hugeOverShoot, false, showDelay, [this] { showing = true; });
}

Routine OverlayElement::HideTransitionCR(float& longest) {
    longest = std::max(longest, transitionSpeed);
    KeepOtherAxis(hiddenPosition);
    return KivCR::Move(transform, transform->LocalPosition(), Vec3(hiddenPosition, 0), transitionSpeed,
                       KivUI::curves().transOut, true, 0, [this] { showing = false; });
}
