#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "bake/models/Geometry.h"

namespace Bake::Models {

// Names that stand for others: colours, and the shapes that a line uses.
using Swaps = std::map<std::string, std::string, std::less<>>;

// A line of a model's source: words, each followed by any count of numbers. "@Bone" names a bone, "Old=New"
// swaps a name, "!Notice" is an event.
class Line {
public:
    // The place is the file and the line in it.
    Line(std::string text, std::string place);

    std::string Text;
    std::vector<std::string> Words;
    std::string Bone;
    Models::Swaps Swaps;
    std::vector<std::string> Events;

    bool Has(std::string_view word) const { return _numbers.contains(word); }
    // Word and WordAfter are empty where the line has no such word.
    const std::string& Word(size_t index) const;
    const std::string& WordAfter(std::string_view word) const;

    const std::vector<float>& Numbers(std::string_view word) const;
    float Number(std::string_view word, float otherwise, size_t index = 0) const;
    // One number stands for all three.
    Vector3 Vector(std::string_view word, float otherwise = 0) const;
    // By "at", "turn" and "size". A single angle turns about the vertical.
    Matrix4 Placement() const;

    // Refuses the words in small letters from this index on that aren't in the list, which has a space around
    // each.
    void ExpectOnly(std::string_view allowed, size_t first) const;
    [[noreturn]] void Refuse(const std::string& reason) const;

private:
    std::string _place;
    std::map<std::string, std::vector<float>, std::less<>> _numbers;
};

}  // namespace Bake::Models
