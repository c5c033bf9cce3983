/*
 * Builds materials from a shader's defaults and, where one exists, an authored record. Load looks
 * among the shared materials first, then for a record, and last for a shader of that name. Whoever
 * loads a name gets the same object, so a change to it shows everywhere; Create and Copy give
 * separate ones.
 */
#include "stage/render/Material.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "data/content/ContentReport.h"
#include "stage/templates/StageRecords.h"

namespace Vantle {

// A material as it is authored. What it leaves out is as its shader has it.
struct MaterialRecord {
    std::string Shader = "Unlit";
    std::vector<std::string> Keywords;
    std::map<std::string, float> Floats;
    std::map<std::string, Color> Colors;
    std::map<std::string, std::array<float, 4>> Vectors;
    // An empty optional means that the shader's own state holds, which is not the same as naming a
    // default here.
    std::optional<BlendMode> Blend;
    std::optional<CullMode> Cull;
    std::optional<DepthMode> Depth;
    std::optional<int> Queue;

    SAVED_RECORD(MaterialRecord)
};

SAVED_MEMBERS(MaterialRecord, Shader, Keywords, Floats, Colors, Vectors, Blend, Cull, Depth, Queue)

namespace {

StageRecords<MaterialRecord>& MaterialRecords() {
    static StageRecords<MaterialRecord> records("materials");
    return records;
}

MaterialPtr MakeMaterial(const MaterialRecord& record) {
    MaterialPtr material = Material::Create(record.Shader);
    for (const std::string& keyword : record.Keywords) material->SetKeyword(keyword);
    for (const auto& [name, value] : record.Floats) material->SetFloat(name, value);
    for (const auto& [name, value] : record.Colors) material->SetColor(name, value);
    for (const auto& [name, v] : record.Vectors) material->SetVector(name, {v[0], v[1], v[2], v[3]});
    // Create has already put the shader's state here, so each value that the record leaves out
    // falls back to it.
    RenderState& state = material->State;
    state = {record.Blend.value_or(state.Blend), record.Cull.value_or(state.Cull),
             record.Depth.value_or(state.Depth), record.Queue.value_or(state.Queue)};
    return material;
}

}  // namespace

Material::Material(std::string_view shaderName) {
    const Vantle::Shader* shader = Shader::Find(shaderName);
    if (!shader) {
        Log::Error("There is no shader {0}.", shaderName);
        shader = Shader::Find("Unlit");
    }
    // Reached with null only when "Unlit" is missing too, so that no substitute is left.
    if (!shader) Log::FatalError("The shaders are missing from the game's content.");
    SetShader(*shader);
}

MaterialPtr Material::Load(std::string_view name) {
    // std::less<> lets find take the string_view without building a string.
    static std::map<std::string, MaterialPtr, std::less<>> shared;
    if (const auto found = shared.find(name); found != shared.end()) return found->second;
    const MaterialRecord* record = MaterialRecords().Find(name);
    // An unknown name is kept as well, as an "Unlit" material, so its error is logged at the first
    // Load only.
    return shared[std::string(name)] = record ? MakeMaterial(*record) : Create(name);
}

// Load doesn't look at records again for a name it has kept, so a later text would not reach that
// material.
void Material::RegisterText(const std::string& name, std::string_view text) {
    MaterialRecords().AddText(name, text);
}

bool Material::Exists(std::string_view name) { return MaterialRecords().Find(name) || Shader::Find(name); }

void Material::CheckRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    MaterialRecords().Check(report);
    for (const auto& [name, record] : MaterialRecords().All())
        if (!Shader::Find(record.Shader))
            report.Add({"stage/materials"}, "the material {0} names the missing shader {1}", name,
                       record.Shader);
}

void Material::SetShader(const Vantle::Shader& shader) {
    _shader = &shader;
    // Replaces the whole state, including changes made to this material; the keywords stay.
    State = shader.State();
    SetDefaults(&shader.Defaults());
}

void Material::SetKeyword(std::string_view keyword, bool isEnabled) {
    // Finds the keyword or the place where it belongs: with "A" and "C" present, "B" goes before
    // "C". The list thus stays sorted, and equal sets reach the shader as equal lists whatever the
    // order of the calls.
    const auto place = std::lower_bound(_keywords.begin(), _keywords.end(), keyword);
    // Nothing to do when it is already as asked. Past this line, adding can't make a duplicate and
    // erasing has a valid place.
    if (isEnabled == (place != _keywords.end() && *place == keyword)) return;
    if (isEnabled)
        _keywords.emplace(place, keyword);
    else
        _keywords.erase(place);
}

}  // namespace Vantle
