/*
 * Runs a computer player's turn on top of AIPlayer. PlanTurn settles strategy, equipment, cards
 * and goal; after that each call of TakeAction looks at the board again and either begins one
 * encounter or finishes the turn. Routes come from the movement planner, unless a preset path has
 * been given, which is then walked tile by tile. The path, its position and the preset flag are
 * shared by these methods and have to change together.
 */
#include "engine/ai/OldAIPlayer.h"

#include "engine/board/TileManager.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

// Whatever later decisions depend on is saved, so that a loaded match goes on as if it had never stopped.
SAVED_MEMBERS_OF(OldAIPlayer, AIPlayer, _metaStrategy, _path, _relations, _movementPlanner, _presetPath,
                 _pathPos, _metaGoal, _palaceSide, _attackKingBody, _attackKingRound, _encountersThisTurn,
                 _currentTurnActionCount, _serializedQuestTileInstanceId)

namespace {

// The set drops cards that are named in more than one list.
void Add(const UniqueCardList& list, std::set<GameDatabaseAssetId>& cards) {
    cards.insert(list.CardAssetIDs.begin(), list.CardAssetIDs.end());
}

}  // namespace

// Gives null for a player of another kind, and for null.
OldAIPlayer* ToOldAIPlayer(Player* player) { return dynamic_cast<OldAIPlayer*>(player); }
const OldAIPlayer* ToOldAIPlayer(const Player* player) { return dynamic_cast<const OldAIPlayer*>(player); }

OldAIPlayer::OldAIPlayer() = default;

OldAIPlayer::OldAIPlayer(PlayerType type, const PlayerConfig& config) : AIPlayer(type, config) {}

// Life of the seat.

void OldAIPlayer::Init() {
    AIPlayer::Init();
    // The configuration is found by the creature's asset, so the creature has to be there by now.
    // Traits are applied last, on top of the loaded values.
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
    messages.Add<Creature::Message::DeathBegin>(this, &OldAIPlayer::OnDeathBegin);
    messages.Add<Tile::Message::SettlementCaptured>(this, &OldAIPlayer::OnSettlementCaptured);
    messages.Add<Player::Message::PlayCardOnCreature>(this, &OldAIPlayer::OnCardPlayed);
}

int OldAIPlayer::EstimateEnterDamage(const Tile& tile) const {
    const CreatureStats* stats = Creature()->CreatureStats();
    // Entering sanctified wards while corrupted costs the creature its whole rot as extra damage:
    // a tile that deals 1 costs 4 at a rot of 3.
    const bool isPurged =
        Creature()->HasActiveStatus(SpecialStatusType::Corrupted) && tile.GetSanctifiedWards();
    return tile.GetEnterDamage(stats) + (isPurged ? stats->Rot() : 0);
}

// The turn.

void OldAIPlayer::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    // Clears the visited tiles, so that they can attract the player again this turn.
    _movementPlanner.NewTurn();
    AIPlayer::StartTurn(startTurnTransaction);
}

void OldAIPlayer::PlanTurn() {
    GetNewStrategy();
    EquipItems();
    if (PlansCardPlays()) {
        _cardPlayPlanner.RunForSelf();
        // The simplest level that plans cards plays them for itself alone.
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
    // Without a whole action point no step is possible, so planning is skipped.
    if (Creature()->CreatureStats()->ActionPoints() < 1) return FinishTurn();
    Replan();
    if (AILevel() == AILevel::PrologueFollowPresetPath && !_presetPath) return FinishTurn();
    // An attack on the king goes before any step of the route.
    if (_metaGoal == MetaGoal::AttackKing && CanAttackKing() && CanFaceKing(*Creature()))
        return Creature()->StartTileEncounterAction(BaseGame::Instance()->TileManager()->KingTile());
    if (!TakeNextStep()) FinishTurn();
}

// The board may have changed since the last step, so only the first step of a planned route is ever taken.
void OldAIPlayer::Replan() {
    // A preset path has to survive this call, since a new route would overwrite it and start again
    // at 0.
    if (_presetPath || AILevel() < AILevel::PrologueSimple) return;
    _path = _movementPlanner.Path();
    _pathPos = 0;
}

bool OldAIPlayer::TakeNextStep() {
    // The position moves on even if the step fails. An empty or used up path gives false, which
    // ends the turn.
    return _pathPos < int(_path.size()) && TakeStep(_path[size_t(_pathPos++)]);
}

void OldAIPlayer::FinishTurn() {
    // A preset path is good for one turn at most; what is left of it is dropped.
    _presetPath = false;
    PrepareToEndTurn();
}

void OldAIPlayer::SetPresetPath(std::vector<Pos> path) {
    // The flag keeps Replan from replacing the path before its first step.
    _presetPath = true;
    _path = std::move(path);
    _pathPos = 0;
}

}  // namespace Veskaran::QuorvelEngine
