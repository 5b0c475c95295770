#pragma once
#include "core/ListExtensions.hpp"
#include "engine/core/Value.hpp"
#include <ranges>

// New collections and texts from lists and anything else that can be walked; the argument stays as it is.
// Views borrow it.

template <class S> using ItemOf = std::ranges::range_value_t<S>;

template <class S> std::vector<ItemOf<S>> GetArrayCopy(S&& sequence) {
    std::vector<ItemOf<S>> copy;
    for (auto&& element : sequence) copy.push_back(element);
    return copy;
}
template <IndexedList L> auto GetReversed(const L& list) { return GetArrayCopy(list | std::views::reverse); }
template <IndexedList L> auto GetShuffledCopy(const L& list) {
    auto copy = GetArrayCopy(list);
    Shuffle(copy);
    return copy;
}
template <class S, class F> std::vector<ItemOf<S>> Filter(const S& sequence, const F& predicate) {
    std::vector<ItemOf<S>> kept;
    AddRange(kept, sequence, predicate);
    return kept;
}
template <IndexedList L> auto ClearNulls(const L& list) {
    return Filter(list, [](const auto& element) { return bool(element); });
}

// Both ends included. The first stops at the end of the list; the second fills up with defaults, and takes a
// negative end for the last index.
template <IndexedList L> std::vector<ElementOf<L>> SubList(const L& list, int start, int end) {
    std::vector<ElementOf<L>> part;
    for (int i = start; i <= std::min(end, LastIndex(list)); ++i) part.push_back(list[CheckedIndex(list, i)]);
    return part;
}
template <IndexedList L> std::vector<ElementOf<L>> SubSection(const L& list, int start, int end) {
    if (end < 0) end = LastIndex(list);
    if (start > end + 1) throw std::out_of_range("The section ends before it starts");
    auto part = SubList(list, start, end);
    part.resize(size_t(end - start + 1));
    return part;
}

template <class S, IndexedList L> auto CreateDictionary(const S& keys, const L& values) {
    std::unordered_map<ItemOf<S>, ElementOf<L>> map;
    for (int i = 0; const auto& key : keys)
        if (!map.emplace(key, values[CheckedIndex(values, i++)]).second)
            throw std::invalid_argument("The key is there twice");
    return map;
}

// Each element once, in the order of its first occurrence.
template <class S, class Equal = std::equal_to<>> auto UnionAll(const S& lists, Equal equal = {}) {
    std::vector<ItemOf<ItemOf<S>>> all;
    for (const auto& list : lists)
        AddRange(all, list,
                 [&](const auto& element) { return IndexOf(all, std::bind_front(equal, element)) < 0; });
    return all;
}
template <class S, class Equal = std::equal_to<>> auto IntersectAll(const S& lists, Equal equal = {}) {
    auto common = UnionAll(lists | std::views::take(1), equal);
    for (const auto& list : lists)
        std::erase_if(
            common, [&](const auto& element) { return IndexOf(list, std::bind_front(equal, element)) < 0; });
    return common;
}

template <class S> auto Disinclude(const S& sequence, ItemOf<S> value) {
    return sequence | std::views::filter([value](const auto& element) { return !(element == value); });
}

// Of sequences of Ref or Ptr: those that are there, and of that class or one derived from it.
template <class S> auto OfType(const S& items, const TypeInfo& type) {
    return items | std::views::filter([&type](const auto& item) {
               return item && RealTypeOf(TypeOf<std::remove_cvref_t<decltype(*item)>>(), &*item).IsA(type);
           });
}
template <class T, class S> bool AnyIs(const S& items) { return !OfType(items, TypeOf<T>()).empty(); }
template <class T, class S> auto ToList(const S& items) {
    std::vector<std::conditional_t<std::derived_from<T, Object>, Ref<T>, Ptr<T>>> list;
    for (const auto& item : OfType(items, TypeOf<T>())) {
        if constexpr (std::derived_from<T, Object>)
            list.push_back(static_cast<T*>(item.Get()));
        else
            list.push_back(std::static_pointer_cast<T>(item));
    }
    return list;
}

// Ends with the shorter one.
template <class A, class B, class F> auto Zip(const A& first, const B& second, const F& resultSelector) {
    std::vector<std::invoke_result_t<F, ItemOf<A>, ItemOf<B>>> results;
    auto b = second.begin();
    for (auto a = first.begin(); a != first.end() && b != second.end(); ++a, ++b)
        results.push_back(resultSelector(*a, *b));
    return results;
}

// For each key that several elements share: the first of them, and where all of them stand.
template <class S, class F = std::identity> auto GetDuplicates(const S& sequence, const F& selector = {}) {
    std::vector<std::pair<ItemOf<S>, std::vector<int>>> groups;
    for (int position = 0; const auto& element : sequence) {
        const int known =
            IndexOf(groups, [&](const auto& group) { return selector(group.first) == selector(element); });
        (known < 0 ? groups.emplace_back(element, 0) : groups[size_t(known)]).second.push_back(position++);
    }
    std::erase_if(groups, [](const auto& group) { return group.second.size() < 2; });
    return groups;
}

// Numbers the names that occur more than once, the first one too: "$" in the postfix is the number.
std::string NumberedName(std::string_view name, std::string_view postfix, int number);
template <IndexedList L, class F, class Set>
L& Uniqify(L& list, std::string_view postfix, const F& selector, const Set& set) {
    for (const auto& [first, positions] : GetDuplicates(list, selector))
        for (int number = 1; const int i : positions)
            set(list, i, NumberedName(selector(first), postfix, number++));
    return list;
}
std::vector<std::string>& Uniqify(std::vector<std::string>& list, std::string_view postfix = " ($)");

template <class S, class F = std::identity>
std::string JoinString(S&& sequence, std::string_view seperator, const F& selector = {}) {
    std::string text;
    for (bool first = true; const auto& element : sequence)
        text.append(std::exchange(first, false) ? "" : seperator).append(std::invoke(selector, element));
    return text;
}
std::string JoinString(std::span<const std::string> texts, std::string_view seperator, int start, int count);
