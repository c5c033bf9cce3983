#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "common/saving/Saved.h"
#include "vantle/math/Quaternion.h"

// The program's random generator (xorshift128). Everything that peers must agree on is drawn from a seeded
// generator of the match: the same seed and the same draws in the same order give the same numbers
// everywhere. The shared DefaultRandom is for decoration only.
class Random {
public:
    // Seeded by the clock.
    Random();
    explicit Random(int seed) { Reinitialise(seed); }

    static Random& DefaultRandom();
    // Drawn from DefaultRandom, the upper bound exclusive.
    static int Range(int min, int max) { return DefaultRandom().Next(min, max); }
    static float Range(float min, float max) { return DefaultRandom().Next(min, max); }

    // The seed last given.
    int Seed() const { return _seed; }
    // Booleans still left over from the last draw for them stay.
    void Reinitialise(int seed);

    // Each Next takes one draw; an upper bound is exclusive.
    int Next();
    int Next(int upperBound);
    int Next(int lowerBound, int upperBound);
    float Next(float lowerBound, float upperBound);
    int NextInt() { return int(NextFraction()); }
    uint32_t NextUInt();
    double NextDouble();
    double NextDoubleInclusive();
    // From 0 to 1. Rounding lets 1 itself occur, so never make an index of it.
    float NextFloat();
    float NextFloatInclusive() { return NextFloat(); }
    float Value() { return NextFloat(); }

    // One draw serves 32 calls.
    bool NextBool();
    // One draw for every four bytes.
    void NextBytes(std::span<uint8_t> buffer);

    // A draw for every element, the last included.
    template <class List>
    void Shuffle(List& list) {
        const int count = int(std::size(list));
        for (int i = 0; i < count; ++i) Swap(list, i, Next(i, count));
    }
    // No element keeps its place.
    template <class List>
    void ShuffleNoRepeat(List& list) {
        for (int last = int(std::size(list)) - 1; last > 0; --last) Swap(list, last, Next(0, last));
    }
    // An element of a list for one draw; from an empty list a default value without any.
    template <class List>
    auto Pick(const List& list) {
        using Element = std::decay_t<decltype(*std::begin(list))>;
        const int count = int(std::size(list));
        return count == 0 ? Element() : Element(std::begin(list)[Next(0, count)]);
    }
    // An element of any sequence, with a draw for every element; from an empty sequence a default value.
    template <class Sequence>
    auto NextRandom(const Sequence& sequence) {
        std::decay_t<decltype(*std::begin(sequence))> chosen{};
        int count = 0;
        for (const auto& element : sequence)
            if (Next(++count) == 0) chosen = element;
        return chosen;
    }

    // For decoration; peers need not agree on them to the last bit.
    Vantle::Vector2 OnUnitCircle();
    Vantle::Vector3 InsideUnitSphere();
    Vantle::Vector3 OnUnitSphere();
    Vantle::Quaternion Rotation();

    // The whole state as text: "x:y:z:w:seed:bitBuffer:bitMask".
    std::string SerializedData() const;
    // False when a part is missing. A part that is no number counts as 0.
    bool SetSerializedData(std::string_view text);

private:
    // The lower 31 bits of the next word.
    uint32_t NextFraction() { return NextUInt() & 0x7FFFFFFF; }

    template <class List>
    static void Swap(List& list, int a, int b) {
        if (a == b) return;
        auto first = std::begin(list);
        auto taken = std::move(first[a]);
        first[a] = std::move(first[b]);
        first[b] = std::move(taken);
    }

    uint32_t _x = 0, _y = 0, _z = 0, _w = 0;
    int _seed = 0;
    uint32_t _bitBuffer = 0;
    uint32_t _bitMask = 1;  // the bit of the buffer that was used last

    SAVED_RECORD(Random)
};
