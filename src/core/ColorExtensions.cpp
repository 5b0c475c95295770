/*
 * Writes color channels as upper-case hex, joined in the order red, green, blue, alpha.
 */
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"

constexpr const char* HexFormat = "X2";

// Padding to two digits keeps the joined channels in their places: 10 becomes 0A.
static std::string HexOf(int byte) {
    std::string digits;
    TextOf(uint32_t(byte)).AppendTo(digits, HexFormat);
    return digits;
}

std::string RHex(Color c) { return HexOf(RByte(c)); }
std::string GHex(Color c) { return HexOf(GByte(c)); }
std::string BHex(Color c) { return HexOf(BByte(c)); }
std::string AHex(Color c) { return HexOf(AByte(c)); }
std::string RGBHex(Color c) { return RHex(c) + GHex(c) + BHex(c); }
std::string RGBAHex(Color c) { return RGBHex(c) + AHex(c); }
