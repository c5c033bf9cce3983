/*
 * Describes text styles as they are saved, and the lookup that hands them out. A style's setters
 * and its size hold unscaled values, while its indents and spacings are read back scaled. The
 * manager lends pointers into the settings it was given, so it works only as long as those stay in
 * place.
 */
#pragma once

#include <map>

#include "common/saving/Saved.h"
#include "reader/hypertype/HtDevice.h"
#include "stage/ui/text/Font.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelVantle {

// How a kind of text is set. Its size and spacings grow with the reader's zoom.
class ReaderStyle : public Hypertype::IHtStyle {
public:
    std::string Font;
    Vantle::Color Colour = Vantle::Color::Black;

    std::string Face() const override { return Font; }
    // This is the stored size, without zoom or phone enlargement; AdjustedSize includes both.
    int Size() const override { return _size; }
    bool Bold() const override { return int(_style) & int(Vantle::FontStyle::Bold); }
    bool Italic() const override { return int(_style) & int(Vantle::FontStyle::Italic); }
    // A book doesn't choose its fonts.
    void SetFace(std::string_view) override {}
    void SetSize(int size) override { _size = size; }
    // Bold and italic share one field, so setting one has to carry the other over.
    void SetBold(bool isBold) override { _style = StyleOf(isBold, Italic()); }
    void SetItalic(bool isItalic) override { _style = StyleOf(Bold(), isItalic); }
    // The getters from here on scale, but their setters store what they are given. Writing a value
    // that was read here back through its setter would therefore apply the zoom twice.
    int FirstLineIndent() const override { return ReaderScaling(_firstLineIndent); }
    int SpacingBefore() const override { return ReaderScaling(_spacingBefore); }
    int SpacingAfter() const override { return ReaderScaling(_spacingAfter); }
    void SetFirstLineIndent(int indent) override { _firstLineIndent = indent; }
    void SetSpacingBefore(int spacing) override { _spacingBefore = spacing; }
    void SetSpacingAfter(int spacing) override { _spacingAfter = spacing; }
    Hypertype::StylePtr Duplicate() const override;

    Vantle::FontStyle Style() const { return _style; }
    int AdjustedSize() const;
    int ReaderScaling(int size) const;

private:
    static Vantle::FontStyle StyleOf(bool isBold, bool isItalic) {
        // Bold counts 1 and italic 2, so neither gives 0 and both give 3.
        return Vantle::FontStyle(isBold + 2 * isItalic);
    }

    int _size = 16;
    Vantle::FontStyle _style = Vantle::FontStyle::Normal;
    int _spacingBefore = 16, _spacingAfter = 0, _firstLineIndent = 0;

    SAVED_RECORD(ReaderStyle)
};

// Styles are named by their identity, such as "Text22i".
struct ReaderTagStyleMapping {
    Hypertype::Core::HtmlTags::Id Tag{};
    std::string Style;

    SAVED_RECORD(ReaderTagStyleMapping)
};

struct ReaderStyleSettings {
    std::vector<ReaderStyle> Styles;
    std::string DefaultStyle;
    std::vector<ReaderTagStyleMapping> TagStyleMapping;

    SAVED_RECORD(ReaderStyleSettings)
};

// Finds the settings' styles, or null. Duplicate a style before you change it.
class ReaderStyleManager {
public:
    explicit ReaderStyleManager(const ReaderStyleSettings& settings);

    // Searches the list in order, so of two styles with the same identity the first is found.
    const ReaderStyle* GetStyle(int32_t hash) const;
    const ReaderStyle* GetDefaultStyle() const;
    const ReaderStyle* GetTagStyle(std::string_view tag) const;

private:
    // Held by reference: the settings must outlive the manager, and their Styles must not be
    // reallocated, or the pointers in the dictionary would dangle.
    const ReaderStyleSettings& _settings;
    std::map<Hypertype::Core::HtmlTags::Id, const ReaderStyle*> _tagStyleMappingDictionary;
};

}  // namespace Veskaran::QuorvelVantle
