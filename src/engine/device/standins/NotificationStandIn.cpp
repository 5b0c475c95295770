#include "engine/core/Clock.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"

// Keeps the scheduled ones as a list to read, "notifications.txt" among the player's files. The setting
// "notification" is the data of the one that started the game.
class NotificationStandIn : public NotificationService {
public:
    int UnusedId() override { return ++lastId; }
    void Schedule(const DeviceNotification& notification) override {
        scheduled.push_back({Clock::UnixSeconds() + notification.delay, notification});
        Write();
    }
    void Cancel(int id) override {
        if (std::erase_if(scheduled, [id](const Entry& e) { return e.notification.id == id; })) Write();
    }
    void CancelAll() override {
        scheduled.clear();
        if (Files::Exists(Path())) Write();   // which may list those of the last run
    }
    void ClearShown() override {}   // the list shows none
    std::string LaunchData() const override { return Settings::Get("notification"); }

private:
    struct Entry {
        int64_t due;   // Unix seconds
        DeviceNotification notification;
    };
    static std::string Path() { return Files::DataFolder() + "/notifications.txt"; }
    void Write() const {
        std::string text;
        for (const auto& [due, n] : scheduled) {
            text += DateTime::FromUnixSeconds(due).ToText() + "  " + n.title + ": " + n.message + "  " +
                    n.data + "\n";
        }
        Files::Write(Path(), text);
    }
    std::vector<Entry> scheduled;
    int lastId = 1 << 30;   // far from any that the game chooses itself
};

NotificationService& Services::Notifications() {
    static NotificationStandIn service;
    return service;
}
