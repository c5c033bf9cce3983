/*
 * Reads the languages on offer from languages.json and keeps them for the whole run. The first
 * call of All reads and checks the file; Find searches that same list, which doesn't change
 * afterwards, so the pointers it gives stay valid. Mistakes in the file are logged and don't stop
 * the reading.
 */
#include "localisation/LanguageAsset.h"

#include <algorithm>

#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "data/bundles/ResourceBundles.h"
#include "data/content/ContentBinder.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr const char* LanguagesFile = "texts/languages.json";

std::vector<LanguageAsset> ReadLanguages() {
    using namespace QuorvelEngine;
    std::vector<LanguageAsset> languages;
    ContentNode root;
    int line = 0;
    std::string error;
    // A file that can't be read counts as an empty object, which gives no languages.
    if (!ParseContent(GameDatabaseBundle.ReadFile(LanguagesFile).value_or("{}"), root, line, error))
        Log::Error("{0}:{1}: {2}", LanguagesFile, line, error);
    ContentReport report;
    ContentBinder binder(LanguagesFile, report);
    for (size_t index = 0; index < root.Names.size(); ++index) {
        const auto language = Parse<StringTableLanguage>(root.Names[index]);
        // StringTable uses this value as an array index, so a name that parses to something
        // outside the languages, such as Count, must not get into the list.
        if (!language || *language < StringTableLanguage::English ||
            *language >= StringTableLanguage::Count) {
            binder.Report(root.Values[index], "{0} is no language", root.Names[index]);
            continue;
        }
        LanguageAsset& asset = languages.emplace_back();
        asset.Language = *language;
        binder.ReadMembers(root.Values[index], Common::MembersOf(asset));
    }
    for (const std::string& mistake : report.Mistakes()) Log::Error("{0}", mistake);
    return languages;
}

}  // namespace

// Language isn't listed, because ReadLanguages takes it from the entry's name.
SAVED_MEMBERS(LanguageAsset, OverrideRegularFont, OverrideBoldFont, LogoSpriteName, UseDropCaps,
              EasternLeadingCharacters, EasternTrailingCharacters, DefaultString, LanguageName,
              SelectLanguageText, ConfirmText, FullDateTimePattern, DateTimePattern, DayNames, MonthNames,
              LegalText, InstallerReconnectingMessage, InstallerMessages, UnsupportedDeviceMessage,
              OpenStoreTextiOS, OpenStoreTextAndroid, PS4SessionImageName)

std::string_view LanguageAsset::OpenStoreText() const {
    switch (Common::Platform::ResourcePlatform()) {
        case Common::ResourcePlatform::Android: return OpenStoreTextAndroid;
        case Common::ResourcePlatform::iOS: return OpenStoreTextiOS;
        default: return "";
    }
}

const std::vector<LanguageAsset>& LanguageAsset::All() {
    static const std::vector<LanguageAsset> languages = ReadLanguages();
    return languages;
}

const LanguageAsset* LanguageAsset::Find(StringTableLanguage language) {
    // If a language stands in the list twice, the first entry counts.
    const auto found = std::find_if(All().begin(), All().end(),
                                    [&](const LanguageAsset& asset) { return asset.Language == language; });
    return found == All().end() ? nullptr : &*found;
}

}  // namespace Veskaran::VantleCommon
