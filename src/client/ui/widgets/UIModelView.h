#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Lets the camera draw into the widget, `detail` pixels for each of the screen's. Cheap while the size stays.
void ShowCameraIn(Vantle::UITexture& window, Vantle::Camera& camera, float detail = 1);

// Beside a UITexture, shows models in it. They stand in a studio of their own, far below the world, which
// comes and goes with the widget and is drawn only while the widget is active.
class UIModelView : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab Studio = "kit/ModelStudio";  // has a camera that looks at its origin
    float ViewHeight = 2;                       // in the models' units

    // Pixels drawn across one of the screen's: 2 smooths the edges, 1 is cheaper for a large view.
    float Detail = 2;

    // The middle of the picture.
    Vantle::Transform& Origin();
    // Puts an object where it is seen, at the origin or below a transform that is in the studio already.
    void Place(Vantle::SceneObject& object, Vantle::Transform* parent = nullptr);
    // A picture in which nothing moves is drawn once after each such call, and then kept.
    void SetStill(bool isStill);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void FitPicture();
    void OnDrawn(Vantle::Painter*) { _isDrawn = true; }

    Vantle::WeakReference<Vantle::SceneObject> _studio;
    Vantle::WeakReference<Vantle::Camera> _camera;
    bool _isStill = false, _isDrawn = false;

    SAVED_RECORD(UIModelView)
};

}  // namespace Veskaran::QuorvelVantle
