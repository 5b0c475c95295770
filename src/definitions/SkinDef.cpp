/*
 * Gives outfits their names, texts and textures, and checks their data. Name and Desc look their
 * text up on first use and keep it until OnLOCChanged empties both, after which the next call
 * reads the new language. SkinDataFile sets the release times of all skins when it is enabled.
 */
#include "definitions/SkinDef.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "core/KivUtils.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"

KV_RECORD(SkinDef, TimedReleaseDef, sortOrder, rarity, heroCardId, costType, cost)
KV_RECORD(SkinDataFile, void, skins)

std::string SkinDef::SkelSkinName() const { return id == STANDARD_ID ? "Standard" : std::to_string(id); }

// The standard skin shares one general text, since its id of -1 has no entry of its own; skin 12
// reads "skin_name_12".
std::string SkinDef::GetNameToken() const {
    return id == STANDARD_ID ? "ui_common_default" : "skin_name_" + std::to_string(id);
}

const std::string& SkinDef::Name() const {
    // Empty means not looked up yet, which is why the field is mutable. The returned reference
    // points to this field, so don't keep it across a change of language.
    if (name.empty()) name = KivLoc::GetText(GetNameToken());
    return name;
}

const std::string& SkinDef::Desc() const {
    if (desc.empty()) desc = KivLoc::GetText(GetDescToken());
    return desc;
}

Ptr<Texture> SkinDef::LoadBackingTexture() const {
    // The texture is named after heroCardId, so all the skins of a hero share one.
    return KivRes::LoadResFromBundle<Texture>(eAssetBundleType::store, GetBackingTexName());
}

void SkinDef::OnLOCChanged() {
    name.clear();
    desc.clear();
}

std::string SkinDef::ToString() const { return KivUtils::ToStringIdName(id, Name()); }

std::vector<std::string> SkinDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Add(TimedReleaseDef::ErrorCheck());
    // The standard skin's -1 lies below the lower bound of 0, but it is made in code and not read
    // from a file.
    problems.Add(CheckMatchId(id, 0, 127));
    const auto hero = LookupDefinition<CardDef>(heroCardId);
    // The lookup may find nothing, so hero is tested before it is asked for its kind.
    problems.Unless(hero && hero->IsHeroCard(), "heroCardId {0} is no hero's card", heroCardId);
    problems.Unless(costType == eCurrencyType::SoftCurrency || costType == eCurrencyType::HardCurrency,
                    "its price is in {0}", costType);
    problems.Unless(cost >= 1, "it costs {0}", cost);
    return problems.found;
}

void SkinDataFile::OnEnabled() {
    RebuildDefs();
    for (const auto& skin : skins) skin->SetReleaseTimes();
}
