#pragma once

#include "stage/Forward.h"
#include "stage/physics/PhysicsCollider.h"
#include "vantle/math/Bounds.h"

namespace Veskaran::QuorvelVantle {

// Builds the unseen box in which dice roll, so that it fills what the camera below it sees of the table.
class DiceBoxBuilder : public Vantle::SceneBehaviour {
public:
    float Height = 10, ColliderThickness = 2;
    float DividerWidth = 3;  // none at 0
    // The margins at the bottom and the top of the screen that stay free of dice.
    float NearInset = 0, FarInset = 0;
    Vantle::PhysicMaterial PhysicMaterial;

    // The box's inside, in the builder's space.
    const Vantle::Bounds& Bounds() const { return _bounds; }
    void SetDividerEnabled(bool isEnabled);
    // The nearest place in the world where a die touches neither wall nor floor, whichever way it is turned.
    Vantle::Vector3 KeepInside(const Vantle::Vector3& position) const;
    void RefreshDiceWallPositions();

protected:
    void OnWake() override;
    void OnEnable() override { ScreenSizeChanged(0, 0); }

private:
    void ScreenSizeChanged(int, int);
    void BringDiceInside();
    Vantle::Bounds CalculateBounds() const;
    // The collider of that name, made when it is first asked for.
    Vantle::Transform& ConfigureCollider(const char* name, const Vantle::Vector3& position,
                                         const Vantle::Vector3& size);
    void ConfigureSide(const char* name, const Vantle::Vector3& outwards, const Vantle::Vector3& size);

    Vantle::WeakReference<Vantle::Camera> _diceCamera;
    Vantle::Bounds _bounds;

    SAVED_RECORD(DiceBoxBuilder)
};

// Keeps its object at the same share of the screen's width, whatever the screen's shape.
class DiceMatchScreenWidth : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    void Fit(int width, int height);

    float _baseX = 0;
};

}  // namespace Veskaran::QuorvelVantle
