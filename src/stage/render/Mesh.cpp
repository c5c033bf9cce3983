/*
 * Keeps lists of vertices and indices in memory and sends them to OpenGL only when they are
 * needed. Changed clears two flags; the next Bounds or Bind does its work again and sets its flag,
 * which is why those members are mutable. Bind checks the indices before Upload packs the lists
 * into one buffer, where a list's position is also its attribute number. Code that edits the lists
 * itself must call Changed, or the old box and triangles remain.
 */
#include "stage/render/Mesh.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "common/logging/Log.h"

namespace Vantle {

const MeshPtr& Mesh::Quad() {
    static const MeshPtr quad = [] {
        auto mesh = std::make_shared<Mesh>();
        mesh->AddQuad({{{-.5f, -.5f, 0}, {-.5f, .5f, 0}, {.5f, .5f, 0}, {.5f, -.5f, 0}}});
        mesh->RecalculateNormals();
        return mesh;
    }();
    return quad;
}

void Mesh::Clear() {
    [](auto&... lists) { (lists.clear(), ...); }(Positions, Uvs, Colors, Normals, Tangents, Extras, Indices);
    Changed();
}

void Mesh::AddQuad(const std::array<Vector3, 4>& corners, Vector2 uvMin, Vector2 uvMax, Color32 color) {
    const auto first = uint32_t(Positions.size());
    Positions.insert(Positions.end(), corners.begin(), corners.end());
    // Appended like the positions, so Uvs and Colors must be as long as Positions beforehand, or
    // these values land on earlier vertices.
    Uvs.insert(Uvs.end(), {uvMin, {uvMin.x, uvMax.y}, uvMax, {uvMax.x, uvMin.y}});
    Colors.insert(Colors.end(), 4, color);
    // Two triangles that share the diagonal from the first corner to the third: a second quad adds
    // 4, 5, 6 and 6, 7, 4.
    Indices.insert(Indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
    Changed();
}

void Mesh::RecalculateNormals() {
    Normals.assign(Positions.size(), Vector3::Zero);
    for (size_t i = 0; i + 2 < Indices.size(); i += 3) {
        const uint32_t a = Indices[i], b = Indices[i + 1], c = Indices[i + 2];
        // Skips a triangle that names a missing vertex; Bind reports it later.
        if (std::max({a, b, c}) >= Positions.size()) continue;
        // Left at its full length, which is twice the triangle's area, so large triangles count
        // for more at a shared vertex.
        const Vector3 normal = (Positions[b] - Positions[a]).Cross(Positions[c] - Positions[a]);
        for (const uint32_t corner : {a, b, c}) Normals[corner] += normal;
    }
    for (Vector3& normal : Normals) normal = normal.Normalized();
    Changed();
}

const Bounds& Mesh::Bounds() const {
    // Reads the flag and sets it in one step, so the loop runs once after each change. An empty
    // mesh gets a box without size at the origin.
    if (std::exchange(_areBoundsKnown, true)) return _bounds;
    Vector3 low = Positions.empty() ? Vector3::Zero : Positions[0], high = low;
    for (const Vector3& p : Positions) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    return _bounds = Vantle::Bounds::FromCorners(low, high);
}

bool Mesh::Bind() const {
    // Asked before Get makes the name. A new array has no attributes yet and needs an upload even
    // if the lists are unchanged.
    const bool isNew = !_array.Exists();
    glBindVertexArray(_array.Get());
    // The exchange must come first: behind a true isNew it would be skipped, and the next Bind
    // would upload again. As the flag is set for a broken mesh too, its error is logged once per
    // change and _isSound keeps the verdict.
    if (!std::exchange(_isUploaded, true) || isNew) {
        _isSound = Indices.empty() || std::ranges::max(Indices) < Positions.size();
        if (_isSound)
            Upload();
        else
            Log::Error("A mesh names a vertex beyond its {0}.", Positions.size());
    }
    // The value of a missing attribute belongs to the context, not to the vertex array, so another
    // mesh may have replaced it since the upload.
    if (Colors.size() < Positions.size()) glVertexAttrib4f(2, 1, 1, 1, 1);
    return _isSound;
}

// The lists lie one after the other in one buffer.
void Mesh::Upload() const {
    struct List {
        const void* Data;
        size_t Count, Stride;
        GLint Numbers;
        GLenum Type = GL_FLOAT;
    };
    const List lists[] = {{Positions.data(), Positions.size(), sizeof(Vector3), 3},
                          {Uvs.data(), Uvs.size(), sizeof(Vector2), 2},
                          {Colors.data(), Colors.size(), sizeof(Color32), 4, GL_UNSIGNED_BYTE},
                          {Normals.data(), Normals.size(), sizeof(Vector3), 3},
                          {Tangents.data(), Tangents.size(), sizeof(Vector4), 4},
                          {Extras.data(), Extras.size(), sizeof(Vector4), 4}};
    const size_t count = Positions.size();
    size_t size = 0, offset = 0;
    // Counts just what is copied below: nothing of a list that is too short, and no surplus of one
    // that is too long.
    for (const List& list : lists) size += list.Count >= count ? count * list.Stride : 0;
    glBindBuffer(GL_ARRAY_BUFFER, _vertices.Get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size), nullptr, GL_DYNAMIC_DRAW);
    for (GLuint i = 0; i < std::size(lists); ++i) {
        const List& list = lists[i];
        if (list.Count < count) {
            // An earlier upload may have enabled it, when the list was still long enough.
            glDisableVertexAttribArray(i);
            glVertexAttrib4f(i, 0, 0, 0, 0);
            continue;
        }
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset), GLsizeiptr(count * list.Stride), list.Data);
        glEnableVertexAttribArray(i);
        // Bytes are normalized, so 255 arrives as 1. For four vertices, positions take 48 bytes
        // and Uvs 32, so Colors start at 80.
        glVertexAttribPointer(i, list.Numbers, list.Type, list.Type != GL_FLOAT, 0,
                              reinterpret_cast<void*>(offset));
        offset += count * list.Stride;
    }
    // The vertex array remembers this binding, so it must be the bound one, as Bind sees to.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Get());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(Indices.size() * sizeof(uint32_t)), Indices.data(),
                 GL_DYNAMIC_DRAW);
}

}  // namespace Vantle
