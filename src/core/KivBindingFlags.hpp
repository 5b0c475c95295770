/*
 * Holds a set of flags as the bits of one 64-bit number, with set operations that return a new
 * value and leave their operands unchanged. Plain 32-bit numbers convert into it silently, while
 * the way back and the 64-bit forms have to be written out, so the high word is not dropped by an
 * implicit conversion.
 */
#pragma once
#include <cstdint>
#include <string>

// Chooses members of a type. The low word is what the type table understands; the high one is free for tools.
struct KivBindingFlags {
    int64_t flags = 0;

    constexpr KivBindingFlags() = default;
    constexpr KivBindingFlags(int32_t lowWord) : flags(lowWord) {}
    constexpr explicit KivBindingFlags(int64_t all) : flags(all) {}
    // Keeps the low word only: InstancePublic | PartialNameMatch is 0x100000014 and becomes 0x14.
    constexpr explicit operator int32_t() const { return int32_t(flags); }
    constexpr explicit operator int64_t() const { return flags; }

    constexpr KivBindingFlags operator|(KivBindingFlags o) const { return KivBindingFlags(flags | o.flags); }
    constexpr KivBindingFlags operator&(KivBindingFlags o) const { return KivBindingFlags(flags & o.flags); }
    // Set difference, not arithmetic: 0x14 - 0x30 is 0x4, and bits that are not there are ignored.
    constexpr KivBindingFlags operator-(KivBindingFlags o) const { return KivBindingFlags(flags & ~o.flags); }
    constexpr bool operator==(const KivBindingFlags&) const = default;
    constexpr bool Equals(KivBindingFlags other) const { return *this == other; }
    constexpr int GetHashCode() const { return int(flags ^ flags >> 32); }
    std::string ToString() const;   // Instance | Public

    // An empty mask passes here, yet fails IsAnySet. For InstancePublic, AnyVisibility fails here
    // and passes IsAnySet, as only one of its two bits is there.
    constexpr bool IsSet(KivBindingFlags mask) const { return (*this & mask) == mask; }   // all of it
    constexpr bool IsAnySet(KivBindingFlags mask) const { return (flags & mask.flags) != 0; }
    constexpr bool IsNotSet(KivBindingFlags mask) const { return !IsAnySet(mask); }
    static constexpr KivBindingFlags SetIf(KivBindingFlags flags, KivBindingFlags mask, bool condition) {
        return condition ? flags | mask : flags;
    }
    static constexpr KivBindingFlags ClearIf(KivBindingFlags flags, KivBindingFlags mask, bool condition) {
        return condition ? flags - mask : flags;
    }
    // Clears the mask first, so a false condition removes it, where SetIf would keep what was
    // there.
    static constexpr KivBindingFlags SetOnlyIf(KivBindingFlags flags, KivBindingFlags mask, bool condition) {
        return SetIf(flags - mask, mask, condition);
    }

    static const KivBindingFlags None, IgnoreCase, DeclaredOnly, Instance, Static, Public, NonPublic,
        ExactBinding;
    static const KivBindingFlags PartialNameMatch, TrimExplicitlyImplemented, ExcludeExplicitlyImplemented,
        ExcludeBackingMembers, IgnoreParameterModifiers, ExcludeHiddenMembers;
    static const KivBindingFlags AnyVisibility, InstancePublic, InstancePrivate, InstanceAnyVisibility,
        StaticPublic, StaticPrivate, StaticAnyVisibility, InstancePublicDeclaredOnly,
        InstancePrivateDeclaredOnly, InstanceAnyDeclaredOnly, StaticPublicDeclaredOnly,
        StaticPrivateDeclaredOnly, StaticAnyDeclaredOnly, StaticInstanceAnyVisibility, Default, AllMembers;
};
