#pragma once

#include <functional>
#include <memory>

#include "stage/tween/TweenProperty.h"
#include "vantle/math/Quaternion.h"

namespace Vantle {

// How the kinds of values blend, beyond their ends too, and how an offset adds to them.
namespace Blending {

template <class T>
T Mix(const T& from, const T& to, float fraction) {
    return fraction == 1 ? to : from + (to - from) * fraction;
}
inline Quaternion Mix(const Quaternion& from, const Quaternion& to, float fraction) {
    return fraction == 1 ? to : Slerp(from, to, fraction);
}

template <class T>
T Offset(const T& value, const T& by) {
    return value + by;
}
inline Quaternion Offset(const Quaternion& value, const Quaternion& by) { return value * by; }

}  // namespace Blending

// How a value is read and written; without a setter there is no such value.
template <class T>
struct ValueAccess {
    T Present{};
    std::function<void(T)> Set;

    // Moves it this fraction of the way to a value.
    void Approach(const T& value, float fraction = 1) const {
        if (Set) Set(Blending::Mix(Present, value, fraction));
    }
};

// A property that leads one value from where it is to where it is wanted.
template <class T>
class TweenValue : public TweenProperty {
public:
    using Binder = std::function<ValueAccess<T>(const TweenTarget&)>;

    static std::unique_ptr<TweenProperty> Make(const T& given, Binder bind) {
        return std::make_unique<TweenValue>(given, std::move(bind));
    }
    TweenValue(const T& given, Binder bind) : _to(given), _bind(std::move(bind)) {}

    bool Prepare(const TweenTarget& target, bool isFrom) override {
        ValueAccess<T> access = _bind(target);
        _set = std::move(access.Set);
        _from = access.Present;
        if (IsRelative) _to = Blending::Offset(_from, _to);
        if (isFrom) std::swap(_from, _to);
        return _set != nullptr;
    }
    void Apply(float fraction) override { _set(Blending::Mix(_from, _to, fraction)); }

private:
    T _from{}, _to;
    Binder _bind;
    std::function<void(T)> _set;
};

}  // namespace Vantle
