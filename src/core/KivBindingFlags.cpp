/*
 * Gives the flag constants their values and turns a set of flags into readable text. Single bits
 * come first, the combinations are built from them, and ToString walks a table of the single bits
 * alone. The definitions stand outside the class because its own type is still incomplete inside
 * it. A new single flag needs its declaration, a value here and a row in that table.
 */
#include "core/KivBindingFlags.hpp"
#include "core/SequenceExtensions.hpp"

using Flags = KivBindingFlags;

constexpr Flags Flags::None;
constexpr Flags Flags::IgnoreCase{0x1};
constexpr Flags Flags::DeclaredOnly{0x2};
constexpr Flags Flags::Instance{0x4};
constexpr Flags Flags::Static{0x8};
constexpr Flags Flags::Public{0x10};
constexpr Flags Flags::NonPublic{0x20};
constexpr Flags Flags::ExactBinding{0x10000};
// The cast comes before the shift, since a 32-bit int cannot be shifted by 32 bits. The result is
// 0x100000000, so this flag vanishes in the conversion to int32_t.
constexpr Flags Flags::PartialNameMatch{int64_t(0x1) << 32};
constexpr Flags Flags::TrimExplicitlyImplemented{int64_t(0x2) << 32};
constexpr Flags Flags::ExcludeExplicitlyImplemented{int64_t(0x4) << 32};
constexpr Flags Flags::ExcludeBackingMembers{int64_t(0x8) << 32};
constexpr Flags Flags::IgnoreParameterModifiers{int64_t(0x10) << 32};
constexpr Flags Flags::ExcludeHiddenMembers{int64_t(0x20) << 32};

// Each combination uses constants defined above it, as a constant expression cannot read one that
// is defined later. InstancePublic, for example, is 0x4 | 0x10 = 0x14.
constexpr Flags Flags::AnyVisibility = Public | NonPublic;
constexpr Flags Flags::InstancePublic = Instance | Public;
constexpr Flags Flags::InstancePrivate = Instance | NonPublic;
constexpr Flags Flags::InstanceAnyVisibility = Instance | AnyVisibility;
constexpr Flags Flags::InstancePublicDeclaredOnly = InstancePublic | DeclaredOnly;
constexpr Flags Flags::InstancePrivateDeclaredOnly = InstancePrivate | DeclaredOnly;
constexpr Flags Flags::InstanceAnyDeclaredOnly = InstanceAnyVisibility | DeclaredOnly;
constexpr Flags Flags::StaticPublic = Static | Public;
constexpr Flags Flags::StaticPrivate = Static | NonPublic;
constexpr Flags Flags::StaticAnyVisibility = Static | AnyVisibility;
constexpr Flags Flags::StaticPublicDeclaredOnly = StaticPublic | DeclaredOnly;
constexpr Flags Flags::StaticPrivateDeclaredOnly = StaticPrivate | DeclaredOnly;
constexpr Flags Flags::StaticAnyDeclaredOnly = StaticAnyVisibility | DeclaredOnly;
constexpr Flags Flags::StaticInstanceAnyVisibility = Static | InstanceAnyVisibility;
constexpr Flags Flags::Default = InstanceAnyVisibility;
constexpr Flags Flags::AllMembers = StaticInstanceAnyVisibility;

std::string Flags::ToString() const {
    using Named = std::pair<Flags, const char*>;
    static constexpr Named flagNames[] = {
        // by name
        {DeclaredOnly, "DeclaredOnly"},
        {ExactBinding, "ExactBinding"},
        {ExcludeBackingMembers, "ExcludeBackingMembers"},
        {ExcludeExplicitlyImplemented, "ExcludeExplicitlyImplemented"},
        {ExcludeHiddenMembers, "ExcludeHiddenMembers"},
        {IgnoreCase, "IgnoreCase"},
        {IgnoreParameterModifiers, "IgnoreParameterModifiers"},
        {Instance, "Instance"},
        {NonPublic, "NonPublic"},
        {PartialNameMatch, "PartialNameMatch"},
        {Public, "Public"},
        {Static, "Static"},
        {TrimExplicitlyImplemented, "TrimExplicitlyImplemented"},
    };
    // Combinations appear as their parts: InstancePublic gives Instance and Public. A bit without
    // a row leaves no trace in the text, and None matches no row.
    return JoinString(Filter(flagNames, [&](const Named& named) { return IsSet(named.first); }), " | ",
                      &Named::second);
}
