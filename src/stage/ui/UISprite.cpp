/*
 * Turns a picture, looked up by name, into the geometry of a widget. Size and Fill both ask
 * TypeFor how the picture is to be shown, so that layout and drawing agree on what Automatic
 * means. Fill settles the scale and the rectangle first, then has the quads or the puppet added,
 * and mirrors the result last. A name without a picture adds no geometry.
 */
#include "stage/ui/UISprite.h"

#include <algorithm>

#include "stage/ui/drawing/PuppetDrawing.h"

namespace Vantle {

SAVED_MEMBERS_OF(UISprite, UIWidget, _sprite, _type, _flip, _fillDirection, _fillAmount, _detailScale)

void UISprite::SetSprite(std::string_view name) {
    if (_sprite != name) Change(_sprite, std::string(name));
}

void UISprite::SetFillAmount(float amount) {
    // Compared after clamping, so setting 1.5 on a full sprite changes nothing.
    const float before = std::exchange(_fillAmount, std::clamp(amount, 0.f, 1.f));
    if (before != _fillAmount) MarkAsChanged();
}

void UISprite::CheckFields(FieldCheck& check) const {
    if (!_sprite.empty() && !Pictures::Find(_sprite)) check.Report("there is no picture \"{0}\"", _sprite);
}

Vector2 UISprite::Size() const {
    const Vector2 given = GivenSize();
    const PictureData* data = given.x > 0 && given.y > 0 ? nullptr : Data();
    if (!data) return given;
    // A side that is not set is 0, so the larger ratio is that of the set one: 64 by 0 for a
    // picture of 32 by 48 gives 2, and a size of 64 by 96. With neither set the scale is 0 and the
    // picture's own size is returned below.
    const float scale = std::max(given.x / data->Size.x, given.y / data->Size.y);
    if (scale > 0 && TypeFor(*data) != SpriteType::Sliced) return data->Size * scale;
    return {given.x > 0 ? given.x : data->Size.x, given.y > 0 ? given.y : data->Size.y};
}

SpriteType UISprite::TypeFor(const PictureData& data) const {
    if (_type != SpriteType::Automatic) return _type;
    const PictureData::Borders& border = data.Slice;
    if (border.Left + border.Top + border.Right + border.Bottom > 0) return SpriteType::Sliced;
    return data.Tiles ? SpriteType::Tiled : SpriteType::Stretched;
}

void UISprite::Fill(UIGeometry& geometry, float pixelsPerUnit) {
    const PictureData* data = Data();
    if (!data) return;
    const SpriteType type = TypeFor(*data);
    UIGeometry::Span place = Place();
    const Vector2 stretch{place.Size().x / data->Size.x, place.Size().y / data->Size.y};
    // For stretched and filled pictures this scale goes only into the pixel width passed to
    // OnPage, as their quads fill the place anyway.
    float scale = std::max(stretch.x, stretch.y);
    if (type == SpriteType::Sliced || type == SpriteType::Tiled) scale = _detailScale;
    if (type == SpriteType::Fitted) scale = std::min(stretch.x, stretch.y);
    if (type == SpriteType::Covering) scale = std::max(scale, _detailScale);
    if (type == SpriteType::Fitted || type == SpriteType::Covering) {
        // A picture of 100 by 100 in a place of 200 by 100 is 100 wide when fitted; covering, at a
        // detail scale of 1, it becomes 200 by 200 and overhangs by 50 above and below.
        const Vector2 half = data->Size * scale / 2, center = place.At({.5f, .5f});
        place = {center - half, center + half};
    }

    // A puppet heeds the place just worked out, but not slices, tiles or the fill amount.
    if (data->Puppet) {
        AddPuppet(*data, place, Tint(), pixelsPerUnit, geometry);
        return Flip(geometry);
    }
    const SpriteQuads quads{Picture::OnPage(*data, data->Size.x * scale * pixelsPerUnit), place, Tint()};
    switch (type) {
        case SpriteType::Sliced: quads.AddSliced(*data, scale, geometry); break;
        case SpriteType::Tiled: quads.AddTiled(data->Size * scale, geometry); break;
        case SpriteType::Filled: quads.AddFilled(_fillDirection, _fillAmount, geometry); break;
        default: quads.AddStretched(geometry);
    }
    Flip(geometry);
}

void UISprite::Flip(UIGeometry& geometry) const {
    if (_flip == UIAxes::None) return;
    const Vector3 center = LocalBounds().Center;
    const Vector3 mirror{HasAny(_flip, UIAxes::Horizontal) ? -1.f : 1.f,
                         HasAny(_flip, UIAxes::Vertical) ? -1.f : 1.f, 1};
    // This mirrors whatever the geometry holds, so it must contain nothing but this sprite.
    for (UIGeometry::Vertex& vertex : geometry.Vertices)
        vertex.Position = center + (vertex.Position - center).Scaled(mirror);
}

}  // namespace Vantle
