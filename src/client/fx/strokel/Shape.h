#pragma once

#include <vector>

#include "client/fx/strokel/Geometry.h"
#include "vantle/math/Color.h"

namespace Strokel {

using Vantle::Color;

// A square beyond a ribbon's end, which shows the right or the left half of the caps' texture.
enum class Cap { None, Right, Left };

// A value for a whole shape, which its first positions or segments may override.
template <class T>
class Attribute {
public:
    explicit Attribute(const T& whole) : _whole(whole) {}

    const T& operator[](size_t index) const { return index < _singles.size() ? _singles[index] : _whole; }
    void Set(const T& whole) {
        _whole = whole;
        _singles.clear();
    }
    void Set(size_t index, const T& value) {
        if (index >= _singles.size()) _singles.resize(index + 1, _whole);
        _singles[index] = value;
    }

private:
    T _whole;
    std::vector<T> _singles;
};

struct TextureFit {
    float Step = 0;  // the length after which it repeats; 0 for once a segment, infinity for once a shape
    bool Correction = false;  // it keeps its size where the ribbon tapers or is joined
};

struct Caps {
    Cap Start = Cap::None, End = Cap::None;
};

// How the gaps between a polyline's segments are closed: the first kind that is allowed and fits.
struct Joins {
    bool Miter = false;
    int Round = 0;  // how many pieces the shape's round joins may have together
    bool Bevel = false;
    bool Last = false;     // the last segment joins the first
    float Limit = 0;       // a corner moves by less than this
    float Angle = 0;       // of a round piece, in radians
    float Inaccuracy = 0;  // up to which a joint counts as straight
};

// How one numbered shape looks.
struct Style {
    Attribute<Vector3> Offsets{Vector3::Zero};
    Attribute<Color> Colors{Color::Clear};
    Attribute<float> Widths{1};
    Attribute<TextureFit> Fits{{}};
    Attribute<Caps> Ends{{}};
    Strokel::Joins Joins;
};

}  // namespace Strokel
