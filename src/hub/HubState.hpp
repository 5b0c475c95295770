#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Routine.hpp"
#include "hub/MainSelection.hpp"
#include <functional>

class UIBase;

// Whether something may open, close or move on the hub now. One of these three fits:

// 1. It comes by itself: an answer, a timer, a link, another player. By then the player may be anywhere, also in a match,
// so it takes its turn: once nothing is open above the hub, none of its messages and no lesson goes on, nothing waits for
// the server, no shield keeps taps away, and nothing moves. It never waits for a page: ShowChangesOnHub has the one in view
// tell what is new, and so does coming to another.
void WhenHubIsFree(std::function<void()> code);
// The same in a flow. With a page only while that one is in view: for what a page says of itself, and for what nobody can
// put off.
KeepWaiting UntilHubIsFree(eMainSelectionType onPage = eMainSelectionType::None);
// Whatever moves: for what stays in view, and for timers.
bool IsHubFree(eMainSelectionType onPage = eMainSelectionType::None);
// Word about what the player did in a popup: at once while that has the focus, else in its turn, too.
void WhenFreeOn(const Ref<UIBase>& popup, std::function<void()> code);

// 2. The player taps a button on or around the pages. A tap that comes too early is dropped.
bool HubTakesTaps();

// 3. A flow that has the hub for itself lets screens, pages and overlay come to rest before it goes on.
bool HubIsMoving();
KeepWaiting UntilCalm();
