/*
 * Turns PNG and JPEG content into RGBA pixels, and pixels back into PNG. Decode picks the decoder
 * by the first two bytes. Both decoders check the size that the header states before they allocate
 * pixels, so a tiny file can't ask for huge memory. They also turn the picture over, because the
 * formats begin with the top row and Image with the lowest.
 */
#include "stage/render/Image.h"

#include <csetjmp>
#include <fstream>

// The headers of the picture formats need the standard headers first.
#include <jpeglib.h>
#include <png.h>

namespace Vantle {

namespace {

// The sides alone don't suffice: 16384 x 4096 is exactly MaxPixels and passes, 16384 x 16384 is
// four times that and fails.
bool IsImageSize(unsigned width, unsigned height) {
    return width > 0 && height > 0 && width <= Image::MaxSide && height <= Image::MaxSide &&
           size_t(width) * height <= Image::MaxPixels;
}

std::optional<Image> DecodePng(std::string_view file) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return std::nullopt;
    if (!IsImageSize(png.width, png.height)) {
        // Finishing the read releases libpng's state; giving up before that has to do it here.
        png_image_free(&png);
        return std::nullopt;
    }
    png.format = PNG_FORMAT_RGBA;
    Image image(int(png.width), int(png.height));
    // The negative stride tells libpng that the buffer starts with the bottom row.
    if (!png_image_finish_read(&png, nullptr, image.Pixels.data(), -4 * image.Width, nullptr))
        return std::nullopt;
    return image;
}

struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf Escape;
    jpeg_progress_mgr Progress;
};

// A small file can go over the whole picture thousands of times, and keep the program busy for minutes.
void RefuseEndlessScans(j_common_ptr jpeg) {
    constexpr int MostScans = 100;  // ten are usual
    if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > MostScans) jpeg->err->error_exit(jpeg);
}

// The library leaves by a long jump, so nothing in here may need destroying.
bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::string_view file, Image& image) {
    // setjmp returns 0 at first; an error anywhere below comes back here with 1.
    if (setjmp(errors.Escape)) return false;
    jpeg_create_decompress(&jpeg);
    // Set after the create call, which clears the struct apart from its error manager and client
    // data.
    jpeg.progress = &errors.Progress;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    if (!IsImageSize(jpeg.image_width, jpeg.image_height)) return false;
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    // The pixels belong to the caller's image, so they are still released when a later scanline
    // jumps out.
    image = Image(int(jpeg.output_width), int(jpeg.output_height));
    for (int y = image.Height - 1; y >= 0; --y) {
        // The library writes through the first red byte, so Color32 must stay four bytes in the
        // order RGBA.
        JSAMPROW row = &image.At(0, y).r;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    return true;
}

std::optional<Image> DecodeJpeg(std::string_view file) {
    jpeg_decompress_struct jpeg{};
    JpegErrors errors{};
    // Fills in all the standard handlers, so our own must be set afterwards.
    jpeg.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr failed) {
        std::longjmp(static_cast<JpegErrors*>(failed->err)->Escape, 1);
    };
    errors.output_message = [](j_common_ptr) {};
    errors.Progress.progress_monitor = &RefuseEndlessScans;
    Image image;
    const bool isRead = ReadJpeg(jpeg, errors, file, image);
    // Runs after success and failure alike; the zeroed struct makes this harmless even if creating
    // it failed.
    jpeg_destroy_decompress(&jpeg);
    return isRead ? std::optional(std::move(image)) : std::nullopt;
}

}  // namespace

std::optional<Image> Image::Decode(std::string_view file) {
    return file.starts_with("\xFF\xD8") ? DecodeJpeg(file) : DecodePng(file);
}

std::string Image::EncodePng() const {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(Width);
    png.height = png_uint_32(Height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the buffer; writing then sets size to the bytes really used.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, Pixels.data(), -4 * Width, nullptr))
        return {};
    file.resize(size);
    return file;
}

bool Image::SavePng(const std::filesystem::path& file) const {
    const std::string content = EncodePng();
    // Flushing before good() lets a full disk show, as buffered bytes would otherwise be written
    // only by the destructor.
    return !content.empty() && (std::ofstream(file, std::ios::binary) << content << std::flush).good();
}

void Image::Premultiply() {
    for (Color32& pixel : Pixels) {
        if (pixel.a == 255) continue;
        // Adding 127 rounds to the nearest: 100 at opacity 101 gives 10227 / 255 = 40, not 39.
        // Opacity itself stays, so a second call would darken the pixel again.
        pixel.r = uint8_t((pixel.r * pixel.a + 127) / 255);
        pixel.g = uint8_t((pixel.g * pixel.a + 127) / 255);
        pixel.b = uint8_t((pixel.b * pixel.a + 127) / 255);
    }
}

}  // namespace Vantle
