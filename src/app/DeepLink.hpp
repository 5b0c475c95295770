#pragma once
#include "engine/core/Ptr.hpp"
#include <map>
#include <string>

struct LinkActivation;
struct TeamInst;

enum class eDeepLinkType { None, Deck, Friend, COUNT };   // written into links as a number

// What a shared link says. Anybody can write one, so nothing in it is taken on trust.
struct DeepLink {
    eDeepLinkType type = eDeepLinkType::None;   // None for every link that makes no sense
    std::map<std::string, std::string> parameters;

    static DeepLink Read(const LinkActivation& activation);
    Ptr<TeamInst> Deck() const;   // none unless it names eight cards that are in the game
};
