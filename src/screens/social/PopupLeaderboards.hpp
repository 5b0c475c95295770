#pragma once
#include "ui/KivClassStack.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpLeaderEntry;
class KivCmpInfiniteGrid;
class KivLabel;
class Label;
class ScrollView;
struct GetLBRResponse;
struct LBEntry;

enum class eLeaderboardType { Main, Seasons, Social };

// Three rankings, which come in one answer and are kept for three minutes. Ten rows serve a board of any length.
class PopupLeaderboards : public PopupWindow {
public:
    static inline Ref<PopupLeaderboards> instance;

    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;
    void LateUpdate() override;
    void OnGainFocus() override;
    void Cleanup() override;
    Routine TransInCR() override;

private:
    const std::vector<Ptr<LBEntry>>& Entries() const;   // of the tab that is shown
    const LBEntry* OwnEntry() const;                    // none when the player is not on that board
    void ShowTab(eLeaderboardType type);
    void SetData(const Ptr<GetLBRResponse>& data);
    void SetButtons();
    void Fetch();
    void UpdateTickSync();
    void SetCmpPosAndContent(int index, const Bounds& bounds, CmpLeaderEntry& row);
    void FlashIn();
    Routine FlashInCurrentVisibleFromTopToBottomCR();

    std::vector<Ref<KivButton>> tabs;   // by type
    Ref<KivLabel> titleLabel_KivLabel, HintLabel_KivLabel;
    Ref<Label> RankLine_Label, UpdateLabel_Label;
    Ref<ScrollView> List_ScrollView;
    Ref<KivCmpInfiniteGrid> Rows_KivCmpInfiniteGrid;
    int seasonIconWidth = 87;

    eLeaderboardType lbType = eLeaderboardType::Seasons;
    Ptr<GetLBRResponse> currentData;
    double nextFetchTime = 0;   // real seconds since the start
    bool attemptedToRefetch = false;
    int countdownSecond = -1;   // in which its text was written
    KivCmpStack<CmpLeaderEntry> cmpStack;
    std::vector<Ref<CmpLeaderEntry>> preMade;
    RoutineHandle flashCR;
};
