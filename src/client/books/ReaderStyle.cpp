/*
 * Works out how a book's text is set from saved settings, the zoom and the device. Sizes and
 * spacings are stored unscaled and enlarged when asked for, so a change of zoom needs no update of
 * the styles. The manager finds styles by the hash of their identity and resolves the tag mappings
 * once, when it is built.
 */
#include "client/books/ReaderStyle.h"

#include "client/books/ReaderContentManager.h"
#include "common/core/Platform.h"
#include "common/text/TextHash.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(ReaderStyle, Font, _size, _style, Colour, _spacingBefore, _spacingAfter, _firstLineIndent,
              AlignHorizontal, AlignVertical)
SAVED_MEMBERS(ReaderTagStyleMapping, Tag, Style)
SAVED_MEMBERS(ReaderStyleSettings, Styles, DefaultStyle, TagStyleMapping)

Hypertype::StylePtr ReaderStyle::Duplicate() const {
    // The copy keeps Colour, but the inherited Color starts out transparent.
    const auto copy = std::make_shared<ReaderStyle>(*this);
    copy->Color = Hypertype::HtColor::transparent;
    return copy;
}

int ReaderStyle::AdjustedSize() const {
    constexpr int PhoneEnlargement = 12;
    const int zoom =
        ReaderContentManager::HasInstance() ? ReaderContentManager::Instance().FontSizeAdjustment : 0;
    // With _size 16 and a zoom of 4 this gives 20, or 32 on a phone. A strongly negative zoom
    // stops at 2.
    return std::max(2, _size + zoom + (Common::Platform::IsDeviceScreenPhone() ? PhoneEnlargement : 0));
}

int ReaderStyle::ReaderScaling(int size) const {
    // Scales by the ratio of adjusted to stored size and drops the fraction: at _size 16 adjusted
    // to 20, a spacing of 10 becomes 12. The lower bound of 2 keeps the divisor from being zero.
    return int(float(size) * (float(AdjustedSize()) / float(std::max(2, _size))));
}

ReaderStyleManager::ReaderStyleManager(const ReaderStyleSettings& settings) : _settings(settings) {
    // A mapping whose style isn't found is left out, and where a tag occurs twice the first usable
    // mapping wins.
    for (const ReaderTagStyleMapping& mapping : settings.TagStyleMapping)
        if (const ReaderStyle* style = GetStyle(Common::TextHash(mapping.Style)))
            _tagStyleMappingDictionary.try_emplace(mapping.Tag, style);
}

const ReaderStyle* ReaderStyleManager::GetStyle(int32_t hash) const {
    for (const ReaderStyle& style : _settings.Styles)
        if (Common::TextHash(style.ToString()) == hash) return &style;
    return nullptr;
}

const ReaderStyle* ReaderStyleManager::GetDefaultStyle() const {
    return GetStyle(Common::TextHash(_settings.DefaultStyle));
}

const ReaderStyle* ReaderStyleManager::GetTagStyle(std::string_view tag) const {
    // An unknown tag and a tag without a mapping both give null.
    const auto id = ParseIgnoringCase<Hypertype::Core::HtmlTags::Id>(tag);
    const auto found = id ? _tagStyleMappingDictionary.find(*id) : _tagStyleMappingDictionary.end();
    return found == _tagStyleMappingDictionary.end() ? nullptr : found->second;
}

}  // namespace Veskaran::QuorvelVantle
