#pragma once
#include <string>
#include <string_view>

struct PlayerClientData;

// The secrets of a login: the token of the requests and the keys of the match packets. What is saved of them is sealed
// with the token, which only the game keeps. So a session goes on when the server is started anew, and nobody who reads
// the file can take it over.
std::string SealSession(const PlayerClientData& player);

// Puts the secrets back into the record. False when the token is another one.
bool OpenSession(const std::string& sealed, std::string_view token, PlayerClientData& player);
