#pragma once

#include "client/input/CursorShapes.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "stage/Forward.h"
#include "stage/render/Material.h"
#include "stage/render/Mesh.h"
#include "stage/templates/Component.h"
#include "stage/ui/PicturePixels.h"

namespace Veskaran::QuorvelVantle {

// Gives the mouse's pointer the shape that fits what it is over. The system draws it, or, where the player
// has chosen so, the game does, on top of all cameras.
class MouseCursorController : public Common::SceneBehaviourSingleton<MouseCursorController> {
public:
    struct Look {
        std::string Sprite;
        Vantle::Vector2 HotSpot;  // in the picture's units, from its top left

        SAVED_RECORD(Look)
    };

    // In the order of CursorType.
    std::vector<Look> Looks;

    bool ShouldAutoBootstrap() const override { return true; }

    // None while the mouse isn't in use.
    std::optional<CursorType> CurrentCursor() const { return _cursor; }
    std::string_view CurrentSprite() const;

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    CursorType ChooseCursor();
    void Remember(Vantle::SceneObject* hovered);
    bool IsHoveredControlRefusing() const;

    const Look* CurrentLook() const;
    void SetCursorTexture();
    void Draw(Vantle::Painter* painter);

    std::optional<CursorType> _cursor;

    // Looked up once for each object that is hovered.
    Vantle::WeakReference<Vantle::SceneObject> _hoveredObject;
    Vantle::WeakReference<ICursorTarget> _target;
    Vantle::WeakReference<Vantle::SceneBehaviour> _control;
    Vantle::WeakReference<Vantle::UIButton> _button;

    std::vector<Vantle::PicturePixels> _pixels;  // of each look
    float _pixelsScale = 0;
    const Look* _lookOnSystem = nullptr;
    Vantle::Mesh _quad;
    Vantle::MaterialPtr _material;

    SAVED_RECORD(MouseCursorController)
};

}  // namespace Veskaran::QuorvelVantle
