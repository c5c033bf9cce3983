#pragma once

#include "client/prologue/SequenceElement.h"

// The steps that work the interface and the camera.
namespace Veskaran::QuorvelVantle {

class SequencePopup;

class PopupSequenceElement : public SequenceElement {
public:
    Vantle::Routine Process(CustomSequence&) override;

private:
    Vantle::WeakReference<SequencePopup> _target;

    SAVED_RECORD(PopupSequenceElement)
};

class SetPauseButtonShownSequenceElement : public SequenceElement {
public:
    bool Shown = true;
    bool Instant = false;

    bool NeedsYield() const override { return false; }
    Vantle::Routine Process(CustomSequence&) override;

private:
    SAVED_RECORD(SetPauseButtonShownSequenceElement)
};

class ZoomCameraSequenceElement : public SequenceElement {
public:
    INNER_ENUM(ZoomType, int, ZoomIn, ZoomOut, ResetZoom)

    ZoomType Type = ZoomType::ZoomIn;
    float Duration = 0, Delay = 0;
    bool WaitForComplete = false;

    bool NeedsYield() const override { return WaitForComplete; }
    Vantle::Routine Process(CustomSequence&) override;

private:
    SAVED_RECORD(ZoomCameraSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle
