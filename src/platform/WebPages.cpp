/*
 * Looks up the addresses that the game sends its players to, each under its own setting with a
 * built-in default; nothing is kept here, so each call asks Settings again.
 */
#include "platform/WebPages.hpp"
#include "engine/core/Settings.hpp"

std::string WebPages::PrivacyPolicy() {
    return Settings::Get("privacy-page", "https://morvane.example/privacy");
}
std::string WebPages::TermsOfService() {
    return Settings::Get("terms-page", "https://morvane.example/terms");
}
std::string WebPages::Forum() { return Settings::Get("forum-page", "https://morvane.example/forum"); }
std::string WebPages::Chat() { return Settings::Get("chat-page", "https://morvane.example/chat"); }
std::string WebPages::SupportMail() { return Settings::Get("support-mail", "support@morvane.example"); }
std::string WebPages::SharedLinks() { return Settings::Get("link-pages", "https://morvane.example/"); }
