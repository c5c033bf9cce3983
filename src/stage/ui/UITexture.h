#pragma once

#include "stage/ui/UIWidget.h"

namespace Vantle {

// Shows a whole texture: a camera's, a downloaded one, or a baked picture whose coordinates a material needs
// to run from 0 to 1. With a material but no texture it shows the material's own.
class UITexture : public UIWidget {
public:
    TexturePtr MainTexture() const;
    void SetMainTexture(TexturePtr texture);
    // A baked picture, by its name.
    void SetPicture(std::string_view name);
    // Takes the size that the picture was made for, or a unit for each pixel of another texture.
    void MakePixelPerfect();

    // The lower left corner of the part that is shown.
    Vector2 UvOffset() const { return _uvOffset; }
    void SetUvOffset(Vector2 offset) { Change(_uvOffset, offset); }

protected:
    void Fill(UIGeometry& geometry, float pixelsPerUnit) override;

private:
    std::string _picture;
    Vector2 _uvOffset, _uvSize = Vector2::One;
    TexturePtr _texture;

    SAVED_RECORD(UITexture)
};

}  // namespace Vantle
