/*
 * Checks when a profile icon counts as owned, which hint it gives, and how a downloaded player
 * picture reaches the widgets that asked for it. The first test fills the static player records
 * and the texts by hand, runs a table of unlock rules against them and then clears the player
 * again. The second starts a local server and runs it in turn with game frames until the picture
 * arrives.
 */
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "content/KivLoc.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "tests/definitions/LoadedDefinitions.hpp"
#include "tests/library/GameFrames.hpp"
#include "tests/server/LocalServer.hpp"
#include "ui/ProfilePicture.hpp"
#include <doctest/doctest.h>

TEST_CASE("who owns a profile icon, and what the others read") {
    const LoadedDefinitions loaded{{"CardDataFile", R"({"cardDefs": [{"id": 12}, {"id": 13}]})"},
                                   {"ArenaDataFile", R"({"arenas": [{"id": 3, "tierNumber": 3}]})"}};
    // The number that ends a token goes with the unlock type: the rows below get text 2 for
    // Rewarded, 3 for CardToLevel and so on up to 7 for ArenaUnlocked. DefaultOwned and None have
    // no text here, so their hint is empty.
    KivLoc::SetLocalizationFilesFromServer(
        {{eKivLocLanguage::English,
          "token;text\ncard_name_12;Kite\ncard_name_13;Moss\nprofile_unlock_2;reward\n"
          "profile_unlock_3;{NAME} at {LEVEL}\nprofile_unlock_4;get {NAME}\n"
          "profile_unlock_5;level {LEVEL}\nprofile_unlock_6;{COUNT} wins\n"
          "profile_unlock_7;arena {ID}\n"}});
    const auto card = Ptr<CardInst>::Make(12);
    card->level = 4;
    PlayerManager::cards = decltype(PlayerManager::cards)({card});
    PlayerManager::playerData = Ptr<PlayerClientData>::Make();
    PlayerManager::playerData->level = 5;
    PlayerManager::playerData->wins = 9;
    PlayerManager::playerData->highestTier = 3;
    // The icons below have id 1, and this entry makes the Rewarded row owned. It does not open the
    // other types: CardToLevel with level 5 stays locked under the same id.
    PlayerManager::playerData->ownedProfileIconIds = {1};

    using enum ePlayerProfileUnlockType;
    struct Case {
        std::string_view what;
        ePlayerProfileUnlockType type;
        std::vector<float> values;
        bool owned;
        const char* hint;
    };
    // CardToLevel takes a card id and then a level, and reaching the limit is enough: card 12 at
    // level 4 meets 4 but not 5. Card 13 is defined but not held, so AcquiredCard still names it,
    // while card 99 has no definition and leaves the hint empty.
    const Case cases[] = {
        {"everybody's", DefaultOwned, {}, true, ""},
        {"a reward that was given", Rewarded, {}, true, "reward"},
        {"card at its level", CardToLevel, {12, 4}, true, "Kite at 4"},
        {"card below it", CardToLevel, {12, 5}, false, "Kite at 5"},
        {"no such card yet", CardToLevel, {13, 1}, false, ""},
        {"a value is missing", CardToLevel, {12}, false, ""},
        {"has the card", AcquiredCard, {12}, true, "get Kite"},
        {"lacks the card", AcquiredCard, {13}, false, "get Moss"},
        {"there is no such card", AcquiredCard, {99}, false, ""},
        {"any level", PlayerLevel, {-1}, true, "level -1"},
        {"the next level", PlayerLevel, {6}, false, "level 6"},
        {"enough wins", Wins, {9}, true, "9 wins"},
        {"the arena was reached", ArenaUnlocked, {3}, true, "arena 3"},
        {"nothing to own", None, {}, false, ""},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        PlayerProfileIconDef icon;
        icon.id = 1;
        icon.enabled = true;
        icon.unlockType = c.type;
        for (const float value : c.values) icon.unlockValues.push_back({"", value});
        CHECK(icon.PlayerOwns() == c.owned);
        CHECK(icon.LockedText() == c.hint);
        // Disabling the icon outweighs its unlock rule, also in the rows that were owned just
        // before.
        icon.enabled = false;
        CHECK_FALSE(icon.PlayerOwns());
    }
    // These statics outlive the test, so a later one would otherwise find this player and card.
    PlayerManager::playerData = nullptr;
    PlayerManager::cards = {};
}

TEST_CASE("a player's picture is downloaded once for all who show it") {
    GameFrames frames;
    LocalServer local;
    // The server has such an address for bundles only: the player is called "android" here.
    Files::Write((local.folder / "static/bundles/picture").string(), Image(3, 2).ToPng());
    Settings::Set("social-pictures", local.server->Url() + "/static/v1.0.4/bundles/");

    PlayerProfileIconDef icon;
    icon.id = PlayerProfileIconDef::FACEBOOK_PROFILE_DEF_ID;
    const auto sprite = SceneObject::Make("sprite")->AddComponent<Sprite>();
    const auto first = SceneObject::Make("first")->AddComponent<TextureWidget>(),
               second = SceneObject::Make("second")->AddComponent<TextureWidget>(),
               other = SceneObject::Make("other")->AddComponent<TextureWidget>();
    for (const auto& widget : {first, second, other}) ProfilePicture::Show(icon, sprite, widget, "android");
    CHECK_FALSE(sprite->object->IsActive());
    // With an empty player the widget falls back to a sprite. The download that was asked for
    // earlier is still under way and must not land in this widget when it arrives.
    ProfilePicture::Show(icon, sprite, other, "");   // shows somebody else before the picture is there
    CHECK(sprite->SpriteName() == "profileicon_17");
    // The bound of 1000 rounds ends the wait if no picture comes, and the REQUIRE below then fails
    // before a missing texture is used.
    for (int i = 0; i < 1000 && !second->GetTexture(); ++i) {
        local.server->RunOnce(1);
        frames.Run(1);
    }
    REQUIRE(first->GetTexture());
    CHECK(first->GetTexture()->Width() == 3);
    CHECK(first->GetTexture() == second->GetTexture());
    CHECK_FALSE(other->GetTexture());
}
