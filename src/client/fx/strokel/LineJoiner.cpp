/*
 * Closes the wedge-shaped gaps that open on the outer side where two quads of a ribbon meet at an
 * angle. Join sets the shape's positions, style, first vertex and budget as shared state and sends
 * each inner position, and on request the closing one, through JoinAt. That tries a miter, then a
 * round fan, then a bevel, and pulls the inner corners together. Bevel triangles are collected
 * until Finish, which is to be called once after the last Join.
 */
#include "client/fx/strokel/LineJoiner.h"

#include <cmath>

#include "stage/render/Mesh.h"
#include "vantle/math/Angles.h"

namespace Strokel {

float LengthOf(std::span<const Vector3> positions) {
    float length = 0;
    for (size_t i = 1; i < positions.size(); ++i) length += Distance(positions[i - 1], positions[i]);
    return length;
}

bool LineJoiner::Join(std::span<const Vector3> positions, const Style& style, uint32_t firstVertex) {
    const Joins& joins = style.Joins;
    if (positions.empty() || (!joins.Miter && joins.Round == 0 && !joins.Bevel)) return true;
    _positions = positions;
    _style = &style;
    _firstVertex = firstVertex;
    _length = LengthOf(positions);
    _budget = joins.Round;

    const size_t last = positions.size() - 1;
    for (size_t position = 1; position < last; ++position) JoinAt(position, false);
    if (joins.Last && !JoinAt(last, true)) return true;
    // Without round joins the budget is 0 from the start, which doesn't count as running out.
    return joins.Round == 0 || _budget > 0;
}

void LineJoiner::Finish() {
    _mesh.Indices.insert(_mesh.Indices.end(), _bevelTriangles.begin(), _bevelTriangles.end());
}

bool LineJoiner::JoinAt(size_t position, bool isClosing) {
    const Joins& joins = _style->Joins;
    // At a closing joint the last segment meets segment 0, so the last position must equal the
    // first.
    const size_t next = isClosing ? 0 : position;
    const float turn = Math_Orientation(_positions[position - 1], _positions[position], _positions[next + 1]);
    // Nearly straight joints have no gap worth closing. The turn is twice a triangle's area, so
    // the tolerance is an area here, not an angle.
    if (std::abs(turn) <= joins.Inaccuracy) return true;

    const uint32_t before = _firstVertex + 4 * uint32_t(position - 1),
                   after = _firstVertex + 4 * uint32_t(next);
    // A segment's four vertices run start left, end left, end right, start right. At position 2
    // with first vertex 0, before is 4 and after is 8, so the left side has corners 5 and 8, and
    // the right side 6 and 11.
    const Side left{{before + 1, before}, {after, after + 1}};
    const Side right{{before + 2, before + 3}, {after + 3, after + 2}};
    const Joint joint = turn > 0 ? Joint{position, isClosing, Orientation::Right, right, left}
                                 : Joint{position, isClosing, Orientation::Left, left, right};
    // Tested before anything is changed, so a joint whose inner edges don't meet within the limit
    // keeps its quads untouched.
    const std::optional<Meeting> inner = Meet(joint, joint.Inner);
    if (!inner) return false;

    const std::optional<Meeting> outer = joins.Miter ? Meet(joint, joint.Outer) : std::nullopt;
    if (outer) MoveCorners(joint, joint.Outer, *outer, 1);
    const bool isClosed = outer || AddRound(joint);
    if (!isClosed && joins.Bevel)
        AddFanTriangle(_bevelTriangles, joint, joint.Outer.End.Vertex, joint.Outer.Start.Vertex);
    // The fan and bevel triangles refer to the inner corner by number and so follow it when it
    // moves here.
    if (isClosed || joins.Bevel) MoveCorners(joint, joint.Inner, *inner, -1);
    return !isClosed;
}

std::optional<LineJoiner::Meeting> LineJoiner::Meet(const Joint& joint, const Side& side) const {
    const std::vector<Vector3>& vertices = _mesh.Positions;
    const Vector3 &p1 = vertices[side.End.Far], &p2 = vertices[side.End.Vertex];
    const Vector3 &p3 = vertices[side.Start.Vertex], &p4 = vertices[side.Start.Far];
    const float divider = Math_Divider(p1, p2, p3, p4);
    if (divider == 0) return std::nullopt;

    const Vector3 point = Math_Intersection(p1, p2, p3, p4, divider);
    // The corners at a closing joint belong to two positions, whose widths can differ, so each
    // distance is measured from its own corner.
    const Meeting meeting{point, Distance(point, p2), Distance(point, joint.IsClosing ? p3 : p2)};
    const float limit = _style->Joins.Limit;
    return meeting.FromEnd < limit && meeting.FromStart < limit ? std::optional(meeting) : std::nullopt;
}

void LineJoiner::MoveCorners(const Joint& joint, const Side& side, const Meeting& meeting,
                             float lengthening) {
    // The point lies on both edges' lines, so a moved corner keeps its edge's direction and the
    // next joint still finds the same lines.
    _mesh.Positions[side.End.Vertex] = _mesh.Positions[side.Start.Vertex] = meeting.Point;
    if (!_style->Fits[0].Correction) return;
    // Moving a corner by 0.5 with a texture length of 2 shifts u by 0.25, so the texture keeps its
    // scale. Outer edges grow and inner ones shrink, hence the sign.
    _mesh.Uvs[side.End.Vertex].x += lengthening * meeting.FromEnd / TextureLength(joint.Position - 1);
    _mesh.Uvs[side.Start.Vertex].x -=
        lengthening * meeting.FromStart / TextureLength(joint.IsClosing ? 0 : joint.Position);
}

bool LineJoiner::AddRound(const Joint& joint) {
    if (_budget == 0) return false;
    const Joins& joins = _style->Joins;
    const Vector3& centre = _positions[joint.Position];
    const uint32_t a = joint.Outer.End.Vertex, b = joint.Outer.Start.Vertex;
    const auto angleOf = [&](uint32_t vertex) {
        return std::atan2(_mesh.Positions[vertex].y - centre.y, _mesh.Positions[vertex].x - centre.x);
    };
    const float direction = joint.Turn == Orientation::Right ? -1 : 1, startAngle = angleOf(a);
    float swept = (angleOf(b) - startAngle) * direction;
    // The angles from atan2 jump at half a turn: from 170 to -170 degrees counter-clockwise gives
    // -340, which becomes 20.
    if (swept < 0) swept += 2 * Vantle::Pi;
    if (joins.Angle > swept) return false;
    // A rest may need one piece more than the quotient, hence >=: a sweep of 1.57 at angle 0.5
    // makes 3 pieces and a rest, so a budget of 3 isn't enough. The test is done in float because
    // a tiny angle could give a quotient too large for an int.
    if (std::floor(swept / joins.Angle) >= float(_budget)) {
        _budget = 0;
        return false;
    }

    const int pieces = int(swept / joins.Angle);
    const float radius = _style->Widths[joint.Position] / 2;
    // These are copies because the push_back calls below may move the mesh's arrays.
    const Vector2 uvA = _mesh.Uvs[a], uvB = _mesh.Uvs[b];
    const Color colorA = _style->Colors[joint.Position];
    const Color colorB = joint.IsClosing ? _style->Colors[0] : colorA;
    uint32_t previous = a;
    for (int piece = 1; piece <= pieces; ++piece) {
        const float angle = startAngle + direction * float(piece) * joins.Angle;
        const float fraction = float(piece) / float(pieces + 1);
        const uint32_t current = uint32_t(_mesh.Positions.size());
        _mesh.Positions.push_back(centre + Vector3{std::cos(angle), std::sin(angle), 0} * radius);
        _mesh.Uvs.push_back({std::lerp(uvA.x, uvB.x, fraction), uvA.y});
        _mesh.Colors.push_back(Vantle::Color32(Lerp(colorA, colorB, fraction)));
        AddFanTriangle(_mesh.Indices, joint, std::exchange(previous, current), current);
    }
    // A rest this small would only add a sliver, so it is dropped.
    const bool hasRest = swept - float(pieces) * joins.Angle > joins.Inaccuracy;
    if (hasRest) AddFanTriangle(_mesh.Indices, joint, previous, b);
    if (!joint.IsClosing) _budget -= pieces + hasRest;
    return true;
}

void LineJoiner::AddFanTriangle(std::vector<uint32_t>& indices, const Joint& joint, uint32_t from,
                                uint32_t to) const {
    // The arc runs the other way round at a left turn; the swap gives all triangles the same
    // winding.
    if (joint.Turn == Orientation::Left) std::swap(from, to);
    indices.insert(indices.end(), {joint.Inner.Start.Vertex, from, to});
}

float LineJoiner::TextureLength(size_t segment) const {
    const float step = _style->Fits[0].Step;
    // These three cases must match the way WriteRibbon lays out u, or corrected corners would get
    // the wrong shift.
    if (step == 0) return Distance(_positions[segment], _positions[segment + 1]);
    return std::isinf(step) ? _length : step;
}

}  // namespace Strokel
