#pragma once
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitDef.hpp"

class AbilityDef;
class Template;

enum class RuvududoVoiceType {
    KO,
    FinalKO,
    Spawn,
    Move,
    Ability_1,
    Ability_2,
    Ability_3,
    Attack,
    TapAttack,
    TakeDamage,
    Victory,
    Equiped,
    MatchFound
};

// A hero, whom the player leads.
class RuvududoDef : public UnitDef {
public:
    // Sounds; the ones of the file are replaced by those that belong to the hero's id.
    std::vector<int> voiceIds;
    int sortOrder = 0;
    std::vector<DecisionAction> actions;
    std::vector<int> commonActions;
    std::string introCinematicPath;   // packaged template

    void Init() override;
    UnitType GetUnitType() const override { return UnitType::Ruvududo; }
    std::vector<Ptr<AbilityDef>> AbilitiesWithButtons() const;   // in the order in which they are shown
    Ptr<Template> IntroCinematic() const;                        // none without a path
    int GetVoice(RuvududoVoiceType type) const;                  // the sound of that line
    void PlayVoice(RuvududoVoiceType type) const;
};

class RuvududoDataFile : public KivJSONDefinitionFile<RuvududoDataFile> {
public:
    UnitSizeDef sizeDef{0.75f, 0.13f, {1.637687f, 1.471715f, 0.4244457f}};
    std::vector<Ptr<RuvududoDef>> heroes;

    void OnEnabled() override;
};
