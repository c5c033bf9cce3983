/*
 * Finds font records by name and chooses the face that draws a character in a style. FaceFor takes
 * the file for digits or the one that FileOf picks, opens it through FontFace, and turns to the
 * fallbacks in their order when that face is absent or lacks the character.
 */
#include "stage/ui/text/Font.h"

#include <set>

#include "common/logging/Log.h"
#include "stage/templates/StageRecords.h"
#include "stage/ui/text/FontFace.h"

namespace Vantle {
namespace {

StageRecords<Font>& Fonts() {
    static StageRecords<Font> fonts("fonts");
    return fonts;
}

}  // namespace

SAVED_MEMBERS(Font, Regular, Bold, Italic, BoldItalic, Digits, Fallbacks, Package, LineHeight)

bool Font::Exists(std::string_view name) { return Fonts().Find(name) != nullptr; }

const Font& Font::Named(std::string_view name) {
    if (const Font* font = Fonts().Find(name)) return *font;
    static std::set<std::string> missing;
    if (missing.emplace(name).second) Log::Warn("There is no font \"{0}\".", name);
    static const Font none;
    // Exists is asked first because Named would otherwise call itself without end when "Text" is
    // missing too; then an empty record is returned.
    return Exists("Text") ? Named("Text") : none;
}

std::string Font::DescribeMissing() {
    for (const auto& [name, font] : Fonts().All())
        if (!FontFace::Open(font.Regular))
            return Veskaran::Common::Format(
                "The font {0} is missing: install the package {1}, or run tools/setup.", font.Regular,
                font.Package);
    return "";
}

const std::string& Font::FileOf(FontStyle style) const {
    if (style == FontStyle::BoldAndItalic && !BoldItalic.empty()) return BoldItalic;
    // Relies on the order of the enum, in which Italic and BoldAndItalic come last. Bold italic
    // without a file of its own thus tries Italic, then Bold, then Regular.
    if (style >= FontStyle::Italic && !Italic.empty()) return Italic;
    if (style != FontStyle::Normal && style != FontStyle::Italic && !Bold.empty()) return Bold;
    return Regular;
}

const FontFace* Font::FaceFor(char32_t code, FontStyle style) const {
    const bool isDigit = code >= '0' && code <= '9';
    const FontFace* own = FontFace::Open(isDigit && !Digits.empty() ? Digits : FileOf(style));
    if (own && own->Has(code)) return own;
    for (const std::string& file : Fallbacks) {
        const FontFace* fallback = FontFace::Open(file);
        if (fallback && fallback->Has(code)) return fallback;
    }
    // No file has the character, so the font's own face stands in, or null if that couldn't be
    // opened.
    return own;
}

float Font::CapitalHeight() const {
    const FontFace* face = FontFace::Open(Regular);
    return face ? face->CapitalHeight() : 0;
}

}  // namespace Vantle
