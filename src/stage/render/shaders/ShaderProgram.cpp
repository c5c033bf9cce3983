/*
 * Builds an OpenGL program from one shader text, used twice: once as the vertex and once as the
 * fragment stage, told apart by defines put before it. Compile attaches both stages, links them
 * and lists the uniforms with their locations, types and texture units. Use goes through that list
 * for a material and sends the numbers that differ from those sent last. SetBones writes to the
 * program that is current, so it has to come after Use.
 */
#include "stage/render/shaders/ShaderProgram.h"

#include <epoxy/gl.h>

#include "common/logging/Log.h"
#include "stage/render/Gl.h"

namespace Vantle {

namespace {

// The same words are searched for in a text and defined for it. The search takes any occurrence,
// even one inside a longer word or a comment.
constexpr std::pair<ShaderFeatures, std::string_view> FeatureNames[] = {
    {ShaderFeatures::Fine, "FINE"},         {ShaderFeatures::GlobalFog, "GLOBALFOG"},
    {ShaderFeatures::Outdoors, "OUTDOORS"}, {ShaderFeatures::Posed, "POSED"},
    {ShaderFeatures::Piece, "PIECE"},       {ShaderFeatures::Small, "SMALL"}};

// Writes to the current program, so the caller must have called glUseProgram before.
void SendUniform(GLint location, GLenum type, const float* numbers) {
    switch (type) {
        case GL_FLOAT: glUniform1fv(location, 1, numbers); break;
        case GL_FLOAT_VEC2: glUniform2fv(location, 1, numbers); break;
        case GL_FLOAT_VEC3: glUniform3fv(location, 1, numbers); break;
        case GL_FLOAT_VEC4: glUniform4fv(location, 1, numbers); break;
        // The numbers lie row by row while OpenGL keeps columns, hence the transposing.
        case GL_FLOAT_MAT4: glUniformMatrix4fv(location, 1, true, numbers); break;
        // Other types, such as int and bool, get the first number with its fraction cut off: 2.9
        // arrives as 2.
        default: glUniform1i(location, int(*numbers)); break;
    }
}

// Otherwise the driver keeps what it has made of them as long as the linked program, and its compiler for
// good.
void DropStages(GLuint program) {
    GLuint stages[2];
    GLsizei count = 0;
    glGetAttachedShaders(program, 2, &count, stages);
    for (GLsizei i = 0; i < count; ++i) glDetachShader(program, stages[i]);
    // The version is ten times the major number plus the minor one, so 41 stands for OpenGL 4.1,
    // which brought this call to the desktop.
    if (epoxy_gl_version() >= 41) glReleaseShaderCompiler();
}

}  // namespace

ShaderFeatures ShaderProgram::FeaturesIn(std::string_view text) {
    ShaderFeatures features = ShaderFeatures::None;
    for (const auto& [feature, word] : FeatureNames)
        if (text.find(word) != text.npos) features |= feature;
    return features;
}

void ShaderProgram::Compile(std::string_view name, std::string_view text) {
    // Cleared first, so that every early return leaves the program marked as broken.
    _isSound = false;
    if (!Attach(name, text, GL_VERTEX_SHADER) || !Attach(name, text, GL_FRAGMENT_SHADER)) return;
    glLinkProgram(_gpu.Get());
    DropStages(_gpu.Get());
    GLint isLinked = 0;
    glGetProgramiv(_gpu.Get(), GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char log[1024] = "";
        glGetProgramInfoLog(_gpu.Get(), sizeof log, nullptr, log);
        Log::Error("The stages of the shader {0} don't fit together: {1}", name, std::string(log));
        return;
    }
    ListUniforms();
    _isSound = true;
}

bool ShaderProgram::Attach(std::string_view name, std::string_view text, unsigned stage) const {
    // GLSL wants the version before all else, so the shader's text can't bring its own.
    std::string source = "#version 330 core\n";
    // A variable declared once as SHARED is an output of the vertex stage and an input of the
    // fragment stage.
    source += stage == GL_VERTEX_SHADER ? "#define VERTEX\n#define SHARED out\n" : "#define SHARED in\n";
    for (const auto& [feature, word] : FeatureNames)
        if (HasAny(_features, feature)) source.append("#define ").append(word).append("\n");
    for (const std::string& keyword : _keywords) source += "#define " + keyword + "\n";
    source += text;

    const GLuint shader = glCreateShader(stage);
    const char* start = source.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint isCompiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        char log[1024] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        Log::Error("The shader {0} has a mistake: {1}", name, std::string(log));
    }
    glAttachShader(_gpu.Get(), shader);
    // An attached shader is only marked for deletion here and goes away when it is detached.
    glDeleteShader(shader);
    return isCompiled;
}

void ShaderProgram::ListUniforms() {
    const GLuint program = _gpu.Get();
    glUseProgram(program);
    _uniforms.clear();
    _bonesLocation = glGetUniformLocation(program, "Bones");
    GLint count = 0, units = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[128];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program, GLuint(i), sizeof name, nullptr, &size, &type, name);
        // Longer arrays are left out, as Sent holds a single value. The bones are one and have
        // their own location.
        if (size > 1) continue;
        Uniform uniform{name, glGetUniformLocation(program, name), type};
        // Samplers get the units 0, 1, 2 and so on once and keep them. Other uniforms are set to
        // the zeros in Sent, so that it agrees with the program from the start; otherwise Use
        // could skip a zero while an initial value from the shader's text still held.
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW)
            glUniform1i(uniform.Location, uniform.Unit = units++);
        else
            SendUniform(uniform.Location, type, uniform.Sent.data());
        _uniforms.push_back(uniform);
    }
}

void ShaderProgram::Use(const ShaderProperties& material) {
    glUseProgram(_gpu.Get());
    for (Uniform& uniform : _uniforms) {
        const ShaderProperties::Value* value = material.FindOwn(uniform.Id);
        if (!value) value = Gl::Values().FindOwn(uniform.Id);
        if (!value) value = Shader::Globals().FindOwn(uniform.Id);
        // The material's own values are ruled out by now, so this can only find one of its
        // defaults.
        if (!value) value = material.Find(uniform.Id);
        // Textures are bound at each use, because the units are shared by all programs. The first
        // value found decides: if it has no texture, white is bound and later sources aren't
        // asked.
        if (uniform.Unit >= 0) {
            (value && value->Texture ? value->Texture : Texture::White())->Bind(uniform.Unit);
        } else if (value && value->Numbers != uniform.Sent) {
            uniform.Sent = value->Numbers;
            SendUniform(uniform.Location, uniform.Type, uniform.Sent.data());
        }
    }
}

void ShaderProgram::SetBones(std::span<const Matrix4> bones) const {
    // The cast below reads the matrices as one run of floats, which works only while a matrix is
    // exactly 16 of them.
    static_assert(sizeof(Matrix4) == 16 * sizeof(float));
    glUniformMatrix4fv(_bonesLocation, GLsizei(bones.size()), true,
                       reinterpret_cast<const float*>(bones.data()));
}

}  // namespace Vantle
