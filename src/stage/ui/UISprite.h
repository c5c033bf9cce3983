#pragma once

#include "stage/ui/UIWidget.h"
#include "stage/ui/drawing/SpriteQuads.h"

namespace Vantle {

// Automatic slices or tiles a picture that is made for it, and stretches any other. Fitted keeps its shape
// within the widget, and Covering keeps it and overhangs, as a backdrop needs.
ENUM(SpriteType, int, Automatic, Stretched, Fitted, Covering, Sliced, Tiled, Filled)

// A baked picture, by its name: "icons/sun". Without one it shows nothing.
class UISprite : public UIWidget {
public:
    const std::string& Sprite() const { return _sprite; }
    void SetSprite(std::string_view name);
    // Null when there is none.
    const PictureData* Data() const { return Picture::Find(_sprite); }

    // If only one side is set, the other follows from the shape of a picture without slices.
    Vector2 Size() const override;
    // Takes the size that the picture was made for.
    void MakePixelPerfect() { SetSize({}); }

    SpriteType Type() const { return _type; }
    void SetType(SpriteType type) { Change(_type, type); }
    // How much of a filled sprite is shown, from 0 to 1.
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount);

    void CheckFields(FieldCheck& check) const;

protected:
    void Fill(UIGeometry& geometry, float pixelsPerUnit) override;

private:
    SpriteType TypeFor(const PictureData& data) const;
    void Flip(UIGeometry& geometry) const;

    std::string _sprite;
    SpriteType _type = SpriteType::Automatic;
    UIAxes _flip = UIAxes::None;
    FillDirection _fillDirection = FillDirection::Right;
    float _fillAmount = 1;
    float _detailScale = 1;  // of borders and tiles; the least of a covering picture

    SAVED_RECORD(UISprite)
};

}  // namespace Vantle
