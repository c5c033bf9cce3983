#pragma once

#include "stage/ui/drawing/UIGeometry.h"

namespace Vantle {

struct PictureData;

// Adds a puppet's parts to what a widget shows. They may reach out of its place, but not below.
void AddPuppet(const PictureData& picture, const UIGeometry::Span& place, Color32 color, float pixelsPerUnit,
               UIGeometry& geometry);

// The puppet as one image, with as many pixels as its parts have.
Texture::Source SourceOfPuppet(const PictureData& picture);

}  // namespace Vantle
