/*
 * Makes repeatable gradient noise from a seed. The constructor draws a unit slope for each cell of
 * four channels and a shuffled order of the cells, then copies both tables behind themselves. At
 * adds up octaves of Wave, which takes the slopes at the four corners round a point and blends
 * them smoothly.
 */
#include "bake/pictures/Noise.h"

#include <cmath>
#include <numeric>
#include <utility>

namespace Bake {

Noise::Noise(int seed) {
    constexpr long Modulus = 2147483647;
    // A state of 0 would stay 0 for good, so seeds from 0 down are turned positive: 0 gives 1, and
    // -5 gives 6.
    long last = seed <= 0 ? -(seed % (Modulus - 1)) + 1 : seed;
    const auto draw = [&](int end) { return int((last = last * 16807 % Modulus) % end); };

    for (auto& channel : _slopes)
        for (int cell = 0; cell < Cells; ++cell) {
            Slope& slope = channel[cell];
            for (double& side : slope) side = double(draw(2 * Cells) - Cells) / Cells;
            const double length = std::hypot(slope[0], slope[1]);
            for (double& side : slope) side /= length;
        }
    std::iota(_order.begin(), _order.begin() + Cells, 0);
    // Draws from all cells, not just those up to this one: another range or order of draws would
    // change what a seed gives.
    for (int cell = Cells - 1; cell > 0; --cell) std::swap(_order[cell], _order[draw(Cells)]);

    // Runs upwards, since cell 512 copies cell 256, which this loop has filled before.
    for (size_t cell = Cells; cell < _order.size(); ++cell) {
        _order[cell] = _order[cell - Cells];
        for (auto& channel : _slopes) channel[cell] = channel[cell - Cells];
    }
}

double Noise::At(int channel, double x, double y, int octaves) const {
    double sum = 0;
    for (int octave = 0; octave < octaves; ++octave) {
        const double scale = 1 << octave;
        sum += Wave(channel, x * scale, y * scale) / scale;
    }
    return (sum + 1) / 2;
}

double Noise::Wave(int channel, double x, double y) const {
    const double column = std::floor(x), row = std::floor(y);
    // The mask wraps negative cells too: -1 becomes 255, whose right neighbour is 0.
    const int left = int(column) & (Cells - 1), right = (left + 1) & (Cells - 1);
    const int top = int(row) & (Cells - 1), bottom = (top + 1) & (Cells - 1);
    x -= column, y -= row;

    const auto rise = [&](int cell, double across, double down) {
        const Slope& slope = _slopes[channel][cell];
        return across * slope[0] + down * slope[1];
    };
    const auto smooth = [](double t) { return t * t * (3 - 2 * t); };
    const int first = _order[left], second = _order[right];
    // Unlike std::lerp without any case of its own, which takes half as long.
    const auto mix = [](double from, double to, double share) { return from + share * (to - from); };
    return mix(
        mix(rise(_order[first + top], x, y), rise(_order[second + top], x - 1, y), smooth(x)),
        mix(rise(_order[first + bottom], x, y - 1), rise(_order[second + bottom], x - 1, y - 1), smooth(x)),
        smooth(y));
}

}  // namespace Bake
