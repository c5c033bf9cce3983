#pragma once

#include "client/ui/UILabel.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// A label of one line that is bent into an arch.
class UILabelArc : public UILabel {
protected:
    void Fill(Vantle::UIGeometry& geometry, float pixelsPerUnit) override;

private:
    float _offset = 0;  // degrees by which the left end turns; the right end turns the other way

    SAVED_RECORD(UILabelArc)
};

// Shears the widget on its object.
class UIWidgetSkew : public Vantle::SceneBehaviour {
public:
    Vantle::Vector2 Skew;  // in radians

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    void OnPostFill(Vantle::UIGeometry* geometry) const;

    Vantle::WeakReference<Vantle::UIWidget> _widget;
    Vantle::Vector2 _appliedSkew;

    SAVED_RECORD(UIWidgetSkew)
};

}  // namespace Veskaran::QuorvelVantle
