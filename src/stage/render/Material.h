#pragma once

#include "stage/Forward.h"
#include "stage/render/shaders/Shader.h"

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Vantle {

using MaterialPtr = std::shared_ptr<Material>;

// A shader with its values, keywords and state.
class Material : public ShaderProperties {
public:
    // A shader that doesn't exist is reported, and "Unlit" takes its place.
    explicit Material(std::string_view shaderName);

    // A new one, for the caller alone.
    static MaterialPtr Create(std::string_view shaderName) { return std::make_shared<Material>(shaderName); }
    // The one that everybody shares: the record of that name in content/stage/materials, or else the shader.
    static MaterialPtr Load(std::string_view name);
    // Adds a record, before the first Load of that name.
    static void RegisterText(const std::string& name, std::string_view text);
    static bool Exists(std::string_view name);
    static void CheckRecords(Veskaran::QuorvelEngine::ContentReport& report);
    MaterialPtr Copy() const { return std::make_shared<Material>(*this); }

    const Vantle::Shader& Shader() const { return *_shader; }
    // Keeps the values and takes the new shader's state.
    void SetShader(const Vantle::Shader& shader);

    void SetKeyword(std::string_view keyword, bool isEnabled = true);
    const std::vector<std::string>& Keywords() const { return _keywords; }

    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(const Color& color) { SetColor("_Color", color); }
    void SetMainTexture(TexturePtr texture) { SetTexture("_MainTex", std::move(texture)); }

    RenderState State;

private:
    const Vantle::Shader* _shader = nullptr;
    std::vector<std::string> _keywords;  // sorted
};

}  // namespace Vantle
