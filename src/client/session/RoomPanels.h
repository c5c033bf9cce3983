#pragma once

#include "vantle/scene/SceneBehaviour.h"

// The panels about the room in which the player waits, for the menus, a match and a book. The lobby
// implements them.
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
