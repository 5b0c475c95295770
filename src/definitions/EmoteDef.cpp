/*
 * Builds the texts of an emote from its id and leaves the check of that id to the rules for match
 * ids.
 */
#include "definitions/EmoteDef.hpp"
#include "content/KivLoc.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eEmoteType, None, ThumbsUp, Laugh, Angry, Cry)
KV_RECORD(EmoteDef, KivDefinition, rarity, tier, cost, currency, emoteType)
KV_RECORD(EmoteDataFile, void, emotes, emoteDisplayLength, emoteSlots)

std::string EmoteDef::Type() { return KivLoc::GetText("ui_common_emote"); }
// Emote 3 takes the text "ui_emote_name_3", so a new emote needs entries for its name and
// description.
std::string EmoteDef::Name() const { return KivLoc::GetText("ui_emote_name_" + std::to_string(id)); }
std::string EmoteDef::Desc() const { return KivLoc::GetText("ui_emote_desc_" + std::to_string(id)); }
std::vector<std::string> EmoteDef::ErrorCheck() const { return CheckMatchId(id); }
