/*
 * Makes a new folder for each object with mkdtemp, which fills in the Xs of the name, and removes
 * it with its content at the end.
 */
#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder that goes with the test.
class TempFolder {
public:
    TempFolder() {
        char name[] = "/tmp/morvane-test-XXXXXX";
        path = mkdtemp(name);
    }
    ~TempFolder() { std::filesystem::remove_all(path); }
    TempFolder(const TempFolder&) = delete;

    std::string operator/(const std::string& name) const { return path + "/" + name; }
    const std::string& Path() const { return path; }

private:
    std::string path;
};
