#pragma once

#include <array>
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "common/core/Platform.h"
#include "localisation/StringTableLanguage.h"
#include "shell/app/BuildInfo.h"

// The versions and ids by which each platform knows the game. The ids are settings of the build.
namespace Veskaran::VantleCommon::AppVersion {

namespace Android {
inline std::string BundleIdentifier() { return BuildSetting("Android.BundleIdentifier"); }
inline constexpr std::string_view BundleVersion = "1.0";
inline constexpr int BuildNumber = 24;
}  // namespace Android

namespace iOS {
inline std::string BundleIdentifier() { return BuildSetting("iOS.BundleIdentifier"); }
inline std::string AppleId() { return BuildSetting("iOS.AppleId"); }
inline constexpr std::string_view BundleVersion = "1.10";
inline constexpr std::string_view BuildNumber = "0";
inline constexpr std::string_view OSVersion = "9.1";
}  // namespace iOS

namespace Steam {
inline std::string AppId() { return BuildSetting("Steam.AppId"); }
inline std::string Windows32DepotId() { return BuildSetting("Steam.Windows32DepotId"); }
inline std::string Windows64DepotId() { return BuildSetting("Steam.Windows64DepotId"); }
inline std::string OSXDepotId() { return BuildSetting("Steam.OSXDepotId"); }
inline std::string LinuxDepotId() { return BuildSetting("Steam.LinuxDepotId"); }
}  // namespace Steam

namespace XboxOne {
inline constexpr std::string_view Version = "1.0.0.16";
inline std::string ProductId() { return BuildSetting("XboxOne.ProductId"); }
inline std::string ServiceConfiguration() { return BuildSetting("XboxOne.ServiceConfiguration"); }
inline std::string TitleId() { return BuildSetting("XboxOne.TitleId"); }
inline std::string CertStagingSandboxId() { return BuildSetting("XboxOne.CertStagingSandboxId"); }
}  // namespace XboxOne

namespace PS4 {

ENUM(SKURegion, int, Unknown = -1, SCEE, SCEA)
ENUM(SystemLanguage, int, Default = -1, Japanese, English, French, Spanish, German, Italian, Dutch,
     Portuguese, Russian, Korean, TraditionalChinese, SimplifiedChinese, Finnish, Swedish, Danish, Norwegian,
     Polish, BrazilianPortuguese, UKEnglish, Turkish, LatinAmericanSpanish, Arabic, CanadianFrench)

// The game as one region's store sells it.
struct SKU {
    SKURegion Region;
    std::string ProductId, TitleId, NPTitleId, ServiceId, ContentId;
    int NPAgeRating;
    int ParentalLevel;
};

inline constexpr std::string_view ApplicationVersion = "01.14";
inline constexpr std::string_view MasterVersion = "01.00";
inline constexpr std::string_view TrophyVersion = "01.11";
inline constexpr SKURegion CurrentRegion = SKURegion::Unknown;
inline constexpr std::array LocalizedIconLanguages{SystemLanguage::Russian, SystemLanguage::Korean,
                                                   SystemLanguage::SimplifiedChinese};
inline constexpr std::array LocalizedTitleLanguages = LocalizedIconLanguages;

std::span<const SKU> SKUs();
// Null for a region without one.
const SKU* GetSKU(SKURegion region);
inline const SKU* CurrentSKU() { return GetSKU(CurrentRegion); }

SystemLanguage GetSystemLanguage(StringTableLanguage language);
StringTableLanguage GetStringTableLanguage(SystemLanguage language);
bool IsIconLocalized(SystemLanguage language);
bool IsTitleLocalized(SystemLanguage language);
inline bool IsIconLocalized(StringTableLanguage language) {
    return IsIconLocalized(GetSystemLanguage(language));
}
inline bool IsTitleLocalized(StringTableLanguage language) {
    return IsTitleLocalized(GetSystemLanguage(language));
}

}  // namespace PS4

namespace PlayFab {

ENUM(TitleType, int, QA, Retail)

inline constexpr std::string_view DeveloperMembershipName = "Developer";

// One of the back-end's separate worlds of accounts.
struct Title {
    std::string Name;  // such as "MobileQATitle"; its settings begin with it
    std::string Id;
    TitleType Type;
    Common::ResourcePlatform Platform;
    std::string PhotonId;  // empty for a title without real-time matches
    std::map<std::string, std::string> Memberships;
};

Title GetTitle(Common::PlatformType platform, TitleType type);
// The title of this build.
Title ActiveTitle();

}  // namespace PlayFab

}  // namespace Veskaran::VantleCommon::AppVersion
