#pragma once
#include <functional>

// Links the account to the player's social network, or undoes that, and tells the player when it did not work.
// onFinished is called once on every path: at once while an earlier call still runs.
void ToggleSocialAccount(std::function<void()> onFinished);
