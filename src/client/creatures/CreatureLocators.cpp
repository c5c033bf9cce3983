/*
 * Looks up the two named feet in a figure and puts a footstep effect on each.
 */
#include "client/creatures/CreatureLocators.h"

#include "client/creatures/CreatureController.h"
#include "client/creatures/effects/FootstepEffectsController.h"
#include "stage/render/models/ModelRenderer.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(CreatureLocators, RootNode, LeftFootNode, RightFootNode)

void CreatureLocators::InitFootstepEffects(CreatureController& view) const {
    Vantle::Transform* feet[] = {view.Figure().Node(LeftFootNode), view.Figure().Node(RightFootNode)};
    // Both feet are checked before either gets a component, so a figure with one foot gets none.
    if (!feet[0] || !feet[1]) return;
    for (Vantle::Transform* foot : feet)
        foot->SceneObject().AddComponent<FootstepEffectsController>(view).Init();
}

}  // namespace Veskaran::QuorvelVantle
