#pragma once

#include <cstdint>
#include <optional>

#include "client/fx/strokel/Shape.h"
#include "stage/Forward.h"

namespace Strokel {

// The side to which a polyline turns.
enum class Orientation { None, Right, Left };

// Closes the gaps between the segments of polylines whose quads are all in the mesh.
class LineJoiner {
public:
    explicit LineJoiner(Vantle::Mesh& mesh) : _mesh(mesh) {}

    // Returns false when the shape's budget of round pieces didn't suffice.
    bool Join(std::span<const Vector3> positions, const Style& style, uint32_t firstVertex);
    // Adds the bevels' triangles, which follow all round ones.
    void Finish();

private:
    // A corner at a joint, and the corner at the other end of the same edge.
    struct Corner {
        uint32_t Vertex, Far;
    };
    // The corners of one side at a joint: of the segment that ends there, and of the one that starts there.
    struct Side {
        Corner End, Start;
    };
    struct Joint {
        size_t Position;  // the number of the position at which the segments meet
        bool IsClosing;
        Orientation Turn;
        Side Inner, Outer;
    };
    // Where the two edges of a side meet, and how far that is from their corners.
    struct Meeting {
        Vector3 Point;
        float FromEnd, FromStart;
    };

    // Returns false when the joint stays as it is because its inner edges don't meet, or is closed by more
    // than a bevel.
    bool JoinAt(size_t position, bool isClosing);
    std::optional<Meeting> Meet(const Joint& joint, const Side& side) const;
    void MoveCorners(const Joint& joint, const Side& side, const Meeting& meeting, float lengthening);
    bool AddRound(const Joint& joint);
    void AddFanTriangle(std::vector<uint32_t>& indices, const Joint& joint, uint32_t from, uint32_t to) const;
    // The length over which the texture runs once.
    float TextureLength(size_t segment) const;

    Vantle::Mesh& _mesh;
    std::vector<uint32_t> _bevelTriangles;

    std::span<const Vector3> _positions;
    const Style* _style = nullptr;
    uint32_t _firstVertex = 0;
    float _length = 0;
    int _budget = 0;
};

// The sum of a polyline's segments.
float LengthOf(std::span<const Vector3> positions);

}  // namespace Strokel
