#pragma once
#include "content/KivDefinition.hpp"

// Reads every definition file that there is a text for, into the registry and DefManager. What cannot be read throws,
// and all that was there before stays.
void LoadJSONDefs(const KivDefinition::Texts& texts);

// Puts the hash of these texts among them.
void WriteVersionInfo(KivDefinition::Texts& texts);

// Loads them, too, and answers what is wrong, each with its file and record. The game itself trusts its definitions.
std::vector<std::string> CheckDefinitions(const KivDefinition::Texts& texts);
