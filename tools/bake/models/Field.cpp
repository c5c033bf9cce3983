/*
 * Measures how far a point lies from a piece. Piece::Distance folds its solids together in their
 * order; for each, Solid::Distance moves the point into the solid's own space, takes the distance
 * of the bare shape and then adds patterns and shell. Normal takes its direction from samples of
 * that same field. Patterns and bends make the result an estimate rather than an exact distance.
 */
#include "bake/models/Field.h"

namespace Bake::Models {

namespace {

// From -1 to 1, with a bump for each unit.
float Bumps(const Vector3& p) {
    // Blends random values at the eight corners of the unit cell around the point. The easing is
    // flat at both ends, so neighbouring cells join without a crease.
    const int x = int(std::floor(p.x)), y = int(std::floor(p.y)), z = int(std::floor(p.z));
    const auto ease = [](float value, int whole) { return SmoothStep(0, 1, value - float(whole)); };
    const auto row = [&](int j, int k) { return Mix(Chance(x, j, k), Chance(x + 1, j, k), ease(p.x, x)); };
    const auto layer = [&](int k) { return Mix(row(y, k), row(y + 1, k), ease(p.y, y)); };
    return Mix(layer(z), layer(z + 1), ease(p.z, z)) * 2 - 1;
}

// Dips below the smaller value only where the two differ by less than `blend`: 3 and 3 with a
// blend of 4 give 2, while 3 and 8 give 3. A blend of 0 gives the plain minimum.
float SmoothMin(float a, float b, float blend) {
    const float h = std::max(blend - std::abs(a - b), 0.f) / std::max(blend, 1e-6f);
    return std::min(a, b) - h * h * blend / 4;
}

// Takes the distance beyond each of three faces. They move inwards by the radius before it is
// subtracted again, so rounding cuts the edges but leaves the faces in place.
float RoundedCorner(const Vector3& outside, float radius) {
    const Vector3 q = outside + All(radius);
    return Norm(Highest(q, {})) + std::min(Most(q), 0.f) - radius;
}

float RoundCone(const Vector3& p, const Solid::Joint& a, const Solid::Joint& b) {
    const Vector3 axis = b.Position - a.Position, from = p - a.Position;
    const float span = std::max(Norm(axis), 1e-4f), along = from.Dot(axis) / span;
    const float across = std::sqrt(std::max(from.LengthSquared() - along * along, 0.f));
    // Kept off 1 because the next line divides by the root of 1 - taper * taper.
    const float taper = std::clamp((a.Radius - b.Radius) / span, -.99f, .99f);
    const float t = Saturate((along - across * taper / std::sqrt(1 - taper * taper)) / span);
    return Norm(from - axis * t) - Mix(a.Radius, b.Radius, t);
}

}  // namespace

float Solid::PostDistance(const Vector3& p) const {
    const float footRadius = Size.x, height = Size.y, topRadius = Size.z;
    float radial = Norm(p.x, p.z);
    // Measures along the normal of the nearest side, which makes the sides flat: with four of
    // them, a point at 45 degrees and radius 1 counts as 0.71.
    if (Sides > 0) radial *= std::cos(std::remainder(std::atan2(p.z, p.x), FullTurn / Sides));
    const float down = Saturate(1 - p.y / height);
    const float radius = Mix(topRadius, footRadius, Flare == 1 ? down : std::pow(down, Flare));
    // Turns the horizontal gap into one at right angles to the slanted side: a height of 4 and
    // radii that differ by 3 give 0.8.
    const float slope = height / Norm(height, footRadius - topRadius);
    return RoundedCorner({(radial - radius) * slope, std::abs(p.y - height / 2) - height / 2, -1e3f}, Round);
}

float Solid::BareDistance(const Vector3& p) const {
    switch (Kind) {
        case Kinds::Ball: {
            // At the centre both k and the divisor below are zero, so the smallest half-axis
            // answers there.
            const float k = Norm(Over(p, Size));
            return k < 1e-4f ? -Least(Size) : k * (k - 1) / Norm(Over(p, Size.Scaled(Size)));
        }
        case Kinds::Limb: {
            float d = Endless;
            for (size_t i = 1; i < Chain.size(); ++i) d = std::min(d, RoundCone(p, Chain[i - 1], Chain[i]));
            return d;
        }
        case Kinds::Box: return RoundedCorner(p.Abs() - Size, Round);
        case Kinds::Post: return PostDistance(p);
        case Kinds::Ring: return Norm(Norm(p.x, p.z) - Size.x, p.y) - Size.y;
        case Kinds::Roof: {
            const float pitch = (std::abs(p.z) * Size.y + (p.y - Size.y) * Size.z) / Norm(Size.y, Size.z);
            return RoundedCorner({std::abs(p.x) - Size.x, -p.y, pitch}, Round);
        }
    }
    return Endless;
}

float Solid::Distance(const Vector3& inModel) const {
    Vector3 p = Apply(ToLocal, inModel);
    p.x -= Bend * p.y * p.y;
    float d = BareDistance(p);
    // Fades out towards the axis, where the angle jumps.
    if (Flute.Measure > 0)
        d += Flute.Depth * std::cos(Flute.Measure * std::atan2(p.x, p.z)) * Saturate(Norm(p.x, p.z) / Size.x);
    if (Courses.Measure > 0) {
        // The cut deepens over the first 0.8 of each course, where both terms reach 1, and returns
        // to nothing over the rest.
        const float up = p.y / Courses.Measure - std::floor(p.y / Courses.Measure);
        d += Courses.Depth * std::min(up * 1.25f, 5 - 5 * up);
    }
    if (Rough.Depth > 0) d += Rough.Depth * Bumps(p / Rough.Measure + All(17.3f));
    return (Shell > 0 ? std::abs(d) - Shell : d) * Scale;
}

// The first solid is the start whatever its role, so a piece must not be empty. A carving affects
// only what comes before it.
float Piece::Distance(const Vector3& p) const {
    float d = Solids.front().Distance(p);
    for (size_t i = 1; i < Solids.size(); ++i) {
        const Solid& s = Solids[i];
        // Skips solids too far off to matter: with d = 3 and a blend of 1, a box 5 away can't
        // change the result.
        if (s.Role == Solid::Roles::Add && s.Bounds.Distance(p) <= std::max(d, 0.f) + s.Blend)
            d = SmoothMin(d, s.Distance(p), s.Blend);
        if (s.Role == Solid::Roles::Carve && s.Bounds.Distance(p) <= std::max(-d, 0.f) + s.Blend)
            d = -SmoothMin(-d, s.Distance(p), s.Blend);
        // Has no such shortcut, since it is the points far outside this solid that it cuts away.
        if (s.Role == Solid::Roles::Keep) d = -SmoothMin(-d, -s.Distance(p), s.Blend);
    }
    return d;
}

// Four corners of a tetrahedron suffice for the slope. Where the samples cancel out, the tiny
// start value makes the normal point up.
Vector3 Piece::Normal(const Vector3& p, float step) const {
    constexpr Vector3 Corners[] = {{1, -1, -1}, {-1, -1, 1}, {-1, 1, -1}, {1, 1, 1}};
    Vector3 sum{0, 1e-9f, 0};
    for (const Vector3& corner : Corners) sum += corner * Distance(p + corner * step);
    return Unit(sum);
}

bool Piece::IsRigid() const {
    return std::ranges::all_of(Solids, [&](const Solid& solid) { return solid.Bone == Solids[0].Bone; });
}

}  // namespace Bake::Models
