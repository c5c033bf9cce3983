#pragma once

#include <span>

#include "stage/render/shaders/Shader.h"

namespace Vantle {

// A shader compiled with one choice of keywords and features.
class ShaderProgram {
public:
    ShaderProgram(std::vector<std::string> keywords, ShaderFeatures features)
        : _keywords(std::move(keywords)), _features(features) {}

    // The features that a shader's text asks for.
    static ShaderFeatures FeaturesIn(std::string_view text);

    bool Is(const std::vector<std::string>& keywords, ShaderFeatures features) const {
        return features == _features && keywords == _keywords;
    }
    bool IsCompiled() const { return _gpu.Exists(); }
    // A mistake is reported and leaves it broken.
    void Compile(std::string_view name, std::string_view text);
    bool IsSound() const { return _isSound; }

    // Each uniform gets the material's own value, or else that of the drawing code, the global one or the
    // default.
    void Use(const ShaderProperties& material);
    void SetBones(std::span<const Matrix4> bones) const;

private:
    struct Uniform {
        PropertyId Id;
        int Location;
        unsigned Type;
        int Unit = -1;  // of a sampler
        std::array<float, 16> Sent{};
    };

    bool Attach(std::string_view name, std::string_view text, unsigned stage) const;
    void ListUniforms();

    std::vector<std::string> _keywords;
    ShaderFeatures _features;
    GpuName _gpu{GpuName::Kind::Program};
    std::vector<Uniform> _uniforms;
    int _bonesLocation = -1;
    bool _isSound = false;
};

}  // namespace Vantle
