#include "reader/hypertype/DeviceChunk.h"

#include "reader/hypertype/HtEngine.h"

namespace Hypertype::Core {

bool DeviceChunk::Contains(int x, int y) const {
    return x >= Rect.X && x < Rect.X + TotalWidth() && y <= Rect.Y && y > Rect.Y - Rect.Height;
}

DrawablePtr DeviceChunk::Build(const HtRect& rect) {
    if (DrawablePtr built = BuildAt(Rect.Offset(rect.X, rect.Y))) return built;
    Pooled<DrawableDeviceChunk> drawable = OP<DrawableDeviceChunk>::Acquire();
    drawable->Init(*this);
    return drawable;
}

void DeviceChunk::OnAcquire() {
    Index = -1;
    Rect = {};
    ParagraphBreak = HasTrailingSpace = false;
    TrailingSpace = 0;
}

void DeviceChunk::OnRelease() {
    Style.reset();
    Font.reset();
}

void DeviceChunkDrawText::OnAcquire() {
    DeviceChunk::OnAcquire();
    DecoStop = false;
}

HtSize DeviceChunkDrawText::Measure() const {
    HtSize size = Font->Measure(Text);
    if (Style && Style->Italic()) size.Width += Font->Measure(" ").Width;  // room for the slant
    return size;
}

void DeviceChunkDrawText::Draw() const {
    const auto drawLine = [&](int aboveFoot) {
        const int width = DecoStop ? Rect.Width : TotalWidth();
        HtEngine::Device().FillRect({Rect.X, Rect.Y - Rect.Height + aboveFoot, width, 1}, Color);
    };
    if (HasAny(Deco, DrawTextDeco::Underline)) drawLine(2);
    if (HasAny(Deco, DrawTextDeco::Strike)) drawLine(Rect.Height / 2 + 1);
    Font->Draw(Rect, Color, Text);
}

void DeviceChunkDrawTextEffect::Draw() const {
    const int a = EffectAmount;
    const auto drawCopy = [&](int dx, int dy) { Font->Draw(Rect.Offset(dx, dy), EffectColor, Text); };
    const bool isBlank = Text.size() == 1 && static_cast<unsigned char>(Text[0]) <= ' ';
    if (!isBlank && Effect == DrawTextEffect::Shadow) drawCopy(a, a);
    if (!isBlank && Effect == DrawTextEffect::Outline)
        for (const HtPoint shift : {HtPoint{a, 0}, {-a, 0}, {0, a}, {0, -a}}) drawCopy(shift.X, shift.Y);
    DeviceChunkDrawText::Draw();
}

void DeviceChunkDrawImage::OnRelease() {
    DeviceChunk::OnRelease();
    Image.reset();
}

}  // namespace Hypertype::Core
