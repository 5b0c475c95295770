#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"

class Transform;
struct UIHighlightArgs;

// Operations on all the widgets that can be seen on an object and below it.

void FlashAll(const Ref<Transform>& root, const UIHighlightArgs& highlight);
void FlashAll(const Ref<Transform>& root);   // as for a click
Bounds WorldBoundsOf(const Ref<Transform>& root);
