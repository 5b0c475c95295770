/*
 * Defines the tip flags and the static SeenFlags, which keeps them in one mask for the whole
 * program. Flags can be joined with | and then tested or set together.
 */
#pragma once
#include <cstdint>

// Tips that are shown once in an account's life. The server keeps the bits.
enum class SeenFlag : uint64_t {
    None = 0,
    FirstNonTrainingChest = 1 << 0,
    FirstWildcardFound = 1 << 1,
    FirstTimeEnteringDeckEdit = 1 << 2,
    FirstTimeSeeingSeasonsPage = 1 << 3,
    FirstTimeSeeingOverdrivePage = 1 << 4,
    FirstTimeSeeingVIPScreen = 1 << 5,
    FirstTimeClickingTeamSlot = 1 << 6,
    AlmostAtNextArena = 1 << 7,
    FirstTimeEnteringHeroScreen = 1 << 8,
    JustUnlockedQuests = 1 << 9,
    CardOrderMatters = 1 << 10,
    FirstTimeSeeingFriends = 1 << 11,
    // 1ull is needed from here on, as a plain int is too narrow to be shifted by 32 or more.
    FirstTimeSeeingRuvududo_1 = 1ull << 32,   // one for each hero, up to bit 39
    FirstTimeSeeingRuvududo_2 = 1ull << 33,
    FirstTimeSeeingRuvududo_3 = 1ull << 34,
    FirstTimeSeeingRuvududo_4 = 1ull << 35,
    FirstTimeSeeingRuvududo_5 = 1ull << 36,
    FirstTimeSeeingRuvududo_6 = 1ull << 37,
    FirstTimeSeeingRuvududo_7 = 1ull << 38,
    FirstTimeSeeingRuvududo_8 = 1ull << 39,
    SeenSomething63 = 1ull << 63
};
// An enum class has no | of its own, hence the casts to the number and back.
constexpr SeenFlag operator|(SeenFlag a, SeenFlag b) { return SeenFlag(uint64_t(a) | uint64_t(b)); }

struct SeenFlags {
    static inline SeenFlag currentFlags = SeenFlag::None;

    static bool HasSeen(SeenFlag flags);   // all of them
    // Without sendInUpdateToServer the change stays local until the next send, which carries the
    // whole mask.
    static void SetSeenFlag(SeenFlag flags, bool enable, bool sendInUpdateToServer);
    static void SendInCurrentFlags();
};
