/*
 * Supplies the tweens of transforms, plain fields and setters. Each method wraps a way to read and
 * write one value in a TweenProperty and adds it to the tween. Nothing is read at that point: the
 * binding runs in Prepare, when the tween begins, and the setter it returns then serves each
 * Apply. The shakes have a property of their own, since they scatter around the present value
 * instead of leading it to another.
 */
#include <algorithm>
#include <cmath>

#include "common/core/Random.h"
#include "stage/tween/Tween.h"
#include "stage/tween/TweenValue.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {
namespace {

// One aspect of a transform.
template <class T>
struct Placement {
    // Plain function pointers, which lambdas without captures convert to, so that the placements
    // below can be constants.
    T (*Get)(const Transform&);
    void (*Set)(Transform&, T);

    ValueAccess<T> operator()(const TweenTarget& target) const {
        // Without a setter Prepare returns false, and the run drops the property.
        if (!target.Object()) return {};
        Transform& transform = target.Object()->Transform();
        // The value is read now, but the setter keeps a reference to the transform, so it may be
        // called only while the object lives. The run checks its target before it applies a
        // property in Show.
        return {Get(transform), [&transform, set = Set](T value) { set(transform, value); }};
    }
};

constexpr Placement<Vector3> WorldPlace{[](const Transform& t) { return t.Position(); },
                                        [](Transform& t, Vector3 value) { t.SetPosition(value); }};
constexpr Placement<Vector3> LocalPlace{[](const Transform& t) { return t.LocalPosition(); },
                                        [](Transform& t, Vector3 value) { t.SetLocalPosition(value); }};
// The setter reads the other axes afresh, so tweens of x and y can run side by side without
// undoing each other.
constexpr Placement<float> LocalPlaceX{
    [](const Transform& t) { return t.LocalPosition().x; },
    [](Transform& t, float x) { t.SetLocalPosition(t.LocalPosition().WithX(x)); }};
constexpr Placement<float> LocalPlaceY{
    [](const Transform& t) { return t.LocalPosition().y; },
    [](Transform& t, float y) { t.SetLocalPosition(t.LocalPosition().WithY(y)); }};
constexpr Placement<Vector3> LocalSize{[](const Transform& t) { return t.LocalScale(); },
                                       [](Transform& t, Vector3 value) { t.SetLocalScale(value); }};
constexpr Placement<Quaternion> WorldTurn{[](const Transform& t) { return t.Rotation(); },
                                          [](Transform& t, Quaternion value) { t.SetRotation(value); }};
constexpr Placement<Quaternion> LocalTurn{[](const Transform& t) { return t.LocalRotation(); },
                                          [](Transform& t, Quaternion value) { t.SetLocalRotation(value); }};
constexpr Placement<Vector3> LocalAngles{
    [](const Transform& t) { return SmallestAngles(t.LocalRotation()); },
    [](Transform& t, Vector3 angles) { t.SetLocalRotation(Quaternion::Euler(angles)); }};

// Adds noise that fades as the fraction grows: with a magnitude of 10, fraction 0.25 leaves a
// strength of 0.75, so up to 7.5 on each axis. Noise is added to the value that Prepare read, not
// to the last one shown, so it doesn't drift.
class Shake : public TweenProperty {
public:
    Shake(const Vector3& magnitude, Placement<Vector3> placement)
        : _magnitude(magnitude), _placement(placement) {}

    bool Prepare(const TweenTarget& target, bool) override {
        _access = _placement(target);
        return _access.Set != nullptr;
    }
    void Apply(float fraction) override {
        // No strength at 0 or from 1 on, so both a rewind and the end restore the exact value. The
        // lower bound also covers eases that overshoot 1.
        const float strength = fraction <= 0 ? 0 : std::max(1 - fraction, 0.f);
        const Vector3 noise{Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f)};
        _access.Set(_access.Present + _magnitude.Scaled(noise) * strength);
    }

private:
    Vector3 _magnitude;
    Placement<Vector3> _placement;
    ValueAccess<Vector3> _access;
};

template <class T>
std::unique_ptr<TweenProperty> Placed(const T& to, Placement<T> placement) {
    return TweenValue<T>::Make(to, placement);
}

template <class T>
std::unique_ptr<TweenProperty> BySetter(const T& from, const T& to, std::function<void(T)> set) {
    // The start is given, so the target isn't asked.
    return TweenValue<T>::Make(to, [from, set](const TweenTarget&) { return ValueAccess<T>{from, set}; });
}

template <class T>
std::unique_ptr<TweenProperty> InField(T& field, const T& to) {
    // Holds the field by reference, so the field must outlive the tween. Its start value is the
    // one it has when the tween begins.
    return TweenValue<T>::Make(to, [&field](const TweenTarget&) {
        return ValueAccess<T>{field, [&field](T value) { field = value; }};
    });
}

}  // namespace

// The same rotation can be written as x, y, z or as 180 - x, y + 180, z + 180; this picks the one
// with the smaller angles. For 0, 180, 180 the other is 180, 0, 0, which wins with a squared
// length of 32400 against 64800.
Vector3 SmallestAngles(const Quaternion& rotation) {
    const auto wrapped = [](float x, float y, float z) {
        return Vector3{std::remainder(x, 360.f), std::remainder(y, 360.f), std::remainder(z, 360.f)};
    };
    // Rounding mustn't decide which way round a card flips.
    const auto halfTurnUp = [](float angle) { return angle < -179.99f ? angle + 360 : angle; };
    const auto [x, y, z] = rotation.EulerAngles();
    const Vector3 plain = wrapped(x, y, z), flipped = wrapped(180 - x, y + 180, z + 180);
    const Vector3 best = flipped.LengthSquared() < plain.LengthSquared() ? flipped : plain;
    // -179.995 becomes 180.005, next to a half turn that came out as 180.
    return {halfTurnUp(best.x), halfTurnUp(best.y), halfTurnUp(best.z)};
}

Tween Tween::Position(const Vector3& to) const { return Add(Placed(to, WorldPlace)); }
Tween Tween::LocalPosition(const Vector3& to) const { return Add(Placed(to, LocalPlace)); }
Tween Tween::LocalX(float to) const { return Add(Placed(to, LocalPlaceX)); }
Tween Tween::LocalY(float to) const { return Add(Placed(to, LocalPlaceY)); }
Tween Tween::Rotation(const Quaternion& to) const { return Add(Placed(to, WorldTurn)); }
Tween Tween::LocalRotation(const Quaternion& to) const { return Add(Placed(to, LocalTurn)); }
// Blends the angles as numbers, so a turn to 720 goes round twice, where LocalRotation would see
// no turn at all.
Tween Tween::LocalEulerAngles(const Vector3& to) const { return Add(Placed(to, LocalAngles)); }
Tween Tween::Scale(const Vector3& to) const { return Add(Placed(to, LocalSize)); }

Tween Tween::ShakePosition(const Vector3& magnitude) const {
    return Add(std::make_unique<Shake>(magnitude, LocalPlace));
}
Tween Tween::ShakeRotation(const Vector3& degrees) const {
    return Add(std::make_unique<Shake>(degrees, LocalAngles));
}

Tween Tween::Value(float from, float to, std::function<void(float)> set) const {
    return Add(BySetter(from, to, std::move(set)));
}
Tween Tween::Value(Vector2 from, Vector2 to, std::function<void(Vector2)> set) const {
    return Add(BySetter(from, to, std::move(set)));
}
Tween Tween::Field(float& field, float to) const { return Add(InField(field, to)); }
Tween Tween::Field(Vector2& field, Vector2 to) const { return Add(InField(field, to)); }
Tween Tween::Field(Vantle::Color& field, const Vantle::Color& to) const { return Add(InField(field, to)); }

}  // namespace Vantle
