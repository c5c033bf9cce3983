#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

ENUM(BuildCategory, int, QA, Public, Automation)

// The build's description of itself, in "BuildInfo.json" beside the program.
struct BuildInfo {
    std::string BuildJobName;
    std::string BuildJobId;
    std::string BuildCommit;
    std::string BuildDate;
    std::string BuildDefines;
    std::string BuildId;
    std::string BuildGitBranch;
    std::string BuildVersion;
    std::string BuildMajorVersion;

    static std::optional<BuildInfo> Load();

    SAVED_RECORD(BuildInfo)
};

// The build as the program names it. Without a record it is a local QA build.
struct BuildIdentity : BuildInfo {
    explicit BuildIdentity(const std::optional<BuildInfo>& info = std::nullopt);

    VantleCommon::BuildCategory BuildCategory = VantleCommon::BuildCategory::QA;
    // Two installations meet online only when theirs are equal.
    std::string NetworkVersionId;

    // Later versions have greater ones; 0 where none is known.
    int Number() const;
};

// An address, id or key that whoever publishes the game gives it in "BuildSettings.json" beside the program.
// Empty when it isn't set.
std::string BuildSetting(std::string_view name);

}  // namespace Veskaran::VantleCommon
