#pragma once
#include "ui/KivCmp.hpp"

class CmpPageNumber;
class Grid;

// A row of page numbers, one of them selected.
class CmpPageDisplay : public KivCmp {
public:
    static Ref<CmpPageDisplay> Spawn(const Ref<Transform>& parent);
    // Tells the selected page at once.
    void SetContent(int pages, std::function<void(int index)> pageChanged, int defaultSelection = 0);
    void Destroy() override;

    Ref<Grid> pageNumberGrid_Grid;

private:
    void SelectionChanged(int selected);

    std::function<void(int)> _onPageChange;
    std::vector<Ref<CmpPageNumber>> _pageNumbers;
};
