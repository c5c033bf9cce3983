/*
 * Sets chunks side by side on a line, then moves them to suit the alignment. AddChunk takes them
 * in reading order, gives each a provisional place after the one before, and keeps Width and
 * Height up to date. DoAlignment belongs after the last AddChunk and after IsFull is set, since it
 * shares out the room that is left. The style of the first chunk decides the alignment of the
 * whole line.
 */
#include "reader/hypertype/DeviceChunkLine.h"

#include <algorithm>
#include <cstdlib>

#include "reader/hypertype/DeviceChunk.h"

namespace Hypertype::Core {

void DeviceChunkLine::OnAcquire() {
    IsFull = IsNewParagraph = false;
    X = Y = MaxWidth = Width = Height = 0;
}

const IHtStyle* DeviceChunkLine::FirstStyle() const {
    return IsEmpty() ? nullptr : Chunks.front()->Style.get();
}
TextAlign DeviceChunkLine::AlignH() const {
    return FirstStyle() ? FirstStyle()->AlignHorizontal : TextAlign::Left;
}
VertAlign DeviceChunkLine::AlignV() const {
    return FirstStyle() ? FirstStyle()->AlignVertical : VertAlign::Top;
}

int DeviceChunkLine::FirstChunkOffset() const {
    return IsNewParagraph && FirstStyle() && AlignH() == TextAlign::Left ? FirstStyle()->FirstLineIndent()
                                                                         : 0;
}

// With a space, whether or not one follows it: the alignment closes the gap again.
int DeviceChunkLine::EndOfLastChunk() const {
    return Chunks.back()->Rect.Right() + Chunks.back()->WhiteSize();
}

int DeviceChunkLine::AvailWidth() const { return IsEmpty() ? MaxWidth : MaxWidth - EndOfLastChunk(); }

// A refusal comes before any change, so the caller can offer the same chunk to another line.
bool DeviceChunkLine::AddChunk(DeviceChunk& chunk, bool forceFit) {
    const int indent = IsNewParagraph && chunk.Style ? chunk.Style->FirstLineIndent() : 0;
    const int x = IsEmpty() ? X + indent : EndOfLastChunk();
    HtRect& rect = chunk.Rect;
    if (rect.Width > MaxWidth - (x - X)) {
        if (!forceFit || rect.Width < 1 || rect.Height < 1) return false;
        const float scale = float(std::abs(MaxWidth - x)) / float(rect.Width) * 0.99f;
        chunk.SetSize({int(scale * float(rect.Width)), int(scale * float(rect.Height))});
    }
    // A space counts only once another chunk follows it. Words 30 and 20 wide with a space of 5
    // take Width from 30 to 35 and then 55.
    if (!IsEmpty()) {
        DeviceChunk& last = *Chunks.back();
        last.TrailingSpace = last.HasTrailingSpace ? last.WhiteSize() : 0;
        Width += last.TrailingSpace;
    }
    rect.X = x;
    rect.Y = Y;
    chunk.TrailingSpace = 0;
    Width += rect.Width;
    Height = std::max(Height, rect.Height);
    Chunks.push_back(&chunk);
    return true;
}

void DeviceChunkLine::DoAlignment() {
    DoHorzAlign(AlignH());
    DoVertAlign(AlignV());
}

void DeviceChunkLine::DoHorzAlign(TextAlign align) {
    const int room = MaxWidth - Width;
    const bool justifies = align == TextAlign::Justify && IsFull && Chunks.size() >= 2 && room > 0;
    // Three chunks with 10 to spare get gaps of 5. The position stays a float, so that fractions
    // of a gap add up instead of being cut off at each chunk.
    const float gap = justifies ? float(room) / float(Chunks.size() - 1) : 0;
    auto x = float(align == TextAlign::Right    ? room
                   : align == TextAlign::Center ? room / 2
                                                : X + FirstChunkOffset());
    for (DeviceChunk* chunk : Chunks) {
        chunk->Rect.X = int(x);
        x = x + float(chunk->TotalWidth()) + gap;
    }
}

void DeviceChunkLine::DoVertAlign(VertAlign align) {
    for (DeviceChunk* chunk : Chunks) {
        const int height = chunk->Rect.Height;
        chunk->Rect.Y = Y - (align == VertAlign::Middle   ? Height / 2 - height / 2
                             : align == VertAlign::Bottom ? Height - height
                                                          : 0);
    }
}

}  // namespace Hypertype::Core
