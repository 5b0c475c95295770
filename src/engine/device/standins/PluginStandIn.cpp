/*
 * Plays the plugin that asks an Android player for permissions. A request is answered one frame
 * later according to a setting, and the answer goes as a message to the one listener that
 * ListenToPlugin holds. What was granted is kept in memory only, so a new run starts with none.
 */
#include "engine/core/Files.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/device/Services.hpp"
#include <set>

static std::function<void(const std::string&)> listener;

// A setting says what the player answers: permission=deny, permission=never (and never ask again); else they allow it.
class PluginStandIn : public PluginService {
public:
    std::string GetInternalPath() const override { return Files::DataFolder(); }
    std::string GetExternalPath() const override { return Files::DataFolder(); }
    bool HasPermission(const std::string& permission) const override { return granted.contains(permission); }
    // Returns before the answer is known; the two texts for the player go unused.
    void RequestPermission(const std::string& permission, const std::string&, const std::string&) override {
        Routines::Start(AnswerCR(this, permission));
    }

private:
    static Routine AnswerCR(PluginStandIn* self, std::string permission) {
        co_yield NextFrame();
        const bool isDenied = Settings::Is("permission", "deny"),
                   isForGood = Settings::Is("permission", "never");
        // Noted before the listener is told, so HasPermission is already true inside it.
        if (!isDenied && !isForGood) self->granted.insert(permission);
        if (listener)
            listener(isDenied    ? "OnPermissionDeny"
                     : isForGood ? "OnPermissionDenyAndNeverAskAgain"
                                 : "OnPermissionAllow");
    }

    std::set<std::string> granted;
};

PluginService* Services::Plugin(const std::string&) {
    static PluginStandIn service;
    // Callers have to expect null on other systems. The name is not looked at: each one gives the
    // same service.
    return Device::System() == eSystem::Android ? &service : nullptr;
}

void Services::ListenToPlugin(std::function<void(const std::string&)> onMessage) {
    listener = std::move(onMessage);
}
