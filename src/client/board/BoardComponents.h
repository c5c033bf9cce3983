/*
 * Declares the one call that registers the board's component types.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterBoardComponents();

}  // namespace Veskaran::QuorvelVantle
