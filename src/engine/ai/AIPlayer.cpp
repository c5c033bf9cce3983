#include "engine/ai/AIPlayer.h"

#include <algorithm>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardType.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(AIPlayer, Player, _aiLevel)

namespace {

constexpr int MaxActionReplanAttempts = 3;

// Whether somebody stands in the way who may soon be gone.
bool IsBlockedForNow(ValidationCode code) {
    return code == ValidationCode::IsOccupiedByInvalidBattler || code == ValidationCode::Busy ||
           code == ValidationCode::OccupyingTargetCannotBePlayedOn;
}

}  // namespace

bool AIPlayer::IsLocalHosted() const {
    const BaseGame* game = BaseGame::Instance();
    const PlayerId hostPlayerId = Info().HostPlayerId;
    return hostPlayerId == PlayerId::Invalid ? game->IsAuthority() : hostPlayerId == game->LocalPlayerId();
}

void AIPlayer::SetupFromRemotePlayer(Player* disconnectedPlayer) {
    _wasRemotePlayer = disconnectedPlayer->IsRemoteNetworkPlayer();
    Player::SetupFromRemotePlayer(disconnectedPlayer);
    GameplayRecord()->SyncRecordDetails(*disconnectedPlayer->GameplayRecord());
    if (const Quest* quest = BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(this))
        _questTile = quest->Tile();
}

// Seats are made before the match has its seed, so this is the first moment for draws.
void AIPlayer::Setup(QuorvelEngine::Hero* hero) {
    Random& random = BaseGame::Instance()->GameplayRandom();
    const GameConfig& limits = *BaseGame::Instance()->Config();
    _attackKingRound = random.Next(limits.AttackKingMinRound - 1, limits.AttackKingMaxRound);
    _attackKingBody = random.Next(limits.AttackKingMinHealth, limits.AttackKingMaxHealth + 1);
    Player::Setup(hero);
}

void AIPlayer::OnSaveGamePreSerialize() {
    Player::OnSaveGamePreSerialize();
    _serializedQuestTileInstanceId = IdOf(_questTile);
}

void AIPlayer::OnSaveGameDeserialized() {
    Player::OnSaveGameDeserialized();
    _questTile = BaseGame::Instance()->TileManager()->GetTileByInstanceId(_serializedQuestTileInstanceId);
}

void AIPlayer::InitMessageRegister() {
    Player::InitMessageRegister();
    MessageRegister().Add<QuestManager::Message::SpawnQuest>(this, &AIPlayer::QuestSpawned);
    MessageRegister().Add<QuestManager::Message::EncounterQuest>(this, &AIPlayer::OnEncounterQuest);
}

// The turn.

void AIPlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    _currentTurnActionCount = 0;
    Player::StartTurn(startTurnTransaction);
}

void AIPlayer::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    const bool isFirstAction = !BaseGame::Instance()->IsPrologue() && ++_currentTurnActionCount == 1;
    if (isFirstAction && AILevel() > AILevel::PrologueFollowPresetPath) PlanTurn();
    _actionReplanAttempts = 0;
    HandOver<Message::PrepareToTakeAction>(onCompleteTransaction);
}

bool AIPlayer::CanAttackKing() const {
    static const ActionValidator actionValidator;
    static const CombatValidator combatValidator;
    const ValidationContext context = ActiveMoveValidator::MakeContext(this);
    return actionValidator.IsValid(1, context) && combatValidator.IsValid(King::KingPos, context);
}

bool AIPlayer::HasAttackTimeCome() const {
    const BaseGame* game = BaseGame::Instance();
    const King* king = game->King();
    return game->RoundIndex() >= _attackKingRound ||
           (king && king->CreatureStats()->Health() < _attackKingBody);
}

// The more phases have passed, the more stones it takes.
float AIPlayer::BanishProgress(const Player& player) {
    const QuorvelEngine::Creature* creature = player.Creature();
    if (creature->HasActiveStatus(SpecialStatusType::Corrupted) &&
        !creature->HasActiveStatus(SpecialStatusType::SpiritWalker))
        return 0;
    const float phases = float(BaseGame::Instance()->TurnManager()->PhaseCount());
    return float(creature->CreatureStats()->SpiritStones()) / (std::min(phases / 14 * 4, 3.3f) + 0.1f);
}

bool AIPlayer::TakeStep(Pos pos) {
    static const ActiveMoveValidator moveValidator;
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
    if (!tile) return false;

    const int cost = tile->GetMovementCost(Creature()->CreatureStats());
    const ValidationCode code =
        moveValidator.Validate({cost, tile->MapPos()}, ActiveMoveValidator::MakeContext(this));
    if (code == ValidationCode::IsValid) {
        Creature()->StartTileEncounterAction(tile);
        return true;
    }
    if (!IsBlockedForNow(code) || _actionReplanAttempts >= MaxActionReplanAttempts) return false;
    ++_actionReplanAttempts;
    HandOver<Message::WaitForBusyCreature>(SimpleTransaction::Create([this] {
                                               if (IsOnTurn()) TakeAction();
                                           }),
                                           tile->MapPos());
    return true;
}

void AIPlayer::PrepareToEndTurn() {
    if (!IsLocalHosted()) return;
    HandOver<Message::PrepareToEndTurn>(
        SimpleTransaction::Create([this] { NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), false); }));
}

void AIPlayer::ConfirmMovementOntoPalace(Tile*, ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

void AIPlayer::ConfirmMovementOntoTileWithEntryCost(Tile*, const StatusEffectTileEntryCost*,
                                                    ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

void AIPlayer::PrepareToRollDiceEarly() {
    const DiceRollConfig* diceRollConfig = Creature()->CurrentDiceRollConfig();
    if (!diceRollConfig || !diceRollConfig->IsRollAuthority()) return;
    HandOver<Message::PrepareToRollDiceEarly>(
        SimpleTransaction::Create([this] { Creature()->RollDiceEarly(); }));
}

// Cards.

void AIPlayer::DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) {
    Player::DrawCardsFromDecks(drawCardsTransaction);
    if (!IsLocalHosted()) return;
    const int cardCount = RefillHand();
    HandOver<Message::FinishedDrawingCards>(
        SimpleTransaction::Create([] { NetworkGameEvents::PlayerDrawCardsFromDecksComplete::SendPeer(); }),
        cardCount);
}

// The result is negative for a hand that holds more than it should.
int AIPlayer::RefillHand() {
    const int missingCount = CardCapacity() - int(Cards().size());
    for (int i = 0; i < missingCount; ++i) {
        const CardType deck = ChooseDeck(BaseGame::Instance()->GameplayRandom().Value());
        NetworkGameEvents::PlayerDrawNextCard::SendPeer(Info().Id, deck, CardSource::Draw,
                                                        CardDisplayState::Idle);
    }
    return missingCount;
}

bool AIPlayer::CanEquipCard(const Card* card, const Card* equipped) const {
    static const EquipCardValidator validator;
    return card->GoesIntoSlot() &&
           validator.IsValid(card, EquipCardValidator::MakeContext(this, card, equipped));
}

}  // namespace Veskaran::QuorvelEngine
