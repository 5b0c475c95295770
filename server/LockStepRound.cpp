/*
 * Holds the sockets of games that share one pace. Join lets a game in, Move notes who has said
 * "step", and Go releases them all for the next frame. Each Move needs the list that the latest
 * Watch filled, with the same games in the same order.
 */
#include "server/LockStepRound.hpp"
#include <algorithm>
#include <cerrno>
#include <sys/socket.h>

void LockStepRound::Join(UniqueFd socket, int gamesInAll) {
    // With three games expected, the joins leave 2, 1 and 0 missing; a fourth leaves it at 0. This
    // must precede push_back, which turns IsOn true.
    missing = std::max(IsOn() ? missing : gamesInAll, 1) - 1;
    games.push_back({std::move(socket)});
}

bool LockStepRound::AllHaveStepped() const {
    return IsOn() && missing == 0 &&
           std::all_of(games.begin(), games.end(), [](auto& g) { return g.hasStepped; });
}

void LockStepRound::Go() {
    for (Game& game : games) {
        game.hasStepped = false;
        send(game.socket.Get(), "go\n", 3, MSG_NOSIGNAL);   // an error shows when the next step is read
    }
}

void LockStepRound::Watch(std::vector<pollfd>& polled) {
    firstPolled = polled.size();
    for (const Game& game : games) polled.push_back({game.socket.Get(), POLLIN, 0});
}

void LockStepRound::Move(const std::vector<pollfd>& polled) {
    const pollfd* event = &polled[firstPolled];
    std::erase_if(games, [&](Game& game) {
        if ((event++)->revents == 0) return false;
        char words[64];
        const ssize_t count = recv(game.socket.Get(), words, sizeof words, 0);
        if (count < 0) return errno != EAGAIN && errno != EINTR;
        game.hasStepped |= std::string_view(words, size_t(count)).ends_with("step\n");
        return count == 0;
    });
}
