/*
 * Holds doctest's implementation and the program's entry point, and resets the global state of the
 * engine before each test. The listener NewDevice does this through Begin whenever doctest starts
 * a test case or enters it again for another subcase, so tests need not clean up what Begin
 * covers.
 */
#define DOCTEST_CONFIG_IMPLEMENT
#include "content/KivLoc.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Device.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/TempFolder.hpp"
#include <doctest/doctest.h>

// Every test begins on a new device, whatever the others have set.
class NewDevice : public doctest::IReporter {
public:
    explicit NewDevice(const doctest::ContextOptions&) {}
    void test_case_start(const doctest::TestCaseData&) override { Begin(); }
    void test_case_reenter(const doctest::TestCaseData&) override { Begin(); }

    void report_query(const doctest::QueryData&) override {}
    void test_run_start() override {}
    void test_run_end(const doctest::TestRunStats&) override {}
    void test_case_end(const doctest::CurrentTestCaseStats&) override {}
    void test_case_exception(const doctest::TestCaseException&) override {}
    void subcase_start(const doctest::SubcaseSignature&) override {}
    void subcase_end() override {}
    void log_assert(const doctest::AssertData&) override {}
    void log_message(const doctest::MessageData&) override {}
    void test_case_skipped(const doctest::TestCaseData&) override {}

private:
    // The scenes are unloaded first, while the old data folder still exists, because emplace
    // destroys the previous TempFolder before it makes the new one. The fixed seed and screen size
    // make results repeatable.
    void Begin() {
        Scene::UnloadAll();
        data.emplace();
        Files::SetDataFolder(data->Path());
        Settings::Clear();
        Clock::Reset();
        Random::shared.Seed(1);
        Screen::Resize(1280, 720);
        Device::graphicsTier = 2;
        KivLoc::SetLocalizationFilesFromServer({});
        KivLoc::ChangeLanguage(eKivLocLanguage::English);
    }

    std::optional<TempFolder> data;
};
REGISTER_LISTENER("new device", 1, NewDevice);

// The exit code is nonzero when a test fails.
int main(int argc, char** argv) { return doctest::Context(argc, argv).run(); }
