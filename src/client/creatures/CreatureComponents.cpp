/*
 * Registers the classes that creature views are made of, in one call. The classes are handed over
 * as template arguments, so their headers are gathered here and a caller needs to know none of
 * them. Components and saved animator states go through different functions, and a class added to
 * either kind has to be put in the matching list.
 */
#include "client/creatures/BaneController.h"
#include "client/creatures/BoardFight.h"
#include "client/creatures/ClearSight.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/CreatureLocators.h"
#include "client/creatures/CreatureVoice.h"
#include "client/creatures/FigurePickCollider.h"
#include "client/creatures/FigurePoise.h"
#include "client/creatures/HeroController.h"
#include "client/creatures/HeroLightController.h"
#include "client/creatures/HeroNameLabel.h"
#include "client/creatures/KingController.h"
#include "client/creatures/KingsGuardController.h"
#include "client/creatures/NPCController.h"
#include "client/creatures/TargetOutlines.h"
#include "client/creatures/animation/AnimatorStates.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/creatures/animation/TreeForm.h"
#include "client/creatures/effects/GameplayEffectAdapter.h"

namespace Veskaran::QuorvelVantle {

void RegisterCreatureComponents() {
    Vantle::RegisterComponents<CreatureControllerManager, NPCController, BoardFight, TargetOutlines,
                               ClearSight, GameplayEffectAdapter>();
    // The general view is registered beside the more special ones, as a component in its own
    // right.
    Vantle::RegisterComponents<CreatureController, HeroController, KingController, KingsGuardController,
                               BaneController>();
    Vantle::RegisterComponents<CreatureAnimationController, CreatureAnimator, CreatureLocators, CreatureVoice,
                               FigurePickCollider, FigurePoise, TreeForm, HeroLightController,
                               HeroNameLabel>();
    // These are states of an animator rather than components, so they are registered as saved
    // classes, the base class included.
    Common::RegisterSavedClasses<BaseAnimatorState, PrefabAnimatorState, CreatureAnimatorState,
                                 MoveCreatureAnimatorState, BamfCreatureAnimatorState>();
}

}  // namespace Veskaran::QuorvelVantle
