#pragma once
#include <span>
#include <utility>
#include <vector>

template <class T> class PooledList;

// Lends lists for the length of one operation, so that what runs every frame allocates nothing:
//
//     auto views = ListPool::Get<Ref<UnitView>>(4);   // goes back by itself at the end of the block
//
// The list that waited longest is lent first and keeps its room. Main thread only.
struct ListPool {
    template <class T> static PooledList<T> Get(int capacity) {
        auto& pool = Waiting<T>();
        std::vector<T> list;
        if (!pool.empty()) {
            list = std::move(pool.front());
            pool.erase(pool.begin());
        }
        list.clear();
        list.reserve(size_t(capacity));
        return PooledList<T>(std::move(list));
    }

    // For lists that another operation built.
    template <class T> static void Restore(std::vector<T>&& list) { Waiting<T>().push_back(std::move(list)); }

private:
    template <class T> static std::vector<std::vector<T>>& Waiting() {
        static std::vector<std::vector<T>> lists;
        return lists;
    }
};

template <class T> class PooledList : public std::vector<T> {
public:
    explicit PooledList(std::vector<T>&& list) : std::vector<T>(std::move(list)) {}
    PooledList(PooledList&&) = default;
    PooledList& operator=(PooledList&&) = delete;
    ~PooledList() {
        if (this->capacity() > 0)
            ListPool::Restore<T>(std::move(*this));   // a moved list went back elsewhere
    }
};

// Shared answers for "nothing".
struct Empty {
    template <class T> static inline const std::vector<T> List;
    template <class T> static constexpr std::span<const T> Array{};
};
