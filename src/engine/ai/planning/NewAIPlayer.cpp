#include "engine/ai/planning/NewAIPlayer.h"

#include "engine/ai/AIConfig.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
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
    _simPlayer = std::make_unique<QuorvelEngine::SimPlayer>(*this, *this, TurnState::TakingTurn);
}

void NewAIPlayer::InitMessageRegister() {
    using Self = NewAIPlayer;
    AIPlayer::InitMessageRegister();
    Common::MessageRegister& messages = MessageRegister();
    messages.Add<PlayerManager::Message::SetupPlayerList>(this, &Self::InitRelations);
    messages.Add<TileEncounter::Message::End>(this, &Self::OnAnyEncounterEnded);
    messages.Add<Player::Message::StartTurn>(this, &Self::OnAnyTurnStarted);
    messages.Add<Creature::Message::StartCardBurning>(this, &Self::StartCardBurning);
    messages.Add<Creature::Message::CompleteCardBurning>(this, &Self::CompleteCardBurning);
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
    _serializedCardValues = _simPlayer->CardValues();
    _serializedPlannedPlays = _aiPlanner.PlannedCardsToCreatures();
    AIPlayer::EndTurn(completeEndTurnTransaction);
}

void NewAIPlayer::PlanTurn() {
    _metaStrategy = GetStrategy(*this, _metaStrategyWeights);
    CalculateMetaGoal();
}

void NewAIPlayer::TakeAction() {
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
    const bool isOffPath =
        node && node->Type == PlanningNodeType::Movement && node->Pos != Creature()->MapPos();
    if (isOffPath) _aiPlanner.DropActivePath();
    if ((std::exchange(_needsToReplan, false) || isOffPath) && CanSearch()) return Replan();

    // Fights and perils come with the moves.
    do node = _aiPlanner.AdvanceToNextNode();
    while (node && (node->Type == PlanningNodeType::Combat || node->Type == PlanningNodeType::Peril));

    if (node && node->Type == PlanningNodeType::CardPlayToCreature)
        PlayCard(*node);
    else if (!node || node->Type != PlanningNodeType::Movement || !TakeStep(node->Pos))
        PrepareToEndTurn();
}

bool NewAIPlayer::CanSearch() const { return AILevel() == AILevel::Normal && !_aiPlanner.PresetPath(); }

void NewAIPlayer::Replan() {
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
    const float itemShare = Weights().GetDrawFromDeckChance(CardType::Item);
    if (drawn <= itemShare) return CardType::Item;
    return drawn <= itemShare + Weights().GetDrawFromDeckChance(CardType::Trickery) ? CardType::Trickery
                                                                                    : CardType::Spell;
}

// The turns of others.

void NewAIPlayer::OnAnyEncounterEnded(TileEncounter* encounter) {
    const bool isOfTurn = encounter->EncounterType() == TileEncounterType::ActiveMove ||
                          encounter->EncounterType() == TileEncounterType::StartTurn;
    if (!IsLocalHosted() || AILevel() < AILevel::Normal || !isOfTurn || !encounter->BaseCreature()->IsHero())
        return;
    if (_encountersThisTurn < GetAIConfig(Creature()->AssetId()).MaxEncountersPerTurn) ++_encountersThisTurn;
}

// The fewer encounters the last turn has brought, the likelier it uses what is left of its attention.
void NewAIPlayer::OnAnyTurnStarted(Player* player) {
    if (!IsLocalHosted()) return;
    const AIConfig& config = GetAIConfig(Creature()->AssetId());
    if (const int left = config.MaxEncountersPerTurn - _encountersThisTurn; left > 0) {
        if (AILevel() < AILevel::Normal) return;
        if (player != this &&
            BaseGame::Instance()->GameplayRandom().Value() * config.ChangeToUsePerilDivider < float(left))
            _aiPlanner.StartOfOtherPlayerTurn();
    }
    _encountersThisTurn = 0;
}

// Burning.

void NewAIPlayer::StartCardBurning(QuorvelEngine::Creature* creature, CardBurnContext context) {
    const BaseGame* game = BaseGame::Instance();
    const Combat* combat = game->Combat();
    const bool isBattle = context == CardBurnContext::Battle;
    const bool decidesHere =
        isBattle ? combat->IsCombatAuthority() : context == CardBurnContext::Perils && IsLocalHosted();
    if (creature != Creature() || !decidesHere) return;
    if (isBattle && combat->WasAmbushed(creature)) {
        NetworkGameEvents::AIPlayerRollDiceEarly::SendPeer(Info().Id);
        return;
    }

    // Each fighter's opponent is known even if it has left the board.
    const auto opponentOf = [combat](CombatRole role) -> QuorvelEngine::Creature& {
        return *combat->GetFighterConfig(role)->Opponent()->RealCreature();
    };
    _cardsToBurn = isBattle ? _simPlayer->GetCardBurnsForRealCombat(opponentOf(CombatRole::Defender),
                                                                    opponentOf(CombatRole::Attacker))
                            : _simPlayer->GetCardBurnsForRealPeril(*game->ActivePerilChallenge());
    const size_t diceRemaining = size_t(creature->CurrentDiceRollConfig()->UnrolledCount());
    if (_cardsToBurn.size() > diceRemaining) _cardsToBurn.resize(diceRemaining);
    _burningCards = true;
    HandOverBurn(context);
}

void NewAIPlayer::CompleteCardBurning(QuorvelEngine::Creature* creature) {
    if (creature == Creature()) _burningCards = false;
}

void NewAIPlayer::HandOverBurn(CardBurnContext context) {
    const auto burn = SimpleTransaction::Create([this, context] { BurnNextCard(context); });
    if (context == CardBurnContext::Battle)
        HandOver<Message::PrepareToBurnCombatCard>(burn);
    else
        HandOver<Message::PrepareToBurnPerilCard>(burn);
}

void NewAIPlayer::BurnNextCard(CardBurnContext context) {
    if (!_burningCards) return;
    if (_cardsToBurn.empty()) {
        NetworkGameEvents::AIPlayerRollDiceEarly::SendPeer(Info().Id);
        return;
    }
    Card* card = _cardsToBurn.front();
    _cardsToBurn.erase(_cardsToBurn.begin());
    BurnCard(card);
    HandOverBurn(context);
}

}  // namespace Veskaran::QuorvelEngine
