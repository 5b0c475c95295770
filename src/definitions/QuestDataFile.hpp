/*
 * Holds quests, their card colours and the times at which they run; OnEnabled must run before
 * schedule dates are used.
 */
#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/QuestDef.hpp"

class QuestDataFile : public KivJSONDefinitionFile<QuestDataFile> {
public:
    int questUnlockArenaTier = 2;
    std::vector<Ptr<QuestTemplateDef>> questTemplates;
    std::vector<Ptr<QuestColorStyleDef>> questStyles;
    std::vector<Ptr<QuestScheduleDef>> schedule;

    void OnEnabled() override;
};
