#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/SharedEnums.hpp"
#include "definitions/TimedReleaseDef.hpp"

class Texture;

// What a hero can wear.
class SkinDef : public TimedReleaseDef {
public:
    static constexpr int STANDARD_ID = -1;   // what every hero has; made by the deck screen, in no file

    int sortOrder = 0;
    eRarityType rarity = eRarityType::Common;
    int heroCardId = 0;
    eCurrencyType costType = eCurrencyType::SoftCurrency;
    int cost = 0;

    std::string SkelSkinName() const;   // in the hero's skeleton
    std::string GetNameToken() const;
    std::string GetDescToken() const { return "skin_desc_" + std::to_string(id); }
    const std::string& Name() const;   // of the current language
    const std::string& Desc() const;
    std::string Icon() const { return icon.empty() ? "skin_" + std::to_string(id) : icon; }
    void SetIcon(std::string sprite) { icon = std::move(sprite); }   // of the standard skin
    std::string GetBackingTexName() const { return "skin_backing_" + std::to_string(heroCardId); }
    Ptr<Texture> LoadBackingTexture() const;   // none while the bundle "store" is not there

    std::string ToString() const override;
    bool NotifyLOC() const override { return true; }
    void OnLOCChanged() override;
    std::vector<std::string> ErrorCheck() const override;

private:
    std::string icon;
    mutable std::string name, desc;   // looked up once per language
};

class SkinDataFile : public KivJSONDefinitionFile<SkinDataFile> {
public:
    std::vector<Ptr<SkinDef>> skins;

    void OnEnabled() override;
};
