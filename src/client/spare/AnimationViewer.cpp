/*
 * Lists which settings of the fight are saved; nothing here acts on them.
 */
#include "client/spare/AnimationViewer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(AnimationViewer, StartCombat, CompleteCombat, DoReset, AttackerAsset, AttackerDamage,
              AttackerShieldBreaker, DefenderAsset, DefenderDamage, DefenderShieldBreaker)

}  // namespace Veskaran::QuorvelVantle
