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
    // For Init, from the first one on. Tiles stay where they are and get new content, for rewards fly from them.
    template <class T> T& NextTile() {
        if (filled == tiles.size()) tiles.push_back(ObjFromPrefab<T>(ContentGrid_Transform));
        return TileAt<T>(filled++);
    }
    template <class T> T& TileAt(size_t place) { return static_cast<T&>(*tiles[place]); }
    void LayOut();            // after the last one
    void CountToNewStock();   // in the header; for every frame

    std::vector<Ref<KivCmp>> tiles;
    Ref<CmpIAPTopper> Topper_CmpIAPTopper;
    Ref<ScrollView> ContentScroll_ScrollView;
    Ref<Grid> ContentGrid_Grid;
    Ref<Transform> ContentGrid_Transform;

private:
    int RowLength() const;

    size_t filled = 0;                   // tiles of this Init
    std::optional<int> CachedLastTime;   // the seconds in the header
};
