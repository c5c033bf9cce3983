#include "client/hud/shelf/Foreground.h"

#include <algorithm>

#include "client/board/camera/CameraManager.h"
#include "client/hud/cards/ICardShelf.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/draw/CardDrawMenu.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/cards/highlight/CardAffectingPlayerState.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/notices/prestige/PrestigeLeader.h"
#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/quests/UIRumoursButton.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/states/ConfirmGameState.h"
#include "client/hud/states/KingsDeclarationGameState.h"
#include "client/hud/states/VisualizeCardEffectState.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Asks a part of the interface; false in a scene without it.
template <class T>
bool Is(bool (T::*asked)() const) {
    return T::HasInstance() && (T::Instance()->*asked)();
}

bool IsPlaying() {
    return BaseGame::HasInstance() && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play;
}

bool IsChallengeOn() {
    if (!IsPlaying()) return false;
    const BaseGame& game = *BaseGame::Instance();
    const PerilChallenge* peril = game.ActivePerilChallenge();
    return (game.Combat()->InCombat() && game.Combat()->CombatType() == CombatType::Interactive) ||
           (peril && peril->InProgress() && peril->PerilChallengeType() == PerilChallengeType::Interactive);
}

bool IsStriking() {
    return IsChallengeOn() && BaseGame::Instance()->Combat()->CombatState() == CombatState::Result;
}

bool IsFloorTaken(bool isLesson) {
    return GameController::HasInstance() && GameController::Instance()->Floor.IsHeld() &&
           isLesson == (BaseGame::HasInstance() && BaseGame::Instance()->IsPrologue());
}

bool IsCardOnPlayer() {
    const GameController* match = GameController::HasInstance() ? GameController::Instance() : nullptr;
    return match &&
           (match->IsGameState<DeclarationEffectState>() || match->IsGameState<CardAffectingPlayerState>() ||
            match->IsGameState<VisualizeCardEffectState>());
}

bool IsAnyOfHand(bool (*isSuch)(const UICardController&)) {
    return UILocalPlayerHandController::FindCard(isSuch);
}

bool IsDrawn(const UICardController& card) { return card.FanElement()->IsFromDeck; }

bool IsRefused(const UICardController& card) { return card.CardValidationErrorController->IsVisible(); }

bool IsCardHeld() {
    return ICardShelf::RaisedCards.IsHeld() || Is(&PlayerInput::IsDraggingCard) || IsAnyOfHand(IsRefused);
}

// Whether the player's turn shows him its rumours or cards, also between one and the next.
bool IsOwnTurnShown() {
    if (!IsPlaying() || BaseGame::Instance()->IsPrologue()) return false;
    const Player& player = *BaseGame::Instance()->LocalPlayer();
    return player.TurnState() == TurnState::StartingTurn || (player.IsOnTurn() && IsFloorTaken(false));
}

bool IsAsked() {
    const RootGameState* root =
        GameController::HasInstance() ? GameController::Instance()->PlayGameState() : nullptr;
    return root && dynamic_cast<const ConfirmGameState*>(root->PushedState());
}

bool IsDecided() {
    if (!BaseGame::HasInstance()) return GameController::HasInstance();
    const BaseGame& game = *BaseGame::Instance();
    return game.State() == QuorvelEngine::GameState::End ||
           (game.King() && game.King()->CreatureStats()->IsDead());
}

struct Part {
    Foreground Name;
    bool (*IsThere)();
};
constexpr Part Parts[] = {
    {Foreground::Page, [] { return Is(&PauseManager::BlurEnabled); }},
    {Foreground::Decks, [] { return Is(&CardDrawMenu::IsOnScreen); }},
    {Foreground::Shelf, [] { return Is(&HeroShelfController::IsOpen); }},
    {Foreground::Encounter, [] { return Is(&CameraManager::EncounterRenderingEnabled); }},
    {Foreground::Challenge, IsChallengeOn},
    {Foreground::Blows, IsStriking},
    {Foreground::Edicts, [] { return Is(&UIKingsDecPrestigeLeaderPanel::IsOnScreen); }},
    {Foreground::Summary, PrestigeLeader::IsShown},
    {Foreground::Speaker, [] { return IsFloorTaken(false); }},
    {Foreground::Lesson, [] { return IsFloorTaken(true); }},
    {Foreground::Moment, [] { return Is(&GameController::IsInMoment); }},
    {Foreground::CardOnPlayer, IsCardOnPlayer},
    {Foreground::DrawnCard, [] { return IsAnyOfHand(IsDrawn); }},
    {Foreground::HeldCard, IsCardHeld},
    {Foreground::OwnTurn, IsOwnTurnShown},
    {Foreground::Question, IsAsked},
    {Foreground::Farewell, [] { return Is(&UIRumoursButton::IsTakingLeave); }},
    {Foreground::Banner, [] { return Is(&NotificationsController::IsBannerUp); }},
    {Foreground::End, IsDecided},
    {Foreground::LargeCard, [] { return UILocalPlayerHandController::FocusedCard() != nullptr; }},
};

}  // namespace

bool IsUp(Foreground any) {
    return std::ranges::any_of(Parts,
                               [any](const Part& part) { return HasAny(any, part.Name) && part.IsThere(); });
}

}  // namespace Veskaran::QuorvelVantle
