/*
 * Seals the two match keys of a player under a key derived from the login token, and opens them
 * again for the same token. The token is not part of the sealed text, so OpenSession takes it from
 * its caller.
 */
#include "server/accounts/Session.hpp"
#include "account/records/PlayerClientData.hpp"
#include "engine/core/Cipher.hpp"

static const Bytes NONCE(Cipher::SEAL_NONCE);   // each token seals once

static Bytes KeyOf(std::string_view token) {
    return Cipher::DeriveKey(token, "session", 1, Cipher::SEAL_KEY);
}

std::string SealSession(const PlayerClientData& player) {
    const std::string secrets = player.clientWriteKeyEncoded + ' ' + player.serverWriteKeyEncoded;
    Bytes sealed(secrets.size() + Cipher::SEAL_TAG);
    Cipher::Seal(AsBytes(secrets), {}, NONCE, KeyOf(player.authToken), sealed);
    return Cipher::ToBase64(sealed);
}

bool OpenSession(const std::string& sealed, std::string_view token, PlayerClientData& player) {
    // Base64 text is longer than the bytes it stands for, so this has room for them; the length
    // that Open answers then cuts it.
    Bytes secrets(sealed.size());
    try {
        secrets.resize(Cipher::Open(Cipher::FromBase64(sealed), {}, NONCE, KeyOf(token), secrets));
    } catch (const CipherError&) {
        return false;
    }
    const std::string_view text = AsText(secrets);
    const size_t space = text.find(' ');
    player.authToken = token;
    player.clientWriteKeyEncoded = text.substr(0, space);
    player.serverWriteKeyEncoded = text.substr(space + 1);
    return true;
}
