#pragma once
#include "account/records/OverwriteInst.hpp"
#include "engine/core/Ptr.hpp"
#include <unordered_map>

// Records of the account that are read in the server's order and found by a field:
//
//     InstWrapper<&CardInst::cardDefId> cards;
//
// A later answer is merged into the record that screens already hold.
template <auto KEY> class InstWrapper;

template <class V, class K, K V::*KEY> class InstWrapper<KEY> {
    using List = std::vector<Ptr<V>>;

public:
    InstWrapper() = default;
    explicit InstWrapper(List records) : InstWrapper(Ptr<List>::Make(std::move(records))) {}
    // Of a record, whose own list stays up to date.
    InstWrapper(const std::shared_ptr<void>& owner, List& records)
        : InstWrapper(Ptr<List>(owner, &records)) {}

    int Count() const { return int(list->size()); }
    const List& GetList() const { return *list; }
    Ptr<V> GetInst(K key) const {
        const auto found = map.find(key);
        return found == map.end() ? nullptr : found->second;
    }
    bool ContainsKey(K key) const { return map.contains(key); }

    void AddInst(const Ptr<V>& record, bool overwrite) {
        const auto [held, isNew] = map.try_emplace((*record).*KEY, record);
        if (isNew)
            list->push_back(record);
        else if (overwrite)
            OverwriteInst(*held->second, *record);
    }
    void RemoveInst(const Ptr<V>& record) { RemoveByKey((*record).*KEY); }
    bool RemoveByKey(K key) {
        const auto found = map.find(key);
        if (found == map.end()) return false;
        std::erase(*list, found->second);
        map.erase(found);
        return true;
    }

private:
    explicit InstWrapper(Ptr<List> records) : list(std::move(records)) {
        for (const auto& record : *list)
            map.try_emplace(record.get()->*KEY, record);   // the first of a key wins
    }

    Ptr<List> list = Ptr<List>::Make();
    std::unordered_map<K, Ptr<V>> map;
};
