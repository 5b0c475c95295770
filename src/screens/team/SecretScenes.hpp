#pragma once
#include "engine/core/Ptr.hpp"

struct SecretDef;

// The two secrets that play on the Team page.

// The deck buttons are a safe. Answers whether that one opens it; then they fly about and come back.
bool TurnSafe(SecretDef& secret, int pageIndex);

// The dummy takes six hits, then hits back, is stunned, follows the pointer and falls at last.
void HitDummy(const Ptr<SecretDef>& secret);
