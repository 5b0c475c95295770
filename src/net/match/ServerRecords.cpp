/*
 * Names the fields of each struct for KV_RECORD, in the order in which the header declares them.
 */
#include "net/match/ServerRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ServerSettings, void, serverAddress, serverPort)
KV_RECORD(ServerData, void, matchMakingServers, staticUrls)
KV_RECORD(PingServerResults, void, address, port, sentPings, pingCount, serverIndex, lowestRoundTripTime,
          pingTimeoutTimer, completed)
