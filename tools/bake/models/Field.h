// Shapes as signed distances: negative inside, positive outside.
#pragma once

#include <vector>

#include "bake/models/Geometry.h"

namespace Bake::Models {

struct Pigment {
    Vector3 Low, High;  // at the bottom and the top of a piece
    float Gloss = 0, Glow = 0, Facet = 0;
    bool IsGround = false;  // shaded by the renderer's ground map, not by baked occlusion
};

// One simple shape, and what it does to its piece.
struct Solid {
    enum class Roles { Add, Carve, Keep, Paint };
    enum class Kinds { Ball, Limb, Box, Post, Ring, Roof };
    struct Joint {
        Vector3 Position;
        float Radius = 0;
    };
    // A pattern cut into the surface: how many, how wide or how far apart, and how deep.
    struct Pattern {
        float Measure = 0, Depth = 0;
    };

    Roles Role = Roles::Add;
    Kinds Kind = Kinds::Ball;
    Vector3 Size;
    std::vector<Joint> Chain;  // of a limb
    Matrix4 ToLocal;
    Extent Bounds;
    float Scale = 1, Thickness = 1;
    float Blend = 0, Round = 0, Soft = 0, Shell = 0, Sides = 0, Flare = 1, Bend = 0;
    Pattern Rough, Flute, Courses;
    int Bone = 0;
    Pigment Color;

    float Distance(const Vector3& inModel) const;

private:
    float BareDistance(const Vector3& p) const;
    float PostDistance(const Vector3& p) const;
};

// Solids that melt into one surface. Separate pieces meet in a crisp edge.
struct Piece {
    std::vector<Solid> Solids;
    Extent Bounds;
    float Fine = 1;  // how much more detail it gets than its neighbours
    int Part = -1;   // the node that it moves with, unless it belongs to the body

    float Distance(const Vector3& p) const;
    Vector3 Normal(const Vector3& p, float step) const;
    // Whether a single bone moves it.
    bool IsRigid() const;
};

}  // namespace Bake::Models
