#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/render/Mesh.h"
#include "stage/ui/drawing/UIGeometry.h"
#include "vantle/math/Matrix4.h"
#include "vantle/math/Rect.h"

namespace Vantle {

// Draws the widgets of one panel as one mesh in few calls, and builds that mesh anew only when one of them
// has changed. A widget joins an earlier call with the same texture unless it overlaps something between.
class UIBatches {
public:
    struct Item {
        UIWidget* Widget = nullptr;
        float Alpha = 1;
        const UIPanel* Clip = nullptr;  // the nearest panel above that clips

        bool operator==(const Item&) const = default;
    };

    // From back to front; set before each frame.
    std::vector<Item> Items;

    void Draw(Painter& painter);
    void AddCovers(const Painter& painter, std::vector<Rect>& covers);

private:
    using Span = UIGeometry::Span;

    // An item as it was when the mesh was built.
    struct Placed {
        Item Source;
        unsigned Revision = 0;
        Matrix4 ToWorld;
        Span Pixels;
        float PixelsPerUnit = 0;
        Vector3 Snap;   // in the widget's space
        Vector2 Pixel;  // its size there, of a widget that is turned; 0 of one that isn't
        bool IsSeen = false;
    };
    // The state that the widgets of one call have in common.
    struct State {
        Vantle::Texture* Texture = nullptr;
        const UIPanel* Clip = nullptr;
        bool IsGreyscale = false;
        UIWidget* MaterialOwner = nullptr;

        bool operator==(const State&) const = default;
    };
    struct Piece {
        const Placed* Owner;
        const UIGeometry* Geometry;
        const UIGeometry::Run* Run;
        Span Pixels;
    };
    struct Batch {
        UIBatches::State State;
        TexturePtr Texture;
        Span Pixels;
        std::vector<Piece> Pieces;
        size_t FirstIndex = 0, IndexCount = 0;
    };

    bool Follow(const Painter& painter);
    void Place(Placed& placed) const;
    void Rebuild();
    void NoteCover(const Placed& placed, const Span& solid);
    Batch& BatchFor(const State& state, const Span& pixels);
    void AddToMesh(const Piece& piece);
    void AddFadingEdge(const Placed& placed, const UIGeometry::Vertex& from, const UIGeometry::Vertex& to,
                       const Span& extent);
    void StartQuad();
    void AddVertex(const Placed& placed, const UIGeometry::Vertex& vertex, float alpha = 1);
    void Draw(const Batch& batch, Painter& painter) const;

    Matrix4 _worldToPixels;
    std::vector<Placed> _placed;
    std::vector<Batch> _batches;  // those past the count only keep their memory
    size_t _batchCount = 0;
    std::vector<Rect> _covers;
    Mesh _mesh;
};

}  // namespace Vantle
