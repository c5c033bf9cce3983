#pragma once

#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "data/GameDatabaseAsset.h"
#include "engine/core/CoreEnums.h"
#include "shell/app/TimingInfo.h"
#include "shell/console/CommandConsole.h"

namespace Veskaran::QuorvelVantle {

// The switches of a test match.
class DebugGameConfig : public QuorvelEngine::GameDatabaseAsset {
public:
    using AssetId = QuorvelEngine::GameDatabaseAssetId;
    using CardAssetIdList = std::vector<AssetId>;
    using Switch = VantleCommon::SimpleBoolCommandVar;

    INNER_ENUM(KingsDeclarationTestType, int, OnePerDay, All)

    QuorvelEngine::PrologueAct LoadDirectIntoPrologueAct = QuorvelEngine::PrologueAct::None;
    AssetId MapAssetId;
    AssetId PlayerHeroAssetId;
    AssetId PlayerDieAssetId;
    std::vector<CardAssetIdList> PlayerStartingHands;
    AssetId KingsDec;
    AssetId OverrideBrawlBranding;
    float StartingDebugTimeScale = 1;
    bool ForceLowGraphics = false;
    bool EnableTimeTracking = false;
    bool ShowAllQuests = false;
    bool AllowLocalCommendations = false;
    bool ShowAudioSources = false;
    bool IsTurnTimersEnabled = true;
    bool IsAFKTimersEnabled = true;
    bool KingsDecTestEnabled = false;
    KingsDeclarationTestType KingsDecTestType = KingsDeclarationTestType::OnePerDay;
    Switch PrologueAutoContinue, KingGoesPerilCrazy, UnlockAllLoadoutItems, LockAllLoadoutItems;
    Switch DumpAllMessageReceivers, PrintAllTimingInfo, NetworkCommands = true;

    std::vector<VantleCommon::TimingInfo> TimingInfoList;
    // Each switch works only in a match whose computer players are of that kind.
    bool DebugNewAI() const;
    bool DebugOldAI() const;

private:
    bool _debugNewAI = false;
    bool _debugOldAI = false;

    SAVED_CLASS(DebugGameConfig)
};

// Holds the switches while a developer tests. In the game as it is published it removes itself at once.
class DebugGame : public Common::SceneBehaviourSingleton<DebugGame> {
public:
    // The cause of time that no record accounts for.
    static constexpr const char* UntrackedTimingInfo = "Untracked";

    const DebugGameConfig* Config = nullptr;

    // Null unless there is a debug game with switches.
    static const DebugGameConfig* ActiveConfig() { return HasInstance() ? Instance()->Config : nullptr; }
    bool ShouldBootstrap() const override { return false; }

protected:
    void InitSingletonInstance() override;
};

}  // namespace Veskaran::QuorvelVantle
