/*
 * Shows either a player's social picture or the sprite of a profile icon, and hides the widget of
 * the other. Pictures are downloaded once per user and kept in `pictures`; widgets that ask
 * meanwhile queue in `waiting`. An entry there also marks that a download for its user is running,
 * so entries may go only when that download ends.
 */
#include "ui/ProfilePicture.hpp"
#include "core/RoutineHost.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Settings.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"

constexpr size_t LARGEST_PICTURE = 4 << 20;   // bytes

struct WaitingPicture {
    Ref<TextureWidget> widget;
    std::string userId;
};
static std::vector<WaitingPicture> waiting;   // for downloads that are running
static std::unordered_map<std::string, Ptr<Texture>> pictures;

static Routine DownloadCR(std::string url, std::string userId) {
    const WebRequest request = WebRequest::Get(url, LARGEST_PICTURE);
    while (!request.IsDone()) co_yield NextFrame();
    const Image image = request.Error().empty() ? Image::Decode(request.Body()) : Image();
    if (image) pictures[userId] = Ptr<Texture>::Make(image);
    // After a failure the first in line goes without, and the next one tries again.
    const auto wantsIt = [&](const WaitingPicture& w) { return w.userId == userId; };
    if (!image) {
        // There is an entry to erase, because ShowPicture adds one before it starts the download.
        // Dropping one per failure limits the attempts: three waiting entries lead to three
        // requests at most, unless more join.
        waiting.erase(std::ranges::find_if(waiting, wantsIt));
        if (std::ranges::any_of(waiting, wantsIt)) RoutineHost::StartCR(DownloadCR(url, userId));
        co_return;
    }
    for (const WaitingPicture& w : waiting)
        if (wantsIt(w) && w.widget) w.widget->SetTexture(pictures[userId]);
    std::erase_if(waiting, wantsIt);
}

static void ShowPicture(const Ref<TextureWidget>& widget, const std::string& address,
                        const std::string& userId) {
    const auto known = pictures.find(userId);
    // An unknown picture clears the widget, so that the previous player's face doesn't stay during
    // the download.
    widget->SetTexture(known == pictures.end() ? nullptr : known->second);
    if (known != pictures.end()) return;
    // Has to be found out before the push below, or the new entry would count as a running
    // download and none would start.
    const bool isRunning = std::any_of(waiting.begin(), waiting.end(),
                                       [&](const WaitingPicture& w) { return w.userId == userId; });
    waiting.push_back({widget, userId});
    if (!isRunning)
        RoutineHost::StartCR(DownloadCR(address + PercentEncoded(userId) + "/picture?type=large", userId));
}

void ProfilePicture::Show(const PlayerProfileIconDef& icon, const Ref<Sprite>& sprite,
                          const Ref<TextureWidget>& picture, const std::string& facebookId) {
    const std::string& address = Settings::Get("social-pictures");
    const bool isSocial = icon.IsFacebookIcon() && !facebookId.empty() && !address.empty();
    // The widget may still wait for the picture of somebody whom it showed before.
    for (WaitingPicture& w : waiting)
        if (w.widget == picture) w.widget = {};
    picture->object->SetActive(isSocial);
    sprite->object->SetActive(!isSocial);
    if (isSocial)
        ShowPicture(picture, address, facebookId);
    else
        sprite->SetSprite(icon.SpriteName());
}

void ProfilePicture::Show(int iconId, const Ref<Sprite>& sprite, const Ref<TextureWidget>& picture,
                          const std::string& facebookId) {
    if (const auto icon = KivDefinition::LookupDefinition<PlayerProfileIconDef>(iconId))
        return Show(*icon, sprite, picture, facebookId);
    // An id without a definition shows neither a picture nor an icon.
    picture->object->SetActive(false);
    sprite->SetSprite("");
}
