#include "core/StringCipher.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Utf8.hpp"

constexpr int KEY_ITERATIONS = 1000;

// The build sets these, see src/CMakeLists.txt.
const CipherSettings CipherSettings::OF_THIS_BUILD{CIPHER_PHRASE, CIPHER_SALT, CIPHER_VECTOR};
static_assert(sizeof CIPHER_VECTOR - 1 == Cipher::AES_BLOCK);

static Bytes KeyOf(const CipherSettings& settings) {
    return Cipher::DeriveKey(settings.phrase, settings.salt, KEY_ITERATIONS, Cipher::AES_KEY);
}

std::string EncryptString(std::string_view plainText, const CipherSettings& settings) {
    Bytes bytes(plainText.begin(), plainText.end());
    // Filled up with zeros to whole blocks.
    bytes.resize((bytes.size() + Cipher::AES_BLOCK - 1) / Cipher::AES_BLOCK * Cipher::AES_BLOCK);
    return Cipher::ToBase64(Cipher::EncryptAes(bytes, KeyOf(settings), AsBytes(settings.vector)));
}

std::string DecryptString(std::string_view encryptedText, const CipherSettings& settings) {
    const Bytes bytes =
        Cipher::DecryptAes(Cipher::FromBase64(encryptedText), KeyOf(settings), AsBytes(settings.vector));
    std::string text = Utf8::Repaired(AsText(bytes));
    text.resize(text.find_last_not_of('\0') + 1);
    return text;
}
