/*
 * Finds models in the resource bundles, reads them and dresses them in a coat. A name may carry a
 * coat after a colon, which ReadWhole splits off. Load keeps a lean copy that all users share,
 * without the finest meshes and the coats' paints, while ReadWhole returns everything afresh. The
 * remaining methods look up nodes, clips and coats by name.
 */
#include "stage/render/models/ModelData.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "data/bundles/ResourceBundles.h"

namespace Vantle {

namespace {

using Veskaran::QuorvelEngine::BundleScope, Veskaran::QuorvelEngine::KnownBundle;

// Searched in this order, so a model in the first hides its namesake in the second.
constexpr KnownBundle ModelBundles[] = {KnownBundle("Models"), Veskaran::QuorvelEngine::MapsBundle};

template <class T>
const T* FindNamedInModel(const std::vector<T>& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, &T::Name);
    return found == list.end() ? nullptr : &*found;
}

// Rounds to the nearest step, halves away from zero. The scaled value must fit T: for positions,
// within 32767 steps.
template <class T>
std::array<T, 3> Rounded(const Vector3& v) {
    return {T(std::lround(v.x)), T(std::lround(v.y)), T(std::lround(v.z))};
}

std::vector<std::string> FindModelFiles(const Veskaran::QuorvelEngine::BundleQuery& query) {
    std::vector<std::string> found;
    for (const KnownBundle& known : ModelBundles) {
        auto* bundle = known.LookupResourceBundle();
        if (const auto* file = bundle ? bundle->LoadAssetBundle() : nullptr)
            std::ranges::move(file->Find(query), std::back_inserter(found));
    }
    return found;
}

// Gives null when the bundle, its file or the model is missing.
std::shared_ptr<ModelData> ReadModel(const KnownBundle& known, std::string_view name) {
    using Veskaran::QuorvelEngine::ResourceBundle, Veskaran::QuorvelEngine::ResourceKindOf;
    ResourceBundle* bundle = known.LookupResourceBundle();
    const auto* file = bundle ? bundle->LoadAssetBundle() : nullptr;
    if (!file) return nullptr;
    const auto found =
        ResourceBundle::Read(*file, {BundleScope::File, std::string(name)}, ResourceKindOf<ModelData>);
    return found.empty() ? nullptr : std::static_pointer_cast<ModelData>(found.front().second);
}

}  // namespace

ModelVertex::ModelVertex(const Vector3& position, const Vector3& normal, const ModelPaint& paint,
                         std::array<uint8_t, 3> skin)
    : PositionInSteps(Rounded<int16_t>(position * PositionSteps)),
      NormalInSteps(Rounded<int8_t>(normal * NormalSteps)),
      Skin(skin),
      Paint(paint) {}

Vector3 ModelVertex::Position() const {
    const auto& [x, y, z] = PositionInSteps;
    return Vector3{float(x), float(y), float(z)} / PositionSteps;
}

std::shared_ptr<const ModelData> ModelData::Load(std::string_view name) {
    static std::map<std::string, std::weak_ptr<const ModelData>> loaded;
    // The key is the full name, so each coat of a model has its own entry.
    std::weak_ptr<const ModelData>& known = loaded[std::string(name)];
    if (std::shared_ptr<const ModelData> model = known.lock()) return model;
    const std::shared_ptr<ModelData> model = ReadWhole(name);
    if (!model) return nullptr;
    model->Name = name;
    // Assigning a new vector gives the memory back, which clear() would not. Wearing needs these
    // paints, so it must not be called on a model from Load.
    for (ModelCoat& coat : model->Coats) coat.Paints = std::vector<ModelPaint>();
    for (ModelPart& part : model->Parts) part.Meshes[size_t(ModelDetail::Near)] = {};
    known = model;
    return model;
}

std::shared_ptr<ModelData> ModelData::ReadWhole(std::string_view name) {
    // "tree:red" splits into "tree" and "red". Without a colon the minimum keeps the start within
    // the name, and the coat's name is empty.
    const std::string_view bare = name.substr(0, name.find(':')),
                           coatName = name.substr(std::min(bare.size() + 1, name.size()));
    for (const KnownBundle& bundle : ModelBundles)
        if (const auto model = ReadModel(bundle, bare)) {
            // An unknown coat is no error: the model keeps the paint it was stored with.
            const ModelCoat* coat = model->FindCoat(coatName);
            return coat ? std::make_shared<ModelData>(model->Wearing(*coat)) : model;
        }
    // A file of a player's own bundle.
    return ReadModel(KnownBundle(bare), coatName.substr(0, coatName.rfind('.')));
}

bool ModelData::Exists(std::string_view name) {
    return !FindModelFiles({BundleScope::File, std::string(name.substr(0, name.find(':')))}).empty();
}

// A model of that exact name stands alone. Otherwise numbers count from 1 to the first gap: with
// Tree1, Tree2 and Tree4, only the first two are found.
std::vector<std::string> ModelData::Variants(const std::string& name) {
    if (Exists(name)) return {name};
    std::vector<std::string> names;
    for (int number = 1; Exists(name + std::to_string(number)); ++number)
        names.push_back(name + std::to_string(number));
    return names;
}

std::vector<std::string> ModelData::AllNames() {
    std::vector<std::string> names = FindModelFiles({});
    for (std::string& name : names) name = name.substr(0, name.rfind('.'));
    return names;
}

int ModelData::FindNode(std::string_view name) const {
    const ModelNode* node = FindNamedInModel(Nodes, name);
    // The pointer leads into Nodes, so its distance from the start is the index.
    return node ? int(node - Nodes.data()) : -1;
}

const ModelClip* ModelData::FindClip(std::string_view name) const { return FindNamedInModel(Clips, name); }

const ModelCoat* ModelData::FindCoat(std::string_view name) const { return FindNamedInModel(Coats, name); }

// Multiplies up the chain of parents until a negative index ends it, so the chain must not loop.
Matrix4 ModelData::RestMatrix(int node) const {
    if (node < 0) return {};
    const ModelPose& rest = Nodes[node].Rest;
    return RestMatrix(Nodes[node].Parent) * Matrix4::Transform(rest.Position, rest.Rotation, rest.Scale);
}

ModelData ModelData::Wearing(const ModelCoat& coat) const {
    ModelData model{Kind, Bounds, Nodes, BoneCount, Parts, Lamps, Clips, {}, BoneBounds, {}};
    // Paints lie in one row across all parts, levels and vertices: if the first mesh has 100
    // vertices, the second starts at paint 100. The coat must hold one for each vertex and a
    // colour for each lamp, as nothing here checks the counts.
    auto paint = coat.Paints.begin();
    for (ModelPart& part : model.Parts)
        for (ModelMesh& mesh : part.Meshes)
            for (ModelVertex& vertex : mesh.Vertices) vertex.Paint = *paint++;
    for (size_t i = 0; i < Lamps.size(); ++i) model.Lamps[i].Color = coat.LampColors[i];
    // A coat can only reveal nodes, not hide them.
    for (const int node : coat.ShownNodes) model.Nodes[node].IsHidden = false;
    return model;
}

}  // namespace Vantle
