#pragma once

#include <array>

namespace Bake {

// What SVG's feTurbulence makes as fractal noise: the same numbers for the same seed.
class Noise {
public:
    explicit Noise(int seed);

    // From 0 to 1; the frequency is that of the lowest octave.
    double At(int channel, double x, double y, int octaves) const;

private:
    static constexpr int Cells = 256;  // after which it repeats
    using Slope = std::array<double, 2>;

    double Wave(int channel, double x, double y) const;

    // Twice over, so that a sum of two cells needs no remainder.
    std::array<int, 2 * Cells + 2> _order;
    std::array<std::array<Slope, 2 * Cells + 2>, 4> _slopes;
};

}  // namespace Bake
