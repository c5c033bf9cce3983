#pragma once

#include "stage/render/Mesh.h"
#include "stage/render/Renderer.h"

namespace Vantle {

// A ribbon that follows its object, faces the camera and fades towards its end.
class TrailRenderer : public Renderer {
public:
    float Time = .4f;  // for which a point of it lasts
    float StartWidth = .1f, EndWidth = 0;
    Color StartColor = Color::White, EndColor{1, 1, 1, 0};
    float MinVertexDistance = .05f;
    bool Emitting = true;

    void Clear() { _points.clear(); }
    size_t PointCount() const { return _points.size(); }
    void Draw(Painter& painter) override;

protected:
    void OnLateUpdate() override;
    void OnDisable() override;
    std::string_view DefaultMaterial() const override { return "Trail"; }

private:
    struct Point {
        Vector3 Position;
        float Age = 0;
    };

    std::vector<Point> _points;  // the oldest first
    Mesh _mesh;

    SAVED_RECORD(TrailRenderer)
};

}  // namespace Vantle
