#include "server/GameService.hpp"
#include "account/GameServiceRecords.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/StaticFiles.hpp"
#include "server/accounts/PassingTime.hpp"
#include <netinet/in.h>
#include <stdexcept>
#include <sys/socket.h>

void GameService::AddTo(Api& api) {
    api.Add<VersionCheckRequest, CheckVersionResponse>("version2.php", [this](auto& request, auto& response) {
        response.invalidPlatform = request.platform != "android" && request.platform != "ios";
        if (!response.invalidPlatform) response.staticData = files.List(request.platform);
    });
    api.Add<BaseServerRequest, GetServerListResponse>("game/getServers", [this](auto&, auto& response) {
        for (const MatchPort& match : matchPorts) {
            response.serverData.matchMakingServers.push_back({"127.0.0.1", match.port});
        }
        // The same files under two addresses: a game tries the second when the first fails it.
        response.serverData.staticUrls = {url + "/static", url + "/mirror"};
    });
    api.AddForPlayer<TimeSyncRequest, SyncTimeResponse>(
        "game/timeSync", [this](Account& account, auto& request, auto& response) {
            response.staticData = files.List(request.platform);
            PassTime(account, clock.UnixSeconds());
            if (request.checkIdleCrowns) response.idleCrowns = account.player.numIdleCrowns;
        });
    api.Add<LogErrorRequest, BaseServerResponse>("game/logError", [](auto&, auto&) {});
    api.Add<LowMemoryWarningRequest, BaseServerResponse>("game/logMemoryWarning", [](auto&, auto&) {});
    api.AddForPlayer<LogFailedToConnectRequest, BaseServerResponse>("game/failedToConnect",
                                                                    [](auto&, auto&, auto&) {});
}

GameService::MatchPort GameService::TakeMatchPort() {
    MatchPort taken{UniqueFd(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0))};
    sockaddr_in address{.sin_family = AF_INET};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(taken.socket.Get(), plain, size) != 0 || getsockname(taken.socket.Get(), plain, &size) != 0) {
        throw std::runtime_error("No free port for matches");
    }
    taken.port = ntohs(address.sin_port);
    return taken;
}
