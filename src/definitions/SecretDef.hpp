#pragma once
#include "account/records/CollectionRecords.hpp"
#include "core/IntMap.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"

enum class eKivPlatform;

// Something that players find by chance, and are paid for.
struct SecretDef {
    eSecretType Type = eSecretType::None;
    int EnabledPlatforms = 0;   // a bit for each eKivPlatform; -1: all of them
    int ShardReward = 10;       // hard currency
    int SortOrder = 0;
    int GoalTicks = 0;   // how often it must happen

    // How far the player is. Kept while the game runs.
    int State = 0;
    int Ticks = 0;
    int Finds = 0;
    bool InSequence = false;

    bool IsDisabled(eKivPlatform platform) const { return ((EnabledPlatforms >> int(platform)) & 1) == 0; }
    std::string GetName() const;
    std::string GetHint() const;
    std::string ToString() const { return std::string(NameOf(Type)); }
};

class SecretsDataFile : public KivJSONDefinitionFile<SecretsDataFile> {
public:
    std::vector<Ptr<SecretDef>> secretDefs;

    void OnEnabled() override;
    Ptr<SecretDef> GetSecretDef(eSecretType type) const;
    std::vector<std::string> ErrorCheck() const override;

private:
    IntMap<Ptr<SecretDef>> byType;
};
