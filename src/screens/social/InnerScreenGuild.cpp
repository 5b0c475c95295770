/*
 * Keeps a background sprite fitted to the screen and shows the overlay's currencies and profile
 * tab; asking for its screen type throws. Init hooks the resize event and OnDestroyed unhooks it.
 */
#include "screens/social/InnerScreenGuild.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUITools.hpp"
#include <stdexcept>

KV_RECORD(InnerScreenGuild, UIInnerScreen, Background_Sprite)

constexpr int MARGIN = 10;

eMainSelectionType InnerScreenGuild::ScreenType() const {
    throw std::logic_error("The hub has no page for guilds");
}

void InnerScreenGuild::Init(bool) {
    // A second Init skips the hook, so one resize does not run SetBGSize twice.
    if (!std::exchange(initialized, true)) KivUI::OnScreenResize.Add(this, &InnerScreenGuild::SetBGSize);
    SetBGSize();
    GAME::ShowOverlayBits(OverlayElementType::currencies | OverlayElementType::playerProfileTab);
}

void InnerScreenGuild::OnDestroyed() { KivUI::OnScreenResize.Remove(this, &InnerScreenGuild::SetBGSize); }
void InnerScreenGuild::SetBGSize() { KivUITools::SetMaxDimensions(Background_Sprite, MARGIN); }
