// The script commands for what comes from outside the game, and for what no tap leads to.
#include "app/DeepLink.hpp"
#include "devtools/Script.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "engine/device/Services.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Template.hpp"
#include "hub/App.hpp"
#include "screens/social/InnerScreenGuild.hpp"
#include "screens/social/PopupFriendsListFull.hpp"
#include "screens/social/PopupOptionsPC.hpp"
#include "screens/social/PopupRateUs.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

// link ADDRESS, link deck QUERY, link friend QUERY: the player opens that address, or the one that a game would share.
static eStep OpenLink(Script&, const Script::Line& line) {
    const auto type = line.words[0] == "deck" ? eDeepLinkType::Deck : eDeepLinkType::Friend;
    const bool isAddress = line.words.size() == 1 && line.rest.find("://") != std::string::npos;
    if (!isAddress &&
        (line.words.size() == 1 || (type == eDeepLinkType::Friend && line.words[0] != "friend")))
        throw std::runtime_error("neither an address nor a deck or a friend");
    Services::ActivateLink(isAddress ? line.rest : App::GetDeepLinkUrl("page", type, line.words[1], ""));
    return eStep::Done;
}
static const Script::Added LINK({"link", 1, OpenLink});

// unused PopupOptionsPC|PopupRateUs|PopupFriendsListFull|InnerScreenGuild: shows what no tap leads to.
static eStep ShowUnused(Script&, const Script::Line& line) {
    if (line.rest == "PopupOptionsPC")
        KivUI::Show<PopupOptionsPC>();
    else if (line.rest == "PopupRateUs")
        KivUI::Show<PopupRateUs>();
    else if (line.rest == "PopupFriendsListFull")
        KivUI::Show<PopupFriendsListFull>();
    else
        Assets::Load<Template>("UI/InnerScreenGuild")
            ->Instantiate(KivUI::uiCameraT)
            ->GetComponent<InnerScreenGuild>()
            ->Init(false);
    return eStep::Done;
}
static const Script::Added UNUSED({"unused", 1, ShowUnused, 0,
                                   "PopupOptionsPC PopupRateUs PopupFriendsListFull InnerScreenGuild"});

// profile PLAYER: shows that player's profile. 0 is the last computer opponent.
static eStep ShowProfile(Script&, const Script::Line& line) {
    App::ShowProfilePopup(uint32_t(std::stoul(line.rest)));
    return eStep::Done;
}
static const Script::Added PROFILE({"profile", 1, ShowProfile});

// saved FILE [no] TEXT: waits until that file of the player holds the text, or does not.
static eStep FindInFile(Script&, const Script::Line& line) {
    const bool isWanted = line.words[1] != "no";
    const std::string path = Files::DataFolder() + "/" + line.words[0];
    const std::string text = line.rest.substr(line.words[0].size() + (isWanted ? 1 : 4));
    const bool isThere = Files::Exists(path) && Files::ReadText(path).find(text) != std::string::npos;
    return isThere == isWanted ? eStep::Done : eStep::Waits;
}
static const Script::Added SAVED({"saved", 2, FindInFile, 10});

// requests OPERATION COUNT [TEXT]: the server has got so many of them, with that text.
static eStep CountRequests(Script& script, const Script::Line& line) {
    const auto received = script.AskServer("received " + line.words[0]);
    if (!received) return eStep::Waits;
    const std::string mark = line.words.size() > 2 ? line.words[2] : "\n";
    int count = 0;
    for (size_t at = received->find(mark); at != std::string::npos; at = received->find(mark, at + 1))
        ++count;
    return count == std::stoi(line.words[1]) ? eStep::Done : eStep::Waits;
}
static const Script::Added REQUESTS({"requests", 2, CountRequests, 10});
