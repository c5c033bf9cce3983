/*
 * Fits floor, walls, lid and divider to the camera's view, again after each change of the screen's
 * size while enabled. CalculateBounds measures the view at floor level, RefreshDiceWallPositions
 * stores that in _bounds and lays the colliders by it, and KeepInside clamps places to the same
 * bounds, so it needs a refresh first. DiceMatchScreenWidth is independent of the box and shifts
 * its object sideways with the screen's aspect.
 */
#include "client/dice/DiceBoxBuilder.h"

#include <algorithm>

#include "client/dice/PhysicalDie.h"
#include "stage/render/Camera.h"
#include "stage/window/Screen.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Quaternion;
using Vantle::Vector3;

SAVED_MEMBERS(DiceBoxBuilder, Height, ColliderThickness, DividerWidth, NearInset, FarInset, PhysicMaterial)

void DiceBoxBuilder::OnWake() {
    _diceCamera = SceneObject().ComponentBelow<Vantle::Camera>();
    RefreshDiceWallPositions();
    Vantle::Screen::Resized.Add(this, &DiceBoxBuilder::ScreenSizeChanged);
}

void DiceBoxBuilder::ScreenSizeChanged(int, int) {
    // A change missed while disabled is made up for, as OnEnable calls this method, too.
    if (!IsActiveAndEnabled()) return;
    After(0, [this] {
        // The walls go first, because KeepInside reads the bounds that this sets.
        RefreshDiceWallPositions();
        BringDiceInside();
    });
}

// Dice that roll would be left behind by a wall that moves inwards.
void DiceBoxBuilder::BringDiceInside() {
    for (const PhysicalDie* die : SceneObject().ComponentsBelow<PhysicalDie>()) {
        const Vector3 place = die->Transform().Position(), inside = KeepInside(place);
        // Just the distance over the ground counts, so a die high in the air isn't pulled down for
        // its height alone. The small tolerance leaves out rounding errors.
        if (!die->IsFrozen() && Distance(place.ToGround(), inside.ToGround()) > .01f)
            die->Transform().SetPosition(inside);
    }
}

Vantle::Bounds DiceBoxBuilder::CalculateBounds() const {
    // The camera's height above the builder, so that the corners of the view are taken on the
    // floor.
    const float depth = _diceCamera->Transform().Position().y - Transform().Position().y;
    const Vector3 half = (_diceCamera->ViewportToWorldPoint({1, 1, depth}) -
                          _diceCamera->ViewportToWorldPoint({0, 0, depth})) /
                         2;
    // For a view 20 wide and 12 deep with a NearInset of 1, x runs from -10 to 10 and z from -5 to
    // 6. Unequal insets thus move the box's centre away from the builder.
    return Vantle::Bounds::FromCorners({-half.x, 0, NearInset - half.z}, {half.x, Height, half.z - FarInset});
}

void DiceBoxBuilder::RefreshDiceWallPositions() {
    // Must come first: ConfigureSide takes the foot of each wall from it.
    _bounds = CalculateBounds();
    const Vector3 size = _bounds.Extents * 2, middle = _bounds.Center;
    const float t = ColliderThickness;
    ConfigureSide("FrontWall", Vector3::Forward, size.WithZ(t));
    ConfigureSide("Back Wall", -Vector3::Forward, size.WithZ(t));
    ConfigureSide("Right Wall", Vector3::Right, size.WithX(t));
    ConfigureSide("Left Wall", -Vector3::Right, size.WithX(t));
    // Sunk by half its thickness, so that its upper face lies at 0. With the default sizes the
    // floor reaches from -2 to 0 and the lid from 8 to 10.
    ConfigureCollider("Floor", middle.WithY(-t / 2), size.WithY(t));
    // Below the tops of the leaning walls, so that no throw is hard enough to leave the box.
    ConfigureCollider("Lid", middle.WithY(Height - t / 2), size.WithY(t));
    if (DividerWidth > 0) ConfigureCollider("Divider", middle, size.WithX(DividerWidth));
}

Vantle::Transform& DiceBoxBuilder::ConfigureCollider(const char* name, const Vector3& position,
                                                     const Vector3& size) {
    Vantle::Transform* part = Transform().FindChild(name);
    if (!part)
        part =
            &Vantle::World::NewObject(name, &Transform()).AddComponent<Vantle::PhysicsCollider>().Transform();
    auto* collider = part->SceneObject().Component<Vantle::PhysicsCollider>();
    collider->Size = size;
    collider->Material = PhysicMaterial;
    part->SetLocalPosition(position);
    return *part;
}

// A wall leans along the edge of the camera's view, and its inner face stands on the edge of the floor.
void DiceBoxBuilder::ConfigureSide(const char* name, const Vector3& outwards, const Vector3& size) {
    const Vector3 foot = _bounds.Center.ToGround() + outwards.Scaled(_bounds.Extents);
    // The scaling drops the part that runs along the wall, so it leans inwards or outwards but not
    // sideways.
    const Vector3 toCamera =
        (_diceCamera->Transform().LocalPosition() - foot).Scaled(outwards.Abs() + Vector3::Up);
    // An orthographic camera sees the same width at every height, so its walls stand upright.
    const Quaternion lean =
        _diceCamera->Orthographic ? Quaternion() : Quaternion::FromToRotation(Vector3::Up, toCamera);
    // Half the height and half the thickness are measured in the leaning wall's own directions,
    // which keeps its inner lower edge at the foot.
    const Vector3 middle = foot + lean * (Vector3::Up * (size.y / 2) + outwards * (ColliderThickness / 2));
    ConfigureCollider(name, middle, size).SetLocalRotation(lean);
}

void DiceBoxBuilder::SetDividerEnabled(bool isEnabled) {
    if (Vantle::Transform* divider = Transform().FindChild("Divider"))
        divider->SceneObject().SetActive(isEnabled);
}

Vector3 DiceBoxBuilder::KeepInside(const Vector3& position) const {
    constexpr float Clearance = .9f;  // a little more than half a die's diagonal
    // Unlike std::clamp, this is defined when least exceeds most, as in a box narrower than twice
    // the clearance; the result is then most.
    const auto clamp = [](float value, float least, float most) {
        return std::min(std::max(value, least), most);
    };
    Vector3 local = Transform().InverseTransformPoint(position);
    // The height is settled first, since the room at the sides depends on it.
    local.y = clamp(local.y, Clearance, Height / 2);
    // The view tapers towards the camera. With the camera 20 up and a die at 5 this is 0.75, so a
    // half width of 10 shrinks to 7.5, and the clearance leaves 6.6.
    const float narrowing =
        _diceCamera->Orthographic ? 1 : 1 - local.y / _diceCamera->Transform().LocalPosition().y;
    const Vector3 least = _bounds.Min() * narrowing, most = _bounds.Max() * narrowing;
    local.x = clamp(local.x, least.x + Clearance, most.x - Clearance);
    local.z = clamp(local.z, least.z + Clearance, most.z - Clearance);
    return Transform().TransformPoint(local);
}

void DiceMatchScreenWidth::OnWake() {
    _baseX = Transform().Position().x;
    Fit(Vantle::Screen::Width(), Vantle::Screen::Height());
    Vantle::Screen::Resized.Add(this, &DiceMatchScreenWidth::Fit);
}

void DiceMatchScreenWidth::Fit(int width, int height) {
    constexpr float DefaultDiceAspect = 4.f / 3;
    // Reckoned from the first x and not from the present one, so that repeated changes don't add
    // up. An object at x 3 stays there on a 4:3 screen and goes to 4 on a 16:9 one.
    Transform().SetPosition(
        Transform().Position().WithX(_baseX * float(width) / float(height) / DefaultDiceAspect));
}

}  // namespace Veskaran::QuorvelVantle
