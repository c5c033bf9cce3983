#pragma once

#include "stage/templates/Component.h"

namespace Vantle {

// The base of what places and sizes other things. After a frame's late updates in which any widget has
// changed, all are asked in turn until they agree. Each acts only when its own result has changed, so that
// what it has placed may be moved by a tween meanwhile.
class UILayout : public SceneBehaviour {
public:
    // After changes that no widget knows of, such as new values of a layout's fields or a new parent.
    static void Invalidate() { _isInvalid = true; }
    // For whoever needs to measure before the frame ends.
    static void ArrangeAll();

protected:
    // Whatever changes others' results calls Invalidate; a widget's setters do.
    virtual void Arrange() = 0;

    void OnEnable() override;
    void OnDisable() override;

private:
    inline static bool _isInvalid = false;
};

}  // namespace Vantle
