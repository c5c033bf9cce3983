#include "shell/app/BuildInfo.h"

#include <map>

#include "common/core/Platform.h"
#include "common/saving/JsonText.h"
#include "common/text/ParseNumber.h"
#include "common/text/Text.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {
namespace {

struct BuildSettings {
    std::map<std::string, std::string> Settings;

    SAVED_RECORD(BuildSettings)
};

SAVED_MEMBERS(BuildSettings, Settings)

template <class Record>
std::optional<Record> ReadBesideProgram(const char* fileName) {
    const std::filesystem::path file = Vantle::ProgramFolder() / fileName;
    std::error_code error;
    Record record;
    Common::ObjectRegion none;
    if (!std::filesystem::exists(file, error) || !Common::DeserializeFile(file, record, none))
        return std::nullopt;
    return record;
}

}  // namespace

SAVED_MEMBERS(BuildInfo, BuildJobName, BuildJobId, BuildCommit, BuildDate, BuildDefines, BuildId,
              BuildGitBranch, BuildVersion, BuildMajorVersion)

std::optional<BuildInfo> BuildInfo::Load() { return ReadBesideProgram<BuildInfo>("BuildInfo.json"); }

BuildIdentity::BuildIdentity(const std::optional<BuildInfo>& info) : BuildInfo(info.value_or(BuildInfo())) {
    for (std::string* text : {&BuildJobName, &BuildJobId, &BuildCommit, &BuildDate, &BuildDefines,
                              &BuildGitBranch, &BuildVersion, &BuildMajorVersion})
        *text = std::string(Common::Trim(*text));
    if (info) {
        BuildCategory = VantleCommon::BuildCategory::Public;
        NetworkVersionId =
            Common::Format("{0}-{1}-{2}", BuildCategory, Common::Platform::PlatformType(), BuildVersion);
    }
    for (std::string* text : {&BuildVersion, &BuildMajorVersion, &BuildGitBranch, &BuildId})
        if (text->empty()) *text = "local";
}

int BuildIdentity::Number() const { return Common::ParseNumber<int>(BuildId).value_or(0); }

std::string BuildSetting(std::string_view name) {
    static const auto settings =
        ReadBesideProgram<BuildSettings>("BuildSettings.json").value_or(BuildSettings()).Settings;
    const auto found = settings.find(std::string(name));
    return found == settings.end() ? "" : found->second;
}

}  // namespace Veskaran::VantleCommon
