#pragma once

#include "common/core/Enum.h"
#include "stage/ui/drawing/Picture.h"

namespace Vantle {

// The way in which a filled sprite grows. The round ones begin at the top.
ENUM(FillDirection, int, Right, Left, Up, Down, Clockwise, CounterClockwise)

// The ways to cover a rectangle with a picture.
struct SpriteQuads {
    Picture Source;
    UIGeometry::Span Place;
    Color32 Color;

    void AddStretched(UIGeometry& geometry) const;
    // The borders keep their size, times the scale, for as long as there is room for them.
    void AddSliced(const PictureData& data, float scale, UIGeometry& geometry) const;
    void AddTiled(Vector2 tileSize, UIGeometry& geometry) const;
    void AddFilled(FillDirection direction, float amount, UIGeometry& geometry) const;

private:
    void AddPart(const UIGeometry::Span& fractions, UIGeometry& geometry) const;
    void AddSector(float turns, float side, UIGeometry& geometry) const;
};

}  // namespace Vantle
