#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;

// A line of a profile: name, value, and for some a picture to tap and a mark.
class CmpPlayerProfileStat : public KivCmp {
public:
    static Ref<CmpPlayerProfileStat> Spawn(const Ref<Transform>& parent);
    void SetContent(const std::string& name, const std::string& value, const std::string& icon, bool notif,
                    std::function<void()> iconClick);
    void SetValue(const std::string& value);
    void SetNotif(bool on);

protected:
    void OnFirstSpawn() override;

private:
    void Arrange();

    Ref<Label> StatNameLabel_Label, StatValueLabel_Label;
    Ref<Sprite> StatIcon_Sprite, NotifIcon_Sprite;
    Ref<KivButton> StatIcon_KivButton;
    Vec3 originalValuePos{0};
};
