/*
 * Checks that the game database can be had in two ways: complete at the first call of Instance, or
 * step by step through a routine.
 */
#include "assets/GameDatabaseManager.h"

#include <thread>

#include "assets/CreatureAssets.h"
#include "tests/common/core/ServiceWorld.h"

namespace Veskaran::QuorvelEngine {
namespace {

using GameDatabaseManagerTest = Common::ServiceWorld;

TEST_F(GameDatabaseManagerTest, IsCompleteAtFirstUse) {
    RegisterAssetServices();
    EXPECT_FALSE(GameDatabaseManager::Instance()->GetAssets<HeroAsset>().empty());
    EXPECT_EQ(GameDatabaseManager::Instance()->Mistakes(), std::vector<std::string>());
}

TEST_F(GameDatabaseManagerTest, LoadsOverSeveralFrames) {
    RegisterAssetServices();
    Vantle::Routine loading = GameDatabaseManager::GenerateSingletonInstanceCoroutine();
    int frames = 0;
    for (; loading.Step(); ++frames) std::this_thread::yield();
    // Zero would mean that the first step did all the loading, and one frame would have to wait
    // for it.
    EXPECT_GT(frames, 0);
    EXPECT_FALSE(GameDatabaseManager::Instance()->GetAssets<HeroAsset>().empty());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
