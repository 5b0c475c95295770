#pragma once
#include "engine/scene/Component.hpp"
#include <algorithm>

// Components that are switched on, by update order and age. They come and go while the list is walked: the walk's
// place moves along. An error ends the call for one of them alone.
template <class T> class EffectiveList {
public:
    void Add(T& component) {
        const Entry entry{component.UpdateOrder(), component.instanceId, &component};
        const auto place = std::upper_bound(entries.begin(), entries.end(), entry);
        if (size_t(place - entries.begin()) < next) ++next;
        entries.insert(place, entry);
    }

    void Remove(const T& component) {
        const auto place = std::lower_bound(entries.begin(), entries.end(),
                                            Entry{component.UpdateOrder(), component.instanceId, nullptr});
        if (place == entries.end() || place->component != &component) return;
        if (size_t(place - entries.begin()) < next) --next;
        entries.erase(place);
    }

    template <class F> void Walk(const char* step, F&& call) {
        for (next = 0; next < entries.size();) {
            T& component = *entries[next++].component;
            Guarded(step, [&] { call(component); });
        }
        next = 0;
    }

private:
    struct Entry {
        int order;
        int id;   // falls with every new object
        T* component;
        bool operator<(const Entry& o) const { return order != o.order ? order < o.order : id > o.id; }
    };
    std::vector<Entry> entries;
    size_t next = 0;
};
