#include "stage/render/shaders/Shader.h"

#include <map>

#include "common/logging/Log.h"
#include "common/text/ParseNumber.h"
#include "stage/render/shaders/ShaderProgram.h"
#include "stage/templates/ContentFiles.h"

namespace Vantle {

namespace {

namespace Common = Veskaran::Common;

constexpr int MaxIncludeDepth = 8;

std::optional<std::string> ReadShaderFile(std::string_view path) {
    return ReadContentFile("shaders/" + std::string(path));
}

template <class T>
bool AssignParsed(T& target, std::optional<T> value) {
    if (value) target = *value;
    return value.has_value();
}

}  // namespace

Shader::Shader(std::string name, std::string_view source) : _name(std::move(name)) {
    ReadSource(source, 0);
    _usedFeatures = ShaderProgram::FeaturesIn(_text);
}

Shader::~Shader() = default;

const Shader* Shader::Find(std::string_view name) {
    static std::map<std::string, Shader, std::less<>> shaders;
    if (const auto found = shaders.find(name); found != shaders.end()) return &found->second;
    const std::string key(name);
    const std::optional<std::string> source = ReadShaderFile(key + ".glsl");
    return source ? &shaders.try_emplace(key, key, *source).first->second : nullptr;
}

ShaderProperties& Shader::Globals() {
    static ShaderProperties globals;
    return globals;
}

// The driver's messages keep the line numbers of each file.
void Shader::ReadSource(std::string_view source, int depth) {
    _text += Common::Format("#line 1 {0}\n", depth);
    int number = 0;
    for (const std::string_view line : Common::Split(source, '\n')) {
        ++number;
        if (line.starts_with("#include ")) {
            const std::string_view path = Common::Trim(line.substr(9), " \"\r");
            const std::optional<std::string> included = ReadShaderFile(path);
            if (included && depth < MaxIncludeDepth)
                ReadSource(*included, depth + 1);
            else
                Log::Error("The shader {0} can't include {1}.", _name, path);
            _text += Common::Format("#line {0} {1}", number + 1, depth);
        } else if (line.starts_with("#pragma ")) {
            ReadPragma(Common::Trim(line.substr(8)));
        } else {
            if (line.starts_with("uniform ")) ReadProperty(line.substr(0, line.find(';')));
            _text += line;
        }
        _text += '\n';
    }
}

void Shader::ReadPragma(std::string_view line) {
    const std::vector<std::string_view> words = Common::Split(line, ' ');
    const std::string_view key = words[0], value = words.size() > 1 ? words[1] : "";
    const bool isKnown = (key == "Blend" && AssignParsed(_state.Blend, Veskaran::Parse<BlendMode>(value))) ||
                         (key == "Cull" && AssignParsed(_state.Cull, Veskaran::Parse<CullMode>(value))) ||
                         (key == "Depth" && AssignParsed(_state.Depth, Veskaran::Parse<DepthMode>(value))) ||
                         (key == "Queue" && AssignParsed(_state.Queue, Common::ParseNumber<int>(value)));
    if (!isKnown) Log::Error("The shader {0} has an unknown pragma: {1}", _name, line);
}

// "uniform vec4 _Color = vec4(1, 0, 0, 1)". One number stands for all four.
void Shader::ReadProperty(std::string_view line) {
    const std::vector<std::string_view> sides = Common::Split(line, '=');
    const std::string_view declaration = Common::Trim(sides[0]);
    const std::string_view name = declaration.substr(declaration.rfind(' ') + 1);
    if (!name.starts_with('_')) return;
    ShaderProperties::Value value{name};
    if (declaration.starts_with("uniform mat4")) return _defaults.SetMatrix(name, {});
    if (sides.size() > 1) {
        const auto numbers = Common::Split(Common::Trim(sides[1].substr(sides[1].find('(') + 1), " )"), ',');
        for (size_t i = 0; i < 4 && (i < numbers.size() || numbers.size() == 1); ++i)
            value.Numbers[i] = Common::ParseNumber<float>(numbers[i % numbers.size()]).value_or(0);
    }
    _defaults.Set(value);
}

ShaderProgram& Shader::Program(const std::vector<std::string>& keywords, ShaderFeatures features) const {
    features &= _usedFeatures;
    ShaderProgram* program = nullptr;
    for (const auto& known : _programs)
        if (known->Is(keywords, features)) program = known.get();
    if (!program) program = _programs.emplace_back(std::make_unique<ShaderProgram>(keywords, features)).get();
    if (!program->IsCompiled()) program->Compile(_name, _text);
    return *program;
}

}  // namespace Vantle
