#pragma once
#include "engine/core/Routine.hpp"
#include "ui/KivCmp.hpp"

class CmpHelpInfo;
class CmpNotifInfo;
class CmpPageDot;
class Grid;

// Fresh news and the ways to help, a page at a time. It turns by itself while Home is seen; its owner ticks it.
class CmpInfoBox : public KivCmp {
public:
    static Ref<CmpInfoBox> Spawn(const Ref<Transform>& parent);
    void SetContentForHome();
    void Tick(float dt);
    void Destroy() override;

private:
    void OnFirstSpawn() override;
    void AddNews();
    void ShowCurrentPage();
    Routine ScrollInfoBoxesCR();

    Ref<Transform> ScrollView_Transform;
    Ref<Grid> PageSelection_Grid;
    Ref<CmpHelpInfo> help;
    std::vector<Ref<CmpNotifInfo>> cards;
    std::vector<Ref<CmpPageDot>> pageDots;
    std::vector<Ref<Transform>> pages;
    size_t currentIndex = 0;
    float untilTurn = 0;   // seconds
    RoutineHandle turning;
};
