/*
 * Turns the schedule's texts and hours into moments when the file is enabled, and prepares the
 * quests' stages.
 */
#include "definitions/QuestDataFile.hpp"
#include "definitions/DefinitionDate.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(QuestDataFile, void, questUnlockArenaTier, questTemplates, questStyles, schedule)

void QuestDataFile::OnEnabled() {
    RebuildDefs();
    for (const auto& slot : schedule) {
        if (!slot->enabled) continue;
        slot->startDateTime = ReadDate(slot->startDate, slot->startTime);
        // Widened before multiplying, so long durations don't overflow; 90 minutes give 5400
        // seconds.
        slot->endDateTime = slot->startDateTime + TimeSpan::FromSeconds(60 * int64_t(slot->durationMinutes));
    }
    for (const auto& quest : questTemplates) quest->Init();
}
