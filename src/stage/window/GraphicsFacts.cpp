/*
 * Gathers what the OpenGL driver says about itself, and the card's numbers from Linux's device
 * files. Whether the renderer is software is read from its name first, because the card's numbers
 * and the memory figure depend on it.
 */
#include "stage/window/GraphicsFacts.h"

#include <epoxy/gl.h>

#include <fstream>

namespace Vantle {
namespace {

// glGetString may return null, from which no string may be built.
std::string DriverText(GLenum name) {
    const GLubyte* text = glGetString(name);
    return text ? reinterpret_cast<const char*>(text) : "";
}

int DriverNumber(GLenum name) {
    // Room for four, because the query for GL_TEXTURE_FREE_MEMORY_ATI writes four values. If the
    // driver rejects a name, the result stays 0.
    GLint values[4] = {};
    glGetIntegerv(name, values);
    return values[0];
}

// The file holds text such as 0x1234, which std::hex reads with its prefix as 4660. If it can't be
// opened, the number stays 0.
int FirstCardNumber(const std::string& name) {
    int number = 0;
    std::ifstream("/sys/class/drm/card0/device/" + name) >> std::hex >> number;
    return number;
}

int GraphicsMegabytes(bool isSoftware) {
    if (isSoftware) return 0;
    // Both extensions count in kilobytes, so 8388608 becomes 8192 megabytes. The first tells the
    // card's dedicated memory, the second what is free at the moment.
    if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info"))
        return DriverNumber(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX) / 1024;
    if (epoxy_has_gl_extension("GL_ATI_meminfo")) return DriverNumber(GL_TEXTURE_FREE_MEMORY_ATI) / 1024;
    // The others are built into the processor and borrow from the system.
    return Device::Current().SystemMemoryMegabytes / 4;
}

}  // namespace

Device::GraphicsFacts ReadGraphicsFacts() {
    Device::GraphicsFacts facts;
    facts.Name = DriverText(GL_RENDERER);
    facts.Vendor = DriverText(GL_VENDOR);
    facts.Version = "OpenGL " + DriverText(GL_VERSION);
    for (const char* sign : {"llvmpipe", "softpipe", "Software"})
        facts.IsSoftware |= facts.Name.find(sign) != std::string::npos;
    if (!facts.IsSoftware) {
        facts.Id = FirstCardNumber("device");
        facts.VendorId = FirstCardNumber("vendor");
    }
    facts.MemoryMegabytes = GraphicsMegabytes(facts.IsSoftware);
    facts.MaxTextureSize = DriverNumber(GL_MAX_TEXTURE_SIZE);
    facts.RenderTargetCount = DriverNumber(GL_MAX_DRAW_BUFFERS);
    // Epoxy returns ten times the major version plus the minor, so OpenGL 4.6 gives 46.
    facts.ShaderLevel = epoxy_gl_version();
    facts.SupportsComputeShaders = epoxy_has_gl_extension("GL_ARB_compute_shader");
    facts.SupportsCubemapArrays = epoxy_has_gl_extension("GL_ARB_texture_cube_map_array");
    facts.SupportsSparseTextures = epoxy_has_gl_extension("GL_ARB_sparse_texture");
    facts.SupportsCopyTexture = epoxy_has_gl_extension("GL_ARB_copy_image");
    return facts;
}

}  // namespace Vantle
