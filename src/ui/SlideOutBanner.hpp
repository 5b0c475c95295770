#pragma once
#include "core/RoutineHost.hpp"
#include <climits>
#include <set>
#include <string>

class KivButton;
class Label;

// Warns of what will happen at a time of the server: drops into view when that becomes known and again when little
// time is left.
class SlideOutBanner {
public:
    SlideOutBanner(const Ref<KivButton>& background, const Ref<Transform>& container, const Ref<Label>& label,
                   std::string localizationToken);

    void SetStartTime(int64_t startTime);   // -1 changes nothing
    void Tick();
    void BannerClicked() { clicked = true; }   // ends the stay

private:
    void SlideOut();
    Routine SlideOutBannerCR();

    Ref<Transform> container;
    Ref<Label> label;
    std::string localizationToken;   // with {TIMESPAN}
    std::set<int> warningsDue;       // seconds that are left
    int64_t time = -1;
    int lastSeconds = INT_MIN;   // written on the label
    bool clicked = false;
    RoutineHandle sliding;
};
