/*
 * Implements the list operations that need no template: random picks, sums, scaling, naming and
 * joining. They work on the caller's list in place or return a plain result, and lean on the
 * templates of the headers for searching, shuffling and index checks.
 */
#include "core/ListExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/StringExtensions.hpp"
#include <climits>
#include <numeric>

int WeightedRandom(std::span<const int> chances) {
    // The draw is below the sum, and each weight is taken off until it turns negative. With
    // weights 2, 0, 3 a draw of 1 picks index 0 and a draw of 3 picks index 2; a zero weight is
    // passed over.
    int left = Random::shared.Range(0, GetSum(chances));
    return std::max(IndexOf(chances, [&](int weight) { return (left -= weight) < 0; }), 0);
}

void RandomIntStack(std::vector<int>& stack, int count) {
    stack.resize(size_t(count));
    std::iota(stack.begin(), stack.end(), 0);
    Shuffle(stack);
}

void SetToValueDisincluding(std::vector<bool>& list, int disinclude, bool value) {
    // An index outside the list, such as -1, excludes nothing.
    for (size_t i = 0; i < list.size(); ++i)
        if (int(i) != disinclude) list[i] = value;
}

// Starting from 0u makes the additions unsigned, so overflow is well defined.
int GetSum(std::span<const int> list) { return int(std::accumulate(list.begin(), list.end(), 0u)); }
float GetSum(std::span<const float> list) { return std::accumulate(list.begin(), list.end(), 0.0f); }
Vec3 GetSum(std::span<const Vec3> list) { return std::accumulate(list.begin(), list.end(), Vec3(0)); }
int CountOfNonZero(std::span<const int> list) { return NotNullCount(list); }

void Mult(std::span<int> list, float factor) {
    for (int& element : list) element = int(uint32_t(element) * uint32_t(RoundToInt(factor)));
}

void Normalize(std::span<float> list) { std::ranges::transform(list, list.begin(), Clamp01); }

int GetMaxIndex(std::span<const int> list) {
    const auto largest = std::ranges::max_element(list);
    return largest == list.end() || *largest == INT_MIN ? -1 : int(largest - list.begin());
}

std::string NumberedName(std::string_view name, std::string_view postfix, int number) {
    return std::string(name) + Replaced(std::string(postfix), "$", std::to_string(number));
}

std::vector<std::string>& Uniqify(std::vector<std::string>& list, std::string_view postfix) {
    return Uniqify(list, postfix, std::identity(),
                   [](auto& names, int index, std::string name) { names[size_t(index)] = std::move(name); });
}

std::string JoinString(std::span<const std::string> texts, std::string_view seperator, int start, int count) {
    // Both ends of the range are checked before subspan, which does not check them itself. A count
    // of 0 gives an empty text whatever the start.
    if (count != 0) {
        CheckedIndex(texts, start);
        CheckedIndex(texts, start + count - 1);
    }
    return count > 0 ? JoinString(texts.subspan(size_t(start), size_t(count)), seperator) : "";
}
