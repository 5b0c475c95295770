#pragma once
#include "engine/core/Log.hpp"
#include "engine/core/Random.hpp"
#include <concepts>
#include <utility>
#include <vector>

// Operations on vectors, arrays and spans, with the list first. Where an operation needs elements its name
// says nothing about, an empty list is an error of the caller.

template <class L>
concept IndexedList = requires(const L& list) {
    { list.size() } -> std::convertible_to<size_t>;
    list[0];
};
template <IndexedList L> using ElementOf = std::decay_t<decltype(std::declval<const L&>()[0])>;

// Answered in place of an element that is not there.
template <class T> inline const T DEFAULT_ELEMENT{};

template <class C> bool IsNullOrEmpty(const C& collection) { return collection.size() == 0; }
template <IndexedList L> int SafeCountEX(const L& list) { return int(list.size()); }
template <IndexedList L> bool InBounds(const L& list, int index) {
    return index >= 0 && index < int(list.size());
}

template <IndexedList L, class T> bool Contains(const L& list, const T& item) {
    for (const auto& element : list)
        if (element == item) return true;
    return false;
}

template <IndexedList L> const auto& LastElement(const L& list) { return list[list.size() - 1]; }
template <IndexedList L> const auto& LastItem(const L& list) { return LastElement(list); }

template <IndexedList L>
ElementOf<L> GetValueOrDefaultAt(const L& list, int index, ElementOf<L> defaultValue = {}) {
    return InBounds(list, index) ? list[size_t(index)] : std::move(defaultValue);
}

// The nearest element that there is; the default of the type in an empty list.
template <IndexedList L> const ElementOf<L>& GetValueClampedAt(const L& list, int index) {
    if (list.size() == 0) return DEFAULT_ELEMENT<ElementOf<L>>;
    return list[size_t(std::clamp(index, 0, int(list.size()) - 1))];
}

// The same for lists that should have elements: an empty one is logged.
template <IndexedList L> const ElementOf<L>& ClampedElement(const L& list, int index) {
    if (list.size() == 0) Log::Error("[LisExtentions] == > ClampedElement() -- List is empty");
    return GetValueClampedAt(list, index);
}

template <IndexedList L> int RandomIndex(const L& list) {
    if (list.size() == 0) Log::Error("[LisExtentions] == > RandomIndex() -- List is empty");
    return Random::shared.Range(0, int(list.size()));
}

template <IndexedList L> const ElementOf<L>& RandElement(const L& list) {
    if (list.size() == 0) Log::Error("[LisExtentions] == > RandElement() -- List is empty");
    return GetValueClampedAt(list, list.size() < 2 ? 0 : Random::shared.Range(0, int(list.size())));
}

template <IndexedList L> const ElementOf<L>& RandomElementOrDefault(const L& list) {
    return GetValueClampedAt(list, Random::shared.Range(0, int(list.size())));
}

template <IndexedList L> void Swap(L& list, int a, int b) { std::swap(list[size_t(a)], list[size_t(b)]); }

template <IndexedList L> void Shuffle(L& list) {
    for (int n = int(list.size()); n > 1; --n) Swap(list, Random::shared.Range(0, n), n - 1);
}

// Takes the first element out; the default of the type when there is none.
template <class T> T Dequeue(std::vector<T>& list) {
    if (list.empty()) return T();
    T first = std::move(list.front());
    list.erase(list.begin());
    return first;
}
