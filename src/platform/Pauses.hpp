#pragma once
#include "core/Pause.hpp"

// What the overlay holds back while one of them lives.
using BalancePause = Pause<struct ShownBalances>;
using ToastPause = Pause<class ChallengeToasts>;
