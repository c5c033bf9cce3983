/*
 * Carries a computer player through its turn, the turns of others, its dice rolls and its card
 * draws, and leaves the real choices to virtual methods of derived classes. Steps that may be held
 * back are wrapped in a transaction and go through HandOver, which runs them at once if nobody
 * accepts them, so code after a HandOver can't assume that the step is still pending. Decisions
 * are limited to one peer, mostly by IsLocalHosted, and reach the others as network events.
 * Counters for actions, replans and encounters bound what it does, and each is reset at its own
 * moment.
 */
#include "engine/ai/AIPlayer.h"

#include <algorithm>

#include "engine/ai/AIConfig.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardPlayValidators.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/combat/Combat.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(AIPlayer, Player, _aiLevel)

namespace {

// The fourth block in a row makes TakeStep give up.
constexpr int MaxActionReplanAttempts = 3;

// Whether somebody stands in the way who may soon be gone.
bool IsBlockedForNow(ValidationCode code) {
    // Any other failure won't pass by waiting, so TakeStep gives up on it at once.
    return code == ValidationCode::IsOccupiedByInvalidBattler || code == ValidationCode::Busy ||
           code == ValidationCode::OccupyingTargetCannotBePlayedOn;
}

}  // namespace

bool AIPlayer::IsLocalHosted() const {
    const BaseGame* game = BaseGame::Instance();
    // A named host wins over authority: the authority then gets false, unless the host is its own
    // local player.
    const PlayerId hostPlayerId = Info().HostPlayerId;
    return hostPlayerId == PlayerId::Invalid ? game->IsAuthority() : hostPlayerId == game->LocalPlayerId();
}

void AIPlayer::SetupFromRemotePlayer(Player* disconnectedPlayer) {
    _wasRemotePlayer = disconnectedPlayer->IsRemoteNetworkPlayer();
    Player::SetupFromRemotePlayer(disconnectedPlayer);
    GameplayRecord()->SyncRecordDetails(*disconnectedPlayer->GameplayRecord());
    // The quest may have spawned before this seat took over, in which case QuestSpawned was not
    // called on it, so the tile is fetched from the quest itself.
    if (const Quest* quest = BaseGame::Instance()->QuestManager()->GetPlayerActiveQuest(this))
        _questTile = quest->Tile();
}

// Seats are made before the match has its seed, so this is the first moment for draws.
void AIPlayer::Setup(QuorvelEngine::Hero* hero) {
    Random& random = BaseGame::Instance()->GameplayRandom();
    const GameConfig& limits = *BaseGame::Instance()->Config();
    // Round first, then health: both come from the same generator, so swapping them would change
    // the outcome for a given seed.
    _attackKingRound = random.Next(limits.AttackKingMinRound - 1, limits.AttackKingMaxRound);
    _attackKingBody = random.Next(limits.AttackKingMinHealth, limits.AttackKingMaxHealth + 1);
    Player::Setup(hero);
}

void AIPlayer::OnSaveGamePreSerialize() {
    Player::OnSaveGamePreSerialize();
    // A pointer means nothing after loading, so the tile is kept by its instance id and looked up
    // again in OnSaveGameDeserialized.
    _serializedQuestTileInstanceId = IdOf(_questTile);
}

void AIPlayer::OnSaveGameDeserialized() {
    Player::OnSaveGameDeserialized();
    _questTile = BaseGame::Instance()->TileManager()->GetTileByInstanceId(_serializedQuestTileInstanceId);
}

void AIPlayer::InitMessageRegister() {
    // These messages tell of all seats and creatures, so the handlers sort out for themselves what
    // concerns this player. OnAnyEncounterEnded doesn't filter by seat, so encounters of its own
    // hero count as well.
    Player::InitMessageRegister();
    MessageRegister().Add<QuestManager::Message::SpawnQuest>(this, &AIPlayer::QuestSpawned);
    MessageRegister().Add<QuestManager::Message::EncounterQuest>(this, &AIPlayer::OnEncounterQuest);
    MessageRegister().Add<TileEncounter::Message::End>(this, &AIPlayer::OnAnyEncounterEnded);
    MessageRegister().Add<Player::Message::StartTurn>(this, &AIPlayer::OnAnyTurnStarted);
    MessageRegister().Add<Creature::Message::StartCardBurning>(this, &AIPlayer::OnStartCardBurning);
    MessageRegister().Add<Creature::Message::CompleteCardBurning>(this, &AIPlayer::OnCompleteCardBurning);
}

// The turn.

void AIPlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    _currentTurnActionCount = 0;
    Player::StartTurn(startTurnTransaction);
}

void AIPlayer::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    // The order of the && matters: in the prologue the counter isn't raised at all, so PlanTurn is
    // never called from here.
    const bool isFirstAction = !BaseGame::Instance()->IsPrologue() && ++_currentTurnActionCount == 1;
    if (isFirstAction && AILevel() > AILevel::PrologueFollowPresetPath) PlanTurn();
    // Each action gets its full number of waits again, however many the last one has used.
    _actionReplanAttempts = 0;
    HandOver<Message::PrepareToTakeAction>(onCompleteTransaction);
}

bool AIPlayer::CanAttackKing() const {
    // The validators are built on the first call and shared by all computer players; what differs
    // from player to player comes in through the context.
    static const ActionValidator actionValidator;
    static const CombatValidator combatValidator;
    const ValidationContext context = ActiveMoveValidator::MakeContext(this);
    return actionValidator.IsValid(1, context) && combatValidator.IsValid(King::KingPos, context);
}

bool AIPlayer::HasAttackTimeCome() const {
    const BaseGame* game = BaseGame::Instance();
    const King* king = game->King();
    // Either condition is enough. With a round of 12 and a body of 5, it is ready from round index
    // 12 on, or earlier once the King is down to 4. Without a King the round alone decides.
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
    // After 7 phases the divisor is 7 / 14 * 4 + 0.1 = 2.1, so 3 stones give about 1.43. From 12
    // phases on it stays at 3.4. The 0.1 keeps it above zero before the first phase has passed.
    return float(creature->CreatureStats()->SpiritStones()) / (std::min(phases / 14 * 4, 3.3f) + 0.1f);
}

float AIPlayer::RotProgress(const Player& player, int rotInHand) {
    if (player.Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker)) return 0;
    const King* king = BaseGame::Instance()->King();
    // The floor of 2 avoids a division by zero and keeps a little rot from looking decisive while
    // the King has hardly any. With 3 rot, 1 in hand and a King at 5 the result is 0.8.
    return float(player.Creature()->CreatureStats()->Rot() + rotInHand) /
           float(std::max(king ? king->CreatureStats()->Rot() : 0, 2));
}

PlayerId AIPlayer::SeatOf(const QuorvelEngine::Hero* hero) {
    return hero && hero->Player() ? hero->Player()->Info().Id : PlayerId::Invalid;
}

bool AIPlayer::TakeStep(Pos pos) {
    static const ActiveMoveValidator moveValidator;
    Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
    if (!tile) return false;

    // The cost depends on this creature's stats, so it is worked out anew for each attempt.
    const int cost = tile->GetMovementCost(Creature()->CreatureStats());
    const ValidationCode code =
        moveValidator.Validate({cost, tile->MapPos()}, ActiveMoveValidator::MakeContext(this));
    if (code == ValidationCode::IsValid) {
        Creature()->StartTileEncounterAction(tile);
        return true;
    }
    if (!IsBlockedForNow(code) || _actionReplanAttempts >= MaxActionReplanAttempts) return false;
    // Counted before the hand-over, because an unaccepted step calls TakeAction within this very
    // call; should that lead back here, the limit already holds.
    ++_actionReplanAttempts;
    HandOver<Message::WaitForBusyCreature>(SimpleTransaction::Create([this] {
                                               // The turn may have ended while the step was held
                                               // back.
                                               if (IsOnTurn()) TakeAction();
                                           }),
                                           tile->MapPos());
    return true;
}

void AIPlayer::PrepareToEndTurn() {
    // Without this check each peer that has the seat would announce the end of the turn.
    if (!IsLocalHosted()) return;
    HandOver<Message::PrepareToEndTurn>(
        SimpleTransaction::Create([this] { NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), false); }));
}

void AIPlayer::ConfirmMovementOntoPalace(Tile*, ConfirmationAction processConfirmationAction) {
    // Answered within the call, so the move doesn't wait for anyone's input.
    processConfirmationAction(true);
}

void AIPlayer::ConfirmMovementOntoTileWithEntryCost(Tile*, const StatusEffectTileEntryCost*,
                                                    ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

// The turns of others.

int AIPlayer::EncountersLeft() const {
    // Before the first start of a turn the count is INT_MAX, which makes this far negative, so
    // nothing is answered yet. As the count is raised only while some are left, it can't overflow.
    return IsLocalHosted() ? GetAIConfig(Creature()->AssetId()).MaxEncountersPerTurn - _encountersThisTurn
                           : 0;
}

void AIPlayer::OnAnyEncounterEnded(TileEncounter* encounter) {
    const bool isOfHero = encounter->Creature() && encounter->Creature()->IsHero();
    const bool isOfTurn = encounter->EncounterType() == TileEncounterType::ActiveMove ||
                          encounter->EncounterType() == TileEncounterType::StartTurn;
    if (!isOfHero || !isOfTurn || AILevel() < AILevel::Normal || !PlansCardPlays() || EncountersLeft() <= 0)
        return;
    AnswerEncounter();
    // Counts the encounter even if no card was played in answer.
    ++_encountersThisTurn;
}

// The fewer encounters the last turn has brought, the likelier it uses what is left of its attention.
void AIPlayer::OnAnyTurnStarted(Player* player) {
    if (const int left = EncountersLeft(); left > 0) {
        if (AILevel() < AILevel::Normal) return;
        const float divider = GetAIConfig(Creature()->AssetId()).ChangeToUsePerilDivider;
        // With 3 left and a divider of 12 the chance is 3 / 12, a quarter; with 1 left it is a
        // twelfth. On its own turn it draws no random number.
        const bool isAnswered =
            player != this && BaseGame::Instance()->GameplayRandom().Value() * divider < float(left);
        if (isAnswered && PlansCardPlays()) AnswerStartOfTurn();
    }
    // Must come after the use of what was left, which belongs to the turn before. It happens at
    // the start of anyone's turn.
    _encountersThisTurn = 0;
}

// Dice.

void AIPlayer::OnStartCardBurning(QuorvelEngine::Creature* creature, CardBurnContext context) {
    if (creature != Creature() || !creature->CurrentDiceRollConfig()) return;
    const Combat* combat = BaseGame::Instance()->Combat();
    const bool isBattle = context == CardBurnContext::Battle;
    // In a battle the combat's authority decides, which need not be the peer that hosts the seat.
    const bool decidesHere =
        isBattle ? combat->IsCombatAuthority() : context == CardBurnContext::Perils && IsLocalHosted();
    if (!decidesHere) return;
    // An ambushed creature burns nothing and goes straight to the roll.
    if (isBattle && combat->WasAmbushed(creature)) return RollEarly();
    // Set before StartCardBurning, since steps handed over there may run at once and are dropped
    // while this is false.
    _isBurning = true;
    StartCardBurning(context);
}

void AIPlayer::OnCompleteCardBurning(QuorvelEngine::Creature* creature) {
    if (creature == Creature()) _isBurning = false;
}

void AIPlayer::HandOverBurn(CardBurnContext context, std::function<void()> step) {
    const auto burn = SimpleTransaction::Create([this, step = std::move(step)] {
        // Checked when the step runs, not when it is handed over, for the burning may end in
        // between.
        if (_isBurning) step();
    });
    if (context == CardBurnContext::Battle)
        HandOver<Message::PrepareToBurnCombatCard>(burn);
    else
        HandOver<Message::PrepareToBurnPerilCard>(burn);
}

void AIPlayer::BurnCards(CardBurnContext context, std::vector<Card*> cards) {
    // Copies the cards, as the step may run after this call has returned. Each step burns the
    // first card and hands over the rest; the empty list is the last step and rolls. Two cards
    // thus make three steps, and the roll too is dropped if the burning has ended.
    HandOverBurn(context, [=, this] {
        if (cards.empty()) return RollEarly();
        BurnCard(cards.front());
        BurnCards(context, {cards.begin() + 1, cards.end()});
    });
}

void AIPlayer::RollEarly() const { NetworkGameEvents::AIPlayerRollDiceEarly::SendPeer(Info().Id); }

void AIPlayer::PrepareToRollDiceEarly() {
    const DiceRollConfig* diceRollConfig = Creature()->CurrentDiceRollConfig();
    // The roll may already be gone, and a peer without authority over it must leave the dice
    // alone.
    if (!diceRollConfig || !diceRollConfig->IsRollAuthority()) return;
    HandOver<Message::PrepareToRollDiceEarly>(
        SimpleTransaction::Create([this] { Creature()->RollDiceEarly(); }));
}

// Cards.

void AIPlayer::DrawCardsFromDecks(GameFlowTransactionPtr drawCardsTransaction) {
    Player::DrawCardsFromDecks(drawCardsTransaction);
    if (!IsLocalHosted()) return;
    // The host alone picks the cards, or each peer would draw its own set. The end of drawing is
    // announced in a step of its own, after all draws were sent.
    const int cardCount = RefillHand();
    HandOver<Message::FinishedDrawingCards>(
        SimpleTransaction::Create([] { NetworkGameEvents::PlayerDrawCardsFromDecksComplete::SendPeer(); }),
        cardCount);
}

// The result is negative for a hand that holds more than it should.
int AIPlayer::RefillHand() {
    // Fixed before the loop, so cards that arrive meanwhile can't cut it short. A capacity of 4
    // and a hand of 2 give two draws; a hand of 5 gives none and returns -1.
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
    // The validator is asked only about cards that go into a slot at all.
    return card->GoesIntoSlot() &&
           validator.IsValid(card, EquipCardValidator::MakeContext(this, card, equipped));
}

}  // namespace Veskaran::QuorvelEngine
