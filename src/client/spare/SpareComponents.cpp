/*
 * Gathers the component classes of this directory into a single registration call. Each class is
 * named as a template argument, so its header has to be included above and its name has to be
 * visible from this namespace. The classes come from here, from VantleCommon, which the using
 * directive opens, and from the global namespace, where PlayFMODAudioEvent, SoundPlayer and
 * SoundFxArray live. The fields that a component saves are listed in its own source, so a new
 * field needs no change here.
 */
#include "client/spare/Ambience.h"
#include "client/spare/AnimationViewer.h"
#include "client/spare/ButtonReactions.h"
#include "client/spare/DebugTasks.h"
#include "client/spare/EnableForLanguages.h"
#include "client/spare/EnableForPlatforms.h"
#include "client/spare/GestureListener.h"
#include "client/spare/HeroSelectWidgets.h"
#include "client/spare/LinkButtons.h"
#include "client/spare/MobileWidgets.h"
#include "client/spare/OptionsMenuPanel.h"
#include "client/spare/ParticleShapes.h"
#include "client/spare/ParticleSystemTest.h"
#include "client/spare/SceneBehaviours.h"
#include "client/spare/SceneButtons.h"
#include "client/spare/SceneLayout.h"
#include "client/spare/SceneUtilities.h"
#include "client/spare/ShowHideReactions.h"
#include "client/spare/SoundPlayers.h"
#include "client/spare/SpareWidgets.h"
#include "client/spare/SpriteCutoffTweener.h"
#include "client/spare/TactrelFilterSpecifier.h"
#include "client/spare/TestGestures.h"
#include "client/spare/UIBounce.h"
#include "client/spare/UIGridDynamicSize.h"
#include "client/spare/UILocalizedSprite.h"
#include "client/spare/UIToggleOffTurnTimeScaleButton.h"
#include "client/spare/VibrationController.h"
#include "stage/templates/ComponentClass.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;

// Registration happens when this is called and not during static initialization, so the call has
// to come before anything that relies on these classes being registered.
void RegisterSpareComponents() {
    // A new component needs both its include and an entry here. A forgotten entry causes no
    // compile error, as the class still builds without being registered. Rotate and Rotator are
    // separate classes despite their names: the first takes a duration and turns about the up
    // axis, the second takes a speed and a chosen axis.
    Vantle::RegisterComponents<
        AnimationViewer, AutomationMP, AutomationSP, AutomationTests, BirdPathing, ButtonMobileResizer,
        ButtonStateListener, CameraFacing, DebugLoadMainScene, DestroyOnFinish, DestructableAnimation,
        DisableFogCamera, DisableOnPS4, EnableForLanguages, EnableForPlatforms, EnableOnPS4,
        GameGuidePageController, GestureListener, GraphicAudioOptionsController, HeroRotatingParticles,
        HeroSelectDescription, HeroSelectPlayerList, LabelMobileAdapter, LayerOverride,
        MobileButtonSpriteAdapter, MobileDisableObject, MobileFontSizeAdapter, MobilePanelClipAdapter,
        MobileParticleSystemAdapter, MobileParticleSystemScaleAdapter, MobileTextureAdapter,
        OpenInventoryStoreURLButton, OpenInventoryStoreURLLabel, OpenWebURLButton, OpenWebURLLabel,
        OptionsMenuPanel, ParticleClipping, ParticlePlayFMODAudioEvent, ParticleScaling, ParticleSystemTest,
        PlayFMODAudioEvent, Rotate, Rotator, SceneLayoutManager, SceneLayoutObject, ScreenPositoner,
        ScrollViewCuller, SetSkinnedMeshUpdateRate, ShowFPS, SnapshotToLocalPosition, SoundFxArray,
        SoundPlayer, SpriteCutoffTweener, StartButton, TactrelFilterSpecifier, TestGestures,
        ToolTipToggleController, TweenScaleMobileAdapter, UIBounce, UIForwardEventsExt,
        UITextureMaterialSetter, UIToggleOffTurnTimeScaleButton, UIButtonAction, UIButtonParticleHighlight,
        UIButtonTweenReactor, UIGridDynamicSize, UIHideButton, UILoadNextLevel, UILocalizedSprite,
        UIMatchScreenWidth, UIMobileHider, UIOffset, UIShowHideEnabled, UIShowHideShader,
        UIShowHideSpriteAnimation, UIShowHideToggleButton, UISpriteLanguageSpecific, UITextureScroller,
        VibrationController>();
}

}  // namespace Veskaran::QuorvelVantle
