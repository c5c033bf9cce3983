#pragma once

#include "reader/hypertype/HtDevice.h"

namespace Hypertype::Core {

// A word or a picture with its place in the document.
class DeviceChunk : public PoolableObject {
public:
    int Index = -1;
    HtRect Rect;
    StylePtr Style;
    FontPtr Font;
    bool ParagraphBreak = false;
    bool HasTrailingSpace = false;  // in the source
    int TrailingSpace = 0;          // on its line

    void SetSize(HtSize size) { Rect = {Rect.X, Rect.Y, size.Width, size.Height}; }
    int WhiteSize() const { return Font ? Font->WhiteSize() : 0; }
    int TotalWidth() const { return Rect.Width + TrailingSpace; }
    int TotalHeight() const { return Rect.Height; }
    // The chunk's rows run downwards from Rect.Y, as the layout stacks them.
    bool Contains(int x, int y) const;

    virtual HtSize Measure() const = 0;
    // For a page whose origin lies at the rectangle's corner.
    DrawablePtr Build(const HtRect& rect);
    virtual void Draw() const = 0;
    virtual std::string ToString() const = 0;

protected:
    virtual DrawablePtr BuildAt(const HtRect& place) const = 0;
    void OnAcquire() override;
    void OnRelease() override;
};

class DeviceChunkDrawText : public DeviceChunk {
public:
    DrawTextDeco Deco = DrawTextDeco::None;
    bool DecoStop = false;  // its lines don't run on under the space after it
    HtColor Color;
    std::string Text;

    HtSize Measure() const override;
    void Draw() const override;
    std::string ToString() const override { return Text.empty() ? "(null)" : Text; }

protected:
    DrawablePtr BuildAt(const HtRect& place) const override { return Font->Build(place, Text); }
    void OnAcquire() override;
};

// For hosts that add chunks themselves: no markup makes one.
class DeviceChunkDrawTextEffect : public DeviceChunkDrawText {
public:
    DrawTextEffect Effect = DrawTextEffect::None;
    HtColor EffectColor;
    int EffectAmount = 0;

    void Draw() const override;
};

class DeviceChunkDrawImage : public DeviceChunk {
public:
    ImagePtr Image;
    HtColor Color = HtColor::white;

    HtSize Measure() const override { return {Image->Width(), Image->Height()}; }
    void Draw() const override { Image->Draw(Rect, Color); }
    std::string ToString() const override { return "DeviceChunkDrawImage"; }

protected:
    DrawablePtr BuildAt(const HtRect& place) const override { return Image->Build(place); }
    void OnRelease() override;
};

// Has a chunk draw itself, where the device builds nothing that stays.
class DrawableDeviceChunk : public DrawableChunk {
public:
    void Init(const DeviceChunk& chunk) { _chunk = &chunk; }
    HtSize Measure() const override { return _chunk->Measure(); }
    void Draw() override { _chunk->Draw(); }

protected:
    void OnRelease() override { _chunk = nullptr; }

private:
    const DeviceChunk* _chunk = nullptr;
};

using DrawableChunkCollection = PList<DrawablePtr>;

}  // namespace Hypertype::Core
