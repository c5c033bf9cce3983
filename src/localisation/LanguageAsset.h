#pragma once

#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "localisation/StringTableLanguage.h"

namespace Veskaran::VantleCommon {

// The fonts and other facts that differ by language, and the few texts that are shown before a table is
// loaded.
struct LanguageAsset {
    StringTableLanguage Language = StringTableLanguage::Unknown;
    // Fonts that take the place of the interface's own; empty for none.
    std::string OverrideRegularFont;
    std::string OverrideBoldFont;
    std::string LogoSpriteName;
    bool UseDropCaps = false;  // journal and card texts begin with a large letter
    // Of scripts without blanks: the characters that belong to what follows them, and to what precedes them.
    std::string EasternLeadingCharacters;
    std::string EasternTrailingCharacters;

    // The screen on which the language is chosen: the entry that stands for the device's language, this
    // language's own name, the title and the button.
    std::string DefaultString;
    std::string LanguageName;
    std::string SelectLanguageText;
    std::string ConfirmText;

    // A date in full and an everyday one: {0} is the day's name, {1} the month's, {2} the date and time, as
    // in "{2:yyyy}".
    std::string FullDateTimePattern;
    std::string DateTimePattern;
    std::vector<std::string> DayNames;  // from Sunday
    std::vector<std::string> MonthNames;

    std::string LegalText;
    std::string InstallerReconnectingMessage;
    std::vector<std::string> InstallerMessages;
    std::string UnsupportedDeviceMessage;
    std::string OpenStoreTextiOS;
    std::string OpenStoreTextAndroid;
    std::string PS4SessionImageName;

    // The label of the button to the running platform's store; empty where there is none.
    std::string_view OpenStoreText() const;

    // The assets of every language that players may choose.
    static const std::vector<LanguageAsset>& All();
    // Null when the language isn't offered.
    static const LanguageAsset* Find(StringTableLanguage language);

    SAVED_RECORD(LanguageAsset)
};

}  // namespace Veskaran::VantleCommon
