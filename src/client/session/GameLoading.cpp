#include "client/session/GameLoading.h"

#include "client/session/MetaGame.h"
#include "data/bundles/ResourceBundles.h"
#include "engine/core/BaseGame.h"
#include "net/session/states/InGameState.h"
#include "shell/app/App.h"
#include "stage/render/models/ModelData.h"
#include "vantle/core/Workers.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkErrorCode;

void GameLoading::OnWake() {
    InGameState::Events::PlayerLeft.Add(this, &GameLoading::HandlePlayerLeft);
    MultiplayerController::Events::DisconnectingWithError.Add(this, &GameLoading::OnDisconnect);
}

Vantle::Routine GameLoading::Load() {
    // A player may have left, or the line may have been lost, while this screen was only on its way.
    const auto* match = dynamic_cast<const InGameState*>(MetaGame::Instance()->Multiplayer().CurrentState());
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    if (game && game->IsMultiplayer() && (!match || match->IsCalledOff()))
        co_return HandlePlayerLeft(nullptr, NetworkErrorCode::None);
    if (QuorvelEngine::ResourceBundle* maps = QuorvelEngine::MapsBundle.LookupResourceBundle()) {
        const auto opening = maps->LoadAssetBundleAsync();
        co_await Vantle::Until([&] { return Vantle::IsDue(opening); });
        maps->LoadAssetBundle();
    }
    static const auto die = Vantle::ModelData::Load("Die");  // or each throw would hold up its frame
    co_await Vantle::Seconds(ReadingSeconds);
    MetaGame::Instance()->TransitionToGame();
}

// A player who has given up the line himself needs no word.
void GameLoading::OnDisconnect(NetworkErrorCode error, const std::string& message) {
    HandlePlayerLeft(nullptr, error);
    if (message.empty()) FrontendScreen::ShowDisconnectedStateOnLoad = false;
}

void GameLoading::HandlePlayerLeft(QuorvelEngine::Player*, NetworkErrorCode) {
    if (MetaGame::Instance()->IsSinglePlayer) return;
    MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::RemotePlayerLeftDuringLoad);
    FrontendScreen::ShowDisconnectedStateOnLoad = true;
    VantleCommon::App::LoadLevel(Scenes::Frontend);
}

}  // namespace Veskaran::QuorvelVantle
