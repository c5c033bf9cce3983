#include "client/fx/DistanceField.h"

#include <algorithm>
#include <cmath>

#include "stage/render/Texture.h"

namespace Veskaran::QuorvelVantle::DistanceField {

std::shared_ptr<Vantle::Texture> Transform(const Vantle::Texture& input, int scaleDown, float spread) {
    if (scaleDown <= 0 || scaleDown > std::min(input.Width(), input.Height()) || !(spread > 0))
        return nullptr;
    auto output = std::make_shared<Vantle::Texture>(input.Width() / scaleDown, input.Height() / scaleDown);
    const float clamp = float(scaleDown) * spread;
    for (int y = 0; y < output->Height(); ++y) {
        for (int x = 0; x < output->Width(); ++x) {
            const float distance =
                SignedDistance(input, x * scaleDown + scaleDown / 2, y * scaleDown + scaleDown / 2, clamp);
            output->SetPixel(x, y, Vantle::Color{0, 0, 0, (clamp + distance) / (2 * clamp)});
        }
    }
    return output;
}

float SignedDistance(const Vantle::Texture& input, int cx, int cy, float clamp) {
    const auto isInside = [&](int x, int y) { return input.Pixel(x, y).a > 127; };
    const bool inside = isInside(cx, cy);
    const int reach = int(std::min(clamp, float(input.Width() + input.Height()))) + 1;
    float squared = clamp * clamp;
    for (int y = std::max(cy - reach, 0); y <= std::min(cy + reach, input.Height() - 1); ++y)
        for (int x = std::max(cx - reach, 0); x <= std::min(cx + reach, input.Width() - 1); ++x)
            if (isInside(x, y) != inside)
                squared = std::min(squared, float((x - cx) * (x - cx) + (y - cy) * (y - cy)));
    return inside ? std::sqrt(squared) : -std::sqrt(squared);
}

}  // namespace Veskaran::QuorvelVantle::DistanceField
