#pragma once
#include <string>

// Which system the program reports to be on. The phone variants run against the stand-ins of their services.
enum class eSystem { Desktop, Android, IPhone };

// The names are logged and compared.
enum class eReachability { NotReachable, ReachableByCarrierData, ReachableByLocalNetwork };

// Facts about the machine. Settings may claim others: system, language, network.
struct Device {
    static eSystem System();   // system=android, system=ios
    static std::string Model();
    static std::string SystemText();   // its name and version
    static int MemoryMegabytes();
    static std::string Language();   // such as "de_DE"; language=ja
    static std::string HostAddress();
    static eReachability Reachability();   // network=none, network=carrier

    static void KeepAwake(bool on);   // the screen stays on without touches

    static inline int graphicsTier = 2;   // 1 leaves out the lamps of a scene
};
