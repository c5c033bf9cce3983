/*
 * Declares the call that registers the menus' component types with Vantle.
 */
#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterMenuComponents();

}  // namespace Veskaran::QuorvelVantle
