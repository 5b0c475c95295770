/*
 * Fills a card's frame, drawing and stud from its definition; without a card it shows the mystery
 * drawing in a Common frame.
 */
#include "screens/cards/CardPicture.hpp"
#include "core/CONST.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"

KV_RECORD(CardPicture, Component, frame, picture, stud, pictureSize)

void CardPicture::Show(const Ptr<CardDef>& card) {
    const eRarityType rarity = card ? card->rarity : eRarityType::Common;
    frame->SetSprite(CardFrameSprite(rarity));
    if (card)
        ShowFitted(picture, card->Atlas(), card->IconName(), pictureSize);
    else
        ShowFitted(picture, GameDefinition().uiAtlas, CardDef::MYSTERY_SPRITE_NAME, pictureSize);
    // Relies on the rarities being declared in rising order. Lesser ones get an empty name, which
    // replaces the stud of a card shown before.
    stud->SetSprite(rarity >= eRarityType::Legendary ? "CardStud_" + std::string(NameOf(rarity)) : "");
}
