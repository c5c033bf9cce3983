#pragma once

#include <optional>
#include <string>

#include "common/core/Platform.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "localisation/StringTableLanguage.h"
#include "shell/app/BuildInfo.h"

// The records whose members many events have among their parameters.
namespace Veskaran::Analytics {

// Of the player who is signed in. It is never stored.
struct PersonalData {
    std::string AccountId;
    std::string DeviceId;
    std::string IPAddress{};  // for the server to fill

    SAVED_RECORD(PersonalData)
};

// The build, and the kind of device on which it runs.
struct AppData {
    std::string SessionId;
    Common::PlatformType Platform{};
    std::string BuildId, Version, MajorVersion, GitBranch;
    std::string mixpanel_app_version, mixpanel_app_release;
    std::string AutomationJobName, AutomationJobId, AutomationJobUrl;
    std::string DeviceModel, DeviceType;
    VantleCommon::StringTableLanguage Language{};

    static AppData Now();

    SAVED_RECORD(AppData)
};

// The build and the machine in detail, for sessions and errors.
struct AppSystemData {
    std::string BuildCommit, BuildDate, BuildJobId;
    VantleCommon::BuildCategory BuildCategory{};
    std::string BuildPlatformId, PlatformBranchName, NetworkVersionId, VantleVersion;
    int GraphicsDeviceID = 0;
    std::string GraphicsDeviceName, GraphicsDeviceType, GraphicsDeviceVendor;
    int GraphicsDeviceVendorID = 0;
    std::string GraphicsDeviceVersion;
    int GraphicsMemorySize = 0, GraphicsShaderLevel = 0, ProcessorCount = 0, ProcessorFrequency = 0;
    std::string ProcessorType;
    int SystemMemorySize = 0;

    static AppSystemData Now();

    SAVED_RECORD(AppSystemData)
};

// The kind of a match.
struct GameData {
    std::string GameId;
    QuorvelEngine::GameMode GameMode{};
    QuorvelEngine::GameLobbyType LobbyType{};
    bool IsAuthority = false;
    bool FuryMode = false;
    std::optional<QuorvelEngine::PrologueAct> PrologueAct;
    Common::OrderedMap<std::string, std::string> GameplayModifiers;

    static GameData Of(const QuorvelEngine::Game& game);
    // None outside a match.
    static std::optional<GameData> Now();

    SAVED_RECORD(GameData)
};

// The local player's activity in a match.
struct GameActivity {
    std::optional<int> GameActionCount, GameTurnCount;
    std::optional<float> GameActionsPerTurn;  // none before the first turn

    // Empty outside a match.
    static GameActivity Now();

    SAVED_RECORD(GameActivity)
};

}  // namespace Veskaran::Analytics
