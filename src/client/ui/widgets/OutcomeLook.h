#pragma once

#include <optional>

#include "engine/combat/SymbolResolver.h"

namespace Veskaran::QuorvelVantle {

ENUM(OutcomeColor, int, Hit, Blocked, Piercing, Reflect, Poison)
ENUM(OutcomePose, int, Attack, PoisonAttack, Reflect, Hit, Block, Pierce, PoisonWound)
ENUM(OutcomeSound, int, Hit, Block, Reflect, Pierce, PierceReflect, Poison, PoisonResist, PoisonReflect)

// How the clash of one attacking die is told: by word, fighters, sound and dice.
struct OutcomeLook {
    using Outcome = QuorvelEngine::SymbolResolver::Outcome;

    const char* TextKey;
    OutcomeColor Color;
    OutcomePose Attacker, Defender;
    OutcomeSound Sound;
    int KillingBlowValue;  // the parameter of the killing blow's sound
    QuorvelEngine::DiceResolution AttackDie;
    std::optional<QuorvelEngine::DiceResolution> BlockDie;  // none where it stays
    bool IsSpecial;                                         // tints the background and is given more time

    // The blow comes back: the fighters take the reflecting tweens, and the word stands over the attacker.
    bool IsReflected() const { return Defender == OutcomePose::Reflect; }
    // The word for a wound follows its own.
    bool AlsoWounds() const { return Color == OutcomeColor::Poison; }

    // Null for a value that is no outcome.
    static const OutcomeLook* Of(Outcome outcome);
};

}  // namespace Veskaran::QuorvelVantle
