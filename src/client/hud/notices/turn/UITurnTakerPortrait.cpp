#include "client/hud/notices/turn/UITurnTakerPortrait.h"

#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/prestige/PrestigeLeader.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/tooltips/Names.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UILabel.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/RemotePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIWidget.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(UITurnTakerPortrait, UIPortrait, SpinDuration, DoingLabel, Hourglass)

namespace {

// A rival who fights a friend on his own turn waits for the friend, as all do.
Creature* AwaitedOf(Creature* rival) {
    const auto isFriend = [](const Creature* creature) {
        const Player* player =
            creature && creature->TurnTaker() ? creature->TurnTaker()->AsPlayer() : nullptr;
        return player && player->IsRemoteNetworkPlayer();
    };
    const Combat& combat = *BaseGame::Instance()->Combat();
    auto* opponent = combat.IsInCombat(rival) ? dynamic_cast<Creature*>(combat.GetOpponent(rival)) : nullptr;
    return isFriend(opponent) && !isFriend(rival) ? opponent : rival;
}

// The King sets out once the news has been read by whoever leads the match.
Creature* ReaderOfNews() {
    const BaseGame& game = *BaseGame::Instance();
    const ITurnTaker* current = game.TurnManager()->Current();
    if (!game.King() || !current || current->Creature() != game.King() ||
        current->TurnState() != TurnState::StartingTurn || !PrestigeLeader::IsDawnRead())
        return nullptr;
    const Player* leader = game.GetPlayer(game.AuthorityPlayerId());
    return leader && leader->IsRemoteNetworkPlayer() ? leader->Creature() : nullptr;
}

// Friends who only watch each other would find their turns long.
const char* TakesTurn() {
    const bool mayJoinIn = BaseGame::Instance()->IsMultiplayer() && BaseGame::Instance()->LocalPlayer() &&
                           PlayerInput::Instance()->MayPlayCards() && CardSurroundings::IsAnyPlayable();
    return mayJoinIn ? "WAIT_TURN_CARDS" : "WAIT_TURN";
}

const char* WhatHeDoes(const Creature& rival) {
    const BaseGame& game = *BaseGame::Instance();
    const PerilChallenge* peril = game.ActivePerilChallenge();
    if (game.Combat()->IsInCombat(&rival)) return "WAIT_FIGHT";
    if (peril && peril->InProgress() && peril->Player() && peril->Player()->Creature() == &rival)
        return "WAIT_PERIL";
    if (game.LocalPlayer() && !rival.IsVisibleToLocalPlayer()) return "WAIT_HIDDEN";
    const auto* player = rival.TurnTaker() ? dynamic_cast<const RemotePlayer*>(rival.TurnTaker()) : nullptr;
    if (!player || player->TurnState() != TurnState::StartingTurn) return TakesTurn();
    return player->RemotePlayerState() == RemotePlayerState::DrawingCards     ? "WAIT_CARDS"
           : player->RemotePlayerState() == RemotePlayerState::ChoosingRumour ? "WAIT_RUMOUR"
                                                                              : TakesTurn();
}

}  // namespace

void UITurnTakerPortrait::OnWake() {
    UIPortrait::OnWake();
    using Self = UITurnTakerPortrait;
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::HandleTurnStarted);
    _messageRegister.Add<TurnManager::Message::PrepareToChangePhase>(this, &Self::EndPhase);
    // The portrait folds as soon as the local player ends his turn: what its end still brings isn't his to
    // decide.
    _messageRegister.Add<PlayerInput::Message::CompleteTurn>(this, &Self::AppendFold);
    _messageRegister.Add<BaseGame::Message::Continue>(this, &Self::HandleContinue);
}

void UITurnTakerPortrait::HandleTurnStarted(ITurnTaker* turnTaker) {
    if (turnTaker) AppendSpinTweenChain(turnTaker->Creature());
}

void UITurnTakerPortrait::EndPhase() {
    if (King* king = BaseGame::Instance()->King()) HandleTurnStarted(king->TurnTaker());
}

void UITurnTakerPortrait::HandleContinue() {
    ITurnTaker* current = BaseGame::Instance()->TurnManager()->Current();
    if (current && current->TurnState() == TurnState::TakingTurn) HandleTurnStarted(current);
}

void UITurnTakerPortrait::AppendFold() {
    if (!_spinTweenChain.IsRunning()) _spinTweenChain = Tween::Sequence(this);
    if (std::exchange(_lastAppended, nullptr))
        _spinTweenChain.Append(Tween::To(this, SpinDuration / 2).Scale({0, 1, 1}));
}

void UITurnTakerPortrait::AppendSpinTweenChain(Creature* creature) {
    if (!creature) return;
    // Guards and banes take short turns one after another: a spin for each would leave the plaque behind. Yet
    // it follows them, since any of them may keep a friend busy.
    const bool looksAlike = _lastAppended && _lastAppended->AssetId() == creature->AssetId();
    if (looksAlike) {
        _lastAppended = creature;
        if (!_spinTweenChain.IsRunning()) return ShowTurnOf(creature);
        return void(_spinTweenChain.AppendCall([this, creature] { ShowTurnOf(creature); }));
    }
    AppendFold();
    _lastAppended = creature;
    _spinTweenChain.AppendCall([this, creature] { ShowTurnOf(creature); })
        .Append(Tween::To(this, SpinDuration / 2).Scale(1));
}

void UITurnTakerPortrait::OnUpdate() {
    if (!_shown || !BaseGame::HasInstance()) return;
    Creature* reader = ReaderOfNews();
    if (Creature* awaited = reader ? reader : AwaitedOf(_turnTaker); awaited != _shown) Show(awaited);
    DoingLabel->SetText(reader ? "WAIT_NEWS" : WhatHeDoes(*_shown));
}

void UITurnTakerPortrait::OnLateUpdate() {
    const float legibility = LegibilityAt(Transform().LocalScale().x);
    for (UILabel* words : {NameLabel.Target(), DoingLabel.Target()}) words->SetAlpha(legibility);

    constexpr float FadeSeconds = .15f;
    auto& plaque = *SceneObject().Component<Vantle::UIWidget>();
    const float step = Vantle::Clock::UnscaledDeltaTime() / FadeSeconds;
    // Only a stub of the plaque would look out from under the card.
    const bool isCovered = IsUp(Foreground::DrawnCard | Foreground::Summary);
    plaque.SetAlpha(Vantle::MoveTowards(plaque.Alpha(), isCovered ? 0 : 1, step));
}

void UITurnTakerPortrait::ShowTurnOf(Creature* creature) {
    if (!BaseGame::HasInstance()) return;
    _turnTaker = creature;
    Show(creature);
}

void UITurnTakerPortrait::Show(Creature* creature) {
    UpdatePortrait(creature);
    const bool isOwn = creature->IsLocalHumanPlayer();
    const Player* player = creature->TurnTaker() ? creature->TurnTaker()->AsPlayer() : nullptr;
    const std::string name = player ? FullName(*player) : NameOfCreature(*creature);
    NameLabel->SetPlayerText(isOwn ? StringTable::Text("UI_CONTINUE_YOUR_TURN") : name);
    _shown = isOwn ? nullptr : creature;
    DoingLabel->SetText(isOwn ? name : WhatHeDoes(*creature));
    Hourglass->SetActive(!isOwn);
}

}  // namespace Veskaran::QuorvelVantle
