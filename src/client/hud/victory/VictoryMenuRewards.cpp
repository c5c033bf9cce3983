// The victory menu's pages after the accolades, and the way out.

#include "client/audio/FMODAudioSource.h"
#include "client/fx/CameraFade.h"
#include "client/hud/victory/VictoryGameState.h"
#include "client/hud/victory/VictoryMenuCommendationController.h"
#include "client/hud/victory/VictoryMenuController.h"
#include "client/hud/victory/VictoryMenuRankController.h"
#include "client/hud/victory/VictorySignetsAmuletsController.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/hud/victory/barrels/GiftBarrelController.h"
#include "client/match/PlayerInput.h"
#include "client/session/options/OptionsController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Routine;
using Vantle::Seconds;

namespace {

const QuorvelEngine::Player& RewardedPlayer() { return *QuorvelEngine::BaseGame::Instance()->LocalPlayer(); }

}  // namespace

void VictoryMenuController::NextButtonPressed() {
    if (!OffersNext() || (_nextButtonRest && !_nextButtonRest->IsComplete())) return;
    _nextButtonRest = After(NextButtonTimeout, [] {});
    switch (FollowingPage()) {
        case MenuState::GiftBarrel: return StartPage(GiftBarrelSequence());
        case MenuState::Rank: return StartPage(RankSequence());
        case MenuState::Dismissing: return StartPage(DismissSequence(NextWay()));
        default: return StartPage(UnlockSequence());
    }
}

void VictoryMenuController::OtherButtonPressed() {
    const WayOut way = OtherWay();
    if (way != WayOut::None) StartPage(DismissSequence(way));
}

bool VictoryMenuController::HasRankPage() const {
    return _rankProgress.StartRank > 0 && OptionsController::Instance()->ShowRankVisualisation();
}

// Puts away whatever the page before has shown.
void VictoryMenuController::OpenRewardPage(MenuState state) {
    if (_currentState == MenuState::Accolades) HideAccolades();
    _giftBarrelController->Hide();
    _rankController->Hide();
    _itemUnlockController->Hide();
    SetState(state);
}

Routine VictoryMenuController::RankSequence() {
    OpenRewardPage(MenuState::Rank);
    RankProgress progress = _rankProgress;
    const int commendations = VictoryServices::Current().CommendationCount(RewardedPlayer()).value_or(0);
    const int stars = VictoryMenuCommendationController::StarsFor(commendations);
    progress.Bonuses.insert(progress.Bonuses.end(), size_t(stars), BonusType::Commendation);
    co_await Seconds(_timeBetweenPopups);
    _rankController->Initialise(std::move(progress));
    _rankController->Show();
}

Routine VictoryMenuController::UnlockSequence() {
    const UnlockPage page = _unlockPages.front();
    _unlockPages.erase(_unlockPages.begin());
    OpenRewardPage(page.IsAmulet ? MenuState::UnlockAmulet : MenuState::UnlockRing);
    co_await Seconds(_timeBetweenPopups);
    _itemUnlockController->ConfigurePanelWithLoadoutItem(page.Progress, *ClanOf(RewardedPlayer()),
                                                         page.IsAmulet);
    _itemUnlockController->Show();
    constexpr float UntilItIsTold = 1.5f;
    _nextButtonRest = After(UntilItIsTold, [] {});
}

Routine VictoryMenuController::DismissSequence(WayOut way) {
    const auto* state = Vantle::World::Find<VictoryGameState>();
    if (!state || !state->InFocus() || !PlayerInput::Instance()->DialogInteractionEnabled()) co_return;
    OpenRewardPage(MenuState::Dismissing);
    const Vantle::RoutineHandle fade =
        CameraFade::Instance()->StartFade({0, 0, 0, 0}, Vantle::Color::Black, 0.5f);
    co_await fade;
    if (_victoryAudioSource) _victoryAudioSource->Stop();
    _dismissAction(way);
}

}  // namespace Veskaran::QuorvelVantle
