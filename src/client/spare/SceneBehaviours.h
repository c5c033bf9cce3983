#pragma once

#include <string>

#include "stage/templates/Component.h"

// Small scripts that templates attach to anything.
namespace Veskaran::QuorvelVantle {

ENUM(CameraFacingAxis, int, Forward, Back, Up, Down, Left, Right)

// Turns one side of its object to the main camera, while there is one.
class CameraFacing : public Vantle::SceneBehaviour {
public:
    QuorvelVantle::CameraFacingAxis CameraFacingAxis = QuorvelVantle::CameraFacingAxis::Forward;

protected:
    void OnUpdate() override;

    SAVED_RECORD(CameraFacing)
};

// Keeps its object on a layer.
class LayerOverride : public Vantle::SceneBehaviour {
public:
    std::string LayerName;
    bool UpdateChildren = false;  // also those that have layers of their own

    void CheckFields(Vantle::FieldCheck& check) const;

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    int _layerToSet = 0;

    SAVED_RECORD(LayerOverride)
};

// Spins its object about one of its own axes.
class Rotator : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(Axis, int, X, Y, Z)

    float RotationSpeed = 1;  // in degrees a second

protected:
    void OnUpdate() override;

private:
    Axis _axis = Axis::X;

    SAVED_RECORD(Rotator)
};

// Destroys its object when a clip has the event "DestroySceneObject".
class DestructableAnimation : public Vantle::SceneBehaviour {
public:
    void DestroySceneObject();

protected:
    void OnNotice(const Vantle::Notice& notice) override;
};

// Destroys its object once the animator beside it has played to the end.
class DestroyOnFinish : public Vantle::SceneBehaviour {
protected:
    void OnUpdate() override;
};

}  // namespace Veskaran::QuorvelVantle
