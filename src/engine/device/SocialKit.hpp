#pragma once
#include <functional>

// The social network's library on a phone. The stand-in starts in the next frame, unless socialKit=broken.
struct SocialKit {
    static bool IsInitialized();
    static void Init(std::function<void()> onEnded);   // always called back
    static void ActivateApp();                         // tells the network that the game has been opened
};
