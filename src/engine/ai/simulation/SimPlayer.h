#pragma once

#include <utility>
#include <vector>

#include "common/core/OrderedMap.h"
#include "engine/Forward.h"
#include "engine/ai/simulation/SimHero.h"
#include "engine/core/Ids.h"
#include "engine/core/players/BasePlayer.h"

namespace Veskaran::QuorvelEngine {

struct PlanningNode;

struct SimPlayerState {
    std::vector<Card*> Cards;
    float EstimatedCardScore;
    bool ForcedToEndTurn;
};

// A player's experience with its cards, by their ids.
struct CardValues {
    Common::OrderedMap<InstanceId, float> BestCardPlayScore;
    Common::OrderedMap<InstanceId, float> CardStaleness;

    SAVED_RECORD(CardValues)
};

// The copy of a player, and the root of its hero's copies. It answers what the rules ask without asking
// anybody, values the cards of its hand, and by these values chooses which to burn.
class SimPlayer final : public NeverSaved<BasePlayer>,
                        public SimChangeStack<SimPlayerState, SimPlayerChange> {
public:
    SimPlayer(NewAIPlayer& aiPlayerOwner, const Player& player, QuorvelEngine::TurnState turnState);

    // The player who holds the seat now. A computer may have taken it over.
    Player& RealPlayer() const;
    QuorvelEngine::SimCreature& SimCreature() const { return _simHero.SimCreature(); }

    // The worth of the player's cards.
    QuorvelEngine::CardValues& CardValues() { return _cardValues; }
    float GetScoreForCard(const Card* card) const;
    // Keeps the best score that the card has had.
    void SetBestCardPlayScore(const Card* card, float score);
    void IncreaseCardStaleness();
    void EndTurn() { IncreaseCardStaleness(); }
    // Counts a card that the player may get and can't know yet.
    void AddEstimatedCardScore(float score, float chance) { _estimatedCardScore += score * chance; }
    void AddEstimatedCardScoreForCard(const Card* card, float chance) {
        AddEstimatedCardScore(GetScoreForCard(card), chance);
    }
    void AddEstimatedCardScoreForCardType(CardType, float chance) { AddEstimatedCardScore(1, chance); }

    // Moves there on a new level, which the caller reverts.
    SimChangeResult SimulateTileEncounter(Tile* tile, TileEncounterType encounterType);
    void ForgetKeptResults() { _tileCachedSimResults.Clear(); }

    // Both simulations leave the copies as they were, and what they find out in the node.
    void RunPerilSim(PlanningNode& node);
    void RunCombatSim(PlanningNode& node);
    // Each die is taken to fill a slot one time in six.
    static float GetFailChanceForPeril(int statDice, int explodeDice, int perilDifficulty);

    // The cards to burn in a fight or a peril of the match itself, in the order of burning.
    std::vector<Card*> GetCardBurnsForRealCombat(Creature& attacker, Creature& defender);
    std::vector<Card*> GetCardBurnsForRealPeril(PerilChallenge& perilChallenge);

    // The copy as a player.
    const PlayerInfo& Info() const override;
    bool ForcedToEndTurn() const override { return _forcedToEndTurn; }
    void SetForcedToEndTurn(bool value) override { _forcedToEndTurn = value; }
    QuorvelEngine::TurnState TurnState() const override { return SimCreature().TurnState(); }
    void SetTurnState(QuorvelEngine::TurnState value) override { SimCreature().SetTurnState(value); }
    bool IsOnTurn() const override { return SimCreature().IsOnTurn(); }
    QuorvelEngine::BaseCreature* BaseCreature() const override { return &SimCreature(); }
    void OnAddCard(Card*, CardSource, CardDisplayState) override {}
    void UpdateCardData() override {}
    void DrawNextCardFromDeck(CardType deckCardType, CardSource, CardDisplayState) override {
        AddEstimatedCardScoreForCardType(deckCardType, 1);
    }
    void AddTemporaryCardAsAuthority(GameDatabaseAssetId cardAssetId, CardSource cardSource,
                                     CardDisplayState displayState) override;
    void BrewCard(const std::vector<const Card*>& brewableCards, const std::vector<DiceSymbol>& brewedSymbols,
                  TransactionPtr brewTransaction) override;
    void ForceEquipCardSync(Card* card, int forceEquipSlotIndex, bool equippingOver,
                            ForceEquipCardSource source) override;
    void ConfirmMovementOntoPalace(Tile* tile, ConfirmationAction processConfirmationAction) override;
    void ConfirmMovementOntoTileWithEntryCost(Tile* tile, const StatusEffectTileEntryCost* entryCost,
                                              ConfirmationAction processConfirmationAction) override;
    // The move goes on as if the peril were passed; what failing costs becomes a step of the plan.
    void StartPerilChallenge(Tile* tile, TileEncounter* tileEncounter,
                             std::function<void(PerilChallengeResult)> onComplete,
                             TransactionPtr networkTransaction) override;
    void TakePerilEffect(PerilChallenge* perilChallenge, TileEncounter* tileEncounter) override;
    void StartPerilCardBurning() override;
    void CompletePerilCardBurning() override;

private:
    // A tile's type, and whether one is pushed onto it, which costs no action points.
    using KindOfMove = std::pair<TileType, bool>;

    SimChangeResult RunTileEncounter(Tile* tile, TileEncounterType encounterType);
    bool HasScouted(const PerilChallenge& perilChallenge) const;
    void TakeUnknownPerilEffect();
    float CalculatePerilFailChance() const;
    float CalculatePerilFailCost(PerilChallenge& perilChallenge);
    std::vector<Card*> CalculatePerilBurnCards(PerilChallenge& perilChallenge);
    void ResolveCombat(PlanningNode& node, const QuorvelEngine::SimCreature& defender);
    std::vector<Card*> CalculateCombatBurnCards(const QuorvelEngine::SimCreature& opponent) const;
    // The least valued first.
    std::vector<Card*> CardsByScore() const;

    void CopyLiveState() override;
    void SaveState(SimPlayerState& state) const override;
    void RestoreState(const SimPlayerState& state) override;
    SimPlayerChange ChangeSince(const SimPlayerState& state) const override;
    void Redo(const SimPlayerChange& change, Tile* tile) override;
    void FillOwnScore(SimScore& score) const override;

    NewAIPlayer& _aiPlayerOwner;
    SimHero _simHero;
    bool _forcedToEndTurn = false;
    float _estimatedCardScore = 0;
    QuorvelEngine::CardValues _cardValues;
    Common::OrderedMap<KindOfMove, SimChangeResult> _tileCachedSimResults;
    // The peril of a plan and its node, while they are simulated.
    PerilChallenge* _simPeril = nullptr;
    PlanningNode* _simPerilNode = nullptr;
};

}  // namespace Veskaran::QuorvelEngine
