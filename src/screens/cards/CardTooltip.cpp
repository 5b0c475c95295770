/*
 * Builds the tooltip of a card and attaches it to the card's button, doing nothing without a card
 * or where tooltips are off. It starts with the content for a spell, name and description, and
 * rewrites it for other cards.
 */
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "content/KivLoc.hpp"
#include "definitions/CardDef.hpp"
#include "engine/ui/Widget.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivButton.hpp"
#include "ui/UITooltip.hpp"

void Morvane::SetCardTooltip(const Ptr<CardDef>& card, const Ref<KivButton>& button, const Ref<Widget>& icon,
                             bool clickForMore, bool showArrow) {
    if (!card || !KivPlatform::IsTooltipON()) return;
    UITooltipContent content{.Type = eTooltipType::HudAbility, .Title = card->Name(), .Desc = card->Desc()};
    if (!card->IsSpellCard()) {
        const CardStats stats = PlayerManager::GetCardStats(*card);
        content.Type = eTooltipType::UnitSlot;
        // The description gives way to the click hint or to nothing, as these cards show their
        // rounded dps and hp instead.
        content.Desc = clickForMore ? KivLoc::GetText("ui_click_for_info") : "";
        content.Stat1 = std::to_string(RoundToInt(stats.dps));
        content.Stat2 = std::to_string(RoundToInt(stats.hp));
    }
    content.ShowArrow = showArrow;
    UITooltipReceiverEX::SetTooltipEX(button->object, icon, std::move(content), false);
}
