#pragma once

#include <utility>

namespace Vantle {

// Owns one object of the graphics driver. It is made when first asked for, so its owner needs no context
// until it is drawn, and it turns empty with the context that it was made in.
class GpuName {
public:
    enum class Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

    explicit GpuName(Kind kind) : _kind(kind) {}
    // A copy has an object of its own.
    GpuName(const GpuName& other) : _kind(other._kind) {}
    GpuName& operator=(const GpuName&) {
        Release();
        return *this;
    }
    ~GpuName() { Release(); }

    bool Exists() const;
    unsigned Get() const;
    void Release();

    // Deletes what has been released since the last call.
    static void DeleteReleased();
    static void ForgetContext();

private:
    Kind _kind;
    mutable unsigned _name = 0;
    mutable int _context = 0;
};

}  // namespace Vantle
