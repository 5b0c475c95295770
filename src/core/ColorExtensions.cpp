#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"

std::string RGBAHex(Color c) {
    return Formatted("{0:X2}{1:X2}{2:X2}{3:X2}", RoundToInt(c.r * 255), RoundToInt(c.g * 255),
                     RoundToInt(c.b * 255), RoundToInt(c.a * 255));
}
