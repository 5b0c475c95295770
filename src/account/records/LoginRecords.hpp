#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/PlayerClientData.hpp"

// "editor/...", "android/..." and "ios/...": who the player is, as each system knows it.

struct EditorLoadPlayerRequest : BaseServerRequest {
    std::string guid;   // the device's identity; empty before its first login, which brings one
    eKivLocLanguage language = eKivLocLanguage::English;
    std::string name;
};

struct AndroidLoadPlayerRequest : BaseServerRequest {
    std::string guid;
    eKivLocLanguage language = eKivLocLanguage::English;
    std::string googlePlayId;
    std::string googlePlayName;
};

struct IOSLoadPlayerRequest : BaseServerRequest {
    std::string guid;
    eKivLocLanguage language = eKivLocLanguage::English;
    std::string gameCenterId;
    std::string gameCenterName;
};

struct NewAccountData {
    bool isNew = false;      // made with this login
    std::string guid;        // which the device keeps
    bool isLinked = false;   // to the identity at the games service
};

// The answer is the same on every system.
struct LoadPlayerResponse : BaseServerResponse {
    Ptr<PlayerClientData> playerData = Ptr<PlayerClientData>::Make();
    NewAccountData newAccountData;
};

struct AndroidLinkAccountRequest : AuthenticatedServerRequest {
    std::string guid;
    std::string googlePlayId;
};

struct AndroidLinkAccountResponse : BaseServerResponse {
    bool platformIdInUse = false;   // by another player
};

struct AndroidUnlinkAccountRequest : AuthenticatedServerRequest {
    std::string guid;
    std::string googlePlayId;
};
