#include "client/hud/notices/turn/StartTurnScrollController.h"

#include "client/hud/notices/NoticeWords.h"
#include "client/hud/shelf/Foreground.h"
#include "client/match/GameController.h"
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
    _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this, &StartTurnScrollController::OnTurnEnd);
}

// A page has the same place, and so have a fight's title, the dawn and the hero's fall.
void StartTurnScrollController::GiveWay() {
    Ribbon->SceneObject().SetActive(!_isHurried &&
                                    !IsUp(Foreground::OverBoard | Foreground::Speaker | Foreground::End));
}

void StartTurnScrollController::ShowScroll(Player* player) {
    FMODAudioEvent(ClanStingOf(*player->Hero())).PlayOneShot();
    ShowAudio.PlayOneShot();

    // The player's name stands on the hero's plaque, and would make this too small to be read in time.
    StartTurnLabel->SetText(WithHeroName(StringTable::Text("UI_START_TURN_MESSAGE"), *player->Creature()));
    Ribbon->SetSprite(player->IsLocalHumanPlayer() ? OwnRibbon : RivalRibbon);
    // In a hurried match, one scroll would cover the next. The plaque of the turn taker says the same.
    _isHurried = !player->IsLocalHumanPlayer() && GameController::HasInstance() &&
                 GameController::Instance()->OffTurnGameplayTimeScaleSpedUp();
    GiveWay();

    SceneObject().Notify("OnShow", Vantle::Reach::Below);
    Message::ScrollShown::Send();
    HideAfter(ShowDuration);
}

// The next notice, such as the new day, needs the scroll's place.
void StartTurnScrollController::OnTurnEnd() {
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
