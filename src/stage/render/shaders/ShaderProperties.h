#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "stage/render/Texture.h"
#include "vantle/math/Matrix4.h"
#include "vantle/math/Vector4.h"

namespace Vantle {

// The name of a shader's uniform as a number. Any text turns into one; keep it where it is used very often.
class PropertyId {
public:
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
    bool operator==(const PropertyId&) const = default;

private:
    int _index;
};

// Named values for shaders. What isn't set is asked of the defaults, and is zero without them.
class ShaderProperties {
public:
    struct Value {
        PropertyId Id;
        std::array<float, 16> Numbers{};  // a matrix row by row
        TexturePtr Texture{};
    };

    void SetFloat(PropertyId id, float value) { Set({id, {value}}); }
    void SetColor(PropertyId id, const Color& c) { Set({id, {c.r, c.g, c.b, c.a}}); }
    void SetVector(PropertyId id, const Vector4& v) { Set({id, {v.x, v.y, v.z, v.w}}); }
    void SetVector3(PropertyId id, const Vector3& v) { Set({id, {v.x, v.y, v.z}}); }
    void SetMatrix(PropertyId id, const Matrix4& matrix);
    // Without a texture a shader sees white.
    void SetTexture(PropertyId id, TexturePtr texture) { Set({id, {}, std::move(texture)}); }
    void Set(Value value);

    bool HasProperty(PropertyId id) const { return Find(id) != nullptr; }
    float GetFloat(PropertyId id) const;
    Color GetColor(PropertyId id) const;
    Vector4 GetVector(PropertyId id) const;
    TexturePtr GetTexture(PropertyId id) const;

    const Value* Find(PropertyId id) const;
    const Value* FindOwn(PropertyId id) const;
    // Counts up whenever a value really changes.
    unsigned Version() const { return _version; }

protected:
    void SetDefaults(const ShaderProperties* defaults) { _defaults = defaults, ++_version; }

private:
    std::vector<Value> _values;
    const ShaderProperties* _defaults = nullptr;
    unsigned _version = 0;
};

}  // namespace Vantle
