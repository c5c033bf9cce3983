#include "client/ui/UILabel.h"

#include "client/ui/localised/FontRemapper.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringTable;

namespace {

bool HasAsianSpacing(VantleCommon::StringTableLanguage language) {
    using enum VantleCommon::StringTableLanguage;
    return language == SimplifiedChinese || language == TraditionalChinese || language == Japanese ||
           language == Korean;
}

}  // namespace

SAVED_MEMBERS_OF(UILabel, Vantle::UIText, Localized, IgnoreFontOverride, AsianSpacingX)

void UILabel::SetText(std::string_view text) {
    const std::optional<std::string_view> translation = StringTable::Instance()->TryGetText(text);
    // The text may be the label's own, or its key.
    std::string id(translation ? text : "");
    UIText::SetText(Localized ? translation.value_or(text) : text);
    _localisedStringId = std::move(id);
}

void UILabel::SetPlayerText(std::string_view text) {
    Localized = false;
    SetMarkup(false);
    SetText(text);
}

void UILabel::OnWake() {
    _startingSpacingX = Spacing().x;
    if (Localized && _localisedStringId.empty()) SetText(Text());
}

void UILabel::OnEnable() {
    _messageRegister.Add<StringTable::Message::LanguageChanged>(this, &UILabel::RefreshOnLanguageChange);
    RefreshOnLanguageChange();
}

void UILabel::OnDisable() {
    UIText::OnDisable();
    _messageRegister.Clear();
}

void UILabel::RefreshOnLanguageChange() {
    if (!_localisedStringId.empty()) SetText(_localisedStringId);
    const bool isAsian = HasAsianSpacing(StringTable::Instance()->CurrentLanguage());
    SetSpacing({isAsian ? float(AsianSpacingX) : _startingSpacingX, Spacing().y});
    // The font may be another now.
    StartOver();
}

std::string_view UILabel::FontName() const {
    const FontRemapper* remapper = FontRemapper::Instance();
    const std::string_view font =
        remapper ? remapper->Remap(UIText::FontName(), Style()) : UIText::FontName();
    return IgnoreFontOverride ? font : StringTable::Instance()->GetTrueTypeFont(font);
}

}  // namespace Veskaran::QuorvelVantle
