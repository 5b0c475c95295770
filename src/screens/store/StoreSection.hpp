#pragma once
#include "ui/KivCmp.hpp"
#include <optional>

class CmpIAPTopper;
class Grid;
class ScrollView;

// Base of the store's eight sections: a header above a row of tiles, which scrolls when it is wider than the screen.
// Its template has the snippet StoreSection.
class StoreSection : public KivCmp {
public:
    virtual void Init() = 0;   // from the account as it is now
    virtual void Tick(float /*dt*/) {}
    virtual void OnCentered() {}
    void AdjustScrollViewSize();

protected:
    template <class T> Ref<T> AddTile() {
        const auto tile = ObjFromPrefab<T>(ContentGrid_Transform);
        tiles.push_back(tile);
        return tile;
    }
    void ClearTiles() { CleanupKivCmpList(tiles); }
    void LayOut();
    void CountToNewStock();   // in the header; for every frame

    std::vector<Ref<KivCmp>> tiles;
    Ref<CmpIAPTopper> Topper_CmpIAPTopper;
    Ref<ScrollView> ContentScroll_ScrollView;
    Ref<Grid> ContentGrid_Grid;
    Ref<Transform> ContentGrid_Transform;

private:
    std::optional<int> CachedLastTime;   // the seconds in the header
};
