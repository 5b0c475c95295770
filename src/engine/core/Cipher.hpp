#pragma once
#include "engine/core/Bytes.hpp"
#include <stdexcept>
#include <string>

struct CipherError : std::runtime_error {
    using runtime_error::runtime_error;
};

// Digests, encodings and ciphers. Wrong input throws CipherError; all of it may be called from any thread.
struct Cipher {
    static std::string Md5(ByteView bytes);   // 32 lower-case hexadecimal digits

    static std::string ToBase64(ByteView bytes);
    static Bytes FromBase64(std::string_view text);   // padded, without line breaks or anything else in it

    // PBKDF2 with HMAC-SHA1.
    static Bytes DeriveKey(std::string_view phrase, std::string_view salt, int iterations, size_t size);

    // AES-256 in CBC mode: whole blocks in, as many bytes out. Nothing is padded and nothing authenticated.
    static constexpr size_t AES_BLOCK = 16, AES_KEY = 32;
    static Bytes EncryptAes(ByteView plain, ByteView key, ByteView vector);
    static Bytes DecryptAes(ByteView sealed, ByteView key, ByteView vector);

    // ChaCha20-Poly1305 (RFC 7539). The tag follows the sealed bytes, and `also` is covered by it without
    // being sent. Both write to `out` and return how many bytes; a wrong tag throws and leaves nothing
    // readable there.
    static constexpr size_t SEAL_KEY = 32, SEAL_NONCE = 12, SEAL_TAG = 16;
    static size_t Seal(ByteView plain, ByteView also, ByteView nonce, ByteView key, std::span<uint8_t> out);
    static size_t Open(ByteView sealed, ByteView also, ByteView nonce, ByteView key, std::span<uint8_t> out);
};
