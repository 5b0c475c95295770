/*
 * Wraps OpenSSL's digest, key derivation and ciphers, and does Base64 by itself. Require turns a
 * failed check into a CipherError. AES makes a context for each call, while Seal and Open share
 * ChaCha, which runs a context kept per thread and leaves it for them to finish with the tag. No
 * state that changes is shared between threads.
 */
#include "engine/core/Cipher.hpp"
#include <climits>
#include <openssl/evp.h>

constexpr char BASE64[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype([](EVP_CIPHER_CTX* c) { EVP_CIPHER_CTX_free(c); })>;

static void Require(bool fine, const char* message) {
    if (!fine) throw CipherError(message);
}

std::string Cipher::Md5(ByteView bytes) {
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    Require(EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr),
            "MD5 is not available");
    std::string text;
    for (const uint8_t byte : std::span(digest, size)) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string Cipher::ToBase64(ByteView bytes) {
    std::string text;
    // Every started group of three bytes becomes four characters: 4 bytes give (4 + 2) / 3 * 4 =
    // 8.
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t left = bytes.size() - i;
        const uint32_t group =
            bytes[i] << 16 | (left > 1 ? bytes[i + 1] : 0) << 8 | (left > 2 ? bytes[i + 2] : 0);
        // The byte 77 alone makes the group 77 << 16. Its top six bits are 19, 'T', the next six
        // are 16, 'Q', and padding completes "TQ==".
        text += BASE64[group >> 18];
        text += BASE64[group >> 12 & 63];
        text += left > 1 ? BASE64[group >> 6 & 63] : '=';
        text += left > 2 ? BASE64[group & 63] : '=';
    }
    return text;
}

Bytes Cipher::FromBase64(std::string_view text) {
    static const auto VALUES = [] {
        std::array<int8_t, 256> values;
        values.fill(-1);
        for (int i = 0; i < 64; ++i) values[uint8_t(BASE64[i])] = int8_t(i);
        return values;
    }();
    Require(text.size() % 4 == 0, "Base64 text of a wrong length");
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    text.remove_suffix(padding);
    Bytes bytes;
    bytes.reserve((text.size() * 3) / 4);
    uint32_t bits = 0;
    int count = 0;
    for (const char c : text) {
        const int value = VALUES[uint8_t(c)];
        Require(value >= 0, "Base64 text with a wrong character");
        bits = bits << 6 | uint32_t(value);
        count += 6;
        // "TQ" brings 12 bits together: the upper eight are the byte 77, and four stay. Bits
        // already used are shifted out at the top in time, as fewer than eight are still wanted
        // after each character.
        if (count >= 8) bytes.push_back(uint8_t(bits >> (count -= 8)));
    }
    // The bits behind the last whole byte have to be zero, so "TR==" is refused although its first
    // eight bits are the same as those of "TQ==".
    Require((bits & ((1u << count) - 1)) == 0, "Base64 text with left-over bits");
    return bytes;
}

Bytes Cipher::DeriveKey(std::string_view phrase, std::string_view salt, int iterations, size_t size) {
    Bytes key(size);
    Require(PKCS5_PBKDF2_HMAC_SHA1(phrase.data(), int(phrase.size()), AsBytes(salt).data(), int(salt.size()),
                                   iterations, int(size), key.data()),
            "No key can be derived");
    return key;
}

static Bytes Aes(ByteView in, ByteView key, ByteView vector, int encrypt) {
    Require(key.size() == Cipher::AES_KEY && vector.size() == Cipher::AES_BLOCK,
            "AES key or vector of a wrong length");
    // Padding is switched off below, so the input has to fill its blocks. One update then yields
    // all of the output, and no final call is needed.
    Require(in.size() % Cipher::AES_BLOCK == 0, "Not a whole number of AES blocks");
    Require(in.size() <= INT_MAX, "Too much for AES at once");
    Bytes out(in.size());
    // Comes after the checks, so a key of a wrong length throws for empty input too.
    if (in.empty()) return out;
    const Context context(EVP_CIPHER_CTX_new());
    int size = 0;
    Require(context &&
                EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, key.data(), vector.data(),
                                  encrypt) &&
                EVP_CIPHER_CTX_set_padding(context.get(), 0) &&
                EVP_CipherUpdate(context.get(), out.data(), &size, in.data(), int(in.size())) &&
                size_t(size) == out.size(),
            "AES failed");
    return out;
}

Bytes Cipher::EncryptAes(ByteView plain, ByteView key, ByteView vector) { return Aes(plain, key, vector, 1); }
Bytes Cipher::DecryptAes(ByteView sealed, ByteView key, ByteView vector) {
    return Aes(sealed, key, vector, 0);
}

// Runs the cipher up to its tag. Every packet of a match comes here, so each thread keeps one cipher.
static EVP_CIPHER_CTX* ChaCha(ByteView in, ByteView also, ByteView nonce, ByteView key, uint8_t* out,
                              int encrypt) {
    Require(key.size() == Cipher::SEAL_KEY && nonce.size() == Cipher::SEAL_NONCE,
            "Key or nonce of a wrong length");
    Require(in.size() <= INT_MAX && also.size() <= INT_MAX, "Too much to seal at once");
    // Made with the algorithm alone. The init below passes no algorithm and so keeps this one,
    // while it sets key, nonce and direction anew for each message.
    static thread_local const Context cipher = [] {
        Context made(EVP_CIPHER_CTX_new());
        Require(made && EVP_CipherInit_ex(made.get(), EVP_chacha20_poly1305(), nullptr, nullptr, nullptr, 1),
                "ChaCha20-Poly1305 is not available");
        return made;
    }();
    int size = 0;
    // The bytes of also go in without an output buffer, which marks them as authenticated only,
    // and they have to come before the text.
    Require(
        EVP_CipherInit_ex(cipher.get(), nullptr, nullptr, key.data(), nonce.data(), encrypt) &&
            (also.empty() || EVP_CipherUpdate(cipher.get(), nullptr, &size, also.data(), int(also.size()))) &&
            (in.empty() || EVP_CipherUpdate(cipher.get(), out, &size, in.data(), int(in.size()))),
        "ChaCha20 failed");
    return cipher.get();
}

size_t Cipher::Seal(ByteView plain, ByteView also, ByteView nonce, ByteView key, std::span<uint8_t> out) {
    // The first test guards the second: with 10 bytes of room, 10 - 16 would wrap to a huge
    // unsigned number.
    Require(out.size() >= SEAL_TAG && out.size() - SEAL_TAG >= plain.size(), "No room for the sealed bytes");
    EVP_CIPHER_CTX* cipher = ChaCha(plain, also, nonce, key, out.data(), 1);
    int size = 0;
    uint8_t* tag = out.data() + plain.size();
    // The tag can be fetched only after the final call, which adds no bytes of its own with this
    // cipher.
    Require(EVP_CipherFinal_ex(cipher, tag, &size) &&
                EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_AEAD_GET_TAG, SEAL_TAG, tag),
            "Sealing failed");
    return plain.size() + SEAL_TAG;
}

size_t Cipher::Open(ByteView sealed, ByteView also, ByteView nonce, ByteView key, std::span<uint8_t> out) {
    Require(sealed.size() >= SEAL_TAG, "Shorter than its tag");
    const size_t size = sealed.size() - SEAL_TAG;
    Require(out.size() >= size, "No room for the opened bytes");
    // A copy: the cipher wants to be allowed to write to it.
    Bytes tag(sealed.begin() + ptrdiff_t(size), sealed.end());
    EVP_CIPHER_CTX* cipher = ChaCha(sealed.first(size), also, nonce, key, out.data(), 0);
    int more = 0;
    // The expected tag has to be set before the final call, which compares it.
    if (EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_AEAD_SET_TAG, SEAL_TAG, tag.data()) &&
        EVP_CipherFinal_ex(cipher, out.data() + size, &more))
        return size;
    // The deciphered bytes were written before the tag could be checked, so they are wiped.
    std::fill_n(out.begin(), size, uint8_t(0));
    throw CipherError("Wrong tag");
}
