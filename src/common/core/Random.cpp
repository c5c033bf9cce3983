/*
 * Draws numbers, booleans, bytes, directions and rotations from one state of four words. They all
 * go back to NextUInt, so adding, dropping or reordering a draw shifts the later results of a
 * seeded generator. NextBool also keeps a word of unused bits between calls. The saved form is a
 * single text that carries the words, the seed and those bits together.
 */
#include "common/core/Random.h"

#include <charconv>
#include <chrono>
#include <cmath>
#include <stdexcept>

#include "common/text/Format.h"
#include "vantle/math/Angles.h"

using Vantle::Quaternion;
using Vantle::Vector2;
using Vantle::Vector3;

namespace {

constexpr double PerFraction = 1.0 / 2147483648.0;
constexpr double PerFractionInclusive = 1.0 / 2147483647.0;
constexpr double PerWord = 1.0 / 4294967296.0;

// Cutting to int drops the high bits, so the seed repeats after 2^32 ms, about 49.7 days.
// Generators made within the same millisecond start alike.
int ClockSeed() {
    using namespace std::chrono;
    return int(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

using Veskaran::Common::TextAccess;
using Veskaran::Common::ValueKind;
using Veskaran::Common::ValueType;

constexpr TextAccess StateAccess{
    .Get = [](const void* random) { return static_cast<const Random*>(random)->SerializedData(); },
    .Set = [](void* random,
              std::string_view text) { return static_cast<Random*>(random)->SetSerializedData(text); }};
constexpr ValueType StateType{
    .Kind = ValueKind::Text, .Name = [] { return std::string("string"); }, .Text = &StateAccess};

}  // namespace

QUORVEL_SAVED_CLASS(Random)

void Random::ListSavedMembers(Veskaran::Common::MemberList& members) {
    // The entry holds the address of the generator itself, since StateAccess casts it back to
    // Random.
    static const Veskaran::Common::MemberNames names("SerializedData");
    members.Add(names, {{this, StateType}});
}

Random::Random() : Random(ClockSeed()) {}

Random& Random::DefaultRandom() {
    static Random shared;
    return shared;
}

void Random::Reinitialise(int seed) {
    _x = uint32_t(seed);
    // These three words are not zero, so seed 0 works too: a state of four zeros would yield zeros
    // for ever.
    _y = 842502087;
    _z = 3579807591;
    _w = 273326509;
    _seed = seed;
}

uint32_t Random::NextUInt() {
    // With seed 0, t is 0 and the first word is 273326509 ^ 521 = 273327012.
    const uint32_t t = _x ^ (_x << 11);
    _x = _y;
    _y = _z;
    _z = _w;
    return _w = _w ^ (_w >> 19) ^ t ^ (t >> 8);
}

int Random::Next() {
    // 2147483647 is drawn again, so the result stays below INT_MAX. Such a call takes more than
    // one draw.
    uint32_t fraction = NextFraction();
    while (fraction == 0x7FFFFFFF) fraction = NextFraction();
    return int(fraction);
}

int Random::Next(int upperBound) {
    if (upperBound < 0)
        throw std::out_of_range(
            Veskaran::Common::Format("upperBound must be >=0, but it is {0}", upperBound));
    // For a bound of 10 the fraction 1073741824 gives 0.5 * 10 = 5, and the largest gives 9.99…,
    // cut to 9. A bound of 0 yields 0 but still takes a draw.
    return int(double(NextFraction()) * PerFraction * double(upperBound));
}

int Random::Next(int lowerBound, int upperBound) {
    if (upperBound < lowerBound)
        throw std::out_of_range(Veskaran::Common::Format(
            "upperBound must be >=lowerBound, but it is {0} and not at least {1}", upperBound, lowerBound));
    // In 64 bits, since INT_MIN to INT_MAX spans 4294967295. Equal bounds give a range of 0 and
    // return lowerBound, after one draw.
    const int64_t range = int64_t(upperBound) - lowerBound;
    // A range that needs the 32nd bit takes the whole word.
    const double share =
        range <= INT32_MAX ? double(NextFraction()) * PerFraction : double(NextUInt()) * PerWord;
    return int(lowerBound + int64_t(share * double(range)));
}

float Random::Next(float lowerBound, float upperBound) {
    return (upperBound - lowerBound) * NextFloat() + lowerBound;
}

double Random::NextDouble() { return double(NextFraction()) * PerFraction; }
double Random::NextDoubleInclusive() { return double(NextFraction()) * PerFractionInclusive; }
// As a float the fraction 2147483647 becomes 2147483648, which gives 1, so Next(float, float) can
// return its upper bound.
float Random::NextFloat() { return float(NextFraction()) * float(PerFraction); }

bool Random::NextBool() {
    // A mask of 1 means that the lowest bit is used up, or that nothing was drawn yet. Bits are
    // served from bit 31 down to bit 0.
    if (_bitMask == 1) {
        _bitBuffer = NextUInt();
        _bitMask = 0x80000000;
    } else {
        _bitMask >>= 1;
    }
    return (_bitBuffer & _bitMask) == 0;
}

void Random::NextBytes(std::span<uint8_t> buffer) {
    uint32_t word = 0;
    for (size_t i = 0; i < buffer.size(); ++i) {
        // The word 0x11223344 gives 44, 33, 22, 11 on any machine. Five bytes take two draws, and
        // the rest of the second word is dropped.
        word = i % 4 == 0 ? NextUInt() : word >> 8;
        buffer[i] = uint8_t(word);
    }
}

Vector2 Random::OnUnitCircle() {
    const float share = NextFloat();
    const float angle = (share + share) * Vantle::Pi;
    return {std::cos(angle), std::sin(angle)};
}

Vector3 Random::InsideUnitSphere() {
    const float phi = NextFloat() * (2 * Vantle::Pi);
    const float share = NextFloat();
    const float theta = std::acos((share + share) - 1);
    return {std::sin(theta) * std::cos(phi), std::sin(theta) * std::sin(phi), std::cos(theta)};
}

Vector3 Random::OnUnitSphere() {
    const float share = NextFloat();
    const float height = (share + share) - 1;
    // Keeps the length at 1: a height of 0.6 leaves a circle of radius 0.8.
    const float radius = std::sqrt(1 - height * height);
    const Vector2 circle = OnUnitCircle();
    return {circle.x * radius, circle.y * radius, height};
}

Quaternion Random::Rotation() {
    // Separate statements fix the order of the draws; C++ leaves the order of a call's arguments
    // open.
    const float x = NextFloat() * 360;
    const float y = NextFloat() * 360;
    const float z = NextFloat() * 360;
    return Quaternion::Euler(x, y, z);
}

std::string Random::SerializedData() const {
    return Veskaran::Common::Format("{0}:{1}:{2}:{3}:{4}:{5}:{6}", _x, _y, _z, _w, _seed, _bitBuffer,
                                    _bitMask);
}

bool Random::SetSerializedData(std::string_view text) {
    const auto takePart = [&text](auto& value) {
        // A missing part is set to 0 before the failure shows, and the members after it keep their
        // old values.
        value = 0;
        if (text.data() == nullptr) return false;
        const size_t end = std::min(text.find(':'), text.size());
        const auto [parsed, error] = std::from_chars(text.data(), text.data() + end, value);
        if (error != std::errc() || parsed != text.data() + end) value = 0;
        // Null data marks the end of the text, so an empty part between two colons still counts as
        // present. Parts after the seventh are ignored.
        text = end == text.size() ? std::string_view() : text.substr(end + 1);
        return true;
    };
    return takePart(_x) && takePart(_y) && takePart(_z) && takePart(_w) && takePart(_seed) &&
           takePart(_bitBuffer) && takePart(_bitMask);
}
