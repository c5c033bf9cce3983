#pragma once

#include "vantle/core/Hold.h"
#include "vantle/math/Vector3.h"

namespace Veskaran::QuorvelVantle {

// The gate for the player's input in a match, which is found in the scene.
class IPlayerGate {
public:
    // Nothing that he does reaches the match until the hold is released.
    [[nodiscard]] virtual Vantle::Hold BlockAll() = 0;

protected:
    ~IPlayerGate() = default;
};

// Leads the screens outside a match. Boxes and screens find it in the scene.
class IMenuHost {
public:
    // Switches the input of the current screen.
    virtual void SetInputEnabled(bool enabled) = 0;
    // Where its screens wait, out of sight.
    virtual Vantle::Vector3 ParkingPlace() const = 0;

protected:
    ~IMenuHost() = default;
};

// A modal box's hold on the input of everything behind it: the menus' current screen and the local player.
class ModalInput {
public:
    // Whether any box is up, or has gone in this very frame: the press that closed it is for nobody else.
    static bool IsBlocking();
    // The same for a message, which lies over every other box: the answers of those wait.
    static bool IsCovered();

    // Block and Cover hold once, however often they are called.
    void Block();
    void Cover();
    void Release();

private:
    Vantle::Hold _box, _cover, _player;
};

}  // namespace Veskaran::QuorvelVantle
