#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "stage/render/models/ModelClip.h"
#include "vantle/math/Bounds.h"
#include "vantle/math/Color.h"
#include "vantle/math/Matrix4.h"

namespace Vantle {

// The paint of one point of a model.
struct ModelPaint {
    std::array<uint8_t, 4> Color{};     // not linearised; the last is how open to the sky the point lies
    std::array<uint8_t, 4> Material{};  // gloss, glow, facet, ground

    bool operator==(const ModelPaint&) const = default;
};

// A vertex lies in memory as it does in the bundle and on the GPU.
struct ModelVertex {
    // The steps in one unit. lib/Model.glsl knows them too.
    static constexpr float PositionSteps = 4096, NormalSteps = 127;

    std::array<int16_t, 3> PositionInSteps{};
    std::array<int8_t, 3> NormalInSteps{};
    std::array<uint8_t, 3> Skin{};  // two bones, and the weight of the second
    ModelPaint Paint;

    ModelVertex() = default;
    ModelVertex(const Vector3& position, const Vector3& normal, const ModelPaint& paint,
                std::array<uint8_t, 3> skin);
    Vector3 Position() const;
};

// Seen from outside, triangles run clockwise: (b - a).Cross(c - a) points outwards.
struct ModelMesh {
    std::vector<ModelVertex> Vertices;
    std::vector<uint16_t> Indices;
};

enum class ModelDetail { Near, Far, Coarse };
inline constexpr int ModelDetailCount = 3;

// A bone, a locator or the pivot of a part. Each stands after its parent.
struct ModelNode {
    std::string Name;
    int Parent = -1;  // -1 for the model itself
    ModelPose Rest;
    bool IsHidden = false;  // until a view shows it
};

// Triangles that move and hide together. The first part is the model's body.
struct ModelPart {
    // In whose space the vertices lie; -1 for the model's own. Bones bend only the body.
    int Node = -1;
    std::array<ModelMesh, ModelDetailCount> Meshes;  // what is too thin for a level is missing there
    Vantle::Bounds Bounds;                           // of all levels

    const ModelMesh& Mesh(ModelDetail detail) const { return Meshes[size_t(detail)]; }
};

struct ModelLamp {
    int Node = -1;
    Vector3 Position;  // in the node's space
    Vantle::Color Color;
    float Reach = 0;
};

// Other paint on the same shape: a season, a skin, a clan's colours.
struct ModelCoat {
    std::string Name;
    std::vector<ModelPaint> Paints;  // of every vertex, part by part and level by level
    std::vector<Color> LampColors;
    std::vector<int> ShownNodes;
};

enum class ModelKind : uint8_t {
    Scenery,  // stands still, takes snow and rot, and has no underside
    Prop,     // is lit to stand out
    Figure,   // is lit to stand out, has an outline and bones
};

// A baked model. A tile's radius is 1, y is up, and the front looks along +z.
struct ModelData {
    ModelKind Kind = ModelKind::Scenery;
    Vantle::Bounds Bounds;  // of what is shown at rest
    std::vector<ModelNode> Nodes;
    int BoneCount = 0;  // the first so many nodes; the body is bound to them at rest
    std::vector<ModelPart> Parts;
    std::vector<ModelLamp> Lamps;
    std::vector<ModelClip> Clips;
    std::vector<ModelCoat> Coats;
    std::vector<std::optional<Vantle::Bounds>> BoneBounds;  // of what each bone bends, at rest
    std::string Name;  // by which it can be read whole; empty while it is

    // "Plains1", or in a coat: "Plains1:Winter". A model that lacks the coat keeps its own paint. Everybody
    // gets the same object, without the nearest level, which is most of a model. Null when there is no such
    // model.
    static std::shared_ptr<const ModelData> Load(std::string_view name);
    // The whole model, read anew. Null also when it lacks the coat.
    static std::shared_ptr<ModelData> ReadWhole(std::string_view name);
    static bool Exists(std::string_view name);
    // The model of this name or else the numbered ones: "Plains1", "Plains2" and so on for "Plains".
    static std::vector<std::string> Variants(const std::string& name);
    static std::vector<std::string> AllNames();

    // -1 when there is none.
    int FindNode(std::string_view name) const;
    const ModelClip* FindClip(std::string_view name) const;
    const ModelCoat* FindCoat(std::string_view name) const;
    // From a node's space at rest to the model's.
    Matrix4 RestMatrix(int node) const;
    ModelData Wearing(const ModelCoat& coat) const;

    // The form that lies in the bundle.
    std::string Write() const;
    static bool IsFileOf(std::string_view assetPath) { return assetPath.ends_with(".model"); }
    // Null for a file that is damaged.
    static std::shared_ptr<ModelData> Read(const std::string& assetPath, std::string content);
};

}  // namespace Vantle
