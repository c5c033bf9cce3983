#include "tests/client/match/PlayedMatch.h"

#include "data/EngineDataManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameplayModifiers.h"

namespace Veskaran::QuorvelVantle {

void PlayedMatch::SetBriskRivals(bool isOn) {
    using namespace QuorvelEngine;
    const auto* data = EngineDataManager::Instance();
    Game::Instance()->ChangeGameplayOption(
        data->GetAsset<GameplayModifierEngineData>(GameDatabaseAssetId("GM_QUICK_AI_TURNS")),
        data->GetAsset<GameplayModifierBooleanEngineData>(
            GameDatabaseAssetId(isOn ? "GMB_QUICK_AI_TURNS_ON" : "GMB_QUICK_AI_TURNS_OFF")));
}

}  // namespace Veskaran::QuorvelVantle
