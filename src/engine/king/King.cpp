/*
 * Runs the King's turn and keeps the state that his declarations change. TakeAction starts at most
 * one step per call, by a network event, and then returns; the step's completion handler moves the
 * turn on. By day, removing the last declaration's effect leads to the new declaration, and its
 * completion ends the turn. By night, the declaration's night effect comes first and asks for
 * another action when done, which then tops up the perils. Two flags that StartTurn clears, and
 * the number of perils on the board, tell a repeated call how far the night has come.
 */
#include "engine/king/King.h"

#include <algorithm>
#include <map>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SharedChance.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclarationManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Before his guards and every player.
constexpr int KingTurnPriority = -10;

// Lengths count too, so a missing, repeated or unknown id fails, while the order is free. With
// players 1, 2 and 3, {3, 1, 2} passes and {1, 1, 2} doesn't.
bool NamesEveryPlayerOnce(const std::vector<PlayerId>& order) {
    std::vector<PlayerId> ids;
    for (const Player* player : BaseGame::Instance()->Players()) ids.push_back(player->Info().Id);
    return std::ranges::is_permutation(order, ids);
}

std::vector<PlayerId> IdsOf(const std::vector<Player*>& players) {
    std::vector<PlayerId> ids;
    for (const Player* player : players) ids.push_back(player->Info().Id);
    return ids;
}

}  // namespace

// The rot that his stats hold at creation is the zero point for RotTier. The rot per tier is kept
// at 1 or more, because RotTier divides by it.
King::King(const QuorvelEngine::CreatureConfig* creatureConfig, QuorvelEngine::InstanceId instanceId,
           const StatsConfig& statsConfig, Pos pos, std::vector<PhaseType> activePhases, int maxTier,
           int rotPerTier, GameDatabaseAssetId skinAssetId)
    : NPC(CreatureType::King, creatureConfig, instanceId, statsConfig, pos, KingTurnPriority,
          std::move(activePhases), skinAssetId),
      _baseRot(BaseCreatureStats()->Rot()),
      _rotPerTier(std::max(rotPerTier, 1)),
      _maxTier(maxTier) {
    SetSpawned(true);
}

int King::RotTier() const {
    // Every step that has begun counts.
    const int rotted = std::max(BaseCreatureStats()->Rot() - _baseRot, 0);
    // Rounds up. With a base of 2, a rot of 7 and 3 per tier, 5 points have been added and (5 + 2)
    // / 3 gives tier 2, unless the highest tier is lower. Rot below the base counts as 0.
    return std::min((rotted + _rotPerTier - 1) / _rotPerTier, _maxTier);
}

bool King::IsHostileTo(QuorvelEngine::Creature* creature) const {
    return NPC::IsHostileTo(creature) && creature->IsHero();
}

void King::InitMessageRegister() {
    NPC::InitMessageRegister();
    _messageRegister.Add<TurnManager::Message::PhaseStartForKing>(this, &King::OnPhaseStartForKing);
}

// The dawn handler asks this same question, so the forecast and the damage follow one rule.
bool King::RotHurtsAtDawn() const {
    return HasActiveStatus(SpecialStatusType::Infected) && !BaseGame::Instance()->KingImmuneToRotDamage();
}

void King::OnPhaseStartForKing(PhaseType phase) {
    if (phase == PhaseType::Day && RotHurtsAtDawn())
        BaseCreatureStats()->ChangeStatRelative(CreatureStatsType::Health, -1,
                                                {.HealthSource = CreatureHealthChangeSource::DawnRot});
}

// The turn.

void King::StartTurn(GameFlowTransactionPtr startTurnTransaction) {
    NPC::StartTurn(std::move(startTurnTransaction));
    // Cleared once a turn, so that BeginNightEffect answers true again for its first caller and
    // the King may declare anew.
    _hasProcessedKingsDecNightEffect = false;
    _hasDeclared = false;
}

void King::PrepareToTakeAction(TransactionPtr onCompleteTransaction) {
    onCompleteTransaction->AcceptAndComplete();
}

// A branch that sends an event must return without ending the turn, since the turn goes on when
// that event's work is done. PrepareToEndTurn is reached here only when no step is left. A dead
// King starts nothing.
void King::TakeAction() {
    if (BaseCreatureStats()->IsDead()) return;
    if (BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day) {
        if (BaseGame::Instance()->KingsDecManager()->ShouldDeclare()) {
            NetworkGameEvents::RemoveLastKingsDeclarationEffect::SendPeer();
            return;
        }
    } else if (!_hasProcessedKingsDecNightEffect) {
        // This branch is taken until BeginNightEffect has set the flag, so the perils are counted
        // only after the night effect has begun.
        NetworkGameEvents::StartKingsDeclarationNightPhase::SendPeer();
        return;
    } else if (const int missing = MissingPerilCount(); missing > 0) {
        NetworkGameEvents::KingPlayCardsBegin::SendAsAuthority(PlanPerils(missing));
        return;
    }
    PrepareToEndTurn();
}

// Perils on palace tiles don't count towards the top-up. With a target of 6, four own perils
// elsewhere give 2; seven give -1, so callers must take zero or less as nothing to do.
int King::MissingPerilCount() const {
    if (BaseGame::Instance()->IsPrologue()) return 0;
    const std::vector<Tile*> tiles = BaseGame::Instance()->TileManager()->AllPerilTiles();
    const auto ownPerils = std::ranges::count_if(tiles, [this](const Tile* tile) {
        return tile->Category() != TileCategory::Palace && tile->Peril()->OwnerTurnTakerId() == Id();
    });
    return BaseGame::Instance()->KingsPerilTopupCount() - int(ownPerils);
}

void King::ProcessTurnEnded(TileEncounterType encounterType, TileEncounterResult encounterResult) {
    _kingsEffects.ProcessKingTurnEnded();
    NPC::ProcessTurnEnded(encounterType, encounterResult);
}

void King::EndTurn(TransactionPtr completeEndTurnTransaction) {
    BaseCreatureStats()->ResetActionPoints();
    // A listener that accepts the transaction holds up the end of the turn until it completes it.
    // If nobody accepts, the next line completes it.
    Message::EndTurn::Send(completeEndTurnTransaction);
    CompleteUnlessAccepted(completeEndTurnTransaction);
}

// Declarations.

void King::ProcessRemoveLastKingsDeclarationEffectCompleted() {
    NetworkGameEvents::StartKingsDeclaration::RaiseAlike();
}

void King::ProcessKingsDeclarationCompleted() {
    // The other peers do nothing here, so the end of the turn is started in one place.
    if (BaseGame::Instance()->IsAuthority()) PrepareToEndTurn();
}

void King::OnCompleteKingsDeclarationNightPhase(TransactionPtr transaction) {
    // Added before the effects get the transaction, because they may complete it at once. Its
    // completion is what brings the King back for his next night step.
    transaction->InsertCompleteAction([] {
        if (BaseGame::Instance()->IsAuthority())
            NetworkGameEvents::PrepareToTakeAction::SendAsAuthority(false);
    });
    _kingsEffects.OnCompleteKingsDeclarationNightPhase(transaction);
}

void King::OnEndKingsDeclaration(TransactionPtr transaction) {
    // While an effect is being equipped, the transaction is left to that work. Otherwise nothing
    // would complete it, so it is completed here.
    if (_kingsEffects.IsEquippingEffect())
        _kingsEffects.AddEquipFinishedTransaction(transaction);
    else
        transaction->AcceptAndComplete();
}

// A type is stored once however often it is added, so a single removal lifts it. Heroes already
// standing on one of the given types get their bounty at once, even if the type was forbidden
// before.
void King::AddForbiddenTileTypes(const std::vector<TileType>& tileTypes) {
    for (TileType type : tileTypes)
        if (!Common::Contains(_forbiddenTileTypes, type)) _forbiddenTileTypes.push_back(type);
    for (const Player* player : BaseGame::Instance()->Players()) {
        const Tile* tile = player->Creature()->GetTile();
        if (tile && Common::Contains(tileTypes, tile->Type())) player->Hero()->ApplyBounty();
    }
}

void King::RemoveForbiddenTileTypes(const std::vector<TileType>& tileTypes) {
    std::erase_if(_forbiddenTileTypes, [&](TileType type) { return Common::Contains(tileTypes, type); });
}

void King::ShufflePlayerHands() {
    const SharedChance chance;
    const std::vector<Player*>& players = BaseGame::Instance()->Players();
    std::vector<Player*> shuffled = players;
    BaseGame::Instance()->GameplayRandom().ShuffleNoRepeat(shuffled);
    // Both lists go out together, since the hands move by position: the hand of entry i in the
    // first goes to entry i in the second.
    NetworkGameEvents::KingShufflePlayerHands::RaiseAlike(IdsOf(players), IdsOf(shuffled));
}

void King::OnShufflePlayerHands(const std::vector<PlayerId>& originalOrder,
                                const std::vector<PlayerId>& shuffledOrder) {
    // Checked before any hand is touched. With a bad list, cards already taken would reach nobody,
    // or two hands would go to the same player.
    if (!NamesEveryPlayerOnce(originalOrder) || !NamesEveryPlayerOnce(shuffledOrder)) {
        Log::Warn(LogTag::Gameplay, "A shuffle of the hands doesn't name every player once.");
        return;
    }
    // All hands are taken up before the first is dealt, or a player would pass on cards that he
    // has just received. With {1, 2, 3} and {2, 3, 1}, player 2 gets the hand of 1, player 3 that
    // of 2, and player 1 that of 3.
    std::map<PlayerId, std::vector<Card*>> hands;
    for (Player* player : BaseGame::Instance()->Players()) hands[player->Info().Id] = player->TakeAllCards();
    for (size_t i = 0; i < originalOrder.size(); ++i)
        BaseGame::Instance()
            ->GetPlayer(shuffledOrder[i])
            ->AddCards(hands[originalOrder[i]], CardSource::Stolen, CardDisplayState::Idle);
}

void King::Reset() {
    NPC::Reset();
    _kingsEffects.Reset();
}

void King::OnSaveGamePreSerialize() {
    NPC::OnSaveGamePreSerialize();
    _kingsEffects.OnSaveGamePreSerialize();
}

void King::OnSaveGameDeserialized() {
    NPC::OnSaveGameDeserialized();
    _kingsEffects.OnSaveGameDeserialized();
}

std::string King::ToString() const { return Common::Format("[King ({0}): Pos={1}]", InstanceId(), MapPos()); }

// The two turn flags, the preset card plays and the transactions of a running card play aren't
// among the saved members.
SAVED_MEMBERS_OF(King, NPC, _declaring, _baseRot, _rotPerTier, _maxTier, _startBountyLevel, _kingsEffects,
                 _forbiddenTileTypes)

}  // namespace Veskaran::QuorvelEngine
