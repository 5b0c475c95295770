/*
 * Shows the mana cost of a card as a number.
 */
#include "battle_hud/CmpManaCostDisplay.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"

KV_RECORD(CmpManaCostDisplay, KivCmp, manaLabel_Label)

void CmpManaCostDisplay::SetContent(int mana) { manaLabel_Label->SetNumber(mana); }
