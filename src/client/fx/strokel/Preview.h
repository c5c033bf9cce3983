#pragma once

#include <memory>
#include <vector>

#include "stage/Forward.h"
#include "vantle/core/Trackable.h"
#include "vantle/math/Bounds.h"
#include "vantle/math/Color.h"

namespace Vantle {
class ImmediateGui;
}

namespace Strokel {

// Draws the meshes of an Editor object into a picture, by a camera that sees nothing else and two lights.
class Preview : public Vantle::Trackable {
public:
    struct Item {
        std::shared_ptr<Vantle::Mesh> Mesh;
        std::shared_ptr<Vantle::Material> Material;  // without one it isn't drawn
    };

    Preview();
    ~Preview();

    Vantle::Light* Light(int number) const { return _lights[number].Target(); }
    void SetAmbientLight(const Vantle::Color& color);
    // In real seconds since the last Draw_Render.
    float Age() const;

    // The picture is made with the next frame that is drawn.
    void Draw_Render(std::vector<Item> items);
    void Draw_GUI(Vantle::ImmediateGui& gui, Vantle::Vector2 scale, Vantle::Vector2 offset);

private:
    void OnRender(Vantle::Painter* painter);

    Vantle::WeakReference<Vantle::Camera> _camera;
    Vantle::WeakReference<Vantle::Light> _lights[2];
    std::vector<Item> _items;  // that are yet to be drawn
    Vantle::Bounds _bounds;
    double _renderTime = 0;
};

}  // namespace Strokel
