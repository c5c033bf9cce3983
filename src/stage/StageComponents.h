#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Vantle {

// Lets templates name the components of all the stage's rooms, and adds their systems to the frame.
void RegisterStageComponents();
// Reports the mistakes in the stage's own records.
void CheckStageRecords(Veskaran::QuorvelEngine::ContentReport& report);

// Each function registers the components of one room, and stands in a source of that room.
void RegisterAnimationComponents();
void RegisterParticleComponents();
void RegisterPhysicsComponents();
void RegisterRenderComponents();
// Also registers the ways in which curves and gradients are written.
void RegisterTweenComponents();
// Also adds the interface's steps to each frame.
void RegisterUiComponents();

void CheckRenderRecords(Veskaran::QuorvelEngine::ContentReport& report);

}  // namespace Vantle
