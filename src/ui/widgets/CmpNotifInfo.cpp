/*
 * Fills a card made from its prefab with a picture, three texts and two callbacks. SetContent
 * replaces all of them together, so a reused card keeps nothing from its last content. The button
 * runs one callback, and Tick hands the card itself to the other.
 */
#include "ui/widgets/CmpNotifInfo.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpNotifInfo, KivCmp, NotifImage_Sprite, NotifTitleLabel_KivLabel, NotifTimeLabel_KivLabel,
          NotifButtonLabel_KivLabel, NotifButton_KivButton)

Ref<CmpNotifInfo> CmpNotifInfo::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpNotifInfo>(parent);
}

void CmpNotifInfo::SetContent(const std::string& titleToken, const std::string& subtitleToken,
                              const std::string& moreInfoToken, const std::string& icon,
                              std::function<void()> onMoreInfoClick,
                              std::function<void(CmpNotifInfo&)> newOnTick) {
    NotifImage_Sprite->SetSprite(icon);
    NotifTitleLabel_KivLabel->SetToken(titleToken);
    NotifTimeLabel_KivLabel->SetToken(subtitleToken);
    NotifButtonLabel_KivLabel->SetToken(moreInfoToken);
    NotifButton_KivButton->clickCallback = std::move(onMoreInfoClick);
    onTick = std::move(newOnTick);
}

void CmpNotifInfo::Tick() {
    // A card whose text never changes has no onTick, and calling an empty std::function would
    // throw.
    if (onTick) onTick(*this);
}
