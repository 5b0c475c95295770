/*
 * Registers the operations by which a game learns about the server itself: whether its platform is
 * served, where matchmaking and the static files are, and what has changed since. Several handlers
 * hold a pointer to this object, so it has to live as long as they can be called.
 */
#include "server/GameService.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "server/Api.hpp"
#include "server/StaticFiles.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/matches/MatchPort.hpp"

void GameService::AddTo(Api& api) {
    api.Add<VersionCheckRequest, CheckVersionResponse>("version2.php", [this](auto& request, auto& response) {
        response.invalidPlatform = request.platform != "android" && request.platform != "ios";
        if (!response.invalidPlatform) response.staticData = files.List(request.platform);
    });
    api.Add<BaseServerRequest, GetServerListResponse>("game/getServers", [this](auto&, auto& response) {
        for (const uint16_t port : matchmakingPorts) {
            response.serverData.matchMakingServers.push_back({MatchPort::ADDRESS, port});
        }
        // The same files under two addresses: a game tries the second when the first fails it.
        response.serverData.staticUrls = {url + "/static", url + "/mirror"};
    });
    // The time itself is not set here, because Api::Finish puts it into every answer.
    api.AddForPlayer<TimeSyncRequest, SyncTimeResponse>(
        "game/timeSync", [this](Account& account, auto& request, auto& response) {
            response.staticData = files.List(request.platform);
            if (request.checkIdleCrowns) response.idleCrowns = account.player.numIdleCrowns;
        });
    // Nothing is left to do for a report: Api::Run has already kept its body, and Api::Received
    // finds it there.
    api.Add<LogErrorRequest, BaseServerResponse>("game/logError", [](auto&, auto&) {});
    api.Add<LowMemoryWarningRequest, BaseServerResponse>("game/logMemoryWarning", [](auto&, auto&) {});
    api.AddForPlayer<LogFailedToConnectRequest, BaseServerResponse>("game/failedToConnect",
                                                                    [](auto&, auto&, auto&) {});
}
