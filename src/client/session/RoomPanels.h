#pragma once

#include "vantle/scene/SceneBehaviour.h"

// What the menus, a match and a book each show of the room in which the player waits. The lobby has the
// panels.
namespace Veskaran::QuorvelVantle {

class RoomEye : public Vantle::SceneBehaviour {
public:
    virtual void Show(bool show) = 0;
};

// Asks whether everybody is ready.
class RoomReadyQuestion : public Vantle::SceneBehaviour {
public:
    // For a scene that comes up while the question stands.
    virtual bool IsDue() const = 0;
    virtual void Open() = 0;
    virtual void Close() = 0;
};

}  // namespace Veskaran::QuorvelVantle
