#pragma once

#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/saving/Saved.h"

namespace Vantle {

class FontFace;

ENUM(FontStyle, int, Normal = 0, Bold = 1, Italic = 2, BoldAndItalic = 3)

// A family of installed font files under a name of the game's own: a record of content/stage/fonts.jsonc.
struct Font {
    // File names. A style without one takes the nearest that has one.
    std::string Regular, Bold, Italic, BoldItalic;
    std::string Digits;                  // where they are to come from another file
    std::vector<std::string> Fallbacks;  // for characters that are missing; these needn't be installed
    std::string Package;                 // that installs the files
    float LineHeight = 1.2f;             // in ems

    static bool Exists(std::string_view name);
    // A name that doesn't exist is reported once, and gives "Text".
    static const Font& Named(std::string_view name);
    // A sentence on the first file that isn't installed; empty when all are there.
    static std::string DescribeMissing();

    // Null only when the font isn't installed.
    const FontFace* FaceFor(char32_t code, FontStyle style) const;
    float CapitalHeight() const;

private:
    const std::string& FileOf(FontStyle style) const;

    SAVED_RECORD(Font)
};

}  // namespace Vantle
