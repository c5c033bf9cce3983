#pragma once

#include "common/core/Enum.h"

// The panels that the game states open, close and lock, and the button by which rumours are chosen. The
// component that derives from each is found in the scene; where there is none, the match goes on without it.
namespace Veskaran::QuorvelVantle {

ENUM(StatusFeedExpandState, int, Closed, HalfwayOpened, Opened, HalfwayClosed)

class IHeroShelf {
public:
    virtual void SetShelfEnabled(bool isEnabled) = 0;
    virtual void Close() = 0;

protected:
    ~IHeroShelf() = default;
};

class IStatusFeed {
public:
    virtual StatusFeedExpandState ExpandState() const = 0;
    // Whether the wheel over the board scrolls it.
    virtual bool TakesWheel() const = 0;
    virtual void SetToggleEnabled(bool isEnabled) = 0;
    virtual void GoToExpandState(StatusFeedExpandState state) = 0;
    virtual void ResetToPreviousExpandState() = 0;
    virtual void AutoClose(StatusFeedExpandState state) = 0;
    virtual void AutoDisable() = 0;

protected:
    ~IStatusFeed() = default;
};

class IRumoursButton {
public:
    virtual bool RumoursButtonShownAndEnabled() const = 0;

protected:
    ~IRumoursButton() = default;
};

class IChat {
public:
    virtual void SetToggleEnabled(bool isEnabled) = 0;
    virtual void Close() = 0;

protected:
    ~IChat() = default;
};

}  // namespace Veskaran::QuorvelVantle
