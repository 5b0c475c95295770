/*
 * Keeps a player's progress through the tutorials. Skipping and completing the main one share a
 * handler that marks it finished, while the smaller flows each store a step through AddCounter.
 * Two more requests are accepted and change nothing.
 */
#include "server/accounts/TutorialOperations.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/TutorialRecords.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"

// A counter above 0 says that its flow was seen, so none goes back.
template <class Request> static void AddCounter(Api& api, const char* name, int PlayerClientData::*counter) {
    // The pointer to a member lets one handler serve a different field for each request. The
    // larger step stays: with 3 stored, a late request for 2 leaves 3. `step` must be an int like
    // the field, as std::max takes two values of one type.
    api.AddForPlayer<Request, BaseServerResponse>(name, [counter](Account& account, auto& request, auto&) {
        account.player.*counter = std::max(account.player.*counter, request.step);
    });
}

void AddTutorialOperations(Api& api) {
    // Generic in its request, so that both registrations below can use it. Repeating it sets the
    // same values again.
    const auto finishTutorial = [](Account& account, auto&, auto&) {
        account.player.finishedTutorial = true;
        account.player.tutorialId = -1;
    };
    api.AddForPlayer<SkipTutorialRequest, BaseServerResponse>("player/skipTutorial", finishTutorial);
    api.AddForPlayer<AuthenticatedServerRequest, BaseServerResponse>("player/completedTutorial",
                                                                     finishTutorial);

    // These two change no account; the developer's word `received` lists them. Anybody may send the first.
    api.Add<UpdateTutorialRequest, BaseServerResponse>("player/updateTutorial", [](auto&, auto&) {});
    api.AddForPlayer<LogFtueStepRequest, BaseServerResponse>("player/logFtueStep",
                                                             [](Account&, auto&, auto&) {});

    using Player = PlayerClientData;
    // Each flow has its own request type and field, and these must be paired rightly here: the
    // fields are all ints, so the compiler accepts a mix-up.
    AddCounter<UpgradeCardTutorialStepRequest>(api, "player/updateCardUpgradeTutorialStep",
                                               &Player::cardUpgradeTutorialStep);
    AddCounter<UpdateFirstNewCardTutorialStepRequest>(api, "player/updateFirstNewCardStep",
                                                      &Player::newCardTutorialStep);
    AddCounter<UpdateUpgradeHeroTutorialStepRequest>(api, "player/upgradeHeroTutorialStep",
                                                     &Player::upgradeHeroTutorialStep);
    AddCounter<UpdateSpellInfoTutorialStepRequest>(api, "player/updateSpellInfoStep",
                                                   &Player::spellCardTutorialStep);
}
