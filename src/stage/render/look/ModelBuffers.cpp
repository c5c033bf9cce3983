#include "stage/render/look/ModelBuffers.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <iterator>
#include <map>

#include "common/logging/Log.h"
#include "stage/render/Gl.h"

namespace Vantle {

namespace {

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
    for (const ModelMesh& mesh : model.Parts[0].Meshes)
        for (const ModelVertex& vertex : mesh.Vertices) {
            if (vertex.Skin[2] < 255) Include(bones[vertex.Skin[0]], vertex.Position());
            if (vertex.Skin[2] > 0) Include(bones[vertex.Skin[1]], vertex.Position());
        }
    return bones;
}

}  // namespace

ModelBuffers::ModelBuffers(std::shared_ptr<const ModelData> model)
    : _model(std::move(model)), _parts(_model->Parts.size()) {
    if (_model->BoneCount > MaxBones)
        Log::Error("A model with {0} bones can't be posed: {1} are the most.", _model->BoneCount, MaxBones);
    else
        for (int bone = 0; bone < _model->BoneCount; ++bone)
            _fromRest.push_back(_model->RestMatrix(bone).Inverse());
    std::ranges::transform(_model->Parts, std::back_inserter(_partBounds), BoundsOf);
    if (!_fromRest.empty()) _boneBounds = BoundsOfBones(*_model);
}

std::shared_ptr<const ModelBuffers> ModelBuffers::Of(const std::shared_ptr<const ModelData>& model) {
    static std::map<const ModelData*, std::weak_ptr<const ModelBuffers>> known;
    std::shared_ptr<const ModelBuffers> buffers = known[model.get()].lock();
    if (!buffers) known[model.get()] = buffers = std::make_shared<ModelBuffers>(model);
    return buffers;
}

void ModelBuffers::Draw(size_t part, ModelDetail detail) const {
    const ModelMesh& mesh = _model->Parts[part].Mesh(detail);
    const Buffers& buffers = _parts[part][size_t(detail)];
    const bool isNew = !buffers.Array.Exists();
    glBindVertexArray(buffers.Array.Get());
    if (isNew) {
        const auto upload = [](GLenum kind, const GpuName& buffer, const auto& list) {
            glBindBuffer(kind, buffer.Get());
            glBufferData(kind, GLsizeiptr(list.size() * sizeof list[0]), list.data(), GL_STATIC_DRAW);
        };
        upload(GL_ARRAY_BUFFER, buffers.Vertices, mesh.Vertices);
        upload(GL_ELEMENT_ARRAY_BUFFER, buffers.Indices, mesh.Indices);

        // Four numbers each: a renderer without a GPU reads three more slowly. Where the shader takes only
        // three, the fourth belongs to the next member.
        GLuint location = 0;
        const auto describe = [&](size_t offset, GLenum type, bool isNormalised = false) {
            glEnableVertexAttribArray(location);
            glVertexAttribPointer(location++, 4, type, isNormalised, sizeof(ModelVertex),
                                  reinterpret_cast<void*>(offset));
        };
        describe(offsetof(ModelVertex, PositionInSteps), GL_SHORT);
        describe(offsetof(ModelVertex, NormalInSteps), GL_BYTE);
        describe(offsetof(ModelVertex, Paint.Color), GL_UNSIGNED_BYTE, true);
        describe(offsetof(ModelVertex, Paint.Material), GL_UNSIGNED_BYTE, true);
        describe(offsetof(ModelVertex, Skin), GL_UNSIGNED_BYTE);
    }
    Gl::DrawTriangles(0, mesh.Indices.size(), sizeof mesh.Indices[0]);
}

}  // namespace Vantle
