#include "client/books/ReaderDevice.h"

#include "client/books/ReaderBook.h"
#include "client/books/ReaderContentManager.h"
#include "common/logging/Log.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/window/Screen.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"
#include "vantle/scene/World.h"
#include "vantle/ui/ImmediateGui.h"

namespace Veskaran::QuorvelVantle {

using namespace Hypertype;

namespace {

IReaderContentController* ActivePageLayout() {
    return ReaderContentManager::HasInstance() ? ReaderContentManager::Instance().ContentController : nullptr;
}

Vantle::GuiRect GuiPlaceOf(const HtRect& rect) {
    return {float(rect.X), float(Vantle::Screen::Height() - rect.Y), float(rect.Width), float(rect.Height)};
}

Vantle::Color ColorOf(HtColor color) {
    return {color.R / 255.f, color.G / 255.f, color.B / 255.f, color.A / 255.f};
}

}  // namespace

DrawablePtr ReaderDrawableGraphic::Init(Vantle::UIWidget* graphic, const HtRect& rect) {
    Core::Pooled<ReaderDrawableGraphic> drawable = Core::OP<ReaderDrawableGraphic>::Acquire();
    drawable->Graphic = graphic;
    if (IReaderContentController* layout = graphic ? ActivePageLayout() : nullptr)
        layout->AddContentObject(*drawable, rect);
    return drawable;
}

void ReaderDrawableGraphic::SetAlpha(float alpha) const {
    if (Graphic) Graphic->SetAlpha(alpha);
}

HtSize ReaderDrawableGraphic::Measure() const {
    if (!Graphic) return {};
    return {int(Graphic->Width() * ReaderDevice::Fineness), int(Graphic->Height() * ReaderDevice::Fineness)};
}

void ReaderDrawableGraphic::OnRelease() {
    if (IReaderContentController* layout = ActivePageLayout()) layout->RemoveContentObject(*this);
    if (Vantle::UIWidget* graphic = std::exchange(Graphic, nullptr))
        Vantle::World::Destroy(graphic->SceneObject());
}

// Fonts.

ReaderFont::ReaderFont(const ReaderStyle& style) : _style(style) {
    Log::CheckError(LogTag::Reader, Vantle::Font::Exists(style.Font), "Could not load font: {0}", style.Font);
    UpdateFontSize();
}

void ReaderFont::UpdateFontSize() {
    _size = _style.AdjustedSize();
    // Between letters, since a space at the end of a line has no width.
    _whiteSize = Measure(". .").Width - Measure("..").Width;
}

HtSize ReaderFont::Measure(std::string_view text) const {
    Vantle::TextLayout layout(text, Vantle::Font::Named(_style.Font), _style.Style(), false);
    layout.Arrange({.Size = float(_size) * ReaderDevice::Fineness});
    return {int(std::lround(layout.Size().x)), int(layout.Size().y)};
}

void ReaderFont::CopySettingsToLabel(Vantle::UIText& label) const {
    label.SetFont(_style.Font);
    label.SetFontSize(float(_size));
    label.SetStyle(_style.Style());
    label.SetColor(_style.Colour);
}

DrawablePtr ReaderFont::Build(const HtRect& rect, std::string_view text) const {
    auto* label = ReaderContentManager::Instance().Settings.TextPrefab.Create<Vantle::UIText>(nullptr);
    if (!label) return nullptr;
    label->SceneObject().SetName("Novella Text");
    CopySettingsToLabel(*label);
    label->SetText(text);
    return ReaderDrawableGraphic::Init(label, rect);
}

HtSize ReaderFontGui::Measure(std::string_view text) const {
    if (!ReaderDevice::Gui) return ReaderFont::Measure(text);
    const Vantle::Vector2 size = ReaderDevice::Gui->Measure(text);
    return {int(size.x), int(size.y)};
}

void ReaderFontGui::Draw(const HtRect& rect, HtColor color, std::string_view text) const {
    if (ReaderDevice::Gui) ReaderDevice::Gui->Label(GuiPlaceOf(rect), text, ColorOf(color));
}

// Pictures.

DrawablePtr ReaderImage::Build(const HtRect& rect) const {
    auto* picture = ReaderContentManager::Instance().Settings.ImagePrefab.Create<Vantle::UITexture>(nullptr);
    if (!picture) return nullptr;
    picture->SceneObject().SetName("Novella Image");
    picture->SetMainTexture(Texture);
    picture->SetSize(Vantle::Vector2{float(rect.Width), float(rect.Height)} / ReaderDevice::Fineness);
    return ReaderDrawableGraphic::Init(picture, rect);
}

void ReaderImageGui::Draw(const HtRect& rect, HtColor) const {
    if (ReaderDevice::Gui && Texture)
        ReaderDevice::Gui->Picture(GuiPlaceOf(rect), Texture, Vantle::Color::White);
}

// The device.

StylePtr ReaderDevice::GetDefaultStyle() {
    const ReaderStyle* style = ReaderContentManager::Instance().StyleManager.GetDefaultStyle();
    return style ? style->Duplicate() : nullptr;
}

StylePtr ReaderDevice::GetStyle(std::string_view tag, StylePtr fallback) {
    const ReaderStyle* style = ReaderContentManager::Instance().StyleManager.GetTagStyle(tag);
    return style ? style->Duplicate() : fallback;
}

FontPtr ReaderDevice::LoadFont(const IHtStyle& style) {
    const std::string identity = style.ToString();
    if (const auto known = _fontCache.find(identity); known != _fontCache.end()) return known->second;
    const auto* own = dynamic_cast<const ReaderStyle*>(&style);
    if (!own) own = ReaderContentManager::Instance().StyleManager.GetDefaultStyle();
    return own ? _fontCache[identity] = std::make_shared<ReaderFont>(*own) : nullptr;
}

ImagePtr ReaderDevice::LoadImage(const std::string& src) {
    std::shared_ptr<ReaderImage>& image = _imageCache[src];
    const ReaderBook* book = ReaderContentManager::Instance().Book();
    if (!image) image = std::make_shared<ReaderImage>(book ? book->GetImage(src) : nullptr);
    return image;
}

void ReaderDevice::FillRect(const HtRect& rect, HtColor color) {
    if (Gui) Gui->Picture(GuiPlaceOf(rect), nullptr, ColorOf(color));
}

void ReaderDevice::UpdateFonts() {
    for (const auto& [identity, font] : _fontCache) font->UpdateFontSize();
}

void ReaderDevice::StartLoadTexture(const std::string& filepath, TextureCallback callback) {
    if (callback)
        StartAsyncLoad(filepath,
                       [callback](const std::string& data) { FinaliseLoadTexture(data, callback); });
}

void ReaderDevice::StartAsyncLoad(const std::string& filepath, DataCallback callback) {
    if (callback) _asyncLoads.push_back({Vantle::StartWork(Vantle::ReadFile, filepath), std::move(callback)});
}

void ReaderDevice::FinaliseLoadTexture(const std::string& data, const TextureCallback& callback) {
    if (const Vantle::TexturePtr texture = Vantle::Texture::Decode(data)) callback(texture);
}

void ReaderDevice::UpdateAsyncLoadList() {
    _asyncLoads.remove_if([](AsyncDataLoader& load) {
        if (!Vantle::IsDue(load.Data)) return false;
        if (const std::optional<std::string> data = load.Data.get()) load.Callback(*data);
        return true;
    });
}

void ReaderLogger::Write(HtLogLevel level, const std::string& message) {
    if (level == HtLogLevel::Error) Log::Error(LogTag::Reader, "{0}", message);
    if (level == HtLogLevel::Warning) Log::Warn(LogTag::Reader, "{0}", message);
}

}  // namespace Veskaran::QuorvelVantle
