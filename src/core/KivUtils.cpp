#include "core/KivUtils.hpp"
#include "core/ColorExtensions.hpp"
#include "core/Formatted.hpp"
#include "core/StringExtensions.hpp"

std::string KivUtils::ToStringIdName(int id, std::string_view niceName) {
    return Formatted("Id: {0} ({1})", id, OrDefault(niceName, "<unnamed>"));
}

std::string KivUtils::ColorToHex(Color color) { return RGBAHex(color).substr(0, 6); }
