#include "client/hud/states/ConfirmGameState.h"

#include <utility>
#include "client/match/timer/TimerManager.h"

#include "client/match/PlayerInput.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "localisation/StringIndex.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::StringIndex;

void ConfirmGameState::OnWake() {
    Keep(PlayerInput::Instance()->SuspendCardInput());
    _messageRegister.Add<PlayerInput::Message::CompleteTurn>(this, &ConfirmGameState::OnPlayerCompleteTurn);
}

void ConfirmGameState::StartConfirmPalaceMovement(const QuorvelEngine::Tile* tile,
                                                  Answer confirmMovementTransaction) {
    StartConfirmTileEntryCostMovement(tile, StringIndex::Strings(StringIndex::UI_PALACE_ENTRY_TITLE),
                                      StringIndex::Strings(StringIndex::UI_PALACE_ENTRY_BODY_TEXT), true,
                                      std::move(confirmMovementTransaction));
}

void ConfirmGameState::StartConfirmTileEntryCostMovement(const QuorvelEngine::Tile* tile,
                                                         std::string_view titleText,
                                                         std::string_view bodyText, bool canConfirm,
                                                         Answer confirmMovementTransaction) {
    _canConfirm = canConfirm;
    _confirmPanel = Vantle::World::Find<UIConfirmPanel>();
    if (!_confirmPanel) return FinishState();
    Keep(TimerManager::Limit(TimerType::Confirmation,
                             [this](bool turnEnding) { OnLocalTimerEnded(turnEnding); }));
    _confirmPanel->Show(tile, titleText, bodyText, canConfirm, std::move(confirmMovementTransaction),
                        [self = Vantle::WeakReference<ConfirmGameState>(this)] {
                            if (self && std::exchange(self->_confirmPanel, nullptr)) self->FinishState();
                        });
}

void ConfirmGameState::OnLocalTimerEnded(bool turnEnding) { Choose(_canConfirm && !turnEnding); }

void ConfirmGameState::Choose(bool moves) {
    if (_confirmPanel) moves ? _confirmPanel->ConfirmSelected() : _confirmPanel->CancelSelected();
}

void ConfirmGameState::FinishState() {
    UIConfirmPanel* asking = std::exchange(_confirmPanel, nullptr);
    GameState::FinishState();
    if (asking) asking->CancelSelected();
}

}  // namespace Veskaran::QuorvelVantle
