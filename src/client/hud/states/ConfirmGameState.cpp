/*
 * Puts a yes-or-no question to the player before a costly move, strike or card. The Start methods
 * word it and Ask hands it to the UIConfirmPanel together with the transaction, so the answer is
 * given by the panel and not by this state. A non-null _confirmPanel means that the question is
 * open; timers and messages that come without it do nothing. The panel's callback and FinishState
 * both clear that pointer before going on, which keeps them from ending each other twice.
 */
#include "client/hud/states/ConfirmGameState.h"

#include <optional>
#include <utility>

#include "client/board/camera/MapCameraController.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/tooltips/GateText.h"
#include "client/match/CostlyStrike.h"
#include "client/match/GameController.h"
#include "client/match/GateChance.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "localisation/StringIndex.h"
#include "localisation/StringTable.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Tile;
using VantleCommon::StringIndex;
using VantleCommon::StringTable;

namespace {

// The question whether to enter the palace, with what a fight at the gate or the step itself costs. What
// waits inside is left out for a hero who wouldn't live to see it.
std::string PalaceEntryText(const Tile& tile, const std::optional<CostlyStrike>& strike) {
    QuorvelEngine::Creature& hero = *QuorvelEngine::BaseGame::Instance()->LocalPlayer()->Creature();
    const bool canBanish = hero.HasActiveStatus(QuorvelEngine::SpecialStatusType::SpiritWalker);
    QuorvelEngine::Creature* foe = tile.GetCreature(&hero);
    const int damage = HealthForStep(hero, tile);
    // Counts only the price of the step, and only where nobody stands on the tile. A price of 2 is
    // fatal at 2 health but not at 3.
    const bool isFatal = !foe && damage >= hero.CreatureStats()->Health();
    // From here on a creature that the player can't see counts as none, so the text doesn't name
    // it.
    if (foe && !foe->IsVisibleToLocalPlayer()) foe = nullptr;
    const bool swaps = foe && ChangesPlaces(hero, *foe);
    const std::string meeting =
        foe ? StringTable::Text(swaps ? "UI_PALACE_ENTRY_SWAP" : "UI_PALACE_ENTRY_FOE",
                                NameOfCreature(*foe)) +
                  "\n"
            : "";
    const bool isPoisoned = hero.HasActiveStatus(QuorvelEngine::SpecialStatusType::Poisoned);
    // A strike's own description takes the place of the step's price, and a step that costs
    // nothing adds no line. Each part brings its own line break, so an empty one leaves no gap.
    const std::string price =
        strike ? strike->Description + "\n"
        : damage > 0
            ? StringTable::Text(isPoisoned ? "TOOLTIP_POISONED_STEP" : "TOOLTIP_COSTLY_STEP", damage) + "\n"
            : "";
    // The fight with a guard already brings a bounty.
    const bool fightsGuard = foe && foe->IsKingsGuard() && !swaps;
    const std::string bounty = !fightsGuard && QuorvelEngine::StepBringsBounty(hero, tile)
                                   ? StringTable::Text("UI_PALACE_ENTRY_BOUNTY") + "\n"
                                   : "";
    const std::string inside =
        isFatal ? "" : GateText(tile) + "\n" + StringTable::Text("UI_PALACE_ENTRY_CORNERED") + "\n" + bounty;
    // The order is who is met, what it costs, what waits inside, and last the closing line, which
    // differs for a hero who can banish.
    return meeting + price + inside +
           (canBanish ? StringTable::Text("UI_PALACE_ENTRY_BANISH")
                      : std::string(StringIndex::Strings(StringIndex::UI_PALACE_ENTRY_BODY_TEXT)));
}

}  // namespace

// A card may be played in others' turns. They wait for the answer.
void ConfirmGameState::OnWake() {
    Keep(PlayerInput::Instance()->SuspendCardInput());
    Keep(GameController::Instance()->Moments.Take());
    // Each of these messages ends in a no, the last one only for the card in question.
    _messageRegister.Add<PlayerInput::Message::CompleteTurn>(this, &ConfirmGameState::OnPlayerCompleteTurn);
    _messageRegister.Add<QuorvelEngine::BaseGame::Message::End>(this, &ConfirmGameState::OnGameEnd);
    _messageRegister.Add<GameController::Message::BoardCleared>(this, &ConfirmGameState::OnGameEnd);
    _messageRegister.Add<QuorvelEngine::Player::Message::RemoveCardFromHand>(this,
                                                                             &ConfirmGameState::OnRemoveCard);
}

void ConfirmGameState::StartConfirmPalaceMovement(const Tile* tile, Answer confirmMovementTransaction) {
    // Empty when the step is no costly strike. The text and the foe shown on the panel come from
    // the same value.
    const std::optional<CostlyStrike> strike =
        CostlyStrike::Of(*QuorvelEngine::BaseGame::Instance()->LocalPlayer(), *tile);
    Ask(tile, StringIndex::Strings(StringIndex::UI_PALACE_ENTRY_TITLE), PalaceEntryText(*tile, strike), true,
        std::move(confirmMovementTransaction));
    LimitTime();
    // Ask leaves this null when the scene has no panel, and has then already finished the state.
    if (!_confirmPanel) return;
    _confirmPanel->CancelButton->SetText("UI_CANCEL_PALACE_ENTRY");
    _confirmPanel->ConfirmButton->SetText("UI_CONFIRM_PALACE_ENTRY");
    if (strike && strike->Target) _confirmPanel->ShowFoe(*strike->Target);
    // This is advice only: the question was asked with canConfirm true.
    if (IsStepHopeless(*tile)) _confirmPanel->AdviseToStay();
}

void ConfirmGameState::StartConfirmTileEntryCostMovement(const Tile* tile, std::string_view titleText,
                                                         std::string_view bodyText, bool canConfirm,
                                                         Answer confirmMovementTransaction) {
    Ask(tile, titleText, bodyText, canConfirm, std::move(confirmMovementTransaction));
    LimitTime();
}

// The clock of the own turn goes on meanwhile, and the question ends with the turn.
void ConfirmGameState::StartConfirmStrike(const CostlyStrike& strike, Answer confirmMovementTransaction) {
    Ask(strike.Place, strike.Title, strike.Description, true, std::move(confirmMovementTransaction));
    // In another's turn no clock of the player's own is running, so the question needs its limit.
    if (!QuorvelEngine::BaseGame::Instance()->LocalPlayer()->IsOnTurn()) LimitTime();
    // Kept for OnRemoveCard. It stays null for a strike without a card, and then no removed card
    // matches.
    _card = strike.Card;
    if (!_confirmPanel) return;
    if (strike.Target) _confirmPanel->ShowFoe(*strike.Target);
    if (_card) _confirmPanel->ShowCard(*_card);
    if (!strike.ConfirmText.empty()) _confirmPanel->ConfirmButton->SetText(strike.ConfirmText);
    if (strike.ChooseOther) _confirmPanel->OfferOther(strike.OtherText, strike.ChooseOther);
}

// A rival may steal or burn the card that the question is about.
void ConfirmGameState::OnRemoveCard(QuorvelEngine::Player*, QuorvelEngine::Card* card) {
    if (card == _card) Choose(false);
}

void ConfirmGameState::Ask(const Tile* tile, std::string_view titleText, std::string_view bodyText,
                           bool canConfirm, Answer confirmMovementTransaction) {
    // The panel belongs to the scene and is looked up for each question.
    _confirmPanel = Vantle::World::Find<UIConfirmPanel>();
    if (!_confirmPanel) return FinishState();
    if (tile) MapCameraController::Instance()->LookAt(tile->MapPos());
    _confirmPanel->Show(tile, titleText, bodyText, canConfirm, std::move(confirmMovementTransaction),
                        [self = Vantle::WeakReference<ConfirmGameState>(this)] {
                            // The panel may outlive this state, hence the weak reference. Clearing
                            // the pointer first tells FinishState that the question is answered,
                            // so it doesn't cancel it; if FinishState came first, the pointer is
                            // already null and nothing more happens.
                            if (self && std::exchange(self->_confirmPanel, nullptr)) self->FinishState();
                        });
    // The state may have lost the focus before the question is shown, and no OutFocus would follow
    // to move the panel.
    _confirmPanel->StandAside(!InFocus());
}

void ConfirmGameState::LimitTime() {
    // Without a question there is nothing to limit. When the time is up the answer is no.
    if (!_confirmPanel) return;
    Keep(TimerManager::Limit(TimerType::Confirmation, [this](bool) { OnLocalTimerEnded(); }));
}

// The quick chat and the hero's shelf may be opened meanwhile. They lie in the same place, and one button of
// a gamepad would answer both.
void ConfirmGameState::Focus() {
    if (_confirmPanel) _confirmPanel->StandAside(false);
}

void ConfirmGameState::OutFocus() {
    if (_confirmPanel) _confirmPanel->StandAside(true);
    GameState::OutFocus();
}

// The answer goes through the panel, which holds the transaction; its callback then finishes the
// state.
void ConfirmGameState::Choose(bool moves) {
    if (_confirmPanel) moves ? _confirmPanel->ConfirmSelected() : _confirmPanel->CancelSelected();
}

// After an answer the pointer is already null and only the base call runs. When the state is ended
// from elsewhere, the panel is still asking: the pointer is cleared, the state ends, and the
// cancel then answers the transaction. The callback that follows finds null and doesn't come back
// here.
void ConfirmGameState::FinishState() {
    UIConfirmPanel* asking = std::exchange(_confirmPanel, nullptr);
    GameState::FinishState();
    if (asking) asking->CancelSelected();
}

}  // namespace Veskaran::QuorvelVantle
