#pragma once

#include <memory>

#include "reader/hypertype/HtValues.h"
#include "reader/hypertype/ObjectPool.h"

// The interfaces that a host implements to show pages.
namespace Hypertype {

// A word or a picture of a page that is shown.
class DrawableChunk : public Core::PoolableObject {
public:
    virtual HtSize Measure() const = 0;
    virtual void Draw() = 0;
};
using DrawablePtr = Core::Pooled<DrawableChunk>;

class IHtStyle {
public:
    virtual ~IHtStyle() = default;

    virtual std::string Face() const = 0;
    virtual int Size() const = 0;
    virtual bool Bold() const = 0;
    virtual bool Italic() const = 0;
    virtual void SetFace(std::string_view face) = 0;
    virtual void SetSize(int size) = 0;
    virtual void SetBold(bool isBold) = 0;
    virtual void SetItalic(bool isItalic) = 0;
    // In the units of the device's measurements.
    virtual int FirstLineIndent() const = 0;
    virtual int SpacingBefore() const = 0;
    virtual int SpacingAfter() const = 0;
    virtual void SetFirstLineIndent(int indent) = 0;
    virtual void SetSpacingBefore(int spacing) = 0;
    virtual void SetSpacingAfter(int spacing) = 0;

    virtual std::shared_ptr<IHtStyle> Duplicate() const = 0;
    // Heeds "face" and "size".
    void AttributeOverride(std::string_view attr, std::string_view value);
    // Names the style and its font, such as "serif12b".
    std::string ToString() const;

    HtColor Color;
    Core::TextAlign AlignHorizontal = Core::TextAlign::Left;
    Core::VertAlign AlignVertical = Core::VertAlign::Top;
};
using StylePtr = std::shared_ptr<IHtStyle>;

// Without a drawable of their own from Build, fonts and pictures are asked to Draw.
class IHtFont {
public:
    virtual ~IHtFont() = default;

    // The width of a space.
    virtual int WhiteSize() const = 0;
    virtual HtSize Measure(std::string_view text) const = 0;
    virtual void Draw(const HtRect&, HtColor, std::string_view) const {}
    virtual DrawablePtr Build(const HtRect&, std::string_view) const { return nullptr; }
    virtual std::string ToString() const = 0;
};
using FontPtr = std::shared_ptr<const IHtFont>;

class HtImage {
public:
    virtual ~HtImage() = default;

    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual DrawablePtr Build(const HtRect&) const { return nullptr; }
    virtual void Draw(const HtRect&, HtColor) const {}
};
using ImagePtr = std::shared_ptr<const HtImage>;

class HtDevice {
public:
    virtual ~HtDevice() = default;

    // The style of the document's body, as a new object.
    virtual StylePtr GetDefaultStyle() = 0;
    // The fallback itself, unless the device has a style of its own for the element.
    virtual StylePtr GetStyle(std::string_view tag, StylePtr fallback) = 0;
    virtual FontPtr LoadFont(const IHtStyle& style) = 0;
    virtual ImagePtr LoadImage(const std::string& src) = 0;
    virtual void FillRect(const HtRect& rect, HtColor color) = 0;
};

class HtLogger {
public:
    virtual ~HtLogger() = default;
    virtual void Write(HtLogLevel level, const std::string& message) = 0;
};

}  // namespace Hypertype
