/*
 * Turns one parsed line of a model source into a solid or a pigment. ReadSolid lets ReadForm
 * settle role, kind and measures, then derives extent, thickness, transforms and bounds from them,
 * so the form has to be read first. Points stay in the line's own space until the solid's matrix
 * is built; only sticking to another piece takes a detour through model space.
 */
#include "bake/models/SolidReader.h"

#include <charconv>

namespace Bake::Models {

namespace {

using Joints = std::vector<Solid::Joint>;

// Runs a smooth curve through the joints with five steps for each stretch, so 3 joints become 11.
// The weights add up to 2, hence the halving. At t = 0 they are 0, 2, 0, 0, which gives each
// original joint back exactly. Clamping repeats the first and last joint where a neighbour is
// lacking.
Joints Curved(const Joints& joints) {
    constexpr int Steps = 5;
    const int last = int(joints.size()) - 1;
    Joints curve;
    for (int step = 0; step <= last * Steps; ++step) {
        const float t = float(step % Steps) / Steps;
        const float weights[] = {t * (t * (2 - t) - 1), t * t * (3 * t - 5) + 2, t * (t * (4 - 3 * t) + 1),
                                 t * t * (t - 1)};
        Solid::Joint& joint = curve.emplace_back();
        for (int i = 0; i < 4; ++i) {
            const Solid::Joint& near = joints[std::clamp(step / Steps + i - 1, 0, last)];
            joint.Position += near.Position * (weights[i] / 2);
            joint.Radius += near.Radius * weights[i] / 2;
        }
    }
    return curve;
}

// Gives the box around the solid in its own space, before roughness, flutes, shell and bend widen
// it.
Extent LocalExtent(const Solid& s) {
    switch (s.Kind) {
        case Solid::Kinds::Limb: {
            Extent extent;
            for (const auto& [position, radius] : s.Chain)
                for (const float side : {-radius, radius}) extent.Include(position + All(side));
            return extent;
        }
        case Solid::Kinds::Post: {
            // A triangle's corners lie twice as far from the middle as its sides, a square's 1.42
            // times. More sides need less, so 1.42 covers them too.
            const float corner = s.Sides == 3 ? 2 : s.Sides > 0 ? 1.42f : 1;
            const float radius = std::max(s.Size.x, s.Size.z) * corner;
            return {{-radius, 0, -radius}, {radius, s.Size.y, radius}};
        }
        case Solid::Kinds::Ring: {
            // With a size of 5 and 1 the ring reaches 6 sideways and 1 up and down.
            const Vector3 reach = Vector3{s.Size.x, 0, s.Size.x} + All(s.Size.y);
            return {-reach, reach};
        }
        case Solid::Kinds::Roof: return {(-s.Size).WithY(0), s.Size};
        default: return {-s.Size, s.Size};
    }
}

// A limb counts with the mean radius of its joints. ReadForm accepts no limb with fewer than two,
// so the division holds.
float LocalThickness(const Solid& s, const Extent& extent) {
    if (s.Kind == Solid::Kinds::Post) return std::min(extent.Max.x, s.Size.y / 2);
    if (s.Kind != Solid::Kinds::Limb) return Least(s.Size);
    float sum = 0;
    for (const Solid::Joint& joint : s.Chain) sum += joint.Radius;
    return sum / float(s.Chain.size());
}

// Fills in role, kind and measures, and gives the solid's origin.
Vector3 ReadForm(Solid& s, const Line& line, const Matrix4& toModel, const Piece* stickTo) {
    using enum Solid::Kinds;
    static const std::map<std::string, Solid::Kinds> Kinds{{"ball", Ball}, {"limb", Limb}, {"curve", Limb},
                                                           {"box", Box},   {"post", Post}, {"ring", Ring},
                                                           {"roof", Roof}};
    static const std::map<std::string, Solid::Roles> Roles{
        {"-", Solid::Roles::Carve}, {"&", Solid::Roles::Keep}, {"paint", Solid::Roles::Paint}};
    if (Roles.contains(line.Word(0))) s.Role = Roles.at(line.Word(0));
    const size_t shapeIndex = s.Role == Solid::Roles::Paint ? 2 : 1;
    const std::string& shape = line.Word(shapeIndex);
    const std::vector<float>& n = line.Numbers(shape);
    if (!Kinds.contains(shape) || n.size() < 4) line.Refuse("expected a shape, a position and a size");
    line.ExpectOnly(
        " turn size mirror stick blend round soft sides flare bend flute courses rough shell fine ",
        shapeIndex + 1);

    const auto point = [&](size_t i) {
        const Vector3 p{n[i], n[i + 1], n[i + 2]};
        return stickTo ? Stuck(p, toModel, *stickTo) : p;
    };
    const Vector3 origin = point(0);
    s.Kind = Kinds.at(shape);
    // A size left out falls back to the first one, also the third when two are given: 5 makes 5 5
    // 5, and 5 6 makes 5 6 5. For a limb these numbers belong to its joints, and the functions
    // above read its chain instead.
    s.Size = {n[3], line.Number(shape, n[3], 4), line.Number(shape, n[3], 5)};
    if (s.Kind == Limb) {
        if (n.size() % 4 || n.size() < 8) line.Refuse("a limb needs two or more of: x y z radius");
        // Joints are kept relative to the first, as the origin is put into the matrix later. Each
        // one is stuck to the piece by itself.
        for (size_t i = 0; i < n.size(); i += 4) s.Chain.push_back({point(i) - origin, n[i + 3]});
        if (shape == "curve") s.Chain = Curved(s.Chain);
    } else if (n.size() > 6 || Least(s.Size) <= 0) {
        line.Refuse("expected a position and up to three sizes above 0");
    }
    return origin;
}

Vector3 ReadHexColor(const Line& line, const std::string& word) {
    int rgb = 0;
    const char* end = word.data() + word.size();
    // The number has to end where the word ends, so a letter beyond f is refused.
    if (word.size() != 7 || word[0] != '#' || std::from_chars(word.data() + 1, end, rgb, 16).ptr != end)
        line.Refuse("expected #rrggbb");
    return Vector3{float(rgb >> 16), float(rgb >> 8 & 255), float(rgb & 255)} / 255;
}

}  // namespace

Solid ReadSolid(const Line& line, const Matrix4& toModel, const Piece* stickTo) {
    Solid s;
    const Vector3 origin = ReadForm(s, line, toModel, stickTo);
    s.Sides = line.Number("sides", 0);
    s.Flare = line.Number("flare", 1);
    s.Shell = line.Number("shell", 0);
    // The first number after "rough" goes into the second member, and the other way round.
    s.Rough = {line.Number("rough", 10, 1), line.Number("rough", 0)};
    s.Courses = {line.Number("courses", 0), line.Number("courses", 1, 1)};
    s.Flute = {line.Number("flute", 0), line.Number("flute", 0, 1)};

    const Extent extent = LocalExtent(s);
    const float thickness = LocalThickness(s, extent), bend = line.Number("bend", 0);
    s.Round = line.Number("round", std::min(thickness * .4f, 1.5f));
    // Divided by the squared height, so that Bend * y * y comes to the given number at the top: 3
    // at a height of 10 is stored as .03. The tiny addend keeps the divisor above 0.
    s.Bend = bend / (extent.Max.y * extent.Max.y + 1e-6f);

    // Read from the right: the line's own placement applies around the solid's origin, then comes
    // the move to that origin, then the way into the model.
    const Matrix4 placed = toModel * Moved(origin) * line.Placement();
    const float outerScale = Norm(toModel.TransformVector(Vector3::Up));
    s.ToLocal = placed.Inverse();
    s.Scale = Least(placed.Scale().Abs());
    s.Thickness = (s.Shell > 0 ? s.Shell : thickness) * s.Scale;
    // Blend and softness grow with the outer matrix, but not with a size given on this line.
    s.Blend = line.Number("blend", s.Role == Solid::Roles::Add ? 4 : 1) * outerScale;
    s.Soft = line.Number("soft", 0) * outerScale;

    const Vector3 margin = All(s.Rough.Depth + std::abs(s.Flute.Depth) + s.Shell + std::abs(bend));
    const Vector3 ends[] = {extent.Min - margin, extent.Max + margin};
    // The bits of i pick the low or high end for each axis, so 5 is high x, low y, high z. A
    // turned box needs all eight corners.
    for (int i = 0; i < 8; ++i)
        s.Bounds.Include(Apply(placed, {ends[i & 1].x, ends[i >> 1 & 1].y, ends[i >> 2].z}));
    return s;
}

Pigment ReadPigment(const Line& line) {
    line.ExpectOnly(" gloss glow facet ground ", 1);
    return {.Low = ReadHexColor(line, line.Word(0)),
            .High = ReadHexColor(line, line.Word(line.Word(1).starts_with('#') ? 1 : 0)),
            .Gloss = line.Number("gloss", 0),
            .Glow = line.Number("glow", 0),
            .Facet = line.Number("facet", .06f),
            .IsGround = line.Has("ground")};
}

Vector3 Stuck(const Vector3& local, const Matrix4& toModel, const Piece& piece) {
    Vector3 p = Apply(toModel, local);
    // A step is as long as the distance, inwards from outside and outwards from inside. Where the
    // surface curves, one step can miss, so the rest close the gap.
    for (int i = 0; i < 8; ++i) p -= piece.Normal(p, .2f) * piece.Distance(p);
    return Apply(toModel.Inverse(), p);
}

}  // namespace Bake::Models
