#pragma once
#include "core/RoutineHost.hpp"

class Widget;

// What the overlay can show, in menus and in battle. Screens ask for a combination.
enum class OverlayElementType : int {
    None = 0,
    currencies = 1,
    playerProfileTab = 2,
    debugButton = 4,
    debugSlideout = 8,
    backButton = 16,
    leftInfo = 32,
    rightInfo = 64,
    timer = 128,
    abilities = 256,
    teamFighters = 512,
    overtime = 1024,
    KOContainers = 2048,
    settingsContainer = 4096,
    leaderboardContainer = 8192,
    UNUSED_0 = 16384,
    wildcardContainer = 32768,
    inviteFriendContainer = 65536
};
constexpr OverlayElementType operator|(OverlayElementType a, OverlayElementType b) {
    return OverlayElementType(int(a) | int(b));
}
constexpr bool Has(OverlayElementType mask, OverlayElementType all) {
    return (int(mask) & int(all)) == int(all);
}
constexpr OverlayElementType Without(OverlayElementType mask, OverlayElementType bits) {
    return OverlayElementType(int(mask) & ~int(bits));
}
std::string ToString(OverlayElementType mask);   // the names of its bits

enum class HUDHideDirection { Up, Down, Left, Right };

// A part of the overlay that slides in from its edge of the screen and out again.
class OverlayElement {
public:
    using List = std::vector<std::unique_ptr<OverlayElement>>;
    static constexpr int MIRRORED = -1;   // in place of a size

    static void UpdateAllPositions(const List& elements, int size = MIRRORED);
    // These two log it when there is no such element. The index counts those of that type.
    static void UpdatePositionsOfType(OverlayElementType type, const List& elements, int size = MIRRORED);
    static OverlayElement* GetElementAtIndex(OverlayElementType type, const List& elements, int index);
    static void InstantShowAll(const List& elements);
    static void InstantHideAll(const List& elements);

    OverlayElement(OverlayElementType type, HUDHideDirection direction, const Ref<Widget>& container,
                   float showDelay, float hideModifier);

    OverlayElementType type;
    HUDHideDirection hideDirection;
    Ref<Transform> transform;
    Vec2 showingPosition{0}, hiddenPosition{0};
    float transitionSpeed;                 // seconds of a slide
    float showDelay, hideModifier;         // the modifier stretches the way out
    bool showing = false;                  // has come in and not left
    std::function<bool()> showPredicate;   // may keep it away although the mask names it

    bool IsWantedBy(OverlayElementType mask) const {
        return Has(mask, type) && (!showPredicate || showPredicate());
    }
    void UpdatePositions();                   // from where it stands now
    void UpdatePositionsFromSize(int size);   // hides that far beyond its edge
    void InstantShow();
    void InstantHide();
    Routine ShowTransitionCR(float& longest);   // raises `longest` to its own duration at once
    Routine HideTransitionCR(float& longest);

private:
    bool MovesSideways() const { return hideDirection >= HUDHideDirection::Left; }
    void Measure(int size) { size == MIRRORED ? UpdatePositions() : UpdatePositionsFromSize(size); }
    void KeepOtherAxis(Vec2& position) const;
};
