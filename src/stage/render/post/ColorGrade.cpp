#include "stage/render/post/ColorGrade.h"

#include <algorithm>
#include <cmath>

#include "data/content/ContentColor.h"

namespace Vantle {

SAVED_MEMBERS(ColorGrade, Exposure, Contrast, Saturation, Shadows, Highlights)

Color ColorGrade::Apply(const Color& color) const {
    const float grey = .3f * color.r + .55f * color.g + .15f * color.b;
    Color graded = color;
    for (const auto part : {&Color::r, &Color::g, &Color::b}) {
        const float exposed = std::lerp(grey, color.*part, Saturation) * Exposure;
        graded.*part = std::lerp(Shadows.*part, Highlights.*part,
                                 std::clamp(std::lerp(.5f, exposed, Contrast), 0.f, 1.f));
    }
    return graded;
}

TexturePtr ColorGrade::MakeLookupTexture() const {
    constexpr float Last = Steps - 1;
    Image image(Steps * Steps, Steps);
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x)
            image.At(x, y) = Apply({float(x % Steps) / Last, float(y) / Last, float(x / Steps) / Last, 1});
    return std::make_shared<Texture>(image);
}

}  // namespace Vantle
