#pragma once
#include "core/RoutineHost.hpp"

class KivButton;
class Sprite;

// Tabs over sections of which one is shown. Another one slides in from the side on which its tab lies, and until it has
// arrived the tabs take no taps.
//
//     <TabRow tabs="FriendsTab, GuildTab" sections="Friends, Guild" sectionWidth="900"/>
class TabRow : public Component {
public:
    std::vector<Ref<KivButton>> tabs;
    std::vector<Ref<Transform>> sections;   // in the order of the tabs
    float sectionWidth = 0;   // units that a section moves to be out of sight; 0: the screen's width
    std::string tabSprite = "Tab", selectedSprite = "Tab_Selected", lockedSprite = "Tab_Locked";
    std::function<void(int index)> onSelected;   // once for each change, as the section comes in
    std::function<bool(int index)> isLocked;     // asked at a tap
    std::function<void(int index)> onLockedClick;

    int Selected() const { return selected; }
    bool IsSwitching() const;
    void Select(int index, bool instant = false);
    void RefreshTabs();   // after a lock has changed

    void OnCreated() override;
    void OnDisabled() override { isReopened = true; }

private:
    bool IsLocked(int index) const { return isLocked && isLocked(index); }
    void Raise(size_t tab, float units);
    void MoveTabs(bool instant);
    Routine SlideCR(Ref<Transform> section, float from, float to);

    int selected = -1;
    bool isReopened = false;   // the next Select reports its tab, even when it is the one of last time
    std::vector<Ref<Sprite>> tabSprites;
    std::vector<int> tabHeights;   // of the sprites, at rest
    std::vector<float> tabPlaces;
    std::vector<RoutineHandle> moves;   // of tabs and sections
};
