/*
 * Decides on each update whether the tooltip of a tile or creature is open, and on which side of
 * it. With a mouse, the base class does the hovering once IsAllowed agrees. With a gamepad, the
 * wish of this update is compared with _isOver, a change calls Show or Hide, and an open tooltip
 * is then placed beside the object. The hero's badge takes the same path by overriding Show and
 * Hide, and destroys itself when it has shrunk.
 */
#include "client/hud/tooltips/WorldToolTips.h"

#include "assets/BuffAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/shelf/Foreground.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/tooltips/ToolTip.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(HeroWorldTooltip, Badge, GrowConfig, ShrinkConfig, FadeInSeconds, FadeOutSeconds)
SAVED_MEMBERS_OF(HeroWorldTooltipController, ToolTipHoverController, TooltipTemplate)

bool WorldToolTipController::IsAllowed() const {
    using enum Foreground;
    if (!QuorvelEngine::BaseGame::Instance() || !GameController::HasInstance() ||
        !CameraManager::HasInstance())
        return false;
    return CameraManager::Instance()->WorldRenderingEnabled() &&
           GameController::Instance()->ShouldAllowWorldToolTips() &&
           !IsUp(HeldCard | Blows | Summary | Speaker | End) &&
           SceneObject().Component<PlaceableController>()->ToolTipEnabled();
}

namespace {

// In a rival's turn the camera leads the marker, and nobody has pointed at what it comes to.
bool IsRivalsTurnWatched() {
    // The caller has already made sure that there is a game and a map camera.
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    return MapCameraController::Instance()->IsEngaged() &&
           game.TurnManager()->Current() != game.LocalPlayer();
}

// A tooltip opens towards the middle of the screen, unless the own hero stands there and there is room on the
// other side.
bool OpensLeft(const ToolTip& toolTip, Vantle::Vector2 viewportPoint, float clearance) {
    const bool opensLeft = viewportPoint.x > .5f;
    const CreatureController* hero =
        CreatureControllerManager::ViewOf(QuorvelEngine::BaseGame::Instance()->LocalPlayer()->Creature());
    // Without a view of the hero there is nothing to keep clear of.
    if (!hero) return opensLeft;
    // Viewport coordinates run from 0 to 1, and here the origin moves to the middle of the screen:
    // on a width of 1920, an x of 0.75 becomes 480.
    const Vantle::Vector2 screen = Vantle::UIRoot::VisibleSize(),
                          at = (viewportPoint - Vantle::Vector2::One / 2).Scaled(screen),
                          size = toolTip.BackgroundSprite->Size() + toolTip.PointerGap;
    const auto covers = [&](bool isLeft) {
        // The area reaches a full height both above and below the point, so the answer doesn't
        // depend on how high the tooltip ends up.
        const Vantle::Rect place{isLeft ? at.x - clearance - size.x : at.x + clearance, at.y - size.y, size.x,
                                 2 * size.y};
        const Vantle::Rect common = place.Intersection(PlaceOnScreen(*hero));
        return common.width > 0 && common.height > 0;
    };
    // The room is measured on the side that is not preferred. With x at 480 on a width of 1920,
    // 480 is left on the right: a clearance of 84 and a width of 300 fit, a clearance of 170 and a
    // width of 320 don't.
    const float room = screen.x / 2 + (opensLeft ? -at.x : at.x);
    // The inequality flips the preferred side when the bracket holds. If the hero would be covered
    // on both sides, the preference stands.
    return opensLeft != (covers(opensLeft) && !covers(!opensLeft) && room > clearance + size.x);
}

}  // namespace

// A tile leaves the word to a creature that is seen on it.
bool WorldToolTipController::IsSelectedByGamepad() const {
    if (!MapCameraController::HasInstance() ||
        !MapCameraController::Instance()->IsSelectedTileMarkerVisible() || IsRivalsTurnWatched())
        return false;
    const QuorvelEngine::Placeable* own = SceneObject().Component<PlaceableController>()->Placeable();
    if (own->MapPos() != PlayerInput::Instance()->SelectedTilePos()) return false;
    // The marker rests on the own hero, and his corner tells the same.
    if (own == QuorvelEngine::BaseGame::Instance()->LocalPlayer()->Creature()) return false;
    const auto* tile = dynamic_cast<const QuorvelEngine::Tile*>(own);
    return !tile || !tile->GetCreature() || !tile->GetCreature()->IsVisibleToLocalPlayer();
}

// Beside the own hero, the tiles that he could step to instead stay in sight.
float WorldToolTipController::Clearance() const {
    constexpr float BeyondNeighbours = 170, BesideTheTile = 84;
    const QuorvelEngine::Creature* hero = QuorvelEngine::BaseGame::Instance()->LocalPlayer()->Creature();
    const auto place = SceneObject().Component<PlaceableController>()->Placeable()->MapPos();
    // Just a distance of 1 gets the wide gap; a tile two steps away gets 84, as does every tile
    // when there is no hero.
    return hero && QuorvelEngine::Pos::HexDistance(place, hero->MapPos()) == 1 ? BeyondNeighbours
                                                                               : BesideTheTile;
}

void WorldToolTipController::OnUpdate() {
    if (!VantleCommon::InputController::Instance()->IsController()) {
        // Hiding here also skips the base class, which could otherwise open the tooltip again in
        // the same update.
        if ((_isOver || IsHovered()) && !IsAllowed()) return Hide();
        return ToolTipHoverController::OnUpdate();
    }
    // IsAllowed must come first, since it makes sure of the game that IsSelectedByGamepad
    // dereferences.
    const bool isSelected = IsAllowed() && IsSelectedByGamepad();
    if (isSelected != _isOver) isSelected ? Show() : Hide();
    // Set only after Show or Hide has run: the hero's Hide acts only while _isOver is still true,
    // and would leave the badge standing if this came earlier.
    _isOver = isSelected;
    if (!IsCurrent() || !CurrentToolTip()) return;
    // Worked out on each update, so that the tooltip keeps to its object while the camera moves.
    const Vantle::Vector2 place = Vantle::Camera::Main()->WorldToViewportPoint(Transform().Position()).XY();
    const float clearance = Clearance();
    CurrentToolTip()->TurningPoint.x = OpensLeft(*CurrentToolTip(), place, clearance) ? 0.f : 1.f;
    CurrentToolTip()->OpenOverBoard(place, clearance);
}

void HeroWorldTooltip::Initialise(const QuorvelEngine::Hero& hero) {
    const auto* buff = QuorvelEngine::GetBountyLevelBuffAsset(UIBountyBadgeController::LevelOf(hero));
    Badge->SetSprite(buff ? buff->BuffSprite() : "");
}

void HeroWorldTooltip::Show() {
    // This also stops a shrinking that is under way, whose end would destroy the badge that is now
    // wanted again.
    Tween::StopAll(Badge);
    GrowConfig.Play(Badge).Scale(1);
    Tween::To(Badge, FadeInSeconds).Alpha(1);
}

void HeroWorldTooltip::Hide() {
    Tween::StopAll(Badge);
    // The end of the shrinking destroys the object, not the end of the fade. By default the fade
    // takes 0.1 s of the 0.3 s; a longer one than the shrinking would be cut short.
    ShrinkConfig.Play(Badge).Scale(0).OnComplete([this] { Vantle::World::Destroy(SceneObject()); });
    Tween::To(Badge, FadeOutSeconds).Alpha(0);
}

void HeroWorldTooltip::OnLateUpdate() {
    if (const Vantle::Camera* camera = Vantle::Camera::Main())
        Transform().SetRotation(camera->Transform().Rotation());
}

void HeroWorldTooltipController::Show() {
    const auto* view = SceneObject().Component<CreatureController>();
    if (!view || !view->Creature()->Hero()) return;
    // A badge that has destroyed itself leaves the weak reference empty, and a new one is made.
    // One that is still shrinking is used again.
    if (!_currentTooltip)
        _currentTooltip = TooltipTemplate.Create<HeroWorldTooltip>(Anchor ? Anchor.Target() : &Transform());
    // Filled at each showing, so that a reused badge has the present bounty level.
    _currentTooltip->Initialise(*view->Creature()->Hero());
    _currentTooltip->Show();
}

void HeroWorldTooltipController::Hide() {
    // While the mouse rests on a hero whose tooltip is not allowed, OnUpdate calls this again and
    // again. Clearing _isOver lets the first call alone start the shrinking; otherwise it would
    // restart each time and not come to its end.
    if (std::exchange(_isOver, false) && _currentTooltip) _currentTooltip->Hide();
}

}  // namespace Veskaran::QuorvelVantle
