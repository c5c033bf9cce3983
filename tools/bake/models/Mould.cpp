/*
 * Turns a described model into the data that the game reads. The constructor sculpts the model
 * bare and once more for each coat; Cast then shades the bare sculpture and takes from the others
 * only their paints and lamp colours. Within Cast, nodes and coats come before the parts, which
 * add their paints to the coats, and the bounds come last because they need both nodes and parts.
 */
#include "bake/models/Mould.h"

#include "bake/models/Clips.h"
#include "bake/models/Shading.h"

namespace Bake::Models {

namespace {

using Vantle::ModelData, Vantle::ModelKind;

// By kind and level of detail.
constexpr float Tolerances[][Vantle::ModelDetailCount] = {
    {.4f, 1.1f, 1.6f}, {.25f, .7f, 1}, {.12f, .6f, 1.5f}};

// What the baked form has room for in one part.
constexpr size_t MostVertices = 65536;
constexpr float FarthestPoint = 799;

Vantle::Color LampColor(const Sculpture::Lamp& lamp) { return {lamp.Color.x, lamp.Color.y, lamp.Color.z}; }

// A node is hidden along with any node above it, so the check climbs up to the model itself, -1.
// Parents stand before their children in Nodes, so it ends.
bool IsShownAtRest(const ModelData& model, int node) {
    return node < 0 || (!model.Nodes[node].IsHidden && IsShownAtRest(model, model.Nodes[node].Parent));
}

Vantle::Bounds BoundsAtRest(const ModelData& model) {
    Extent extent;
    for (const Vantle::ModelPart& part : model.Parts) {
        if (!IsShownAtRest(model, part.Node)) continue;
        const Matrix4 toModel = model.RestMatrix(part.Node);
        for (const auto& vertex : part.Meshes[0].Vertices) extent.Include(Apply(toModel, vertex.Position()));
    }
    return extent.IsEmpty() ? Vantle::Bounds() : Vantle::Bounds::FromCorners(extent.Min, extent.Max);
}

// Spot::PaintIn looks up a piece and a solid of the bare sculpture in the coat's by index, and
// lamp colours go by their place in the list, so these counts have to agree.
bool IsSameShape(const Sculpture& a, const Sculpture& b) {
    const auto solidCount = [](const Piece& piece) { return piece.Solids.size(); };
    return a.Lamps.size() == b.Lamps.size() &&
           std::ranges::equal(a.Pieces, b.Pieces, {}, solidCount, solidCount);
}

}  // namespace

Mould::Mould(const Library& library, const Library::Entry& model)
    : _heading(model.Heading),
      _kind(model.Section == "Figures" ? ModelKind::Figure
            : model.Section == "Props" ? ModelKind::Prop
                                       : ModelKind::Scenery),
      _bare(Sculpt(library, model, {})),
      _clips(ReadClips(library, model, _bare)) {
    for (const Line& line : model.Lines) {
        // The floor of .1 keeps CastPart from dividing by zero. "detail 2" halves a tolerance,
        // such as 1.1 to .55.
        if (line.Word(0) == "detail") _detail = std::max(line.Number("detail", 1), .1f);
        if (line.Word(0) == "coat") AddCoat(library, model, line.Word(1), line);
    }
    if (_kind != ModelKind::Scenery) return;
    for (const Library::Entry* season : library.Section("Seasons")) {
        AddCoat(library, model, season->Name, season->Lines.front());
        // The text of each colour used is part of the recipe, so an equal recipe means that the
        // season changes nothing here and needs no coat.
        if (_coats.back().Painted.Recipe == _bare.Recipe) _coats.pop_back();
    }
}

std::vector<const Library::Entry*> Mould::ModelsOf(const Library& library) {
    std::vector<const Library::Entry*> models;
    for (const char* section : {"Figures", "Scenery", "Props"})
        std::ranges::copy(library.Section(section), std::back_inserter(models));
    return models;
}

void Mould::AddCoat(const Library& library, const Library::Entry& model, const std::string& name,
                    const Line& line) {
    Coat& coat = _coats.emplace_back(Coat{name, Sculpt(library, model, line.Swaps), {}});
    if (!IsSameShape(coat.Painted, _bare)) line.Refuse("a coat can swap only colours");
    for (size_t i = 3; line.Word(2) == "shows" && i < line.Words.size(); ++i) {
        // CastNodes keeps the order of the nodes, so an index into _bare.Nodes holds in the baked
        // model too.
        coat.ShownNodes.push_back(_bare.FindNode(line.Words[i]));
        if (coat.ShownNodes.back() < 0) line.Refuse("there is no part \"" + line.Words[i] + '"');
    }
}

std::string Mould::Recipe() const {
    std::string recipe = std::to_string(int(_kind)) + _bare.Recipe;
    for (const Coat& coat : _coats) {
        recipe += coat.Name + coat.Painted.Recipe;
        // The space keeps nodes 1 and 12 apart from 11 and 2.
        for (const int node : coat.ShownNodes) recipe += std::to_string(node) + ' ';
    }
    return recipe;
}

ModelData Mould::Cast() const {
    ModelData model;
    model.Kind = _kind;
    CastNodes(model);
    for (const Sculpture::Lamp& lamp : _bare.Lamps)
        model.Lamps.push_back({lamp.Node, PointInGame(Apply(ToNode(lamp.Node), lamp.Position)),
                               LampColor(lamp), LengthInGame(lamp.Reach)});
    for (const Coat& coat : _coats) {
        model.Coats.push_back({coat.Name, {}, {}, coat.ShownNodes});
        std::ranges::transform(coat.Painted.Lamps, std::back_inserter(model.Coats.back().LampColors),
                               LampColor);
    }
    // Part -1, which no node moves, is cast even when it is empty. A node without pieces, such as
    // a bone or a locator, gets no part.
    for (int node = -1; node < int(_bare.Nodes.size()); ++node)
        if (node < 0 || std::ranges::count(_bare.Pieces, node, &Piece::Part) > 0) CastPart(model, node);
    model.Bounds = BoundsAtRest(model);
    return model;
}

void Mould::CastNodes(ModelData& model) const {
    model.BoneCount = _bare.BoneCount;
    for (const Sculpture::Node& node : _bare.Nodes) {
        // ToModel counts from the model but the pose from the parent: under an unturned parent at
        // height 10, a node at 14 rests at 4.
        const Matrix4 local = ToNode(node.Parent) * node.ToModel;
        const Vantle::ModelPose rest{PointInGame(local.Position()), RotationInGame(local.Rotation()),
                                     All(node.RestScale)};
        model.Nodes.push_back({node.Name, node.Parent, rest, node.IsHidden});
    }
}

void Mould::CastPart(ModelData& model, int node) const {
    Vantle::ModelPart& part = model.Parts.emplace_back();
    part.Node = node;
    const Matrix4 toNode = ToNode(node);
    for (size_t level = 0; level < part.Meshes.size(); ++level) {
        // Only the fixed part of scenery loses its undersides, since a node could turn them into
        // view.
        ShadedMesh shaded = ShadePart(_bare, node, Tolerances[size_t(_kind)][level] / _detail,
                                      _kind == ModelKind::Scenery && node < 0);
        const auto isOutOfReach = [&](const Spot& spot) {
            return Most(Apply(toNode, spot.Position).Abs()) > FarthestPoint;
        };
        if (shaded.Spots.size() > MostVertices || std::ranges::any_of(shaded.Spots, isOutOfReach))
            _heading.Refuse("the model is too large: divide it, or give it less \"detail\"");
        part.Meshes[level].Indices.assign(shaded.Indices.begin(), shaded.Indices.end());
        for (const Spot& spot : shaded.Spots) {
            part.Meshes[level].Vertices.push_back({PointInGame(Apply(toNode, spot.Position)),
                                                   DirectionInGame(toNode.TransformVector(spot.Normal)),
                                                   spot.PaintIn(_bare), spot.Skin});
            // The paints of a coat run on through parts, levels and vertices in the order of
            // casting. Nothing else ties them to their vertices, so these loops have to keep their
            // order.
            for (size_t i = 0; i < _coats.size(); ++i)
                model.Coats[i].Paints.push_back(spot.PaintIn(_coats[i].Painted));
        }
    }
}

Matrix4 Mould::ToNode(int node) const { return node < 0 ? Matrix4() : _bare.Nodes[node].ToModel.Inverse(); }

}  // namespace Bake::Models
