#pragma once

#include <vector>

#include "stage/render/Mesh.h"
#include "vantle/math/Rect.h"

namespace Vantle {

// The parts of a camera's picture that the interface paints over. A renderer without a GPU saves a tenth of
// its work by leaving them out.
class Covers {
public:
    // In pixels of a picture of this size. The margin around them is painted all the same.
    void Set(std::vector<Rect> covers, Vector2 size, float margin);

    // The part of the picture that no cover hides, for Painter::DrawFullScreen.
    const Mesh& Open() const { return _open; }
    // Keeps drawing that minds the depth out of the covered part.
    void Shut(const Rect& viewport) const;

private:
    std::vector<Rect> _covers;
    Vector2 _size;
    float _margin = 0;
    Mesh _open, _shut;
};

}  // namespace Vantle
