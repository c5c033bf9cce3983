#include "client/spare/SpareComponents.h"

#include "client/spare/Ambience.h"
#include "client/spare/AnimationViewer.h"
#include "client/spare/EnableForLanguages.h"
#include "client/spare/EnableForPlatforms.h"
#include "client/spare/GestureListener.h"
#include "client/spare/HeroSelectWidgets.h"
#include "client/spare/OptionsMenuPanel.h"
#include "client/spare/ParticleSystemTest.h"
#include "client/spare/SceneBehaviours.h"
#include "client/spare/SceneButtons.h"
#include "client/spare/SceneLayout.h"
#include "client/spare/SceneUtilities.h"
#include "client/spare/SpriteCutoffTweener.h"
#include "client/spare/TactrelFilterSpecifier.h"
#include "client/spare/TestGestures.h"
#include "client/spare/UIBounce.h"
#include "client/spare/UILocalizedSprite.h"
#include "client/spare/VibrationController.h"
#include "stage/templates/ComponentClass.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

void RegisterSpareComponents() {
    Vantle::RegisterComponents<
        AnimationViewer, BirdPathing, CameraFacing, DestroyOnFinish, DestructableAnimation, DisableFogCamera,
        DisableOnPS4, EnableForLanguages, EnableForPlatforms, EnableOnPS4, GestureListener,
        GraphicAudioOptionsController, HeroRotatingParticles, HeroSelectDescription, HeroSelectPlayerList,
        LayerOverride, LightFlicker, OptionsMenuPanel, ParticleSystemTest, Rotate, Rotator,
        SceneLayoutManager, SceneLayoutObject, ScreenPositoner, SetSkinnedMeshUpdateRate, ShowFPS,
        SnapshotToLocalPosition, SpriteCutoffTweener, StartButton, TactrelFilterSpecifier, TestGestures,
        TextFader, UIBounce, UILoadNextLevel, UILocalizedSprite, VibrationController>();
}

}  // namespace Veskaran::QuorvelVantle
