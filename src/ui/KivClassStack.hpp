#pragma once
#include "engine/core/Log.hpp"
#include "ui/KivCmp.hpp"

// Lends a fixed set of items to the rows of a long list that can be seen. T refers to an item and can test as none.
template <class T> class KivClassStack {
public:
    void Init(const std::vector<T>& preMade, int totalCount) {   // the last one is lent first
        lent.assign(size_t(totalCount), T());
        hidden = preMade;
    }
    T GetVisibleAtIndex(int index) const {
        return index >= 0 && index < int(lent.size()) ? lent[size_t(index)] : T();
    }
    template <class F> void RunFuncOnVisible(F&& action) const {
        for (size_t i = 0; i < lent.size(); ++i)
            if (lent[i]) action(lent[i], int(i));
    }
    template <class F> void RunFuncOnHidden(F&& action) const {
        for (const T& item : hidden) action(item);
    }

    // Tells (index, visible, justShown, bounds, item) of every row that has an item or has just lost it. Rows that find
    // no free one are tried again next time.
    template <class F> void UpdateVisibility(const std::vector<uint8_t>& newVisibility,
                                             const std::vector<Bounds>& finalBounds, F&& onSetVisibility) {
        if (newVisibility.size() != lent.size()) return Log::Error("KivCmpStack ==> Wrong Length");
        for (size_t i = 0; i < lent.size(); ++i) {
            const bool visible = newVisibility[i], justShown = visible && !lent[i] && !hidden.empty();
            if (justShown) {
                lent[i] = hidden.back();
                hidden.pop_back();
            }
            const T item = lent[i];
            if (!item) continue;
            if (!visible) hidden.push_back(std::exchange(lent[i], T()));
            onSetVisibility(int(i), visible, justShown, finalBounds[i], item);
        }
    }

protected:
    std::vector<T> lent;   // by row
    std::vector<T> hidden;
};

// The same for components, which are hidden while they are free.
template <class T> class KivCmpStack : public KivClassStack<Ref<T>> {
public:
    void Init(const std::vector<Ref<T>>& preMade, int totalCount) {
        for (const auto& item : preMade) item->Hide();
        KivClassStack<Ref<T>>::Init(preMade, totalCount);
    }

    template <class F> void UpdateVisibility(const std::vector<uint8_t>& newVisibility,
                                             const std::vector<Bounds>& finalBounds,
                                             F&& onVisibleNowSetContent) {
        if (this->lent.empty()) return;
        const auto show = [&](int index, bool visible, bool justShown, const Bounds& bounds,
                              const Ref<T>& item) {
            if (!visible) item->Hide();
            if (!justShown) return;
            item->Show();
            onVisibleNowSetContent(index, bounds, item);
        };
        KivClassStack<Ref<T>>::UpdateVisibility(newVisibility, finalBounds, show);
    }
};
