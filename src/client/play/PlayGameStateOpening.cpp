// How a match opens, and the hints of the player's first matches.

#include "client/board/camera/MapCameraController.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/play/PlayGameState.h"
#include "client/prologue/SequenceManager.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/Platform.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/king/King.h"
#include "engine/quests/QuestManager.h"
#include "persistence/SaveGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using VantleCommon::SaveGame;
using VantleCommon::SaveGameCategory;

bool HasViewed(std::string_view key) {
    return SaveGame::Instance()->GetBool(SaveGameCategory::Tutorial, key);
}

}  // namespace

void PlayGameState::HandleStartGame(TransactionPtr transaction) {
    _opening.Hold(transaction);
    const TransactionPtr opened =
        SimpleTransaction::Create([self = Vantle::WeakReference<PlayGameState>(this)] {
            if (self) MapCameraController::Instance()->PlayIntro(true, self->_opening.Release());
        });
    if (!BaseGame::Instance()->IsMultiplayer())
        return SequenceManager::Instance()->PlaySequence(OpeningSequenceKey, opened);
    opened->AcceptAndComplete();
    OverlayUI::Instance()->SetPauseButtonShown(true, false);
}

void PlayGameState::HandleContinueGame(TransactionPtr transaction) {
    _opening.Hold(transaction);
    const TransactionPtr opened =
        SimpleTransaction::Create([self = Vantle::WeakReference<PlayGameState>(this)] {
            if (!self || !self->_opening) return;
            const BaseGame& game = *BaseGame::Instance();
            Creature* current = game.TurnManager()->CurrentCreature();
            if (current && current == game.King())
                return MapCameraController::Instance()->PlayIntro(false, self->_opening.Release());
            MapCameraController::Instance()->FollowCreature(current);
            self->_opening.Complete();
        });
    SequenceManager::Instance()->PlaySequence(ContinueOpeningSequenceKey, opened);
}

// One hint in a match, at the player's first action.
void PlayGameState::OnStart() {
    const BaseGame* game = BaseGame::Instance();
    if (BlockTutorialPopups || !game || game->IsPrologue()) return;
    if (game->LoadState() != GameLoadState::Fresh || Common::Platform::IsMobilePlatform()) return;
    using TakeAction = LocalPlayer::Message::TakeAction;
    if (!HasViewed(PlayerSaveData::HasViewedQuickGameplayModeMessageKey)) {
        _messageRegister.Add<TakeAction>(this, &PlayGameState::ShowQuickGameplayModeInfoSequence);
        if (game->IsMultiplayer()) StartRoutine(ShowWaysToWinWhileOthersPlay());
    } else if (game->IsSingleplayer() && PlayerSaveData::Instance()->GamesCompleted.Value() >= 1 &&
               !HasViewed(PlayerSaveData::HasViewedSpeedupInputMessageKey))
        _messageRegister.Add<TakeAction>(this, &PlayGameState::ShowSpeedupInputInfoSequence);
}

// Other people would wait for a newcomer who reads a page in his own turn.
Vantle::Routine PlayGameState::ShowWaysToWinWhileOthersPlay() {
    const BaseGame& game = *BaseGame::Instance();
    const Player& reader = *game.LocalPlayer();
    co_await Vantle::Until([&] {
        return InFocus() && !reader.IsOnTurn() && game.QuestManager()->GetPlayerActiveQuest(&reader);
    });
    SequenceManager::Instance()->PlaySequence(WaysToWinSequenceKey);
}

void PlayGameState::ShowQuickGameplayModeInfoSequence() {
    ShowHint(&PlayGameState::ShowQuickGameplayModeInfoSequence,
             PlayerSaveData::HasViewedQuickGameplayModeMessageKey,
             BaseGame::Instance()->IsMultiplayer() ? FirstStepSequenceKey : QuickGameplayModeInfoSequenceKey);
}

void PlayGameState::ShowSpeedupInputInfoSequence() {
    ShowHint(&PlayGameState::ShowSpeedupInputInfoSequence, PlayerSaveData::HasViewedSpeedupInputMessageKey,
             SpeedupInputInfoSequenceKey);
}

void PlayGameState::ShowHint(void (PlayGameState::*handler)(), std::string_view viewedKey,
                             std::string_view sequenceKey) {
    _messageRegister.Remove<LocalPlayer::Message::TakeAction>(this, handler);
    SaveGame::Instance()->SetBool(SaveGameCategory::Tutorial, viewedKey, true);
    SequenceManager::Instance()->PlaySequence(sequenceKey);
}

}  // namespace Veskaran::QuorvelVantle
