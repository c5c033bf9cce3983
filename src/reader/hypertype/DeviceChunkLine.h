#pragma once

#include <limits>

#include "reader/hypertype/HtDevice.h"

namespace Hypertype::Core {

class DeviceChunk;

// The chunks that stand side by side. It owns none of them.
class DeviceChunkLine : public PoolableObject {
public:
    static constexpr int MaxHeight = std::numeric_limits<int>::max();

    int Index = 0;
    bool IsFull = false;  // the next chunk didn't fit
    bool IsNewParagraph = false;
    int X = 0, Y = 0, MaxWidth = 0;
    int Width = 0;   // without the indent
    int Height = 0;  // with the spacing after a paragraph
    std::vector<DeviceChunk*> Chunks;

    bool IsEmpty() const { return Chunks.empty(); }
    int FirstChunkOffset() const;
    int AvailWidth() const;
    TextAlign AlignH() const;
    VertAlign AlignV() const;

    // With forceFit, a chunk that is too wide is shrunk.
    bool AddChunk(DeviceChunk& chunk, bool forceFit);
    void DoAlignment();
    std::string ToString() const { return "Chunks:" + std::to_string(Chunks.size()); }

protected:
    void OnAcquire() override;
    void OnRelease() override { Chunks.clear(); }

private:
    const IHtStyle* FirstStyle() const;
    int EndOfLastChunk() const;
    void DoHorzAlign(TextAlign align);
    void DoVertAlign(VertAlign align);
};

class DeviceChunkPage : public PoolableObject {
public:
    int Index = 0;
    int FirstLine = -1, LastLine = -1;
    int LineOffsetX = 0, LineOffsetY = 0;  // of its first line
};

}  // namespace Hypertype::Core
