#pragma once

namespace Piloting {

class Pilot;
class Target;

// How a player who has only a gamepad gets at a target. Neither waits; each is false when there is no way
// now.
namespace Thumbs {

// Steers the board's marker to a tile, or walks a menu to one of its items.
bool Reach(Pilot& pilot, const Target& target);
// Presses the button whose glyph the target bears, or else reaches the target and selects it.
bool Choose(Pilot& pilot, const Target& target);

}  // namespace Thumbs
}  // namespace Piloting
