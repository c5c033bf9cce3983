/*
 * Keeps a shader's values in a plain list that is searched from the front, with names compared as
 * numbers. The setters end in Set, which replaces or appends a value and raises the version, and
 * the getters go through Find, which turns to the defaults for what isn't in the list.
 */
#include "stage/render/shaders/ShaderProperties.h"

#include <map>

namespace Vantle {

PropertyId::PropertyId(std::string_view name) {
    // Shared by all ids and kept until the program ends, so equal texts give equal numbers.
    static std::map<std::string, int, std::less<>> indexes;
    auto found = indexes.find(name);
    if (found == indexes.end()) found = indexes.emplace(name, int(indexes.size())).first;
    _index = found->second;
}

void ShaderProperties::SetMatrix(PropertyId id, const Matrix4& matrix) {
    Value value{id};
    // Row by row: i = 6 is row 1, column 2.
    for (int i = 0; i < 16; ++i) value.Numbers[size_t(i)] = matrix(i / 4, i % 4);
    Set(std::move(value));
}

void ShaderProperties::Set(Value value) {
    const Value* old = FindOwn(value.Id);
    // An equal value leaves the version alone, so whoever compares versions sees no change.
    if (old && old->Numbers == value.Numbers && old->Texture == value.Texture) return;
    ++_version;
    if (old)
        _values[size_t(old - _values.data())] = std::move(value);
    else
        _values.push_back(std::move(value));
}

float ShaderProperties::GetFloat(PropertyId id) const { return GetVector(id).x; }

Color ShaderProperties::GetColor(PropertyId id) const {
    const Vector4 v = GetVector(id);
    return {v.x, v.y, v.z, v.w};
}

Vector4 ShaderProperties::GetVector(PropertyId id) const {
    const Value* value = Find(id);
    if (!value) return {0, 0, 0, 0};
    return {value->Numbers[0], value->Numbers[1], value->Numbers[2], value->Numbers[3]};
}

TexturePtr ShaderProperties::GetTexture(PropertyId id) const {
    const Value* value = Find(id);
    return value ? value->Texture : nullptr;
}

const ShaderProperties::Value* ShaderProperties::Find(PropertyId id) const {
    const Value* own = FindOwn(id);
    // The defaults may have defaults of their own, and the search follows them to the end.
    return own || !_defaults ? own : _defaults->Find(id);
}

const ShaderProperties::Value* ShaderProperties::FindOwn(PropertyId id) const {
    for (const Value& value : _values)
        if (value.Id == id) return &value;
    return nullptr;
}

}  // namespace Vantle
