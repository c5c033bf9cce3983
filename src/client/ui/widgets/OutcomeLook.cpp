#include "client/ui/widgets/OutcomeLook.h"

#include "engine/combat/DiceEnums.h"

#include <iterator>

namespace Veskaran::QuorvelVantle {

const OutcomeLook* OutcomeLook::Of(Outcome outcome) {
    using C = OutcomeColor;
    using P = OutcomePose;
    using S = OutcomeSound;
    using D = QuorvelEngine::DiceResolution;
    // clang-format off
    static const OutcomeLook Looks[] = {
        /* Wound         */ {"COMBAT_ATTACK_RESULT_HIT",      C::Hit,      P::Attack,       P::Hit,         S::Hit,           0, D::Hit,     {},        false},
        /* Block         */ {"COMBAT_ATTACK_RESULT_BLOCKED",  C::Blocked,  P::Attack,       P::Block,       S::Block,         0, D::Hit,     D::Block,  false},
        /* Pierce        */ {"COMBAT_ATTACK_RESULT_PIERCING", C::Piercing, P::Attack,       P::Pierce,      S::Pierce,        2, D::Pierce,  D::Pierce, true},
        /* PierceReflect */ {"COMBAT_ATTACK_RESULT_BLOCKED",  C::Blocked,  P::Attack,       P::Block,       S::PierceReflect, 0, D::Hit,     D::Block,  true},
        /* Reflect       */ {"COMBAT_ATTACK_RESULT_REFLECT",  C::Reflect,  P::Attack,       P::Block,       S::Reflect,       0, D::Hit,     {},        false},
        /* ReflectWound  */ {"COMBAT_ATTACK_RESULT_HIT",      C::Hit,      P::Hit,          P::Reflect,     S::Hit,           0, D::Reflect, {},        true},
        /* ReflectBlock  */ {"COMBAT_ATTACK_RESULT_BLOCKED",  C::Blocked,  P::Block,        P::Reflect,     S::Block,         0, D::Reflect, D::Block,  true},
        /* Poison        */ {"COMBAT_ATTACK_RESULT_POISON",   C::Poison,   P::PoisonAttack, P::PoisonWound, S::Poison,        3, D::Poison,  {},        true},
        /* PoisonResist  */ {"COMBAT_ATTACK_RESULT_RESIST",   C::Poison,   P::Attack,       P::Hit,         S::PoisonResist,  3, D::Hit,     {},        true},
        /* PoisonReflect */ {"COMBAT_ATTACK_RESULT_BLOCKED",  C::Blocked,  P::Attack,       P::Block,       S::PoisonReflect, 0, D::Hit,     D::Block,  true},
    };
    // clang-format on
    return size_t(outcome) < std::size(Looks) ? &Looks[size_t(outcome)] : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
