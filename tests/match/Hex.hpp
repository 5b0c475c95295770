/*
 * Converts between bytes and lowercase hex text, two digits a byte, high half first; FromHex drops
 * an odd last digit, and empty text gives no bytes.
 */
#pragma once
#include "engine/core/Bytes.hpp"
#include <string>

inline Bytes FromHex(std::string_view text) {
    Bytes bytes;
    for (size_t i = 0; i + 1 < text.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
    return bytes;
}

inline std::string ToHex(ByteView bytes) {
    std::string text;
    for (const uint8_t byte : bytes)
        for (const int digit : {byte >> 4, byte & 15}) text += "0123456789abcdef"[digit];
    return text;
}
