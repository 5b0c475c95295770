/*
 * Passes links to a single listener, one frame after they are activated, whether they come from
 * the setting "link" or from ActivateLink.
 */
#include "engine/core/Routine.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"

static std::function<void(const LinkActivation&)> listener;

static Routine ReportCR(std::string address) {
    co_yield NextFrame();
    // Looked up only now: a listener set meanwhile gets the link, and without one it is dropped.
    if (listener) listener(LinkActivation::Read(address));
}

// The link that the program was started with arrives once.
void Services::ListenToLinks(std::function<void(const LinkActivation&)> onActivated) {
    listener = std::move(onActivated);
    const std::string address = Settings::Get("link");
    if (!listener || address.empty()) return;
    Settings::Set("link", "");
    ActivateLink(address);
}

void Services::ActivateLink(const std::string& address) { Routines::Start(ReportCR(address)); }
