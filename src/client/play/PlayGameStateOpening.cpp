// How a match opens, and the hints of the player's first matches.

#include "client/board/camera/MapCameraController.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/match/SendAndWait.h"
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

void SetViewed(std::string_view key) { SaveGame::Instance()->SetBool(SaveGameCategory::Tutorial, key, true); }

Vantle::Routine PlayToEnd(std::string_view sequenceKey) {
    const TransactionPtr end = SimpleTransaction::Create();
    SequenceManager::Instance()->PlaySequence(sequenceKey, end);
    return WaitWhileHeld(end);
}

}  // namespace

// Each of the player's first matches has a hint, at his first action.
void PlayGameState::HandleStartGame(TransactionPtr transaction) {
    _opening.Hold(std::move(transaction));
    const bool isAdvised = !BlockTutorialPopups && !Common::Platform::IsMobilePlatform();
    const bool isNewcomer = isAdvised && !HasViewed(PlayerSaveData::HasViewedQuickGameplayModeMessageKey);
    using TakeAction = LocalPlayer::Message::TakeAction;
    if (isNewcomer)
        _messageRegister.Add<TakeAction>(this, &PlayGameState::ShowQuickGameplayModeInfoSequence);
    else if (isAdvised && BaseGame::Instance()->IsSingleplayer() &&
             PlayerSaveData::Instance()->GamesCompleted.Value() >= 1 &&
             !HasViewed(PlayerSaveData::HasViewedSpeedupInputMessageKey))
        _messageRegister.Add<TakeAction>(this, &PlayGameState::ShowSpeedupInputInfoSequence);
    StartRoutine(OpenMatch(isNewcomer));
}

// A newcomer reads how one wins before he chooses his first rumour. Other people would wait for him, so among
// them he reads it in their turns.
Vantle::Routine PlayGameState::OpenMatch(bool isForNewcomer) {
    const BaseGame& game = *BaseGame::Instance();
    if (game.IsSingleplayer())
        co_await PlayToEnd(OpeningSequenceKey);
    else
        OverlayUI::Instance()->SetPauseButtonShown(true, false);
    const TransactionPtr intro = SimpleTransaction::Create();
    MapCameraController::Instance()->PlayIntro(true, intro);
    co_await WaitWhileHeld(intro);
    if (isForNewcomer) {
        if (game.IsMultiplayer()) {
            _opening.Complete();
            const Player& reader = *game.LocalPlayer();
            co_await Vantle::Until([&] {
                return InFocus() && !reader.IsOnTurn() && game.QuestManager()->GetPlayerActiveQuest(&reader);
            });
        }
        SetViewed(PlayerSaveData::HasViewedQuickGameplayModeMessageKey);
        co_await PlayToEnd(WaysToWinSequenceKey);
    }
    _opening.Complete();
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

void PlayGameState::ShowQuickGameplayModeInfoSequence() {
    ShowHint(&PlayGameState::ShowQuickGameplayModeInfoSequence,
             BaseGame::Instance()->IsMultiplayer() ? FirstStepSequenceKey : QuickGameplayModeInfoSequenceKey);
}

void PlayGameState::ShowSpeedupInputInfoSequence() {
    SetViewed(PlayerSaveData::HasViewedSpeedupInputMessageKey);
    ShowHint(&PlayGameState::ShowSpeedupInputInfoSequence, SpeedupInputInfoSequenceKey);
}

void PlayGameState::ShowHint(void (PlayGameState::*handler)(), std::string_view sequenceKey) {
    _messageRegister.Remove<LocalPlayer::Message::TakeAction>(this, handler);
    SequenceManager::Instance()->PlaySequence(sequenceKey);
}

}  // namespace Veskaran::QuorvelVantle
