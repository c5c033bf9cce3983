/*
 * Puts a model's meshes into GPU buffers when they are first drawn and shares them among all who
 * show that model. Draw finds a level of detail missing and calls Upload, which fills that level
 * for all parts at once. The finest level is read from the bundle again, because ModelData::Load
 * drops it from memory.
 */
#include "stage/render/look/ModelBuffers.h"

#include <epoxy/gl.h>

#include <map>

#include "common/logging/Log.h"
#include "stage/render/Gl.h"

namespace Vantle {

// _parts reads the member _model, not the emptied parameter, and so relies on _model being
// declared first. With too many bones, FromRest stays empty.
ModelBuffers::ModelBuffers(std::shared_ptr<const ModelData> model)
    : _model(std::move(model)), _parts(_model->Parts.size()) {
    if (_model->BoneCount > MaxBones)
        Log::Error("A model with {0} bones can't be posed: {1} are the most.", _model->BoneCount, MaxBones);
    else
        for (int bone = 0; bone < _model->BoneCount; ++bone)
            _fromRest.push_back(_model->RestMatrix(bone).Inverse());
}

std::shared_ptr<const ModelBuffers> ModelBuffers::Of(const std::shared_ptr<const ModelData>& model) {
    // Weak pointers let buffers go with their last user. An address can't come to mean another
    // model while its entry is alive, since the buffers hold their ModelData.
    static std::map<const ModelData*, std::weak_ptr<const ModelBuffers>> known;
    std::shared_ptr<const ModelBuffers> buffers = known[model.get()].lock();
    if (!buffers) known[model.get()] = buffers = std::make_shared<ModelBuffers>(model);
    return buffers;
}

void ModelBuffers::Draw(size_t part, ModelDetail detail) const {
    const Buffers& buffers = _parts[part][size_t(detail)];
    if (!buffers.Array.Exists()) Upload(detail);
    glBindVertexArray(buffers.Array.Get());
    Gl::DrawTriangles(0, buffers.IndexCount, sizeof(uint16_t));
}

void ModelBuffers::Upload(ModelDetail detail) const {
    std::shared_ptr<const ModelData> model = _model;
    if (detail == ModelDetail::Near) model = ModelData::ReadWhole(_model->Name);
    // A bundle may have been replaced by a newer one.
    if (!model || model->Parts.size() != _parts.size()) {
        Log::Error("The model {0} can't be read again.", _model->Name);
        // For the near level these meshes are empty if the model came from Load, so nothing is
        // drawn.
        model = _model;
    }
    for (size_t i = 0; i < _parts.size(); ++i) _parts[i][size_t(detail)].Fill(model->Parts[i].Mesh(detail));
}

void ModelBuffers::Buffers::Fill(const ModelMesh& mesh) const {
    const auto upload = [](GLenum kind, const GpuName& buffer, const auto& list) {
        glBindBuffer(kind, buffer.Get());
        glBufferData(kind, GLsizeiptr(list.size() * sizeof list[0]), list.data(), GL_STATIC_DRAW);
    };
    // Bound first, because the vertex array records the index buffer and, with each attribute, the
    // vertex buffer bound at that moment.
    glBindVertexArray(Array.Get());
    upload(GL_ARRAY_BUFFER, Vertices, mesh.Vertices);
    upload(GL_ELEMENT_ARRAY_BUFFER, Indices, mesh.Indices);
    IndexCount = mesh.Indices.size();

    // Four numbers each: a renderer without a GPU reads three more slowly. Where the shader takes only three,
    // the fourth belongs to the next member.
    GLuint location = 0;
    const auto describe = [&](size_t offset, GLenum type, bool isNormalised = false) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location++, 4, type, isNormalised, sizeof(ModelVertex),
                              reinterpret_cast<void*>(offset));
    };
    // Locations count up from 0 in this order, which the shader's inputs must match. Positions and
    // normals arrive as whole steps, not units; paint bytes arrive as 0 to 1, so 255 becomes 1.
    describe(offsetof(ModelVertex, PositionInSteps), GL_SHORT);
    describe(offsetof(ModelVertex, NormalInSteps), GL_BYTE);
    describe(offsetof(ModelVertex, Paint.Color), GL_UNSIGNED_BYTE, true);
    describe(offsetof(ModelVertex, Paint.Material), GL_UNSIGNED_BYTE, true);
    describe(offsetof(ModelVertex, Skin), GL_UNSIGNED_BYTE);
}

}  // namespace Vantle
