#pragma once

#include <array>
#include <optional>
#include <pugixml.hpp>

#include "bake/pictures/Bitmap.h"
#include "bake/pictures/Noise.h"

namespace Bake {

// The filters "press" and "poster" of art/pictures/lib/press.svg, around a whole picture: its edges wobble,
// and the paper shows through. The SVG library moves every pixel by itself, which takes it longer than all
// the rest.
class Press {
public:
    // Takes the filter off a picture that ends with it. Otherwise, or if the filter has other steps than this
    // class, it is left to the SVG library.
    static std::optional<Press> TakeFrom(pugi::xml_node picture);

    void Print(Bitmap& picture, int zoom) const;

private:
    // The noise of one feTurbulence, over places in the picture's units.
    struct Grain {
        explicit Grain(pugi::xml_node turbulence);
        double At(int channel, double x, double y) const;

        Noise Pattern;
        int Octaves;
        std::array<double, 2> Frequency;
    };

    Press(pugi::xml_node picture, pugi::xml_node filter);

    std::array<double, 2> _origin;
    Grain _waves, _flecks;
    double _reach;  // of the waves
    std::array<float, 3> _paper;
    float _fleckGain, _fleckFloor;
};

}  // namespace Bake
