/*
 * Gives the interfaces for styles and fonts a plain implementation that needs no host. HtStyle
 * keeps its values in one struct, and HtFont keeps an HtStyle for its size and name. The parser
 * falls back on both when a device returns null.
 */
#pragma once

#include "reader/hypertype/HtDevice.h"

namespace Hypertype {

// A style of plain values.
class HtStyle : public IHtStyle {
public:
    // HtFont fills the first four fields by position, so their order matters; the spacings then
    // stay 0.
    struct Values {
        std::string Face = {};
        int Size = 0;
        bool Bold = false, Italic = false;
        int FirstLineIndent = 0, SpacingBefore = 0, SpacingAfter = 0;
    };

    HtStyle() = default;
    explicit HtStyle(Values values) : _values(std::move(values)) {}

    std::string Face() const override { return _values.Face; }
    int Size() const override { return _values.Size; }
    bool Bold() const override { return _values.Bold; }
    bool Italic() const override { return _values.Italic; }
    void SetFace(std::string_view face) override { _values.Face = face; }
    void SetSize(int size) override { _values.Size = size; }
    void SetBold(bool isBold) override { _values.Bold = isBold; }
    void SetItalic(bool isItalic) override { _values.Italic = isItalic; }
    int FirstLineIndent() const override { return _values.FirstLineIndent; }
    int SpacingBefore() const override { return _values.SpacingBefore; }
    int SpacingAfter() const override { return _values.SpacingAfter; }
    void SetFirstLineIndent(int indent) override { _values.FirstLineIndent = indent; }
    void SetSpacingBefore(int spacing) override { _values.SpacingBefore = spacing; }
    void SetSpacingAfter(int spacing) override { _values.SpacingAfter = spacing; }

    // Copies the whole object, so the colour and alignments of the base class come along. Changing
    // the copy leaves the original alone.
    StylePtr Duplicate() const override { return std::make_shared<HtStyle>(*this); }

private:
    Values _values;
};

// Stands in where a device has no font: each letter is half as wide as it is high, and nothing is drawn.
class HtFont : public IHtFont {
public:
    HtFont(std::string face, int size, bool bold, bool italic)
        : _style({std::move(face), size, bold, italic}) {}

    // Whole-number division: size 15 gives 7, and size 1 gives 0.
    int WhiteSize() const override { return _style.Size() / 2; }
    HtSize Measure(std::string_view text) const override;
    std::string ToString() const override { return _style.ToString(); }

private:
    HtStyle _style;
};

}  // namespace Hypertype
