#pragma once
#include <string>
#include <string_view>

// Text of saved files and shared links. Every build that reads them needs the same values.
struct CipherSettings {
    std::string_view phrase, salt;
    std::string_view vector;   // 16 ASCII characters

    static const CipherSettings OF_THIS_BUILD;
};

// To Base64 and back. Wrong input throws CipherError; a text of other settings comes back garbled.
std::string EncryptString(std::string_view plainText,
                          const CipherSettings& settings = CipherSettings::OF_THIS_BUILD);
std::string DecryptString(std::string_view encryptedText,
                          const CipherSettings& settings = CipherSettings::OF_THIS_BUILD);
