#pragma once
#include "core/Event.hpp"

class PlayerProfileIconDef;
class Sprite;
class TextureWidget;

// Shows profile icons. One of them is the player's picture from the social network, which is downloaded once.
struct ProfilePicture {
    static inline Event<> OnChanged;   // this player took another icon

    // The icon appears on one of the two, and the other is hidden. facebookId: the player's on the social network.
    static void Show(const PlayerProfileIconDef& icon, const Ref<Sprite>& sprite,
                     const Ref<TextureWidget>& picture, const std::string& facebookId);
    // An unknown icon shows nothing.
    static void Show(int iconId, const Ref<Sprite>& sprite, const Ref<TextureWidget>& picture,
                     const std::string& facebookId);
};
