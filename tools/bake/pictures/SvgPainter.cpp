/*
 * Draws an SVG text into a Bitmap with librsvg and cairo. PaintSvg parses the text, finds its
 * size, lets cairo draw straight into the Bitmap's memory and then rewrites each pixel from
 * cairo's form into the Bitmap's. Errors of the library become exceptions, and the smart pointers
 * free its objects on every way out.
 */
#include "bake/pictures/SvgPainter.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <memory>
#include <stdexcept>

namespace Bake {
namespace {

template <auto Free>
struct Freed {
    // Taking the function as a template argument keeps the deleter without state.
    void operator()(auto* object) const { Free(object); }
};
using Surface = std::unique_ptr<cairo_surface_t, Freed<cairo_surface_destroy>>;
using Brush = std::unique_ptr<cairo_t, Freed<cairo_destroy>>;
using Document = std::unique_ptr<RsvgHandle, Freed<g_object_unref>>;

[[noreturn]] void Refuse(GError* error) {
    // Takes over the error; the exception copies the message before it is freed.
    const std::unique_ptr<GError, Freed<g_error_free>> owned(error);
    throw std::runtime_error(owned->message);
}

Document Read(std::string_view svg) {
    // The stream doesn't copy the text, which must live until the parsing below is done.
    const std::unique_ptr<GInputStream, Freed<g_object_unref>> stream(
        g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr));
    GError* error = nullptr;
    // Pictures inside a picture may be longer than a text otherwise is.
    Document document(
        rsvg_handle_new_from_stream_sync(stream.get(), nullptr, RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error));
    if (!document) Refuse(error);
    // Lengths such as inches depend on this, so it precedes any question about size: 1in is 96
    // pixels.
    rsvg_handle_set_dpi(document.get(), 96);
    return document;
}

// The picture's own width and height, or else those of its viewBox.
RsvgRectangle AreaOf(RsvgHandle* document) {
    RsvgRectangle area{};
    if (rsvg_handle_get_intrinsic_size_in_pixels(document, &area.width, &area.height)) return area;
    gboolean hasBox = false;
    RsvgRectangle box{};
    rsvg_handle_get_intrinsic_dimensions(document, nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
    if (!hasBox) throw std::runtime_error("a picture needs a viewBox");
    return {0, 0, box.width, box.height};
}

// The library's colours are multiplied by alpha.
uint32_t PixelOf(uint32_t ink) {
    const uint32_t alpha = ink >> 24;
    if (alpha == 0) return 0;
    // Half of alpha is added to round. For 0x80402000, red is (64 * 255 + 64) / 128 = 128 and
    // green 64; red and blue change places, which gives 0x80004080.
    const auto channel = [&](int shift) { return ((ink >> shift & 0xFF) * 255 + alpha / 2) / alpha; };
    return channel(16) | channel(8) << 8 | channel(0) << 16 | alpha << 24;
}

}  // namespace

Bitmap PaintSvg(std::string_view svg, int zoom) {
    const Document document = Read(svg);
    const RsvgRectangle area = AreaOf(document.get());
    // Rounds up so that no edge is lost: a width of 10.2 at zoom 2 takes 21 pixels.
    Bitmap picture(int(std::ceil(area.width * zoom)), int(std::ceil(area.height * zoom)));
    // The surface only borrows the pixels, so they must not be reallocated while it draws. A row
    // has no padding, which suits four bytes a pixel.
    const Surface surface(cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(picture.Pixels.data()), CAIRO_FORMAT_ARGB32, picture.Width,
        picture.Height, picture.Width * int(sizeof(uint32_t))));
    const Brush brush(cairo_create(surface.get()));
    cairo_scale(brush.get(), zoom, zoom);
    GError* error = nullptr;
    if (!rsvg_handle_render_document(document.get(), brush.get(), &area, &error)) Refuse(error);
    // Cairo may hold back drawing until this call, so the pixels are read after it.
    cairo_surface_flush(surface.get());
    for (uint32_t& pixel : picture.Pixels) pixel = PixelOf(pixel);
    return picture;
}

}  // namespace Bake
