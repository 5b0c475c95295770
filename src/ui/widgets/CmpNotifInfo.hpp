#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class KivLabel;
class Sprite;

// A card that tells of something going on: picture, title, time, and a button that leads there.
class CmpNotifInfo : public KivCmp {
public:
    static Ref<CmpNotifInfo> Spawn(const Ref<Transform>& parent);
    void SetContent(const std::string& titleToken, const std::string& subtitleToken,
                    const std::string& moreInfoToken, const std::string& icon,
                    std::function<void()> onMoreInfoClick,
                    std::function<void(CmpNotifInfo&)> onTick = nullptr);
    void Tick();   // its owner's, once a frame: lets onTick rewrite the time

    Ref<Sprite> NotifImage_Sprite;
    Ref<KivLabel> NotifTitleLabel_KivLabel, NotifTimeLabel_KivLabel, NotifButtonLabel_KivLabel;
    Ref<KivButton> NotifButton_KivButton;

private:
    std::function<void(CmpNotifInfo&)> onTick;
};
