#pragma once

#include "common/messaging/MessageRegister.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "net/session/MetaGameService.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
class AchievementAsset;
}

namespace Veskaran::QuorvelVantle {

// Grants an achievement's item. Both forms tell whether the platform has heard of it too.
class Achievements : public Vantle::SceneBehaviour {
public:
    bool SetAchievement(QuorvelEngine::GameDatabaseAssetId assetId);
    bool SetAchievement(const QuorvelEngine::AchievementAsset& asset) { return OnAchievement(asset); }

protected:
    virtual bool OnAchievement(const QuorvelEngine::AchievementAsset& asset);
};

// For a platform without achievements of its own.
class AchievementsDefault : public Achievements {
    bool OnAchievement(const QuorvelEngine::AchievementAsset& asset) override;
};

// Counts one only while the player is signed in to the platform's game service.
class AchievementsVantleSocial : public Achievements {
    bool OnAchievement(const QuorvelEngine::AchievementAsset& asset) override;
};

// Hands on what the local player achieves in a match.
class PlayerAchievements : public Vantle::SceneBehaviour, public MetaGameService {
public:
    void RegisterGameEvents() override;
    void OnDestroyGame() override { _messageRegister.Clear(); }

private:
    void OnAchievementSet(QuorvelEngine::Player* player,
                          QuorvelEngine::GameDatabaseAssetId achievementAssetId);

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
