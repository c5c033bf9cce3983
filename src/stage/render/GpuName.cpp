/*
 * Creates driver objects on first use and puts off their deletion until DeleteReleased. A name
 * counts as long as its context number matches the current one, so raising that number empties all
 * names at once.
 */
#include "stage/render/GpuName.h"

#include <epoxy/gl.h>

#include <vector>

namespace Vantle {

namespace {

// Starts at 1, because a _context of 0 marks a name without an object.
int contextNumber = 1;

// Never destroyed: static textures and meshes end after it would.
std::vector<std::pair<GpuName::Kind, GLuint>>& ReleasedNames() {
    static auto* names = new std::vector<std::pair<GpuName::Kind, GLuint>>();
    return *names;
}

}  // namespace

bool GpuName::Exists() const { return _context == contextNumber; }

unsigned GpuName::Get() const {
    if (Exists()) return _name;
    _context = contextNumber;
    switch (_kind) {
        case Kind::Texture: glGenTextures(1, &_name); break;
        case Kind::Buffer: glGenBuffers(1, &_name); break;
        case Kind::VertexArray: glGenVertexArrays(1, &_name); break;
        case Kind::Framebuffer: glGenFramebuffers(1, &_name); break;
        case Kind::Renderbuffer: glGenRenderbuffers(1, &_name); break;
        case Kind::Program: _name = glCreateProgram(); break;
    }
    return _name;
}

void GpuName::Release() {
    // Queued, since an owner may end when no context is current. Releasing twice queues the name
    // once.
    if (Exists()) ReleasedNames().emplace_back(_kind, _name);
    _context = 0;
}

// Needs the context current in which the names were made.
void GpuName::DeleteReleased() {
    for (const auto& [kind, name] : ReleasedNames()) {
        switch (kind) {
            case Kind::Texture: glDeleteTextures(1, &name); break;
            case Kind::Buffer: glDeleteBuffers(1, &name); break;
            case Kind::VertexArray: glDeleteVertexArrays(1, &name); break;
            case Kind::Framebuffer: glDeleteFramebuffers(1, &name); break;
            case Kind::Renderbuffer: glDeleteRenderbuffers(1, &name); break;
            case Kind::Program: glDeleteProgram(name); break;
        }
    }
    ReleasedNames().clear();
}

void GpuName::ForgetContext() {
    ++contextNumber;
    // Dropped without deletion: in a new context the same numbers may belong to other objects.
    ReleasedNames().clear();
}

}  // namespace Vantle
