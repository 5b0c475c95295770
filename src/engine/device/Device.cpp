/*
 * Answers questions about the machine from the settings, environment variables, system files and
 * system calls. Nothing is cached, so each call looks again, and where a source yields nothing
 * most answers fall back to a fixed or more general one. For system and network, a setting with an
 * unlisted value counts as the default: desktop and local network.
 */
#include "engine/device/Device.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include <SDL.h>
#include <arpa/inet.h>
#include <fstream>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

KV_ENUM(eSystem, Desktop, Android, IPhone)
KV_ENUM(eReachability, NotReachable, ReachableByCarrierData, ReachableByLocalNetwork)

eSystem Device::System() {
    const std::string& system = Settings::Get("system");
    return system == "android" ? eSystem::Android : system == "ios" ? eSystem::IPhone : eSystem::Desktop;
}

// What follows the key in a small file of the system; some machines lack or hide them.
static std::string ReadLine(const std::string& path, std::string_view key = "") {
    // With an empty key the first line is taken. Quotes are removed before the key is cut off, so
    // PRETTY_NAME="Some Linux" gives Some Linux. A file that cannot be opened has no lines and
    // ends in the empty string.
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(key)) continue;
        std::erase(line, '"');
        return line.substr(key.size());
    }
    return "";
}

std::string Device::Model() {
    const std::string model = ReadLine("/sys/devices/virtual/dmi/id/product_name");
    return model.empty() ? "Computer" : model;
}

std::string Device::SystemText() {
    utsname system{};
    uname(&system);
    const std::string name = ReadLine("/etc/os-release", "PRETTY_NAME=");
    return (name.empty() ? std::string(system.sysname) : name) + " (" + system.release + ")";
}

int Device::MemoryMegabytes() { return SDL_GetSystemRAM(); }

std::string Device::Language() {
    std::string language = Settings::Get("language");
    // The setting wins, then the first variable that is not empty. The encoding is cut off
    // afterwards, so de_DE.UTF-8 becomes de_DE, and C.UTF-8 becomes C and thus en_US.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (language.empty() && value) language = value;
    }
    language = language.substr(0, language.find('.'));
    return language.empty() || language == "C" || language == "POSIX" ? "en_US" : language;
}

std::string Device::HostAddress() {
    std::string address = "127.0.0.1";
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return address;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        // An interface may have no address at all, so the null test must come before the family is
        // read. The first IPv4 address outside loopback wins.
        if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET || (one->ifa_flags & IFF_LOOPBACK))
            continue;
        char text[INET_ADDRSTRLEN];
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text);
        address = text;
        break;
    }
    freeifaddrs(all);
    return address;
}

// The servers may run on this very machine: without a network they can be reached all the same.
eReachability Device::Reachability() {
    const std::string& network = Settings::Get("network");
    return network == "none"      ? eReachability::NotReachable
           : network == "carrier" ? eReachability::ReachableByCarrierData
                                  : eReachability::ReachableByLocalNetwork;
}

void Device::KeepAwake(bool on) { (on ? SDL_DisableScreenSaver : SDL_EnableScreenSaver)(); }
