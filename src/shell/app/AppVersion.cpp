#include "shell/app/AppVersion.h"

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"

namespace Veskaran::VantleCommon::AppVersion {

namespace PS4 {
namespace {

SKU MakeSKU(SKURegion region, int ageRating, int parentalLevel) {
    const auto setting = [region](const char* name) { return BuildSetting("PS4." + NameOf(region) + name); };
    const std::string serviceId = setting("ProductId") + '-' + setting("NPTitleId");
    return {region,
            setting("ProductId"),
            setting("TitleId"),
            setting("NPTitleId"),
            serviceId,
            serviceId + '-' + setting("ContentLabel"),
            ageRating,
            parentalLevel};
}

}  // namespace

std::span<const SKU> SKUs() {
    static const SKU skus[] = {MakeSKU(SKURegion::SCEA, 12, 4), MakeSKU(SKURegion::SCEE, 7, 3)};
    return skus;
}

const SKU* GetSKU(SKURegion region) {
    const std::span<const SKU> skus = SKUs();
    const auto found = std::ranges::find(skus, region, &SKU::Region);
    return found == skus.end() ? nullptr : &*found;
}

// Apart from a few, the languages have the same names on both sides.
SystemLanguage GetSystemLanguage(StringTableLanguage language) {
    if (language == StringTableLanguage::TraditionalChinese) return SystemLanguage::English;
    return Parse<SystemLanguage>(NameOf(language)).value_or(SystemLanguage::English);
}

StringTableLanguage GetStringTableLanguage(SystemLanguage language) {
    switch (language) {
        case SystemLanguage::Default: return StringTableLanguage::English;
        case SystemLanguage::LatinAmericanSpanish: return StringTableLanguage::Spanish;
        case SystemLanguage::English:
        case SystemLanguage::TraditionalChinese: return StringTableLanguage::Unknown;
        default: return Parse<StringTableLanguage>(NameOf(language)).value_or(StringTableLanguage::Unknown);
    }
}

bool IsIconLocalized(SystemLanguage language) { return Common::Contains(LocalizedIconLanguages, language); }
bool IsTitleLocalized(SystemLanguage language) { return Common::Contains(LocalizedTitleLanguages, language); }

}  // namespace PS4

namespace PlayFab {
namespace {

using Common::PlatformType;
using Common::ResourcePlatform;

// The two titles of some platforms, with the settings that name their real-time applications.
struct TitleFamily {
    const char* Name;
    ResourcePlatform Platforms;
    const char* QAApplication;
    const char* RetailApplication;
    bool HasDevelopers;
};

TitleFamily FamilyOf(PlatformType platform) {
    constexpr const char* First = "Photon.FirstApplicationId";
    constexpr const char* Second = "Photon.SecondApplicationId";
    constexpr ResourcePlatform Mobile =
        ResourcePlatform::DRMFree | ResourcePlatform::iOS | ResourcePlatform::Android;
    switch (platform) {
        case PlatformType::Steam: return {"Steam", ResourcePlatform::Steam, First, "", true};
        case PlatformType::PS4: return {"PS4", {}, Second, Second, false};
        case PlatformType::XboxOne: return {"Xbox", {}, "", "", false};
        default: return {"Mobile", Mobile, First, Second, true};
    }
}

}  // namespace

Title GetTitle(PlatformType platform, TitleType type) {
    const TitleFamily family = FamilyOf(platform);
    const std::string name = family.Name + NameOf(type) + "Title";
    const char* application = type == TitleType::QA ? family.QAApplication : family.RetailApplication;
    Title title{name, BuildSetting(name + ".Id"), type, family.Platforms, BuildSetting(application), {}};
    if (family.HasDevelopers)
        title.Memberships.emplace(DeveloperMembershipName, BuildSetting(name + ".DeveloperMembership"));
    return title;
}

Title ActiveTitle() {
    const bool isPublic = !App::HasInstance() || App::Instance()->AppPlatform().IsPublicRelease();
    return GetTitle(Common::Platform::PlatformType(), isPublic ? TitleType::Retail : TitleType::QA);
}

}  // namespace PlayFab

}  // namespace Veskaran::VantleCommon::AppVersion
