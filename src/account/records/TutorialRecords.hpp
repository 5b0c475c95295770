#pragma once
#include "account/records/ApiRecords.hpp"

// How far a player has come in the guided flows. Nobody reads the answers.

struct UpdateTutorialRequest : BaseServerRequest {
    int64_t id = -1;   // the account's tutorialId
    int step = 0;
};

struct TutorialStepRequest : AuthenticatedServerRequest {
    int step = 0;
};
struct DescribedStepRequest : TutorialStepRequest {
    std::string desc;
};

using LogFtueStepRequest = DescribedStepRequest;
using UpgradeCardTutorialStepRequest = DescribedStepRequest;
using UpdateFirstNewCardTutorialStepRequest = DescribedStepRequest;
using UpdateUpgradeHeroTutorialStepRequest = TutorialStepRequest;
using UpdateSpellInfoTutorialStepRequest = TutorialStepRequest;
