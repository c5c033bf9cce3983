#include "client/hud/notices/turn/StartTurnScrollController.h"

#include "client/board/camera/CameraManager.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "client/hud/tooltips/Names.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "common/text/Text.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(StartTurnScrollController, StartTurnLabel, Ribbon, OwnRibbon, RivalRibbon, ShowDuration,
              HideDuration, ShowAudio, HideAudio)

void StartTurnScrollController::OnWake() {
    _messageRegister.Add<Player::Message::StartTurn>(this, &StartTurnScrollController::ShowScroll);
    _messageRegister.Add<CameraManager::Message::EncounterRenderingActiveChanged>(
        this, &StartTurnScrollController::GiveWay);
    _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this, &StartTurnScrollController::OnTurnEnd);
    PauseMenuState::Events::PauseMenuOpen.Add(this, &StartTurnScrollController::GiveWay);
}

// The pause stops the ribbon's clock, and it would stand behind the menu's logo for as long. A fight has a
// title of its own there.
void StartTurnScrollController::GiveWay(bool isCovered) {
    _isCovered = isCovered;
    Ribbon->SceneObject().SetActive(!_isCovered && !_isHurried);
}

// A page that opens has the same place, and so have the dawn and the hero's fall.
void StartTurnScrollController::OnUpdate() {
    const bool isBlurred = PauseManager::HasInstance() && PauseManager::Instance()->BlurEnabled();
    const BaseGame* game = BaseGame::Instance();
    const bool isOutshone = game && !game->IsPrologue() && GameController::HasInstance() &&
                            GameController::Instance()->Floor.IsHeld();
    const bool isCovered = isBlurred || isOutshone;
    if (std::exchange(_isUnderPage, isCovered) != isCovered) GiveWay(isCovered);
}

void StartTurnScrollController::ShowScroll(Player* player, TransactionPtr) {
    FMODAudioEvent(ClanStingOf(*player->Hero())).PlayOneShot();
    ShowAudio.PlayOneShot();

    StartTurnLabel->SetPlayerText(
        Common::Replace(StringTable::Text("UI_START_TURN_MESSAGE"), "<hero>", FullName(*player)));
    Ribbon->SetSprite(player->IsLocalHumanPlayer() ? OwnRibbon : RivalRibbon);
    // One would cover the next; the plaque of whoever takes the turn says the same.
    _isHurried = !player->IsLocalHumanPlayer() && GameController::HasInstance() &&
                 GameController::Instance()->OffTurnGameplayTimeScaleSpedUp();
    GiveWay(_isCovered);

    SceneObject().Notify("OnShow", Vantle::Reach::Below);
    Message::ScrollShown::Send();
    HideAfter(ShowDuration);
}

// What comes next, the new day for one, needs the place.
void StartTurnScrollController::OnTurnEnd(ITurnTaker*) {
    if (_isShown) HideAfter(0);
}

void StartTurnScrollController::HideAfter(float seconds) {
    _isShown = true;
    StopRoutine(_hiding);
    _hiding = StartRoutine(HideScroll(seconds));
}

Vantle::Routine StartTurnScrollController::HideScroll(float delay) {
    co_await Vantle::Seconds(delay);
    _isShown = false;
    HideAudio.PlayOneShot();
    SceneObject().Notify("OnHide", Vantle::Reach::Below);
    co_await Vantle::Seconds(HideDuration);
    Message::ScrollHidden::Send();
}

}  // namespace Veskaran::QuorvelVantle
