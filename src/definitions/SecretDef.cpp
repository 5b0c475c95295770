/*
 * Holds the texts and the lookup of secrets. OnEnabled indexes the loaded list by type, and
 * GetSecretDef reads that index, so it finds nothing before OnEnabled has run.
 */
#include "definitions/SecretDef.hpp"
#include "content/KivLoc.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "engine/core/Record.hpp"
#include <stdexcept>

KV_RECORD(SecretDef, void, Type, EnabledPlatforms, ShardReward, SortOrder, GoalTicks)
KV_RECORD(SecretsDataFile, void, secretDefs)

std::string SecretDef::GetName() const { return KivLoc::GetText("secret_name_" + std::to_string(int(Type))); }
// The key is made from the enum's number, as for the name: type 3 reads "secret_hint_3".
// Renumbering eSecretType would attach the texts to other secrets.
std::string SecretDef::GetHint() const { return KivLoc::GetText("secret_hint_" + std::to_string(int(Type))); }

void SecretsDataFile::OnEnabled() {
    for (const auto& secret : secretDefs) {
        // try_emplace keeps the first entry and reports the second, so a type cannot have two
        // rewards.
        if (!byType.try_emplace(int(secret->Type), secret).second)
            throw std::runtime_error(Formatted("The secret {0} is there twice", secret->Type));
    }
}

Ptr<SecretDef> SecretsDataFile::GetSecretDef(eSecretType type) const {
    return ValueOrDefault(byType, int(type));
}

std::vector<std::string> SecretsDataFile::ErrorCheck() const {
    DefinitionProblems problems;
    for (const auto& secret : secretDefs)
        problems.Unless(secret->ShardReward >= 1, "the secret {0} pays nothing", secret->Type);
    return problems.found;
}
