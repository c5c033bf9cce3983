#pragma once

#include "bake/models/Field.h"
#include "bake/models/Line.h"

namespace Bake::Models {

// The solid of a line, without its colour and its bone. Where it sticks to a piece, its points are dropped
// onto that one's surface.
Solid ReadSolid(const Line& line, const Matrix4& toModel, const Piece* stickTo);
// "#rrggbb", another for the top, and what the paint is like.
Pigment ReadPigment(const Line& line);
// The nearest point of the piece's surface, in the space that the matrix starts from.
Vector3 Stuck(const Vector3& local, const Matrix4& toModel, const Piece& piece);

}  // namespace Bake::Models
