/*
 * Builds a CmpPageNumber for each page and passes their clicks through SelectionChanged, which
 * marks the chosen page and then reports its index. SetContent clears the old numbers first, so it
 * can be called again.
 */
#include "ui/widgets/CmpPageDisplay.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "ui/widgets/CmpPageNumber.hpp"

KV_RECORD(CmpPageDisplay, KivCmp, pageNumberGrid_Grid)

Ref<CmpPageDisplay> CmpPageDisplay::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpPageDisplay>(parent);
}

void CmpPageDisplay::SetContent(int pages, std::function<void(int)> pageChanged, int defaultSelection) {
    CleanupKivCmpList(_pageNumbers);
    _onPageChange = std::move(pageChanged);
    for (int number = 1; number <= pages; ++number) {
        const auto page = CmpPageNumber::Spawn(pageNumberGrid_Grid->transform);
        page->SetContent(number, [this](int index) { SelectionChanged(index); });
        _pageNumbers.push_back(page);
    }
    // Comes after the loop, because it marks numbers that must already exist. With 3 pages and the
    // default 0, the number 1 is marked and the callback gets 0.
    SelectionChanged(defaultSelection);
    pageNumberGrid_Grid->Reposition();
}

void CmpPageDisplay::SelectionChanged(int selected) {
    for (size_t i = 0; i < _pageNumbers.size(); ++i) _pageNumbers[i]->SetSelected(int(i) == selected);
    SafeInvoke(_onPageChange, selected);
}

void CmpPageDisplay::Destroy() {
    CleanupKivCmpList(_pageNumbers);
    KivCmp::Destroy();
}
