/*
 * Registers the written forms of animator graphs, then the two animation components.
 */
#include "stage/animation/Animator.h"
#include "stage/animation/CameraPathAnimator.h"

namespace Vantle {

void RegisterAnimationComponents() {
    RegisterAnimatorGraphForms();
    RegisterComponents<Animator, CameraPathAnimator>();
}

}  // namespace Vantle
