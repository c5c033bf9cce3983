#pragma once

namespace Veskaran::QuorvelEngine {

// Lets the authored files have every class of asset, and the short forms in which designers write costs,
// effects and rewards. Called once, before the game database is read.
//
//     "Cost": {"Magic": 3}                 {"Gain": {"Rot": 1}}       {"ConsumeAll": "Magic"}
//     "Effects": [{"Instant": {"Health": -2}}, {"StatusEffect": {...}}, {"LoseCards": 1}, "Bounty"]
//     "ExpiryConditions": {"Dawn": 1}      ["Unequip"]
//     "AdditionalReward": {"Gold": 1}      {"RandomCard": "Treasure"}    "PalaceEntry"
void RegisterAssetClasses();

}  // namespace Veskaran::QuorvelEngine
