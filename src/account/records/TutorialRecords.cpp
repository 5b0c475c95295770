/*
 * Ties the tutorial messages to the record system; DescribedStepRequest extends
 * TutorialStepRequest, so it names only desc.
 */
#include "account/records/TutorialRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(UpdateTutorialRequest, BaseServerRequest, id, step)
KV_RECORD(TutorialStepRequest, AuthenticatedServerRequest, step)
KV_RECORD(DescribedStepRequest, TutorialStepRequest, desc)
