#include "engine/ai/OldAIPlayer.h"

#include <algorithm>

#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/MoveValidators.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// Whatever later decisions depend on is saved, so that a loaded match goes on as if it had never stopped.
SAVED_MEMBERS_OF(OldAIPlayer, AIPlayer, _metaStrategy, _path, _relations, _movementPlanner, _presetPath,
                 _pathPos, _metaGoal, _palaceSide, _attackKingBody, _attackKingRound, _encountersThisTurn,
                 _currentTurnActionCount, _serializedQuestTileInstanceId)

namespace {

constexpr int MaxActionReplanAttempts = 3;

// Whether somebody stands in the way who may soon be gone.
bool IsBlockedForNow(ValidationCode code) {
    return code == ValidationCode::IsOccupiedByInvalidBattler || code == ValidationCode::Busy ||
           code == ValidationCode::OccupyingTargetCannotBePlayedOn;
}

void Add(const UniqueCardList& list, std::set<GameDatabaseAssetId>& cards) {
    cards.insert(list.CardAssetIDs.begin(), list.CardAssetIDs.end());
}

}  // namespace

OldAIPlayer* ToOldAIPlayer(Player* player) { return dynamic_cast<OldAIPlayer*>(player); }
const OldAIPlayer* ToOldAIPlayer(const Player* player) { return dynamic_cast<const OldAIPlayer*>(player); }

OldAIPlayer::OldAIPlayer() = default;

OldAIPlayer::OldAIPlayer(PlayerType type, const PlayerConfig& config) : AIPlayer(type, config) {}

// Life of the seat.

// Seats are made before the match has its seed, so this is the first moment for draws.
void OldAIPlayer::Setup(QuorvelEngine::Hero* hero) {
    Random& random = Game::Instance()->GameplayRandom();
    const GameConfig& limits = *Game::Instance()->Config();
    _attackKingRound = random.Next(limits.AttackKingMinRound - 1, limits.AttackKingMaxRound);
    _attackKingBody = random.Next(limits.AttackKingMinHealth, limits.AttackKingMaxHealth + 1);
    AIPlayer::Setup(hero);
}

void OldAIPlayer::Init() {
    AIPlayer::Init();
    _aiConfig = GetAIConfig(Creature()->AssetId());
    for (const UniqueCardList* list :
         {&_aiConfig.PreferredItemCards, &_aiConfig.PreferredSpellCards, &_aiConfig.PreferredTrickeryCards,
          &_aiConfig.PreferredTreasureCards, &_aiConfig.PreferredFollowerCards})
        Add(*list, _preferredCards);
    for (const UniqueCardList* list :
         {&_aiConfig.DoNotUseItemCards, &_aiConfig.DoNotUseSpellCards, &_aiConfig.DoNotUseTrickeryCards,
          &_aiConfig.DoNotUseTreasureCards, &_aiConfig.DoNotUseFollowerCards})
        Add(*list, _doNotUseCards);
    _aiConfig.ApplyTraits(_aiConfig.Traits, true);
    ApplyTraits(_metaStrategy, true);
}

void OldAIPlayer::InitMessageRegister() {
    AIPlayer::InitMessageRegister();
    Common::MessageRegister& messages = MessageRegister();
    messages.Add<PlayerManager::Message::SetupPlayerList>(this, &OldAIPlayer::InitRelations);
    messages.Add<TileEncounter::Message::End>(this, &OldAIPlayer::OnAnyEncounterEnded);
    messages.Add<Player::Message::StartTurn>(this, &OldAIPlayer::OnAnyTurnStarted);
    messages.Add<QuestManager::Message::SpawnQuest>(this, &OldAIPlayer::QuestSpawned);
    messages.Add<QuestManager::Message::EncounterQuest>(this, &OldAIPlayer::OnEncounterQuest);
    messages.Add<Creature::Message::StartCardBurning>(this, &OldAIPlayer::OnStartCardBurning);
    messages.Add<Creature::Message::CompleteCardBurning>(this, &OldAIPlayer::OnCompleteCardBurning);
    messages.Add<Creature::Message::DeathBegin>(this, &OldAIPlayer::OnDeathBegin);
    messages.Add<Tile::Message::SettlementCaptured>(this, &OldAIPlayer::OnSettlementCaptured);
    messages.Add<Player::Message::PlayCardOnCreature>(this, &OldAIPlayer::OnCardPlayed);
}

void OldAIPlayer::SetupFromRemotePlayer(Player* disconnectedPlayer) {
    AIPlayer::SetupFromRemotePlayer(disconnectedPlayer);
    if (const Quest* quest = Game::Instance()->QuestManager()->GetPlayerActiveQuest(this))
        _questTile = quest->Tile();
}

void OldAIPlayer::OnSaveGamePreSerialize() {
    AIPlayer::OnSaveGamePreSerialize();
    _serializedQuestTileInstanceId = _questTile ? _questTile->InstanceId() : InstanceId::Invalid;
}

void OldAIPlayer::OnSaveGameDeserialized() {
    AIPlayer::OnSaveGameDeserialized();
    _questTile = Game::Instance()->TileManager()->GetTileByInstanceId(_serializedQuestTileInstanceId);
}

int OldAIPlayer::EstimateEnterDamage(const Tile& tile) const {
    const CreatureStats* stats = Creature()->CreatureStats();
    const bool isPurged =
        Creature()->HasActiveStatus(SpecialStatusType::Corrupted) && tile.GetSanctifiedWards();
    return tile.GetEnterDamage(stats) + (isPurged ? stats->Rot() : 0);
}

// The turn.

void OldAIPlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    _movementPlanner.NewTurn();
    _currentTurnActionCount = 0;
    AIPlayer::StartTurn(startTurnTransaction);
}

void OldAIPlayer::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    const bool isFirstAction = !Game::Instance()->IsPrologue() && ++_currentTurnActionCount == 1;
    if (isFirstAction && AILevel() > AILevel::PrologueFollowPresetPath) PlanTurn();
    _actionReplanAttempts = 0;
    HandOver<Message::PrepareToTakeAction>(onCompleteTransaction);
}

void OldAIPlayer::PlanTurn() {
    GetNewStrategy();
    EquipItems();
    if (PlansCardPlays()) {
        _cardPlayPlanner.RunForSelf();
        if (AILevel() > AILevel::PrologueSimple) {
            _cardPlayPlanner.RunForCreatures();
            _cardPlayPlanner.RunForSettlements();
        }
    }
    CalculateMetaGoal();
    CoolRelations();
}

// Each call takes one step: it begins an encounter or ends the turn.
void OldAIPlayer::TakeAction() {
    if (Creature()->CreatureStats()->ActionPoints() < 1) return FinishTurn();
    Replan();
    if (AILevel() == AILevel::PrologueFollowPresetPath && !_presetPath) return FinishTurn();
    if (_metaGoal == MetaGoal::AttackKing && CanAttackKing())
        return Creature()->StartTileEncounterAction(Game::Instance()->TileManager()->KingTile());
    if (!TakeNextStep()) FinishTurn();
}

// The board may have changed since the last step, so only the first step of a planned route is ever taken.
void OldAIPlayer::Replan() {
    if (_presetPath || AILevel() < AILevel::PrologueSimple) return;
    _path = _movementPlanner.Path();
    _pathPos = 0;
}

bool OldAIPlayer::CanAttackKing() const {
    static const ActionValidator actionValidator;
    static const CombatValidator combatValidator;
    const ValidationContext context = ActiveMoveValidator::MakeContext(this);
    return actionValidator.IsValid(1, context) && combatValidator.IsValid(King::KingPos, context);
}

bool OldAIPlayer::TakeNextStep() {
    static const ActiveMoveValidator moveValidator;
    if (_pathPos >= int(_path.size())) return false;
    Tile* tile = Game::Instance()->TileManager()->GetTile(_path[size_t(_pathPos++)]);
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

void OldAIPlayer::FinishTurn() {
    _presetPath = false;
    if (!IsLocalHosted()) return;
    HandOver<Message::PrepareToEndTurn>(
        SimpleTransaction::Create([this] { NetworkGameEvents::PrepareToEndTurn::SendPeer(Id(), false); }));
}

void OldAIPlayer::SetPresetPath(std::vector<Pos> path) {
    _presetPath = true;
    _path = std::move(path);
    _pathPos = 0;
}

void OldAIPlayer::ConfirmMovementOntoPalace(Tile*, ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

void OldAIPlayer::ConfirmMovementOntoTileWithEntryCost(Tile*, const StatusEffectTileEntryCost*,
                                                       ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

// Dice.

void OldAIPlayer::OnStartCardBurning(QuorvelEngine::Creature* creature, CardBurnContext context) {
    if (creature == Creature()) _cardBurner.StartCardBurning(context);
}

void OldAIPlayer::OnCompleteCardBurning(QuorvelEngine::Creature* creature, CardBurnContext) {
    if (creature == Creature()) _cardBurner.CompleteCardBurning();
}

void OldAIPlayer::PrepareToRollDiceEarly() {
    const DiceRollConfig* diceRollConfig = Creature()->CurrentDiceRollConfig();
    if (!diceRollConfig || !diceRollConfig->IsRollAuthority()) return;
    HandOver<Message::PrepareToRollDiceEarly>(
        SimpleTransaction::Create([this] { Creature()->RollDiceEarly(); }));
}

}  // namespace Veskaran::QuorvelEngine
