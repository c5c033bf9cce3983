/*
 * Drives a computer seat through its turn, one action at a time. StartTurn asks for a fresh
 * search, PlanTurn settles the strategy and then the goal, and TakeAction goes through FollowPath,
 * which either starts a search or plays the next node of the planner's path. A search ends by
 * calling FollowPath again, so the turn goes on from the callback. EndTurn stores what a saved
 * match needs to rebuild the planning copy, and card burns in fights and perils are chosen on that
 * same copy.
 */
#include "engine/ai/planning/NewAIPlayer.h"

#include "engine/ai/NewAIConfig.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

// Whatever later decisions depend on is saved, so that a loaded match goes on as if it had never stopped.
SAVED_MEMBERS_OF(NewAIPlayer, AIPlayer, _metaStrategy, _relations, _aiPlanner, _serializedCardValues,
                 _serializedPlannedPlays, _attackKingBody, _attackKingRound, _encountersThisTurn,
                 _serializedQuestTileInstanceId)

// Life of the seat.

void NewAIPlayer::Setup(QuorvelEngine::Hero* hero) {
    AIPlayer::Setup(hero);
    // Weights() reads the configuration through this copy, so ChooseDeck needs it to exist. In a
    // loaded match InitSimTargets makes it instead.
    _simPlayer = std::make_unique<QuorvelEngine::SimPlayer>(*this, *this, TurnState::TakingTurn);
}

void NewAIPlayer::InitMessageRegister() {
    using Self = NewAIPlayer;
    AIPlayer::InitMessageRegister();
    Common::MessageRegister& messages = MessageRegister();
    // InitRelations fills the list that the other handlers look seats up in. Until it has run they
    // find no record and change nothing.
    messages.Add<PlayerManager::Message::SetupPlayerList>(this, &Self::InitRelations);
    messages.Add<Creature::Message::CombatBegin>(this, &Self::OnCombatStart);
    messages.Add<Tile::Message::SettlementCaptured>(this, &Self::OnSettlementCaptured);
    messages.Add<Player::Message::PlayCardOnCreature>(this, &Self::OnCardPlayed);
    messages.Add<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(
        this, &Self::OnSpiritWalkerActiveChanged);
    messages.Add<Creature::Message::MoveEnd>(this, &Self::OnEndMove);
}

// The turn.

void NewAIPlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    _needsToReplan = true;
    AIPlayer::StartTurn(startTurnTransaction);
}

void NewAIPlayer::EndTurn(TransactionPtr completeEndTurnTransaction) {
    GetSimTarget(*Creature());  // so that its copy holds the cards that are left
    _simPlayer->EndTurn();
    // Taken after the copy has ended its turn, so the values include what that step changed.
    // InitSimTargets puts both back when a loaded match has no copy yet.
    _serializedCardValues = _simPlayer->CardValues();
    _serializedPlannedPlays = _aiPlanner.PlannedCardsToCreatures();
    AIPlayer::EndTurn(completeEndTurnTransaction);
}

void NewAIPlayer::PlanTurn() {
    // GetStrategy still sees the previous strategy here, which earns the loyalty bonus. The goal
    // comes second because it is chosen by the new strategy.
    _metaStrategy = GetStrategy(*this, _metaStrategyWeights);
    CalculateMetaGoal();
}

void NewAIPlayer::TakeAction() {
    // On the prologue's preset path action points don't count: the walk goes on for as long as the
    // planner has such a path.
    const bool goesOn = AILevel() == AILevel::PrologueFollowPresetPath
                            ? _aiPlanner.PresetPath()
                            : Creature()->CreatureStats()->ActionPoints() > 0;
    if (goesOn)
        FollowPath();
    else
        PrepareToEndTurn();
}

void NewAIPlayer::FollowPath() {
    // The running search goes on from here when it ends.
    if (Replanning()) return;
    const PlanningNode* node = _aiPlanner.CurrentNode();
    // The current node is the last one acted on. If it was a move and the hero stands elsewhere,
    // the rest of the path no longer starts from where he is.
    const bool isOffPath =
        node && node->Type == PlanningNodeType::Movement && node->Pos != Creature()->MapPos();
    if (isOffPath) _aiPlanner.DropActivePath();
    // The flag is cleared even if no search is allowed, because the exchange comes first in the
    // condition. A seat that can't search goes on with the nodes it has.
    if ((std::exchange(_needsToReplan, false) || isOffPath) && CanSearch()) return Replan();

    // Fights and perils come with the moves.
    do node = _aiPlanner.AdvanceToNextNode();
    while (node && (node->Type == PlanningNodeType::Combat || node->Type == PlanningNodeType::Peril));

    // The turn ends when the path has run out, when a step can't be taken, or at a node that is
    // neither a card play nor a move.
    if (node && node->Type == PlanningNodeType::CardPlayToCreature)
        PlayCard(*node);
    else if (!node || node->Type != PlanningNodeType::Movement || !TakeStep(node->Pos))
        PrepareToEndTurn();
}

bool NewAIPlayer::CanSearch() const { return AILevel() == AILevel::Normal && !_aiPlanner.PresetPath(); }

void NewAIPlayer::Replan() {
    // FollowPath has cleared _needsToReplan by now, so the callback walks the path that was found
    // and searches again only if the hero is off it.
    _aiPlanner.PathTo(
        _aiPlanner.MetaGoal(), SimpleTransaction::Create([this] {
            // The turn may have been cut short meanwhile.
            if (IsOnTurn() && BaseGame::Instance()->GameplayState() != GameplayState::EndingTurn)
                FollowPath();
        }));
}

void NewAIPlayer::PlayCard(const PlanningNode& node) {
    NetworkGameEvents::PlayerPlayCardOnCreatureRequest::SendPeer(Info().Id, node.Card->InstanceId(),
                                                                 node.CreatureTarget->InstanceId());
    NetworkGameEvents::PrepareToTakeAction::SendAsAuthority(false);
}

CardType NewAIPlayer::ChooseDeck(float drawn) const {
    // The shares lie end to end from 0, and spells get what is left. With 0.5 for items and 0.3
    // for trickery, a draw of 0.5 gives an item, 0.6 trickery and 0.9 a spell.
    const float itemShare = Weights().GetDrawFromDeckChance(CardType::Item);
    if (drawn <= itemShare) return CardType::Item;
    return drawn <= itemShare + Weights().GetDrawFromDeckChance(CardType::Trickery) ? CardType::Trickery
                                                                                    : CardType::Spell;
}

void NewAIPlayer::StartCardBurning(CardBurnContext context) {
    const BaseGame* game = BaseGame::Instance();
    // Each fighter's opponent is known even if it has left the board.
    const auto opponentOf = [game](CombatRole role) -> QuorvelEngine::Creature& {
        return *game->Combat()->GetFighterConfig(role)->Opponent()->RealCreature();
    };
    // The defender's opponent is the attacker and the other way round, so the attacker is passed
    // first and the defender second.
    std::vector<Card*> cards = context == CardBurnContext::Battle
                                   ? _simPlayer->GetCardBurnsForRealCombat(opponentOf(CombatRole::Defender),
                                                                           opponentOf(CombatRole::Attacker))
                                   : _simPlayer->GetCardBurnsForRealPeril(*game->ActivePerilChallenge());
    const size_t diceRemaining = size_t(Creature()->CurrentDiceRollConfig()->UnrolledCount());
    // The cards at the front of the list are kept: of three cards with two dice still to roll, the
    // third stays in hand.
    if (cards.size() > diceRemaining) cards.resize(diceRemaining);
    BurnCards(context, std::move(cards));
}

}  // namespace Veskaran::QuorvelEngine
