/*
 * Holds hashing, key derivation, AES, Base64 and packet sealing to fixed answers, then turns
 * results back into their input. Malformed input has to end in a CipherError. Packets are written
 * into buffers of the caller, so the sizes of these are part of what is checked.
 */
#include "engine/core/Cipher.hpp"
#include <doctest/doctest.h>

TEST_CASE("known answers") {
    CHECK(Cipher::Md5({}) == "d41d8cd98f00b204e9800998ecf8427e");
    CHECK(Cipher::Md5(AsBytes("abc")) == "900150983cd24fb0d6963f7d28e17f72");

    // The way of saved files: a derived key, the text filled up with zeros, all of it as Base64.
    const Bytes key = Cipher::DeriveKey("devPass01", "devSalt01", 1000, Cipher::AES_KEY);
    const ByteView vector = AsBytes("devInitVector016");
    // The length is given because the text holds zeros: 12 characters of JSON and 4 zeros fill one
    // AES block of 16 bytes.
    const std::string text("{\"items\":[]}\0\0\0\0", 16);
    const std::string sealed = Cipher::ToBase64(Cipher::EncryptAes(AsBytes(text), key, vector));
    // 24 Base64 characters with two signs of padding are 16 bytes, so encryption adds no block of
    // its own.
    CHECK(sealed == "pHV+i+Xv/ye85+NCEyfwzA==");
    CHECK(AsText(Cipher::DecryptAes(Cipher::FromBase64(sealed), key, vector)) == text);
    // 20 bytes are no whole number of 16-byte blocks.
    CHECK_THROWS_AS(Cipher::DecryptAes(Bytes(20), key, vector), CipherError);
}

TEST_CASE("Base64 takes its own texts and no others") {
    struct Case {
        std::string_view plain, text;
    };
    for (const Case& c :
         {Case{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF", "+/8="}}) {
        CHECK(Cipher::ToBase64(AsBytes(c.plain)) == c.text);
        CHECK(AsText(Cipher::FromBase64(c.text)) == c.plain);
    }
    // "Zh==" would give the same byte as "Zg==", but its h leaves a bit set under the padding. It
    // is refused, so a byte string keeps one text.
    for (const char* wrong :
         {"Zg=", "Zg", "Z===", "====", "Zg==Zg==", "Zm9v\n", "Zm 9", "Zm9-", "Zh==", "Zg\xC3\xA9"}) {
        INFO(std::string(wrong));
        CHECK_THROWS_AS(Cipher::FromBase64(wrong), CipherError);
    }
}

TEST_CASE("packets are sealed as RFC 7539 does it, and a changed one does not open") {
    const std::string_view plain =
        "Ladies and Gentlemen of the class of '99: If I could offer you only one tip for "
        "the future, sunscreen would be it.";
    Bytes key(Cipher::SEAL_KEY);
    for (size_t i = 0; i < key.size(); ++i) key[i] = uint8_t(0x80 + i);
    const Bytes nonce = {7, 0, 0, 0, 0x40, 0x41, 0x42, 0x43, 0x44, 0x45, 0x46, 0x47};
    const Bytes also = {0x50, 0x51, 0x52, 0x53, 0xC0, 0xC1, 0xC2, 0xC3, 0xC4, 0xC5, 0xC6, 0xC7};
    const Bytes tag = {0x1A, 0xE1, 0x0B, 0x59, 0x4F, 0x09, 0xE2, 0x6A,
                       0x7E, 0x90, 0x2E, 0xCB, 0xD0, 0x60, 0x06, 0x91};

    Bytes sealed(plain.size() + Cipher::SEAL_TAG), opened(plain.size());
    REQUIRE(Cipher::Seal(AsBytes(plain), also, nonce, key, sealed) == sealed.size());
    CHECK(Bytes(sealed.end() - Cipher::SEAL_TAG, sealed.end()) == tag);
    CHECK(Cipher::Open(sealed, also, nonce, key, opened) == plain.size());
    CHECK(AsText(opened) == plain);

    sealed[3] ^= 1;
    CHECK_THROWS_AS(Cipher::Open(sealed, also, nonce, key, opened), CipherError);
    // The buffer still held the plain text of the successful call, so zeros here mean that a
    // failed Open wipes its output.
    CHECK(opened == Bytes(plain.size()));
    CHECK_THROWS_AS(Cipher::Open(Bytes(15), also, nonce, key, opened), CipherError);
    // opened has no room for the 16 bytes of the tag.
    CHECK_THROWS_AS(Cipher::Seal(AsBytes(plain), also, nonce, key, opened), CipherError);

    // Nothing but a tag is a packet too.
    Bytes empty(Cipher::SEAL_TAG);
    Cipher::Seal({}, {}, nonce, key, empty);
    CHECK(Cipher::Open(empty, {}, nonce, key, {}) == 0);
}
