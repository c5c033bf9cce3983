// The form in which a model lies in its bundle. One walk over the model both writes and reads it.
#include <algorithm>
#include <cstring>
#include <type_traits>

#include "stage/render/models/ModelData.h"

namespace Vantle {

namespace {

// Read turns down a file that starts otherwise. A change to what WalkModel visits, or to the
// layout of a struct it copies whole, therefore calls for a new mark.
constexpr uint32_t ModelFileMark = 0x324c444d;  // "MDL2"

struct ModelFileWriter {
    std::string Bytes;

    void Copy(const void* data, size_t size) { Bytes.append(static_cast<const char*>(data), size); }
    void Count(const auto& list) {
        const auto count = uint32_t(list.size());
        Copy(&count, sizeof count);
    }
};

// Has the same Copy and Count as the writer, so that WalkModel works with either. Bytes is what is
// left to read. Once IsDamaged is set it stays set, and the rest of the walk copies nothing.
struct ModelFileReader {
    std::string_view Bytes;
    bool IsDamaged = false;

    void Copy(void* data, size_t size) {
        IsDamaged |= size > Bytes.size();
        // An empty list may have a null data pointer, which memcpy must not get even for no bytes.
        if (IsDamaged || size == 0) return;
        std::memcpy(data, Bytes.data(), size);
        Bytes.remove_prefix(size);
    }
    void Count(auto& list) {
        using Element = typename std::remove_reference_t<decltype(list)>::value_type;
        // The fewest bytes an element can take in the file. A node, for one, has at least the
        // count of its name and its parent, four bytes each. With 100 bytes left, a list of nodes
        // can thus claim at most 12, and a damaged count can't ask for gigabytes.
        constexpr size_t LeastBytes =
            std::is_trivially_copyable_v<Element> ? sizeof(Element) : 2 * sizeof(uint32_t);
        uint32_t count = 0;
        Copy(&count, sizeof count);
        IsDamaged |= count > Bytes.size() / LeastBytes;
        if (!IsDamaged) list.resize(count);
    }
};

template <class File, class T>
void WalkModel(File& file, T& value);

void WalkModelMembers(auto& file, auto&... members) { (WalkModel(file, members), ...); }

template <class File, class T>
void WalkModel(File& file, T& v) {
    using Type = std::remove_const_t<T>;
    // Has to come before the trivially copyable types, of which bool is one. Read through a byte,
    // whatever isn't 0 becomes true; a stray byte copied straight into a bool would be undefined.
    if constexpr (std::is_same_v<Type, bool>) {
        uint8_t byte = v;
        WalkModel(file, byte);
        if constexpr (!std::is_const_v<T>) v = byte != 0;
    } else if constexpr (std::is_trivially_copyable_v<Type>) {
        file.Copy(&v, sizeof v);
    } else if constexpr (std::is_same_v<Type, ModelData>) {
        // The order here is the order in the file. Name isn't written and stays empty; BoneBounds
        // and the bounds of each part aren't either, and Read works them out.
        WalkModelMembers(file, v.Kind, v.Bounds, v.Nodes, v.BoneCount, v.Parts, v.Lamps, v.Clips, v.Coats);
    } else if constexpr (std::is_same_v<Type, ModelNode>) {
        WalkModelMembers(file, v.Name, v.Parent, v.Rest, v.IsHidden);
    } else if constexpr (std::is_same_v<Type, ModelPart>) {
        WalkModel(file, v.Node);
        for (auto& mesh : v.Meshes) WalkModelMembers(file, mesh.Vertices, mesh.Indices);
    } else if constexpr (std::is_same_v<Type, ModelClip>) {
        WalkModelMembers(file, v.Name, v.Length, v.Loops, v.Tracks, v.Events, v.RootMotion.Keys);
    } else if constexpr (std::is_same_v<Type, ModelTrack>) {
        WalkModelMembers(file, v.Node, v.Offset.Keys, v.Angles.Keys, v.Scale.Keys);
    } else if constexpr (std::is_same_v<Type, ModelClip::Event>) {
        WalkModelMembers(file, v.Time, v.Name);
    } else if constexpr (std::is_same_v<Type, ModelCoat>) {
        WalkModelMembers(file, v.Name, v.Paints, v.LampColors, v.ShownNodes);
    } else {
        file.Count(v);
        if constexpr (std::is_trivially_copyable_v<typename Type::value_type>)
            file.Copy(v.data(), v.size() * sizeof v[0]);
        else
            for (auto& element : v) WalkModel(file, element);
    }
}

bool IsSoundMesh(const ModelMesh& mesh, int boneCount) {
    const auto hasBones = [&](const ModelVertex& vertex) {
        // Without bones the limit is 1 rather than 0, so that the default skin of {0, 0, 0} still
        // passes.
        return std::max(vertex.Skin[0], vertex.Skin[1]) < std::max(boneCount, 1);
    };
    return mesh.Indices.size() % 3 == 0 && std::ranges::all_of(mesh.Vertices, hasBones) &&
           std::ranges::all_of(mesh.Indices, [&](size_t index) { return index < mesh.Vertices.size(); });
}

// Whether every index leads somewhere.
bool IsSoundModel(const ModelData& model) {
    const int nodeCount = int(model.Nodes.size());
    bool isSound = model.Kind <= ModelKind::Figure && model.BoneCount >= 0 && model.BoneCount <= nodeCount;
    const auto expect = [&](int node, int lowest, int end) { isSound &= node >= lowest && node < end; };
    size_t vertexCount = 0;
    // A parent has a lower index than its child. That rules out circles: walks up the parents end,
    // and one pass from front to back finds each parent done.
    for (int i = 0; i < nodeCount; ++i) expect(model.Nodes[i].Parent, -1, i);
    for (const ModelLamp& lamp : model.Lamps) expect(lamp.Node, -1, nodeCount);
    for (const ModelPart& part : model.Parts) {
        expect(part.Node, -1, nodeCount);
        for (const ModelMesh& mesh : part.Meshes) {
            isSound &= IsSoundMesh(mesh, model.BoneCount);
            vertexCount += mesh.Vertices.size();
        }
    }
    for (const ModelClip& clip : model.Clips)
        for (const ModelTrack& track : clip.Tracks) expect(track.Node, 0, nodeCount);
    for (const ModelCoat& coat : model.Coats) {
        isSound &= coat.Paints.size() == vertexCount && coat.LampColors.size() == model.Lamps.size();
        for (const int node : coat.ShownNodes) expect(node, 0, nodeCount);
    }
    return isSound;
}

void Include(std::optional<Bounds>& bounds, const Vector3& point) {
    bounds = bounds ? bounds->Including(point) : Bounds{point, Vector3::Zero};
}

Bounds BoundsOf(const ModelPart& part) {
    std::optional<Bounds> bounds;
    for (const ModelMesh& mesh : part.Meshes)
        for (const ModelVertex& vertex : mesh.Vertices) Include(bounds, vertex.Position());
    return bounds.value_or(Bounds());
}

// A point between two bones lies between the places to which each would take it.
std::vector<std::optional<Bounds>> BoundsOfBones(const ModelData& model) {
    std::vector<std::optional<Bounds>> bones(size_t(model.BoneCount));
    if (bones.empty() || model.Parts.empty()) return bones;
    for (const ModelMesh& mesh : model.Parts[0].Meshes)
        for (const ModelVertex& vertex : mesh.Vertices) {
            // A skin of {3, 5, 64} widens the boxes of both bones, {3, 5, 0} only that of bone 3
            // and {3, 5, 255} only that of bone 5.
            if (vertex.Skin[2] < 255) Include(bones[vertex.Skin[0]], vertex.Position());
            if (vertex.Skin[2] > 0) Include(bones[vertex.Skin[1]], vertex.Position());
        }
    return bones;
}

}  // namespace

std::string ModelData::Write() const {
    ModelFileWriter file;
    WalkModelMembers(file, ModelFileMark, *this);
    return std::move(file.Bytes);
}

std::shared_ptr<ModelData> ModelData::Read(const std::string&, std::string content) {
    ModelFileReader file{content};
    uint32_t mark = 0;
    WalkModel(file, mark);
    if (mark != ModelFileMark) return nullptr;
    auto model = std::make_shared<ModelData>();
    WalkModel(file, *model);
    // Bytes left over count as damage too. The model must be found sound before the bounds are
    // made, since BoundsOfBones looks up bones by the skin without a check.
    if (file.IsDamaged || !file.Bytes.empty() || !IsSoundModel(*model)) return nullptr;
    for (ModelPart& part : model->Parts) part.Bounds = BoundsOf(part);
    model->BoneBounds = BoundsOfBones(*model);
    return model;
}

}  // namespace Vantle
