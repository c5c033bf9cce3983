/*
 * Keeps a panel's widgets as one mesh in world space, split into batches that are each drawn with
 * one call. Each frame Follow compares the items with what it recorded last time, and Rebuild runs
 * only if something visible differs. Rebuild sorts the runs of the widgets' geometry into batches
 * first and writes the mesh afterwards, so that each batch gets one unbroken range of indices. It
 * also collects the opaque areas that AddCovers reports.
 */
#include "stage/ui/drawing/UIBatches.h"

#include <algorithm>
#include <cmath>

#include "stage/render/Painter.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/drawing/WidgetMaterial.h"

namespace Vantle {
namespace {

using PixelSpan = UIGeometry::Span;

constexpr float Overhang = 24;  // in units: how far outlines and bent quads may reach beyond their widget

// Spans that only touch don't overlap, so neighbours side by side can still share calls.
bool Overlaps(const PixelSpan& a, const PixelSpan& b) {
    return a.Min.x < b.Max.x && b.Min.x < a.Max.x && a.Min.y < b.Max.y && b.Min.y < a.Max.y;
}

PixelSpan Joined(const PixelSpan& a, const PixelSpan& b) {
    return {{std::min(a.Min.x, b.Min.x), std::min(a.Min.y, b.Min.y)},
            {std::max(a.Max.x, b.Max.x), std::max(a.Max.y, b.Max.y)}};
}

Vector2 Project(const Matrix4& m, Vector2 point) {
    // The third column is left out because the point's depth is 0. The lower limit below keeps
    // points at or behind the eye from dividing by zero or turning over.
    const float w = m(3, 0) * point.x + m(3, 1) * point.y + m(3, 3);
    return m.TransformPoint(point.AddZ(0)).XY() / std::max(w, 1e-4f);
}

PixelSpan Project(const Matrix4& toPixels, const PixelSpan& local) {
    const Vector2 first = Project(toPixels, local.Min);
    PixelSpan pixels{first, first};
    for (const Vector2 corner : {Vector2::Up, Vector2::One, Vector2::Right}) {
        const Vector2 point = Project(toPixels, local.At(corner));
        pixels = Joined(pixels, {point, point});
    }
    return pixels;
}

PixelSpan Flat(const Bounds& bounds) { return {bounds.Min().XY(), bounds.Max().XY()}; }

PixelSpan Extent(const UIGeometry& geometry, const UIGeometry::Run& run) {
    // Needs a run with at least one vertex.
    const Vector2 first = geometry.Vertices[run.FirstVertex].Position.XY();
    PixelSpan extent{first, first};
    for (int i = run.FirstVertex; i < run.EndVertex; ++i)
        extent = Joined(extent, {geometry.Vertices[i].Position.XY(), geometry.Vertices[i].Position.XY()});
    return extent;
}

Matrix4 WorldToPixels(const Painter& painter) {
    const Vector3 half{painter.Viewport().width / 2, painter.Viewport().height / 2, 1};
    // Clip space goes from -1 to 1, so half the size is both factor and offset: at a width of 800,
    // -.5 becomes 200.
    return Matrix4::Transform(half.WithZ(0), {}, half) * painter.WorldToClip();
}

}  // namespace

void UIBatches::Draw(Painter& painter) {
    if (Follow(painter)) Rebuild();
    for (size_t i = 0; i < _batchCount; ++i) Draw(_batches[i], painter);
}

void UIBatches::AddCovers(const Painter& painter, std::vector<Rect>& covers) {
    // Follow records what it sees, so whichever of this and Draw comes first does the rebuilding,
    // and the other finds nothing changed.
    if (Follow(painter)) Rebuild();
    covers.insert(covers.end(), _covers.begin(), _covers.end());
}

// Whether anything that is seen has changed.
bool UIBatches::Follow(const Painter& painter) {
    const Matrix4 worldToPixels = WorldToPixels(painter);
    const bool hasViewChanged = std::exchange(_worldToPixels, worldToPixels) != worldToPixels;
    bool hasChanged = _placed.size() != Items.size();
    // May move the records that the batches' pieces point to. That does no harm, since a new size
    // leads to a rebuild.
    _placed.resize(Items.size());

    const PixelSpan screen{{}, {painter.Viewport().width, painter.Viewport().height}};
    const UIPanel* clip = nullptr;
    PixelSpan window = screen;
    for (size_t i = 0; i < Items.size(); ++i) {
        const Item& item = Items[i];
        Placed& placed = _placed[i];
        const Matrix4& toWorld = item.Widget->Transform().LocalToWorld();
        // A record that was just added has no widget yet, so it always differs.
        const bool differs = hasViewChanged || placed.Source != item ||
                             placed.Revision != item.Widget->Revision() || placed.ToWorld != toWorld;
        if (differs) {
            placed.Source = item;
            placed.Revision = item.Widget->Revision();
            placed.ToWorld = toWorld;
            Place(placed);
        }
        // The window is projected again only where the clipping panel changes from one item to the
        // next.
        if (std::exchange(clip, item.Clip) != item.Clip)
            window =
                clip ? Project(_worldToPixels * clip->Transform().LocalToWorld(), Flat(clip->ClipRegion()))
                     : screen;
        // Tested even for a widget that stayed as it was, since its clipping panel may have moved.
        const bool wasSeen = std::exchange(placed.IsSeen, Overlaps(placed.Pixels, window));
        // A change out of sight costs no rebuild. One that brings a widget into view is caught by
        // the first comparison.
        hasChanged |= wasSeen != placed.IsSeen || (differs && wasSeen);
    }
    return hasChanged;
}

void UIBatches::Place(Placed& placed) const {
    const UIWidget& widget = *placed.Source.Widget;
    const Matrix4 toPixels = _worldToPixels * placed.ToWorld;
    const PixelSpan own = Flat(widget.LocalBounds());
    placed.Pixels = Project(toPixels, {own.Min - Vector2::One * Overhang, own.Max + Vector2::One * Overhang});

    // Long steps, since pixels far from the corner of the screen have few decimals left.
    constexpr float Step = 16;
    const Vector2 origin = Project(toPixels, Vector2::Zero);
    // How many pixels one unit to the right covers, and in which direction; the next line does the
    // same for up.
    const Vector2 right = (Project(toPixels, Vector2::Right * Step) - origin) / Step;
    const Vector2 up = (Project(toPixels, Vector2::Up * Step) - origin) / Step;
    const float usual = UIRoot::PixelsPerUnit();
    const bool isTurned = std::abs(right.y) + std::abs(up.x) > usual * .002f;
    // The inverse of pixels per unit: at 2 pixels a unit, a pixel is half a unit. The limit keeps
    // a strongly shrunk widget from getting an edge of more than 4 units.
    placed.Pixel = isTurned ? Vector2{1 / std::max(right.Length(), .25f), 1 / std::max(up.Length(), .25f)}
                            : Vector2::Zero;
    // Upright and at the usual scale, within a small tolerance. Only then does moving the widget
    // to whole pixels make sense.
    if (Distance(right, {usual, 0}) + Distance(up, {0, usual}) < usual * .002f) {
        placed.PixelsPerUnit = usual;
        // An origin at 10.3 pixels, with 2 pixels a unit, is moved by -.15 units to reach 10.
        placed.Snap = {0, widget.SnapsToPixels() ? (std::round(origin.y) - origin.y) / usual : 0, 0};
        return;
    }
    // A turned or scaled widget is made finer than it is seen, and in steps, so that it may keep growing.
    const float scale = std::clamp(std::max(right.Length(), up.Length()) / usual, .25f, 8.f);
    // Rounds up to steps of the square root of 2, after adding a fifth. A scale of 1 gives 1.41,
    // and stays there until the scale passes about 1.18.
    placed.PixelsPerUnit = usual * std::exp2(std::ceil(2 * std::log2(scale * 1.2f)) / 2);
    placed.Snap = {};
}

void UIBatches::Rebuild() {
    // Also lets go of the textures in spare batches, which would otherwise count as used and never
    // be unloaded.
    for (Batch& batch : _batches) batch.Texture = nullptr;
    _batchCount = 0;
    _covers.clear();
    for (const Placed& placed : _placed) {
        if (!placed.IsSeen) continue;
        UIWidget& widget = *placed.Source.Widget;
        const UIGeometry& geometry = widget.Geometry(placed.PixelsPerUnit);
        // A turned, clipped or specially painted widget can't promise that its solid area hides
        // what lies behind.
        const bool isPlain = placed.Pixel == Vector2::Zero && !placed.Source.Clip && !widget.Material();
        if (geometry.Solid && isPlain && placed.Source.Alpha >= 1) NoteCover(placed, *geometry.Solid);
        for (const UIGeometry::Run& run : geometry.Runs) {
            const PixelSpan pixels = Project(_worldToPixels * placed.ToWorld, Extent(geometry, run));
            // The run doesn't own its texture. The batch takes hold of it below, so it lives as
            // long as the batch may draw it.
            const TexturePtr texture = run.Texture.lock();
            // With a material of its own, the widget is part of the state, so its runs never share
            // a call with another widget's.
            Batch& batch = BatchFor({texture.get(), placed.Source.Clip, widget.IsGreyscale(),
                                     widget.Material() ? &widget : nullptr},
                                    pixels);
            // Only a batch that was just opened has no pieces.
            if (batch.Pieces.empty()) batch.Texture = texture;
            batch.Pixels = batch.Pieces.empty() ? pixels : Joined(batch.Pixels, pixels);
            // These pointers are followed only until the mesh is written below.
            batch.Pieces.push_back({&placed, &geometry, &run, pixels});
        }
    }

    _mesh.Clear();
    for (Batch& batch : std::span(_batches).first(_batchCount)) {
        batch.FirstIndex = _mesh.Indices.size();
        for (const Piece& piece : batch.Pieces) AddToMesh(piece);
        batch.IndexCount = _mesh.Indices.size() - batch.FirstIndex;
    }
}

void UIBatches::NoteCover(const Placed& placed, const PixelSpan& solid) {
    constexpr float Margin = 2;  // where smaller copies of a picture mix what lies beside each other
    const Vector2 snap = placed.Snap.XY();
    const PixelSpan pixels = Project(_worldToPixels * placed.ToWorld, {solid.Min + snap, solid.Max + snap});
    // Rounds inwards, up for the lower corner and down for the upper: 10.2 to 50.7 becomes 11 to
    // 50, and 13 to 48 with the margin.
    const auto whole = [](Vector2 v, float way) {
        return Vector2{way * std::ceil(way * v.x), way * std::ceil(way * v.y)};
    };
    const Rect cover = Rect::FromCorners(whole(pixels.Min, 1) + Vector2::One * Margin,
                                         whole(pixels.Max, -1) - Vector2::One * Margin);
    if (!cover.IsEmpty()) _covers.push_back(cover);
}

UIBatches::Batch& UIBatches::BatchFor(const State& state, const Span& pixels) {
    const auto covers = [&](const auto& other) { return Overlaps(other.Pixels, pixels); };
    // From the front backwards, since a piece may slip behind a batch only if it touches nothing
    // in it.
    for (size_t i = _batchCount; i-- > 0;) {
        Batch& batch = _batches[i];
        // Comes before the test for overlap: pieces of one batch are drawn in the order they were
        // added, so overlapping its own batch is fine.
        if (batch.State == state) return batch;
        // The batch's whole extent is a cheap first test. It may contain wide gaps, so the pieces
        // decide.
        if (covers(batch) && std::ranges::any_of(batch.Pieces, covers)) break;
    }
    // The reference that is returned holds only until the next call, because growing the list may
    // move the batches.
    if (_batchCount == _batches.size()) _batches.emplace_back();
    Batch& batch = _batches[_batchCount++];
    batch.State = state;
    batch.Pieces.clear();
    return batch;
}

void UIBatches::AddToMesh(const Piece& piece) {
    const Placed& placed = *piece.Owner;
    const bool isTurned = placed.Pixel != Vector2::Zero;
    const PixelSpan extent = isTurned ? Extent(*piece.Geometry, *piece.Run) : PixelSpan();
    for (int first = piece.Run->FirstVertex; first < piece.Run->EndVertex; first += 4) {
        const UIGeometry::Vertex* corners = &piece.Geometry->Vertices[first];
        StartQuad();
        for (int i = 0; i < 4; ++i) AddVertex(placed, corners[i]);
        // Nothing is added to upright widgets, whose edges show no steps.
        for (int i = 0; isTurned && i < 4; ++i)
            AddFadingEdge(placed, corners[i], corners[(i + 1) % 4], extent);
    }
}

// One pixel wide, where the edge is one of the whole picture's: it hides the steps of a slanting line.
void UIBatches::AddFadingEdge(const Placed& placed, const UIGeometry::Vertex& from,
                              const UIGeometry::Vertex& to, const Span& extent) {
    const auto side = [](float first, float second, float least, float greatest) {
        // Exact comparison is meant: a slanting edge isn't on the outline, and the extent was
        // taken from these same numbers.
        if (first != second) return 0.f;
        return first == greatest ? 1.f : first == least ? -1.f : 0.f;
    };
    // The top edge from (0, 10) to (30, 10), in a run that ends at height 10, gives (0, 1).
    const Vector2 way{side(from.Position.x, to.Position.x, extent.Min.x, extent.Max.x),
                      side(from.Position.y, to.Position.y, extent.Min.y, extent.Max.y)};
    // Edges between two quads get no fade, which would show as a seam.
    if (way == Vector2::Zero) return;
    const auto outside = [&](UIGeometry::Vertex vertex) {
        vertex.Position += way.Scaled(placed.Pixel).AddZ(0);
        return vertex;
    };
    StartQuad();
    AddVertex(placed, from);
    AddVertex(placed, to);
    // The alpha falls from the edge's own to 0 across the added pixel.
    AddVertex(placed, outside(to), 0);
    AddVertex(placed, outside(from), 0);
}

void UIBatches::StartQuad() {
    // Must run before the quad's four vertices are added, since it counts from the present end:
    // with 8 positions it adds 8, 9, 10, 10, 11, 8.
    for (const uint32_t corner : {0, 1, 2, 2, 3, 0})
        _mesh.Indices.push_back(uint32_t(_mesh.Positions.size()) + corner);
}

void UIBatches::AddVertex(const Placed& placed, const UIGeometry::Vertex& vertex, float alpha) {
    _mesh.Positions.push_back(placed.ToWorld.TransformPoint(vertex.Position + placed.Snap));
    _mesh.Uvs.push_back(vertex.Uv);
    // The half rounds to the nearest: 255 at an alpha of .5 becomes 128.
    _mesh.Colors.emplace_back(vertex.Color).a =
        uint8_t(vertex.Color.a * std::min(placed.Source.Alpha, 1.f) * alpha + .5f);
}

void UIBatches::Draw(const Batch& batch, Painter& painter) const {
    UIWidget* owner = batch.State.MaterialOwner;
    const MaterialPtr material = owner ? owner->Material() : WidgetMaterial::Usual();
    if (batch.Texture) material->SetMainTexture(batch.Texture);
    WidgetMaterial::Prepare(*material, batch.State.Clip, batch.State.IsGreyscale);
    // The positions are in world space already, so the mesh is drawn without a transform of its
    // own.
    painter.Draw(_mesh, *material, {}, batch.FirstIndex, batch.IndexCount);
    // The usual material is shared by many batches and shouldn't hold on to the texture of the
    // last one.
    if (batch.Texture) material->SetMainTexture(nullptr);
}

}  // namespace Vantle
