#pragma once
#include <string>

// Where the game sends the player outside itself. Each address is a setting.
struct WebPages {
    static std::string PrivacyPolicy();
    static std::string TermsOfService();
    static std::string Forum();
    static std::string Chat();
    static std::string SupportMail();   // the mailbox alone
    static std::string SharedLinks();   // what links to decks and friends begin with
};
