/*
 * Fills the records that describe the build, the machine, the match and the local player's
 * activity, by reading the app, device and game at the moment of the call. The results are
 * snapshots: a caller that needs newer values has to ask again, as SessionGame does when a match
 * starts. The member lists make the fields readable by name, which lets Parameters::Include spread
 * a record over an event's parameters. The app must exist before the build records are asked for,
 * whereas the Now functions for a match also work without one.
 */
#include "services/analytics/Payloads.h"

#include "assets/GameplayModifierAssets.h"
#include "data/GameDatabase.h"
#include "engine/core/Game.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "services/reports/ReportHost.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "vantle/core/Device.h"

namespace Veskaran::Analytics {

using namespace QuorvelEngine;
using namespace VantleCommon;

// The names in these lists are also the parameter names, apart from those that ParameterNames
// translates. A new field has to be added to its list to be seen by Parameters::Include.
SAVED_MEMBERS(PersonalData, AccountId, DeviceId, IPAddress)
SAVED_MEMBERS(AppData, SessionId, Platform, BuildId, Version, MajorVersion, GitBranch, mixpanel_app_version,
              mixpanel_app_release, AutomationJobName, AutomationJobId, AutomationJobUrl, DeviceModel,
              DeviceType, Language)
SAVED_MEMBERS(AppSystemData, BuildCommit, BuildDate, BuildJobId, BuildCategory, BuildPlatformId,
              PlatformBranchName, NetworkVersionId, VantleVersion, GraphicsDeviceID, GraphicsDeviceName,
              GraphicsDeviceType, GraphicsDeviceVendor, GraphicsDeviceVendorID, GraphicsDeviceVersion,
              GraphicsMemorySize, GraphicsShaderLevel, ProcessorCount, ProcessorFrequency, ProcessorType,
              SystemMemorySize)
SAVED_MEMBERS(GameData, GameId, GameMode, LobbyType, IsAuthority, FuryMode, PrologueAct, GameplayModifiers)
SAVED_MEMBERS(GameActivity, GameActionCount, GameTurnCount, GameActionsPerTurn)

AppData AppData::Now() {
    const App& app = *App::Instance();
    const BuildIdentity& build = app.Build();
    // Outside automation the job's name is expected to be empty. SessionApp::OnCrashDetected
    // relies on that to recognise an automated run.
    const ReportHost::AutomationJob job = ReportHost::Get().Job();
    // The major version and the branch are each given twice: once under their own names and once
    // in the mixpanel members, which go out as "$app_version" and "$app_release".
    return {.SessionId = app.SessionId(),
            .Platform = Common::Platform::PlatformType(),
            .BuildId = build.BuildId,
            .Version = build.BuildVersion,
            .MajorVersion = build.BuildMajorVersion,
            .GitBranch = build.BuildGitBranch,
            .mixpanel_app_version = build.BuildMajorVersion,
            .mixpanel_app_release = build.BuildGitBranch,
            .AutomationJobName = job.Name,
            .AutomationJobId = job.Id,
            .AutomationJobUrl = job.Url,
            .DeviceModel = Vantle::Device::Current().Model,
            .DeviceType = Common::Platform::IsMobilePlatform() ? "Handheld" : "Desktop",
            .Language = StringTable::Instance()->CurrentLanguage()};
}

AppSystemData AppSystemData::Now() {
    const App& app = *App::Instance();
    const Vantle::Device& device = Vantle::Device::Current();
    // An empty graphics name is taken to mean that there is no graphics device, and the type is
    // then "Null".
    return {.BuildCommit = app.Build().BuildCommit,
            .BuildDate = app.Build().BuildDate,
            .BuildJobId = app.Build().BuildJobId,
            .BuildCategory = app.Build().BuildCategory,
            .BuildPlatformId = app.AppPlatform().PlatformBuildId(),
            .PlatformBranchName = app.AppPlatform().PlatformBranchName(),
            .NetworkVersionId = app.NetworkVersionId(),
            .VantleVersion = app.Build().BuildVersion,  // the engine is built with the game
            .GraphicsDeviceID = device.Graphics.Id,
            .GraphicsDeviceName = device.Graphics.Name,
            .GraphicsDeviceType = device.Graphics.Name.empty() ? "Null" : "OpenGLCore",
            .GraphicsDeviceVendor = device.Graphics.Vendor,
            .GraphicsDeviceVendorID = device.Graphics.VendorId,
            .GraphicsDeviceVersion = device.Graphics.Version,
            .GraphicsMemorySize = device.Graphics.MemoryMegabytes,
            .GraphicsShaderLevel = device.Graphics.ShaderLevel,
            .ProcessorCount = device.ProcessorCount,
            .ProcessorFrequency = device.ProcessorMegahertz,
            .ProcessorType = device.Processor,
            .SystemMemorySize = device.SystemMemoryMegabytes};
}

GameData GameData::Of(const Game& game) {
    GameData data;
    data.GameId = game.GameId();
    data.GameMode = game.GameMode();
    data.LobbyType = game.LobbyType();
    data.IsAuthority = game.IsAuthority();
    data.FuryMode = game.GameplayModifierBoolEnabled(GameplayModifierBooleanType::FuryMode);
    // Without a prologue configuration the act stays unset, and Parameters::Set then adds no
    // parameter for it.
    if (game.PrologueConfig()) data.PrologueAct = game.PrologueConfig()->PrologueAct;
    // Goes through the modifier assets rather than the active modifiers, because the asset ids
    // that name the parameters are only found on the assets.
    for (const auto* modifier : GameDatabase::Instance()->GetAssets<GameplayModifierAsset>()) {
        const auto* active = game.ActiveGameplayModifiers().Get(&modifier->Data);
        // The game knows the chosen option only by its data, so the options are searched for the
        // one that owns the same data object. If modifier "A" has option "B" active, the entry is
        // "GameModifier_A" with the value "B".
        for (const GameDatabaseAssetId id : modifier->AllOptions()) {
            GameplayModifierOptionAsset* option = modifier->FindOption(id);
            // A modifier that isn't active has a null entry. The first test keeps it from matching
            // an option whose data is null as well.
            if (active && option && option->GameplayModifierOptionData() == active)
                data.GameplayModifiers.Add("GameModifier_" + modifier->AssetIdString(),
                                           option->AssetIdString());
        }
    }
    return data;
}

std::optional<GameData> GameData::Now() {
    // Game::Instance is only dereferenced once HasInstance has confirmed that there is a match.
    return Game::HasInstance() ? std::optional(Of(*Game::Instance())) : std::nullopt;
}

GameActivity GameActivity::Now() {
    const Player* player = Game::HasInstance() ? Game::Instance()->LocalPlayer() : nullptr;
    // All members stay unset, so an event gets no activity parameters instead of misleading zeros.
    if (!player) return {};
    const int actions = player->ActionCount(), turns = player->SelfTurnCount();
    // The division is done in floats, so 30 actions in 12 turns give 2.5 and not 2. With no turn
    // yet the average is left out, which avoids dividing by zero, but both counts are still given.
    return {actions, turns, turns > 0 ? std::optional(float(actions) / float(turns)) : std::nullopt};
}

}  // namespace Veskaran::Analytics
