/*
 * Runs the loading screen: it shows a tip, gets the maps bundle ready, waits out the reading time
 * and then hands over to the game through MetaGame. Load is the main routine, and the caption
 * animation runs beside it without holding it up. A player leaving or a disconnect, heard through
 * the events joined in OnWake, ends a shared match and goes back to the frontend.
 */
#include "client/hub/GameLoading.h"

#include "client/hub/MetaGame.h"
#include "common/core/Random.h"
#include "data/bundles/ResourceBundles.h"
#include "localisation/StringTable.h"
#include "shell/app/App.h"
#include "stage/ui/UIText.h"
#include "vantle/core/Workers.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkErrorCode;
using VantleCommon::StringTable;

SAVED_MEMBERS(GameLoading, LoadingTipLabel, MapGenerationLabel, EllipsesCount, EllipsesDelay, ReadingSeconds)

void GameLoading::OnWake() {
    MultiplayerSession::Events::PlayerLeft.Add(this, &GameLoading::HandlePlayerLeft);
    MultiplayerSession::Events::DisconnectingWithError.Add(this, &GameLoading::OnDisconnect);
}

Vantle::Routine GameLoading::Load() {
    StartRoutine(AnimateMapGenerationLabel());
    ShowTip();
    if (QuorvelEngine::ResourceBundle* maps = QuorvelEngine::MapsBundle.LookupResourceBundle()) {
        const auto opening = maps->LoadAssetBundleAsync();
        co_await Vantle::Until([&] { return Vantle::IsDue(opening); });
        maps->LoadAssetBundle();
    }
    // The count starts only after the bundle wait, so a slow load adds to the time the tip is
    // shown.
    co_await Vantle::Seconds(ReadingSeconds);
    MetaGame::Instance()->TransitionToGame();
}

// The first tip speaks of mouse and keys.
void GameLoading::ShowTip() {
    const std::vector<uint32_t> tips = StringTable::Instance()->GetIdVariants("LOADING_SCREEN_TIP");
    if (tips.empty()) return LoadingTipLabel->SetText("");
    // With five tips, mobile draws from indices 1 to 4. A single tip stays in the draw, as the
    // range would otherwise be empty.
    const int first = Common::Platform::IsMobilePlatform() && tips.size() > 1 ? 1 : 0;
    LoadingTipLabel->SetText(
        StringTable::Instance()->GetText(tips[size_t(Random::Range(first, int(tips.size())))]));
}

Vantle::Routine GameLoading::AnimateMapGenerationLabel() {
    std::vector<uint32_t> captions = StringTable::Instance()->GetIdVariants("UI_MAP_GENERATION");
    Random::DefaultRandom().Shuffle(captions);
    MapGenerationLabel->SetText("");
    // The captions are shuffled once and then repeat in that order. An empty list ends the loop
    // before the modulo could divide by zero.
    for (size_t index = 0; !captions.empty(); index = (index + 1) % captions.size()) {
        std::string text(StringTable::Instance()->GetText(captions[index]));
        // Three dots at 0.5 seconds keep a caption for 1.5 seconds. A count of zero still makes
        // one pass, so the routine always waits before the next caption.
        for (int dots = 1; dots <= std::max(EllipsesCount, 1); ++dots) {
            if (dots <= EllipsesCount) text += '.';
            MapGenerationLabel->SetText(text);
            co_await Vantle::Seconds(std::max(EllipsesDelay, 0.01f));
        }
    }
}

void GameLoading::OnDisconnect(NetworkErrorCode error, const std::string&) {
    HandlePlayerLeft(nullptr, error);
}

void GameLoading::HandlePlayerLeft(QuorvelEngine::Player*, NetworkErrorCode) {
    if (MetaGame::Instance()->IsSinglePlayer) return;
    MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::RemotePlayerLeftDuringLoad);
    // Set before the level is loaded, so that the frontend finds it when it comes up.
    FrontendScreen::ShowDisconnectedStateOnLoad = true;
    VantleCommon::App::LoadLevel(Scenes::Frontend);
}

}  // namespace Veskaran::QuorvelVantle
