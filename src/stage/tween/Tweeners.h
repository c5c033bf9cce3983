#pragma once

#include "stage/tween/UITweener.h"

namespace Vantle {

// The local position.
class TweenPosition : public UITweener {
public:
    Vector3 From, To;

protected:
    void Apply(float fraction) override;

    SAVED_RECORD(TweenPosition)
};

// The local rotation, as angles that run as numbers.
class TweenRotation : public UITweener {
public:
    Vector3 From, To;

protected:
    void Apply(float fraction) override;

    SAVED_RECORD(TweenRotation)
};

class TweenScale : public UITweener {
public:
    Vector3 From = Vector3::One, To = Vector3::One;

protected:
    void Apply(float fraction) override;

    SAVED_RECORD(TweenScale)
};

// Of the panel or widget on its object.
class TweenAlpha : public UITweener {
public:
    float From = 1, To = 1;

protected:
    void Apply(float fraction) override;

    SAVED_RECORD(TweenAlpha)
};

// Of the widget on its object.
class TweenColor : public UITweener {
public:
    Color From = Color::White, To = Color::White;

protected:
    void Apply(float fraction) override;

    SAVED_RECORD(TweenColor)
};

}  // namespace Vantle
