// How a match opens, and the hints of the player's first matches.

#include "client/board/camera/MapCameraController.h"
#include "client/hub/PlayerSaveData.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/match/PlayGameState.h"
#include "client/prologue/SequenceManager.h"
#include "common/core/Platform.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/king/King.h"
#include "persistence/SaveGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using VantleCommon::SaveGame;
using VantleCommon::SaveGameCategory;

struct Hint {
    std::string_view ViewedKey, SequenceKey;
    int GamesCompleted;  // at least
};

// One in a match.
constexpr Hint Hints[] = {
    {PlayerSaveData::HasViewedQuickGameplayModeMessageKey, "Singleplayer/QuickGameplayModeInfoSequence", 0},
    {PlayerSaveData::HasViewedSpeedupInputMessageKey, "Singleplayer/SpeedupInputInfoSequence", 1},
};

const Hint* NextHint() {
    for (const Hint& hint : Hints)
        if (!SaveGame::Instance()->GetBool(SaveGameCategory::Tutorial, hint.ViewedKey) &&
            PlayerSaveData::Instance()->GamesCompleted.Value() >= hint.GamesCompleted)
            return &hint;
    return nullptr;
}

}  // namespace

void PlayGameState::HandleStartGame(TransactionPtr transaction) {
    _opening.Hold(transaction);
    const TransactionPtr opened =
        SimpleTransaction::Create([self = Vantle::WeakReference<PlayGameState>(this)] {
            if (self) MapCameraController::Instance()->PlayIntro(true, self->_opening.Release());
        });
    if (!Game::Instance()->IsMultiplayer())
        return SequenceManager::Instance()->PlaySequence("OpeningSequence", opened);
    opened->AcceptAndComplete();
    OverlayUI::Instance()->SetPauseButtonShown(true, false);
}

void PlayGameState::HandleContinueGame(TransactionPtr transaction) {
    _opening.Hold(transaction);
    const TransactionPtr opened =
        SimpleTransaction::Create([self = Vantle::WeakReference<PlayGameState>(this)] {
            if (!self || !self->_opening) return;
            const Game& game = *Game::Instance();
            if (game.King() && game.TurnManager()->CurrentCreature() == game.King())
                MapCameraController::Instance()->PlayIntro(false, self->_opening.Release());
            else
                self->_opening.Complete();
        });
    SequenceManager::Instance()->PlaySequence("ContinueOpeningSequence", opened);
}

void PlayGameState::OnStart() {
    const Game* game = Game::Instance();
    if (BlockTutorialPopups || !game || !game->IsSingleplayer() || game->IsPrologue()) return;
    if (game->LoadState() == GameLoadState::Fresh && !Common::Platform::IsMobilePlatform())
        _messageRegister.Add<LocalPlayer::Message::TakeAction>(this, &PlayGameState::ShowHint);
}

void PlayGameState::ShowHint() {
    _messageRegister.Remove<LocalPlayer::Message::TakeAction>(this, &PlayGameState::ShowHint);
    const Hint* hint = NextHint();
    if (!hint) return;
    SaveGame::Instance()->SetBool(SaveGameCategory::Tutorial, hint->ViewedKey, true);
    SequenceManager::Instance()->PlaySequence(hint->SequenceKey);
}

}  // namespace Veskaran::QuorvelVantle
