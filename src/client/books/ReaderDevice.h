#pragma once

#include <functional>
#include <future>
#include <list>

#include "client/books/ReaderStyle.h"
#include "stage/Forward.h"
#include "stage/render/Texture.h"
#include "vantle/core/Trackable.h"

namespace Vantle {
class ImmediateGui;
}

// Lets the layout library set the books with the stage's labels and textures.
namespace Veskaran::QuorvelVantle {

// A widget on a page. The layout that is active places it.
class ReaderDrawableGraphic : public Hypertype::DrawableChunk {
public:
    Vantle::WeakReference<Vantle::UIWidget> Graphic;

    static Hypertype::DrawablePtr Init(Vantle::UIWidget* graphic, const Hypertype::HtRect& rect);
    void SetAlpha(float alpha) const;
    Hypertype::HtSize Measure() const override;
    void Draw() override {}

protected:
    void OnRelease() override;
};

class ReaderFont : public Hypertype::IHtFont {
public:
    explicit ReaderFont(const ReaderStyle& style);

    void UpdateFontSize();
    void CopySettingsToLabel(Vantle::UIText& label) const;
    int WhiteSize() const override { return _whiteSize; }
    Hypertype::HtSize Measure(std::string_view text) const override;
    Hypertype::DrawablePtr Build(const Hypertype::HtRect& rect, std::string_view text) const override;
    std::string ToString() const override { return _style.ToString(); }

private:
    ReaderStyle _style;
    int _size = 0, _whiteSize = 0;
};

class ReaderImage : public Hypertype::HtImage {
public:
    explicit ReaderImage(Vantle::TexturePtr texture) : Texture(std::move(texture)) {}

    int Width() const override { return Texture ? Texture->Width() : 1; }
    int Height() const override { return Texture ? Texture->Height() : 1; }
    Hypertype::DrawablePtr Build(const Hypertype::HtRect& rect) const override;

    const Vantle::TexturePtr Texture;
};

// The two classes below build nothing, and draw anew each frame with ReaderDevice::Gui.
class ReaderFontGui : public ReaderFont {
public:
    using ReaderFont::ReaderFont;
    Hypertype::HtSize Measure(std::string_view text) const override;
    Hypertype::DrawablePtr Build(const Hypertype::HtRect&, std::string_view) const override {
        return nullptr;
    }
    void Draw(const Hypertype::HtRect& rect, Hypertype::HtColor color, std::string_view text) const override;
};

class ReaderImageGui : public ReaderImage {
public:
    using ReaderImage::ReaderImage;
    Hypertype::DrawablePtr Build(const Hypertype::HtRect&) const override { return nullptr; }
    void Draw(const Hypertype::HtRect& rect, Hypertype::HtColor color) const override;
};

class ReaderDevice : public Hypertype::HtDevice {
public:
    using DataCallback = std::function<void(const std::string& data)>;
    using TextureCallback = std::function<void(Vantle::TexturePtr)>;

    // How many units of the layout make one of the interface. Whole ones would leave gaps of uneven width
    // between the words, and coarse pictures.
    static constexpr float Fineness = 2;

    // Set while a host draws immediately.
    inline static Vantle::ImmediateGui* Gui = nullptr;

    Hypertype::StylePtr GetDefaultStyle() override;
    Hypertype::StylePtr GetStyle(std::string_view tag, Hypertype::StylePtr fallback) override;
    // Styles that differ only in colour share a font, and the colour of the first.
    Hypertype::FontPtr LoadFont(const Hypertype::IHtStyle& style) override;
    Hypertype::ImagePtr LoadImage(const std::string& src) override;
    void FillRect(const Hypertype::HtRect& rect, Hypertype::HtColor color) override;

    void UpdateFonts();
    void ForgetImages() { _imageCache.clear(); }

    // Both loads read a file in the background. The callback runs in UpdateAsyncLoadList, if all went well.
    void StartLoadTexture(const std::string& filepath, TextureCallback callback);
    void StartAsyncLoad(const std::string& filepath, DataCallback callback);
    void UpdateAsyncLoadList();

private:
    struct AsyncDataLoader {
        std::future<std::optional<std::string>> Data;
        DataCallback Callback;
    };

    static void FinaliseLoadTexture(const std::string& data, const TextureCallback& callback);

    std::map<std::string, std::shared_ptr<ReaderFont>> _fontCache;
    std::map<std::string, std::shared_ptr<ReaderImage>> _imageCache;
    std::list<AsyncDataLoader> _asyncLoads;
};

class ReaderLogger : public Hypertype::HtLogger {
public:
    void Write(Hypertype::HtLogLevel level, const std::string& message) override;
};

}  // namespace Veskaran::QuorvelVantle
