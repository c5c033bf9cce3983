/*
 * Opens installed font files and turns text into placed glyphs and glyphs into coverage bitmaps.
 * Each file is opened twice, by HarfBuzz for measuring and shaping and by FreeType for drawing;
 * both number the glyphs as the file does, so what Shape returns can be given to Draw. Open keeps
 * every face it has made for the rest of the run, and callers only borrow them. Measures are in
 * ems, while Draw works in pixels.
 */
#include "stage/ui/text/FontFace.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ot.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <map>

namespace Vantle {
namespace {

// FreeType gives sizes and outline distances in 64ths of a pixel.
constexpr float FixedPoint = 64;

FT_Library FreeType() {
    static const FT_Library library = [] {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        return opened;
    }();
    return library;
}

// By their file names.
const std::map<std::string, std::string>& InstalledFonts() {
    // Searched once, so a font installed later isn't seen until the next start. As emplace keeps
    // the first entry, a file in /usr/local wins over one of the same name in /usr/share.
    static const auto fonts = [] {
        std::map<std::string, std::string> found;
        std::error_code error;
        for (const char* folder : {"/usr/local/share/fonts", "/usr/share/fonts"})
            for (std::filesystem::recursive_directory_iterator file(folder, error), end;
                 !error && file != end; file.increment(error))
                found.emplace(file->path().filename().string(), file->path().string());
        return found;
    }();
    return fonts;
}

void AddRim(FT_Glyph& glyph, float pixels) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(FreeType(), &stroker)) return;
    FT_Stroker_Set(stroker, FT_Fixed(pixels * FixedPoint), FT_STROKER_LINECAP_ROUND,
                   FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the outer border only, which makes the filled glyph larger by the rim instead of
    // hollow. The original glyph is freed and replaced; if no stroker could be made, it stays
    // without a rim.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

}  // namespace

struct FontFace::Handles {
    FT_Face Outlines = nullptr;
    hb_font_t* Shaper = nullptr;
    hb_buffer_t* Buffer = nullptr;
    float UnitsPerEm = 1;
};

FontFace::FontFace(std::unique_ptr<Handles> handles) : _handles(std::move(handles)) {}

FontFace::~FontFace() {
    hb_buffer_destroy(_handles->Buffer);
    hb_font_destroy(_handles->Shaper);
    FT_Done_Face(_handles->Outlines);
}

const FontFace* FontFace::Open(const std::string& fileName) {
    static std::map<std::string, std::unique_ptr<FontFace>> faces;
    // The entry is made before the file is opened, so that a failure stays as null and isn't tried
    // again.
    const auto [entry, isNew] = faces.try_emplace(fileName);
    if (!isNew) return entry->second.get();

    const auto file = InstalledFonts().find(fileName);
    auto handles = std::make_unique<Handles>();
    if (file == InstalledFonts().end() ||
        FT_New_Face(FreeType(), file->second.c_str(), 0, &handles->Outlines))
        return nullptr;
    hb_blob_t* blob = hb_blob_create_from_file(file->second.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    handles->Shaper = hb_font_create(face);
    handles->Buffer = hb_buffer_create();
    handles->UnitsPerEm = float(hb_face_get_upem(face));
    // The font holds its own reference to the face, and the face to the blob, so ours can be given
    // up here.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    entry->second.reset(new FontFace(std::move(handles)));
    return entry->second.get();
}

bool FontFace::Has(char32_t code) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(_handles->Shaper, code, &glyph);
}

float FontFace::CapitalHeight() const {
    hb_position_t height = 0;
    // A font that doesn't state the height of its capitals gets an estimate from HarfBuzz.
    hb_ot_metrics_get_position_with_fallback(_handles->Shaper, HB_OT_METRICS_TAG_CAP_HEIGHT, &height);
    return float(height) / _handles->UnitsPerEm;
}

void FontFace::Shape(std::u32string_view text, std::vector<Glyph>& glyphs) const {
    // Switches standard ligatures off, so that "fi" isn't merged by that feature, and lining
    // figures on, for digits of even height.
    static constexpr hb_feature_t features[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
        {HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END},
    };
    hb_buffer_t* buffer = _handles->Buffer;
    // The buffer is reused by every call on this face, so what is left of the last text must go
    // first.
    hb_buffer_clear_contents(buffer);
    // In UTF-32 one unit is one character, so a glyph's cluster is an index into text.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()), 0, -1);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    // Fills in only what is still unset, such as the script; the direction chosen above stays.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(_handles->Shaper, buffer, features, std::size(features));

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    // The font's scale was left at its default, the units per em, so dividing by them gives ems:
    // 500 of 1000 units become .5.
    const float em = _handles->UnitsPerEm;
    glyphs.clear();
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back({infos[i].codepoint, int(infos[i].cluster),
                          Vector2{float(places[i].x_offset), float(places[i].y_offset)} / em,
                          float(places[i].x_advance) / em});
}

FontFace::Bitmap FontFace::Draw(uint32_t glyph, float pixelsPerEm, float rim) const {
    const FT_Face face = _handles->Outlines;
    FT_Glyph image = nullptr;
    // At 72 dots per inch a point is a pixel, so 12.5 pixels are passed as 800. FreeType returns
    // nonzero on failure, and any of the three gives an empty bitmap. Embedded bitmaps are refused
    // because the rim and the widening need an outline.
    if (FT_Set_Char_Size(face, 0, std::lround(pixelsPerEm * FixedPoint), 72, 72) ||
        FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(face->glyph, &image))
        return {};
    if (rim > 0) AddRim(image, rim);
    // A matrix in 16.16 fixed point that stretches the width alone. It comes after the rim, so
    // that the rim is widened along with the glyph.
    FT_Matrix widen{Oversampling << 16, 0, 0, 1 << 16};
    FT_Glyph_Transform(image, &widen, nullptr);

    Bitmap bitmap;
    // On success the outline is freed and image becomes the bitmap; on failure it is still the
    // outline. The FT_Done_Glyph below therefore fits both cases.
    if (!FT_Glyph_To_Bitmap(&image, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(image);
        const FT_Bitmap& samples = drawn->bitmap;
        // Width and the left bearing count the widened columns, not whole pixels.
        bitmap = {int(samples.width), int(samples.rows), drawn->left, drawn->top, {}};
        for (int row = 0; row < bitmap.Height; ++row) {
            // Rows may be padded, so they lie pitch bytes apart and are copied one by one without
            // the padding.
            const uint8_t* first = samples.buffer + row * samples.pitch;
            bitmap.Coverage.insert(bitmap.Coverage.end(), first, first + bitmap.Width);
        }
    }
    FT_Done_Glyph(image);
    return bitmap;
}

}  // namespace Vantle
