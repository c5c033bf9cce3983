#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <ranges>
#include <type_traits>
#include <utility>
#include <vector>

// Small operations on lists; what draws random numbers stands in Random.
namespace Veskaran::Common {

// A three-way comparison by the type's own order.
struct NaturalOrder {
    template <class A, class B>
    int operator()(const A& a, const B& b) const {
        return a < b ? -1 : b < a ? 1 : 0;
    }
};

template <class Sequence, class T>
bool Contains(const Sequence& sequence, const T& value) {
    return std::find(std::begin(sequence), std::end(sequence), value) != std::end(sequence);
}

// -1 when the value is not in the list.
template <class List, class T>
int IndexOf(const List& list, const T& value) {
    const auto found = std::find(std::begin(list), std::end(list), value);
    return found == std::end(list) ? -1 : int(found - std::begin(list));
}

// The first element for which the test holds, or null: from a list of pointers the pointer itself, from any
// other list the element's address.
template <class List, class Test>
auto FindWhere(List& list, Test test) {
    const auto found = std::ranges::find_if(list, test);
    if constexpr (std::is_pointer_v<std::ranges::range_value_t<List>>)
        return found == std::end(list) ? nullptr : *found;
    else
        return found == std::end(list) ? nullptr : &*found;
}

// FindWhere for the first element that has the value: FindBy(creatures, instanceId, &Creature::InstanceId).
template <class List, class Value, class Projection>
auto FindBy(List& list, const Value& value, Projection projection) {
    return FindWhere(list, [&](const auto& element) { return std::invoke(projection, element) == value; });
}

// All elements with the smallest key, in their order.
template <class T, class Key>
std::vector<T> AllWithLeast(const std::vector<T>& list, Key key) {
    std::vector<T> all;
    if (list.empty()) return all;
    const auto least = std::invoke(key, *std::ranges::min_element(list, {}, key));
    std::ranges::copy_if(list, std::back_inserter(all),
                         [&](const T& element) { return std::invoke(key, element) == least; });
    return all;
}

// Takes out the first equal element; false when there is none.
template <class T, class Value>
bool Remove(std::vector<T>& list, const Value& value) {
    const auto found = std::find(list.begin(), list.end(), value);
    if (found == list.end()) return false;
    list.erase(found);
    return true;
}

// The index of an equal element, or the complement (~) of the place where the value belongs. Which one of
// several equal elements is found depends on the list's length: every peer finds the same.
template <class List, class T, class Order = NaturalOrder>
int BinarySearch(const List& list, const T& value, Order order = {}) {
    int low = 0, high = int(std::size(list)) - 1;
    while (low <= high) {
        const int middle = low + (high - low) / 2;
        const int difference = order(value, list[size_t(middle)]);
        if (difference == 0) return middle;
        if (difference < 0)
            high = middle - 1;
        else
            low = middle + 1;
    }
    return ~low;
}

// Keeps a sorted list sorted. The value goes before the equal element that the search meets; the answer tells
// whether there was none.
template <class T, class Order = NaturalOrder>
bool InsertInOrder(std::vector<T>& list, T value, Order order = {}) {
    const int found = BinarySearch(list, value, order);
    list.insert(list.begin() + (found < 0 ? ~found : found), std::move(value));
    return found < 0;
}

// Ascending by the key of each element; equal ones keep their order.
template <class List, class Key>
void SortBy(List& list, Key key) {
    std::stable_sort(std::begin(list), std::end(list),
                     [&](const auto& a, const auto& b) { return key(a) < key(b); });
}

// The next element, the first one after the last; index -1 gives the first as well.
template <class T>
T WrapNext(const std::vector<T>& list, int index) {
    return list.empty() ? T() : list[size_t(index + 1) % list.size()];
}

// The element before, the last one before the first.
template <class T>
T WrapPrev(const std::vector<T>& list, int index) {
    return list.empty() ? T() : list[index <= 0 ? list.size() - 1 : size_t(index - 1) % list.size()];
}

template <class Sequence>
auto FirstOrDefault(const Sequence& sequence) {
    using Element = std::decay_t<decltype(*std::begin(sequence))>;
    return std::begin(sequence) == std::end(sequence) ? Element() : Element(*std::begin(sequence));
}

// The last element, or a default value from an empty list.
template <class T>
T PeekLast(const std::vector<T>& list) {
    return list.empty() ? T() : list.back();
}

template <class T>
T PopLast(std::vector<T>& list) {
    if (list.empty()) return T();
    T last = std::move(list.back());
    list.pop_back();
    return last;
}

}  // namespace Veskaran::Common
