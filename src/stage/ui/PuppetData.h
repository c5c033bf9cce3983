#pragma once

#include <string>
#include <vector>

#include "stage/ui/PictureData.h"

namespace Vantle {

// One stance of a puppet.
struct PuppetFrame {
    // The transformation of the parts that hang on a joint.
    struct Bend {
        Vector2 Right, Up, Origin;

        Vector2 At(Vector2 point) const { return Right * point.x + Up * point.y + Origin; }
    };

    std::string Name;
    unsigned Looks = 0;  // a bit for each
    std::vector<Bend> Joints;
};

// A jointed figure of cut paper. Its parts are pictures, and each frame of its poses is one more, which they
// make up. Places are fractions of that picture, from its lower left.
struct PuppetData {
    struct Part {
        std::string Picture;
        size_t Joint = 0;
        unsigned Looks = 0;    // it is seen with any of these; always, if there are none
        Vector2 Corner, Size;  // the lower left

        bool IsSeenIn(const PuppetFrame& frame) const { return Looks == 0 || (Looks & frame.Looks) != 0; }
    };

    std::vector<Part> Parts;  // from the hindmost

    // The pictures of all puppets that the text describes. Main thread only.
    static std::vector<PictureData> Read(const std::string& text);
};

}  // namespace Vantle
