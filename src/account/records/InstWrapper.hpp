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
public:
    InstWrapper() = default;
    explicit InstWrapper(std::vector<Ptr<V>> records) : list(std::move(records)) {
        for (const auto& record : list)
            map.try_emplace(record.get()->*KEY, record);   // the first of a key wins
    }

    int Count() const { return int(list.size()); }
    const std::vector<Ptr<V>>& GetList() const { return list; }
    Ptr<V> GetInst(K key) const {
        const auto found = map.find(key);
        return found == map.end() ? nullptr : found->second;
    }
    bool ContainsKey(K key) const { return map.contains(key); }

    void AddInst(const Ptr<V>& record, bool overwrite) {
        const auto [held, isNew] = map.try_emplace((*record).*KEY, record);
        if (isNew)
            list.push_back(record);
        else if (overwrite)
            OverwriteInst(*held->second, *record);
    }
    void RemoveInst(const Ptr<V>& record) { RemoveByKey((*record).*KEY); }
    bool RemoveByKey(K key) {
        const auto found = map.find(key);
        if (found == map.end()) return false;
        std::erase(list, found->second);
        map.erase(found);
        return true;
    }

private:
    std::vector<Ptr<V>> list;
    std::unordered_map<K, Ptr<V>> map;
};
