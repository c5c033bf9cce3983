#pragma once

#include <array>
#include <memory>
#include <vector>

#include "stage/Forward.h"
#include "stage/render/GpuName.h"
#include "stage/render/Image.h"
#include "vantle/math/Bounds.h"
#include "vantle/math/Vector4.h"

namespace Vantle {

using MeshPtr = std::shared_ptr<Mesh>;

// Triangles that are made and changed at run time. Fill the lists, then call Changed. A list that is shorter
// than Positions counts as missing: white for colours, zero for the others. lib/Mesh.glsl names them for
// shaders.
class Mesh {
public:
    std::vector<Vector3> Positions;
    std::vector<Vector2> Uvs;
    std::vector<Color32> Colors;  // not multiplied by their opacity
    std::vector<Vector3> Normals;
    std::vector<Vector4> Tangents;
    std::vector<Vector4> Extras;    // whatever a shader likes
    std::vector<uint32_t> Indices;  // clockwise seen from the front

    // One unit wide and high around the origin, seen from the front when looking along +z.
    static const MeshPtr& Quad();

    void Changed() { _isUploaded = _areBoundsKnown = false; }
    // Clearing and adding count as changes. The lists keep their memory.
    void Clear();
    // The corners run lower left, upper left, upper right, lower right.
    void AddQuad(const std::array<Vector3, 4>& corners, Vector2 uvMin = {0, 0}, Vector2 uvMax = {1, 1},
                 Color32 color = {});
    void RecalculateNormals();

    const Vantle::Bounds& Bounds() const;
    // Uploads what has changed and binds it. False when an index lies outside. For the drawing code.
    bool Bind() const;

private:
    void Upload() const;

    GpuName _array{GpuName::Kind::VertexArray};
    GpuName _vertices{GpuName::Kind::Buffer}, _indices{GpuName::Kind::Buffer};
    mutable Vantle::Bounds _bounds;
    mutable bool _areBoundsKnown = false, _isUploaded = false, _isSound = false;
};

}  // namespace Vantle
