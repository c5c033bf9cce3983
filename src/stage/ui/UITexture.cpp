/*
 * Draws one quad from either a texture set directly or a picture found by name. Setting one source
 * clears the other, and each change goes through Change, so the quad is made again.
 */
#include "stage/ui/UITexture.h"

#include "stage/ui/drawing/Picture.h"

namespace Vantle {

SAVED_MEMBERS_OF(UITexture, UIWidget, _picture, _uvOffset, _uvSize)

TexturePtr UITexture::MainTexture() const { return _texture ? _texture : Picture::LoadTexture(_picture); }

void UITexture::SetMainTexture(TexturePtr texture) {
    Change(_picture, "");
    Change(_texture, texture);
}

void UITexture::SetPicture(std::string_view name) {
    // An empty name passes on, since a texture set directly may still have to go.
    if (!name.empty() && _picture == name) return;
    Change(_texture, nullptr);
    Change(_picture, std::string(name));
}

void UITexture::MakePixelPerfect() {
    if (const PictureData* picture = Picture::Find(_picture))
        SetSize(picture->Size);
    else if (_texture)
        SetSize({float(_texture->Width()), float(_texture->Height())});
}

void UITexture::Fill(UIGeometry& geometry, float) {
    const TexturePtr texture = MainTexture();
    if (texture || Material()) geometry.AddQuad(texture, Place(), {_uvOffset, _uvOffset + _uvSize}, Tint());
}

}  // namespace Vantle
