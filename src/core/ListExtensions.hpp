#pragma once
#include "engine/core/Log.hpp"
#include "engine/core/Object.hpp"
#include "engine/core/Random.hpp"
#include <algorithm>
#include <concepts>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

// Operations on vectors, arrays and spans, with the list first. Where an operation needs elements its name
// says nothing about, an empty list is an error of the caller, and an index outside the list throws
// std::out_of_range. What makes new collections is in SequenceExtensions.hpp.

// Texts have operations of their own.
template <class L>
concept IndexedList = !std::convertible_to<const L&, std::string_view> && requires(const L& list) {
    { list.size() } -> std::convertible_to<size_t>;
    list[0];
};
template <IndexedList L> using ElementOf = std::decay_t<decltype(std::declval<const L&>()[0])>;

// Answered in place of an element that is not there.
template <class T> inline const T DEFAULT_ELEMENT{};

template <class C>
requires(!std::convertible_to<const C&, std::string_view>) bool IsNullOrEmpty(const C& collection) {
    return collection.size() == 0;
}
template <IndexedList L> bool IsEmpty(const L& list) { return list.size() == 0; }
template <IndexedList L> int LastIndex(const L& list) { return int(list.size()) - 1; }
template <IndexedList L> int SafeCountEX(const L& list) { return int(list.size()); }
template <IndexedList L> bool InBounds(const L& list, int index) {
    return index >= 0 && index < int(list.size());
}

template <IndexedList L> bool IndexInRange(const L& list, int index) { return InBounds(list, index); }
template <IndexedList L> bool IsInRange(int index, const L& list) { return InBounds(list, index); }

// The index itself, when the list has it.
template <IndexedList L> size_t CheckedIndex(const L& list, int index) {
    if (!InBounds(list, index)) throw std::out_of_range("The list has no index " + std::to_string(index));
    return size_t(index);
}

// Of the first element that the predicate accepts, or that equals the value; -1 when there is none.
template <class S, class F> int IndexOf(S&& sequence, const F& match) {
    int index = 0;
    for (const auto& element : sequence) {
        if (match(element)) return index;
        ++index;
    }
    return -1;
}
template <IndexedList L, class T> int FindIndex(const L& list, const T& matchOrValue) {
    if constexpr (std::predicate<const T&, const ElementOf<L>&>)
        return IndexOf(list, matchOrValue);
    else
        return IndexOf(list, [&](const auto& element) { return element == matchOrValue; });
}
template <IndexedList L, class T> bool Contains(const L& list, const T& item) {
    return FindIndex(list, item) >= 0;
}
template <IndexedList L, class T> bool Contains(const L& list, const T& item, int& index) {
    return (index = FindIndex(list, item)) >= 0;
}
template <IndexedList L, class T> bool ContainsValue(const L& list, const T& value) {
    return Contains(list, value);
}

template <IndexedList A, IndexedList B> bool EqualElements(const A& a, const B& b) {
    return std::ranges::equal(a, b);
}
template <IndexedList A, IndexedList B> bool IsEqualTo(const A& a, const B& b) { return EqualElements(a, b); }
template <IndexedList L> bool IsUnique(const L& list) {
    for (auto at = list.begin(); at != list.end(); ++at)
        if (std::find(at + 1, list.end(), *at) != list.end()) return false;
    return true;
}

// Not none, not 0, not empty.
template <class T> bool IsNotDefault(const T& element) { return !(element == T{}); }
template <IndexedList L> int NotNullCount(const L& list) {
    return int(std::ranges::count_if(list, IsNotDefault<ElementOf<L>>));
}

template <IndexedList L> const auto& FirstItem(const L& list) { return list[CheckedIndex(list, 0)]; }
template <IndexedList L> const auto& LastElement(const L& list) {
    return list[CheckedIndex(list, LastIndex(list))];
}
template <IndexedList L> const auto& LastItem(const L& list) { return LastElement(list); }

template <IndexedList L>
ElementOf<L> GetValueOrDefaultAt(const L& list, int index, ElementOf<L> defaultValue = {}) {
    return InBounds(list, index) ? list[size_t(index)] : std::move(defaultValue);
}

template <IndexedList L> ElementOf<L> ValueOrDefault(const L& list, int index) {
    return GetValueOrDefaultAt(list, index);
}
template <class M> typename M::mapped_type ValueOrDefault(const M& map, const typename M::key_type& key,
                                                          typename M::mapped_type defaultValue = {}) {
    const auto found = map.find(key);
    return found == map.end() ? std::move(defaultValue) : found->second;
}

// The first that fits; the default of the type when none does.
template <IndexedList L, class F> ElementOf<L> FindElement(const L& list, const F& found) {
    if constexpr (requires { found == nullptr; } && !std::is_empty_v<F> && !std::is_function_v<F>)
        if (found == nullptr) return {};
    return GetValueOrDefaultAt(list, IndexOf(list, found));
}
template <IndexedList L> ElementOf<L> FirstNotNull(const L& list) {
    return FindElement(list, IsNotDefault<ElementOf<L>>);
}
// For a predicate the element, for a value its index.
template <IndexedList L, class T> auto FindValue(const L& list, const T& matchOrValue) {
    if constexpr (std::predicate<const T&, const ElementOf<L>&>)
        return FindElement(list, matchOrValue);
    else
        return FindIndex(list, matchOrValue);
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

template <IndexedList L> const ElementOf<L>& RandomElement(const L& list) {
    return RandomElementOrDefault(list);
}

// A chance is a threshold, not a weight: the smallest one above a draw from 0 to 1 wins, else the largest.
template <IndexedList L, class F> int GetIndexOfChance(const L& items, const F& getChance) {
    const float draw = Random::shared.Value();
    const auto chance = [&](int i) { return getChance(items[CheckedIndex(items, i)]); };
    int above = -1, largest = int(CheckedIndex(items, 0));
    for (int i = 0; i < int(items.size()); ++i) {
        if (chance(i) > draw && (above < 0 || chance(i) < chance(above))) above = i;
        if (chance(i) >= chance(largest)) largest = i;
    }
    return above >= 0 ? above : largest;
}
template <IndexedList L, class F> const ElementOf<L>& GetValueOfChance(const L& items, const F& getChance) {
    return items[size_t(GetIndexOfChance(items, getChance))];
}
int WeightedRandom(std::span<const int> chances);          // an index; 0 when all weights are 0
void RandomIntStack(std::vector<int>& stack, int count);   // 0 to count - 1, shuffled

template <IndexedList L> L& Swap(L& list, int a, int b) {
    std::iter_swap(list.begin() + CheckedIndex(list, a), list.begin() + CheckedIndex(list, b));
    return list;
}

// By one place; what falls off one end comes in at the other.
template <IndexedList L> L& Shift(L& list, bool forward) {
    if (list.size() > 1) std::ranges::rotate(list, forward ? list.end() - 1 : list.begin() + 1);
    return list;
}

template <IndexedList L> void WrapIncrement(const L& list, int& index) {
    if (!IsEmpty(list)) index = (index + 1) % SafeCountEX(list);
}
template <IndexedList L> void WrapDecrement(const L& list, int& index) {
    if (!IsEmpty(list)) index = (LastIndex(list) + index) % SafeCountEX(list);
}
template <IndexedList L> void MoveElementDown(L& list, int index) {
    Swap(list, index, index == LastIndex(list) ? 0 : index + 1);
}
template <IndexedList L> void MoveElementUp(L& list, int index) {
    Swap(list, index, index == 0 ? LastIndex(list) : index - 1);
}

template <IndexedList L> void ShuffleArray(L& list, int seed) {
    Random random{uint32_t(seed)};
    for (int i = 0; i < LastIndex(list); ++i) Swap(list, i, random.Range(i, int(list.size())));
}

template <IndexedList L> void Shuffle(L& list) {
    for (int n = int(list.size()); n > 1; --n) Swap(list, Random::shared.Range(0, n), n - 1);
}

// The same type as the list's, so that a value may be anything that turns into it.
template <class T> using Like = std::type_identity_t<T>;

template <class T> std::vector<T>& InsertAndGet(std::vector<T>& list, int index, Like<T> item) {
    list.insert(index == int(list.size()) ? list.end() : list.begin() + CheckedIndex(list, index),
                std::move(item));
    return list;
}
template <class T> std::vector<T>& AddAndGet(std::vector<T>& list, Like<T> item) {
    list.push_back(std::move(item));
    return list;
}
template <class T> std::vector<T>& ClearAndGet(std::vector<T>& list) {
    list.clear();
    return list;
}
template <class T> void Insert(std::vector<T>& list, Like<T> item) { InsertAndGet(list, 0, std::move(item)); }
template <class T> void ClearAndAdd(std::vector<T>& list, Like<T> value) {
    AddAndGet(ClearAndGet(list), std::move(value));
}
template <class T> void AddMultiple(std::vector<T>& list, const std::vector<Like<T>>& items) {
    list.insert(list.end(), items.begin(), items.end());
}

// These answer whether they added it.
template <class T> bool AddIfNotExists(std::vector<T>& list, const Like<T>& value) {
    if (Contains(list, value)) return false;
    list.push_back(value);
    return true;
}
template <class T> bool InsertIfNotExists(std::vector<T>& list, const Like<T>& value) {
    if (Contains(list, value)) return false;
    Insert(list, value);
    return true;
}
template <class T>
bool AddIfNotNull(std::vector<T>& list, const Like<T>& value, bool throwNull = false, const char* msg = "") {
    if (!value && throwNull) throw NoneError(msg);
    if (!value) return false;
    list.push_back(value);
    return true;
}

template <class T, class S, class F>
void AddRange(std::vector<T>& list, const S& collection, const F& predicate) {
    for (const auto& element : collection)
        if (predicate(element)) list.push_back(element);
}
template <class T, class S> void AddUniqueRange(std::vector<T>& list, const S& collection) {
    for (const auto& element : collection) AddIfNotExists(list, element);
}

template <class T> T RemoveAtAndReturn(std::vector<T>& list, int index) {
    T taken = std::move(list[CheckedIndex(list, index)]);
    list.erase(list.begin() + index);
    return taken;
}
template <class T> std::vector<T>& RemoveAtAndGet(std::vector<T>& list, int index) {
    RemoveAtAndReturn(list, index);
    return list;
}
template <class T> void RemoveAll(std::vector<T>& list, Like<T> value) { std::erase(list, value); }
template <class T> void SafeRemove(std::vector<T>& list, const Like<T>& value) {   // the first such one
    if (const int index = FindIndex(list, value); index >= 0) RemoveAtAndReturn(list, index);
}
template <class T, class S> void BatchRemove(std::vector<T>& list, const S& items) {
    for (const auto& item : items) SafeRemove(list, item);
}
template <class T> std::vector<T>& RemoveAllExcept(std::vector<T>& list, int except) {
    if (!InBounds(list, except)) return ClearAndGet(list);
    ClearAndAdd(list, std::move(list[size_t(except)]));
    return list;
}

// These take the first or the last element out; the default of the type when there is none.
template <class T> T Dequeue(std::vector<T>& list) { return list.empty() ? T() : RemoveAtAndReturn(list, 0); }
template <class T> T Pop(std::vector<T>& list) {
    return list.empty() ? T() : RemoveAtAndReturn(list, LastIndex(list));
}
template <class T> T RemoveLast(std::vector<T>& list) { return Pop(list); }

// `to` counts in the list without the element.
template <class T> void MoveItem(std::vector<T>& list, int from, int to) {
    CheckedIndex(list, to);
    InsertAndGet(list, to, RemoveAtAndReturn(list, from));
}

template <IndexedList L> void SetDefault(L& list) { std::fill(list.begin(), list.end(), ElementOf<L>{}); }
template <IndexedList L> void SetLast(L& list, ElementOf<L> value) {
    list[CheckedIndex(list, LastIndex(list))] = std::move(value);
}
template <IndexedList L, IndexedList B> void CopyFrom(L& list, const B& buffer) {
    if (!IsEmpty(buffer)) CheckedIndex(list, LastIndex(buffer));
    std::ranges::copy(buffer, list.begin());
}
template <IndexedList L, class F> L& Populate(L& list, const F& get) {
    for (size_t i = 0; i < list.size(); ++i) list[i] = get(int(i));
    return list;
}
template <class T> void FillToCapacity(std::vector<T>& list) { list.resize(list.capacity()); }
void SetToValueDisincluding(std::vector<bool>& list, int disinclude, bool value);

// The callbacks make the change: remove(index) from the end, or add().
template <IndexedList L, class Remove, class Add>
void AdjustSize(const L& list, int newSize, Remove remove, Add add) {
    const int count = int(list.size());
    for (int i = count; i < newSize; ++i) add();
    for (int i = count - 1; i >= std::max(newSize, 0); --i) remove(i);
}
template <IndexedList L>
void RunFuncOnIndex(const L& list, int index, const std::function<void(const ElementOf<L>&)>& action) {
    if (action && InBounds(list, index)) action(list[size_t(index)]);
}
template <IndexedList L, class P, class F> void For(const L&, int start, P predicate, int increment, F act) {
    for (int i = start; predicate(i); i += increment) act(i);
}
template <IndexedList L, class F> void For(const L& list, F act) {   // the list may change meanwhile
    For(
        list, 0, [&](int i) { return i < int(list.size()); }, 1, act);
}

int GetSum(std::span<const int> list);   // wraps around
float GetSum(std::span<const float> list);
Vec3 GetSum(std::span<const Vec3> list);
void Mult(std::span<int> list, float factor);   // the factor is rounded, not the products
void Normalize(std::span<float> list);          // limits each to 0..1
int CountOfNonZero(std::span<const int> list);
int GetMaxIndex(std::span<const int> list);   // of the first largest; -1 when none is above INT_MIN
