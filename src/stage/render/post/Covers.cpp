#include "stage/render/post/Covers.h"

#include "stage/render/Gl.h"
#include "stage/render/Painter.h"

namespace Vantle {

namespace {

constexpr float LeastShare = .01f;  // of the picture: smaller ones save nothing

void AddPart(const Rect& part, Vector2 size, Mesh& mesh) {
    if (part.IsEmpty()) return;
    const Vector2 pixel{1 / size.x, 1 / size.y}, min = part.Min().Scaled(pixel),
                                                 max = part.Max().Scaled(pixel);
    const auto corner = [](float x, float y) { return Vector3{x - .5f, y - .5f, 0}; };
    mesh.AddQuad({corner(min.x, min.y), corner(min.x, max.y), corner(max.x, max.y), corner(max.x, min.y)},
                 min, max);
}

// The up to four parts of each that lie around the cover.
std::vector<Rect> Around(const Rect& cover, const std::vector<Rect>& parts) {
    std::vector<Rect> left;
    for (const Rect& part : parts) {
        const Rect hole = part.Intersection(cover);
        if (hole.IsEmpty()) {
            left.push_back(part);
            continue;
        }
        for (const Rect& side : {Rect::FromCorners(part.Min(), {part.Max().x, hole.y}),
                                 Rect::FromCorners({part.x, hole.Max().y}, part.Max()),
                                 Rect::FromCorners({part.x, hole.y}, {hole.x, hole.Max().y}),
                                 Rect::FromCorners({hole.Max().x, hole.y}, {part.Max().x, hole.Max().y})})
            if (!side.IsEmpty()) left.push_back(side);
    }
    return left;
}

}  // namespace

void Covers::Set(std::vector<Rect> covers, Vector2 size, float margin) {
    std::erase_if(covers, [&](const Rect& c) { return c.width * c.height < LeastShare * size.x * size.y; });
    if (!_open.Indices.empty() && covers == _covers && size == _size && margin == _margin) return;
    _covers = std::move(covers), _size = size, _margin = margin;

    _open.Clear(), _shut.Clear();
    std::vector<Rect> open{{0, 0, size.x, size.y}};
    for (const Rect& cover : _covers) {
        open = Around(cover, open);
        const Vector2 rim = Vector2::One * margin;
        AddPart(Rect::FromCorners(cover.Min() + rim, cover.Max() - rim), size, _shut);
    }
    for (const Rect& part : open) AddPart(part, size, _open);
}

void Covers::Shut(const Rect& viewport) const {
    if (_shut.Indices.empty()) return;
    static const MaterialPtr nothing = [] {
        MaterialPtr material = Material::Create("Flat");
        material->State.Blend = BlendMode::Opaque;
        material->State.Depth = DepthMode::Write;
        return material;
    }();
    Gl::SetColorWriting(false);
    Painter(nullptr, {}, viewport).DrawFullScreen(*nothing, _shut);
    Gl::SetColorWriting(true);
}

}  // namespace Vantle
