/*
 * Turns a shared link into a type and named parameters, and a deck parameter into a team. Read
 * decrypts the payload, splits it at & and =, and falls back to an empty link when it cannot be
 * decrypted. Deck then checks each card against the definitions, and one bad card refuses the
 * whole deck.
 */
#include "app/DeepLink.hpp"
#include "account/records/CollectionRecords.hpp"
#include "core/StringCipher.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/device/Services.hpp"
#include <charconv>

constexpr size_t CARDS_OF_DECK = 8;   // hero, six slots, castle

// Empty pieces are kept so that they count: 5;;7 has three pieces, and the empty one fails as a
// number.
static auto Pieces(std::string_view text, char between) { return SplitAt(text, between, eEmptyPieces::Kept); }

static std::optional<int> NumberOf(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number must fill the whole text and fit an int: 12 is read, but 12a, an empty text and a
    // value too large are not.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

DeepLink DeepLink::Read(const LinkActivation& activation) {
    const auto payload = activation.parameters.find("q");
    if (payload == activation.parameters.end()) return {};
    std::string plain;
    try {
        plain = DecryptString(payload->second);
    } catch (const CipherError&) {
        return {};
    }
    DeepLink link;
    for (const std::string_view piece : Pieces(plain, '&')) {
        const auto parts = Pieces(piece, '=');
        // A piece without exactly one = is passed over, but a name that comes twice makes the
        // whole link empty.
        if (parts.size() == 2 && !link.parameters.emplace(parts[0], parts[1]).second) return {};
    }
    const auto named = link.parameters.find("type");
    const int type = named == link.parameters.end() ? 0 : NumberOf(named->second).value_or(0);
    // Checked before the cast, so that the enum holds only named values: 2 becomes Friend, while 3
    // or -1 leaves None.
    if (type > 0 && type < int(eDeepLinkType::COUNT)) link.type = eDeepLinkType(type);
    return link;
}

Ptr<TeamInst> DeepLink::Deck() const {
    const auto text = parameters.find("deck");
    if (text == parameters.end()) return nullptr;
    std::vector<int> ids;
    for (const std::string_view piece : Pieces(text->second, ';')) {
        const auto card = KivDefinition::LookupDefinition<CardDef>(NumberOf(piece).value_or(-1));
        if (!card || !card->enabled) return nullptr;
        ids.push_back(card->id);
    }
    // Also guards the lines below, which need a first and a last id. Of eight ids, the first and
    // last get their own fields and the six between are equipped.
    if (ids.size() != CARDS_OF_DECK) return nullptr;
    return Ptr<TeamInst>::Make(TeamInst{.ruvududoCardDefId = ids.front(),
                                        .engineCardDefId = ids.back(),
                                        .equippedCardsDefIds = {ids.begin() + 1, ids.end() - 1}});
}
