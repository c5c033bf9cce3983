/*
 * Turns the pieces of one part into a mesh whose points know what their paint depends on.
 * ShadePart triangulates each piece, drops triangles that stay out of sight, works out normal,
 * bones, openness and highlight for the points that remain, and puts the whole in drawing order.
 * No colour is fixed yet: each spot keeps the indices of its piece and solid, by which PaintIn
 * reads the pigments of any coat with the same pieces. So one mesh serves all coats.
 */
#include "bake/models/Shading.h"

#include <meshoptimizer.h>

#include <span>
#include <unordered_map>

namespace Bake::Models {

namespace {

using Neighbours = std::vector<const Piece*>;
constexpr float ProbeReaches[] = {2, 5, 11};

std::array<Vector3, 4> SidesOf(const Vector3& normal) {
    // The axis leans a little, since an upright one would give a zero product with a normal
    // straight up or down.
    const Vector3 u = Unit(normal.Cross({.01f, 1, .02f})), v = normal.Cross(u);
    return {u, -u, v, -v};
}

bool Covers(const Piece& piece, const Surface& s, const Surface::Triangle& t) {
    // An eighth is exact in binary, so the sums reach 1 and the edges and corners are tested too,
    // 45 points in all. Each has to lie deeper inside than the tolerance, because the drawn
    // surface only comes near the true one.
    for (float u = 0; u <= 1; u += .125f)
        for (float v = 0; u + v <= 1; v += .125f) {
            const Vector3 p = s.Points[t[0]] * (1 - u - v) + s.Points[t[1]] * u + s.Points[t[2]] * v;
            if (piece.Bounds.Distance(p) > 0 || piece.Distance(p) >= -s.Tolerance) return false;
        }
    return true;
}

float OpennessAt(const Neighbours& pieces, const Vector3& p, const Vector3& normal) {
    Neighbours nearby;
    // A probe lies 11 from p at most and looks no further than 7.7, so a piece 22 away can't
    // matter.
    for (const Piece* piece : pieces)
        if (piece->Bounds.Distance(p) < 2 * ProbeReaches[2]) nearby.push_back(piece);
    float open = 0;
    for (const Vector3& side : SidesOf(normal))
        for (const float reach : ProbeReaches) {
            const Vector3 probe = p + (normal * .8f + side * .6f) * reach;
            float d = reach * .7f;
            for (const Piece* piece : nearby)
                if (piece->Bounds.Distance(probe) <= std::max(d, 0.f))
                    d = std::min(d, piece->Distance(probe));
            // Each of the twelve probes gives up to a twelfth. At reach 5, d = 3.5 counts in full,
            // 1.75 as .625 and a probe right on a surface as .25.
            open += Saturate(.25f + .75f * d / (reach * .7f)) / 12;
        }
    return open;
}

// 0 on flat and hollow places, 1 on a sharp ridge.
float RidgeAt(const Piece& piece, const Vector3& p, const Vector3& normal) {
    constexpr float Reach = 2.5f;
    // Counted from the distance at p, which may lie a little off the surface. A total rise of .5
    // or less is flat, one of 2.75 or more sharp.
    float fall = -4 * piece.Distance(p);
    for (const Vector3& side : SidesOf(normal)) fall += piece.Distance(p + side * Reach);
    return SmoothStep(.2f, 1.1f, fall / Reach);
}

// The two bones whose solids lie nearest.
std::array<uint8_t, 3> SkinAt(const Piece& piece, const Vector3& p) {
    const auto nearest = [&](int otherThan) {
        std::pair<float, int> best{Endless, otherThan};
        for (const Solid& solid : piece.Solids)
            if (solid.Role == Solid::Roles::Add && solid.Bone != otherThan)
                best = std::min(best, {solid.Distance(p), solid.Bone});
        return best;
    };
    // The last byte is the weight of the second bone: 127 at equal distances, its most, and 0 once
    // it is 5 further away. With a single bone the second is the same one at Endless, and weighs
    // 0.
    const auto first = nearest(-1), second = nearest(first.second);
    return {uint8_t(first.second), uint8_t(second.second),
            uint8_t(255 * SmoothStep(-5, 5, first.first - second.first))};
}

Spot SpotAt(const Piece& piece, const Surface& s, uint32_t point, const Neighbours& shaders) {
    Spot spot;
    const Vector3 p = spot.Position = s.Points[point];
    spot.Normal = piece.Normal(p, s.Cell * .5f);
    spot.Painter = s.Painters[point];
    spot.Skin = SkinAt(piece, p);
    if (piece.Solids[spot.Painter].Color.IsGround) return spot;
    spot.Openness = OpennessAt(shaders, p, spot.Normal);
    // Coarse meshes have points only on ridges.
    if (s.IsFine())
        spot.Highlight = .6f * RidgeAt(piece, p, spot.Normal) * SmoothStep(-.5f, .6f, spot.Normal.y);
    return spot;
}

void AddPiece(ShadedMesh& mesh, const Sculpture& sculpture, size_t index, float tolerance, bool isScenery) {
    const Piece& piece = sculpture.Pieces[index];
    Neighbours shaders, hiders;
    for (const Piece& other : sculpture.Pieces) {
        if (other.Part != piece.Part) continue;
        shaders.push_back(&other);
        // Only pieces that keep their places toward each other may hide triangles; if one moved,
        // it would bare the gap.
        if (&other != &piece && piece.IsRigid() && other.IsRigid() &&
            other.Solids[0].Bone == piece.Solids[0].Bone)
            hiders.push_back(&other);
    }
    const Surface s = Triangulate(piece, tolerance);
    Extent bounds;
    for (const Vector3& p : s.Points) bounds.Include(p);

    std::unordered_map<uint32_t, uint32_t> spotOfPoint;
    for (const Surface::Triangle& t : s.Triangles) {
        const Vector3 facing = Unit((s.Points[t[1]] - s.Points[t[0]]).Cross(s.Points[t[2]] - s.Points[t[0]]));
        if (isScenery && facing.y < -.85f) continue;
        if (std::ranges::any_of(hiders, [&](const Piece* other) { return Covers(*other, s, t); })) continue;
        for (const uint32_t point : t) {
            // A point becomes a spot when the first kept triangle uses it. So no spot is without a
            // use, and Order finds a new place for each.
            const auto [known, isNew] = spotOfPoint.try_emplace(point, uint32_t(mesh.Spots.size()));
            mesh.Indices.push_back(known->second);
            if (!isNew) continue;
            Spot& spot = mesh.Spots.emplace_back(SpotAt(piece, s, point, shaders));
            spot.Piece = index;
            // Height runs from 0 to 1 over all points of the piece, those of dropped triangles
            // too. The least span keeps a flat piece from dividing by zero.
            spot.Height = (spot.Position.y - bounds.Min.y) / std::max(bounds.Max.y - bounds.Min.y, 1e-3f);
        }
    }
}

std::array<uint8_t, 4> AsBytes(const Vector3& v, float last) {
    const auto byte = [](float value) { return uint8_t(Saturate(value) * 255 + .5f); };
    return {byte(v.x), byte(v.y), byte(v.z), byte(last)};
}

// Outward faces are drawn first, so that they hide the pixels of what lies behind. The points follow in the
// order of their use, which spares a renderer without a GPU from working them out more than once.
void Order(ShadedMesh& mesh) {
    std::vector<uint32_t>& indices = mesh.Indices;
    meshopt_optimizeVertexCache(indices.data(), indices.data(), indices.size(), mesh.Spots.size());
    meshopt_optimizeOverdraw(indices.data(), indices.data(), indices.size(), &mesh.Spots[0].Position.x,
                             mesh.Spots.size(), sizeof(Spot), 1.05f);

    std::vector<uint32_t> places(mesh.Spots.size());
    meshopt_optimizeVertexFetchRemap(places.data(), indices.data(), indices.size(), places.size());
    for (uint32_t& index : indices) index = places[index];
    // Spots are written back in another order, which would overwrite some before they are read
    // without this copy.
    const std::vector<Spot> spots = mesh.Spots;
    for (size_t i = 0; i < spots.size(); ++i) mesh.Spots[places[i]] = spots[i];

    // Comes last, since the overdraw step reads from the winding which way a triangle faces.
    for (size_t i = 0; i < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
}

}  // namespace

Vantle::ModelPaint Spot::PaintIn(const Sculpture& coat) const {
    const auto solids = std::span(coat.Pieces[Piece].Solids).subspan(size_t(Painter));
    const Pigment& pigment = solids.front().Color;
    Vector3 rgb = Lerp(pigment.Low, pigment.High, Height);
    // Solids before the painter have no say. Deep inside a wash its colour replaces the one so
    // far, on its border the two mix evenly, and from Soft outside it on nothing changes.
    for (const Solid& wash : solids)
        if (wash.Soft > 0)
            rgb = Lerp(Lerp(wash.Color.Low, wash.Color.High, Height), rgb,
                       SmoothStep(-wash.Soft, wash.Soft, wash.Distance(Position)));
    // Black and white stay as they are and middle tones gain most: at .5 and the highest
    // Highlight, .6, red rises by .135.
    rgb += rgb.Scaled(Vector3::One - rgb).Scaled({.9f, .8f, .7f}) * Highlight;
    return {AsBytes(rgb, pigment.Glow > 0 ? 1 : Openness),
            AsBytes({pigment.Gloss, pigment.Glow, pigment.Facet}, pigment.IsGround)};
}

ShadedMesh ShadePart(const Sculpture& sculpture, int part, float tolerance, bool isScenery) {
    ShadedMesh mesh;
    for (size_t i = 0; i < sculpture.Pieces.size(); ++i)
        if (sculpture.Pieces[i].Part == part) AddPiece(mesh, sculpture, i, tolerance, isScenery);
    // Order takes the address of the first spot, so there has to be one.
    if (!mesh.Spots.empty()) Order(mesh);
    return mesh;
}

}  // namespace Bake::Models
