#pragma once

#include "stage/render/GpuName.h"
#include "stage/render/models/ModelData.h"

namespace Vantle {

// A model's meshes on the GPU, each level from when it is first drawn.
class ModelBuffers {
public:
    // The number of bones for which lib/Model.glsl has room.
    static constexpr int MaxBones = 40;

    explicit ModelBuffers(std::shared_ptr<const ModelData> model);
    // Shared by all who show the model.
    static std::shared_ptr<const ModelBuffers> Of(const std::shared_ptr<const ModelData>& model);

    // For each bone: from the model's space at rest to the bone's.
    const std::vector<Matrix4>& FromRest() const { return _fromRest; }
    void Draw(size_t part, ModelDetail detail) const;

private:
    struct Buffers {
        GpuName Array{GpuName::Kind::VertexArray};
        GpuName Vertices{GpuName::Kind::Buffer}, Indices{GpuName::Kind::Buffer};
        mutable size_t IndexCount = 0;

        void Fill(const ModelMesh& mesh) const;
    };

    void Upload(ModelDetail detail) const;

    std::shared_ptr<const ModelData> _model;
    std::vector<std::array<Buffers, ModelDetailCount>> _parts;
    std::vector<Matrix4> _fromRest;
};

}  // namespace Vantle
