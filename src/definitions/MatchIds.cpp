/*
 * Checks an id against a range that includes both ends: by default 255 passes and 256 gives an
 * error text.
 */
#include "definitions/MatchIds.hpp"
#include "core/Formatted.hpp"

std::vector<std::string> CheckMatchId(int id, int lowest, int highest) {
    if (id >= lowest && id <= highest) return {};
    return {Formatted("id {0} cannot travel through a match, only {1} to {2}", id, lowest, highest)};
}
