#pragma once

#include <string>
#include <utility>
#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/creatures/NPC.h"
#include "engine/king/KingCardPlayInfo.h"
#include "engine/king/KingsEffects.h"

namespace Veskaran::QuorvelEngine {

// The creature that rules the board from its own tile. By day it declares, by night it repeats what its
// declaration does at night and replaces the perils that heroes have cleared away. The more it rots, the
// harder its declarations.
class King : public NPC {
public:
    using CardPlays = std::vector<KingCardPlayInfo>;
    using CardIds = std::vector<GameDatabaseAssetId>;

    struct Message {
        struct EndTurn : Common::IMessage<EndTurn, void(TransactionPtr transaction)> {};
        struct PrepareToPlayCards
            : Common::IMessage<PrepareToPlayCards, void(GameFlowTransactionPtr transaction)> {};
    };

    static constexpr Pos KingPos = Pos::KingPos;

    King(const QuorvelEngine::CreatureConfig* creatureConfig, QuorvelEngine::InstanceId instanceId,
         const StatsConfig& statsConfig, Pos pos, std::vector<PhaseType> activePhases, int maxTier,
         int rotPerTier, GameDatabaseAssetId skinAssetId);

    bool Declaring() const { return _declaring; }
    void SetDeclaring(bool declaring) { _declaring = declaring; }
    // The King's rot, from 0 to the highest tier.
    int RotTier() const;
    // Whether the Rot takes one of the King's hearts at the next dawn, as things stand.
    bool RotHurtsAtDawn() const;
    KingsEffects* Effects() { return &_kingsEffects; }

    // Tile types whose entry gives a hero a bounty, and the level at which bounties start.
    const std::vector<TileType>& ForbiddenTileTypes() const { return _forbiddenTileTypes; }
    void AddForbiddenTileTypes(const std::vector<TileType>& tileTypes);
    void RemoveForbiddenTileTypes(const std::vector<TileType>& tileTypes);
    BountyLevel StartBountyLevel() const { return _startBountyLevel; }
    void SetStartBountyLevel(BountyLevel level) { _startBountyLevel = level; }

    // Every hand goes to another player.
    void ShufflePlayerHands();
    void OnShufflePlayerHands(const std::vector<PlayerId>& originalOrder,
                              const std::vector<PlayerId>& shuffledOrder);

    // Declarations.
    PrecalculatedEffect PrecalculateKingsDecEffect(const KingsDeclarationInfo& declaration) const {
        return KingsEffects::PrecalculateKingsDecResult(declaration);
    }
    // The declaration and its night effect come once a turn each.
    bool HasDeclared() const { return _hasDeclared; }
    void SetHasDeclared() { _hasDeclared = true; }
    bool BeginNightEffect() { return !std::exchange(_hasProcessedKingsDecNightEffect, true); }
    void ProcessRemoveLastKingsDeclarationEffectCompleted();
    void ProcessKingsDeclarationCompleted();
    void OnCompleteKingsDeclarationNightPhase(TransactionPtr transaction);
    void OnEndKingsDeclaration(TransactionPtr transaction);

    // Plans of the King's card plays. Each play has a tile of its own; a play that finds none is left out.
    struct Placement {
        bool AllowPlayOnCreature = false;
        bool RequirePlayOnCreature = false;
        bool RequirePeril = false;  // on the tile, when the card is played
        // The types of tile among which the plan may choose, unless its tiles are given.
        TileTypeFlags TileTypes = TileTypeFlags::AnyWorldTile;
        std::vector<Pos> ExpectedCreatures = {};  // where some are about to come
    };
    static KingCardPlayInfo PlanTemporaryCardPlayToTile(GameDatabaseAssetId cardId, Pos targetTilePos,
                                                        const Placement& placement);
    CardPlays PlanRandomCardPlay(const std::vector<RandomGrantedCardCategory>& cardTypes, int count,
                                 const Placement& placement);
    CardPlays PlanSpecificCardPlay(const CardIds& cardIds, int count, const Placement& placement);
    CardPlays PlanSpecificCardPlayToPalace(CardIds cardIds, const Placement& placement);
    CardPlays PlanSpecificCardPlayToTiles(const CardIds& cardIds, std::vector<Tile*> targetTiles,
                                          const Placement& placement);
    // Scripted plays that answer every random plan.
    using PresetCardPlays = Common::OrderedMap<Pos, GameDatabaseAssetId>;
    const PresetCardPlays& PresetCardPlayDictionary() const { return _presetCardPlayDictionary; }
    void SetPresetCardPlayDictionary(PresetCardPlays plays) { _presetCardPlayDictionary = std::move(plays); }

    // Carrying them out, on every peer.
    void PlayCard(const KingCardPlayInfo& play);
    void PlaceStartPerils(const std::vector<Pos>& expectedGuards);
    void PlacePalacePerilsSync();
    void OnPlayCards(const CardPlays& cardPlayInfo);
    void OnPlayCardsEnd(TransactionPtr networkTransaction);

    bool IgnoreFirstTurn() const override { return false; }
    bool RemoveOnDeath() const override { return false; }
    bool IsHostileTo(QuorvelEngine::Creature* creature) const override;

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void TakeAction() override;
    void ProcessActionCompleted(TileEncounterType, TileEncounterResult) override {}
    void ProcessTurnEnded(TileEncounterType encounterType, TileEncounterResult encounterResult) override;
    void EndTurn(TransactionPtr completeEndTurnTransaction) override;

    void Reset() override;
    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;
    std::string ToString() const override;

protected:
    void InitMessageRegister() override;

private:
    King() = default;

    void OnPhaseStartForKing(PhaseType phase);
    int MissingPerilCount() const;
    CardPlays PlanPerils(int count, const std::vector<Pos>& expectedCreatures = {});

    bool IsValidPlacement(Pos pos, const Card* card, const Placement& placement) const;
    // Pos::InvalidPos when there is none.
    Pos FindValidCardPlacement(const Card* card, std::vector<Pos> positions,
                               const Placement& placement) const;
    // Looks through the quadrants in turn and leaves "quadrant" at the one after the last it looked at.
    Pos FindFreePlacement(const Card* card, Quadrant& quadrant, const Placement& placement,
                          const CardPlays& plays) const;
    void PlayCardOnTile(const Card* card, const Tile* tile) const;

    bool _declaring = true;
    int _baseRot = 0;
    int _rotPerTier = 1;
    int _maxTier = 0;
    BountyLevel _startBountyLevel = BountyLevel::Wanted;
    KingsEffects _kingsEffects;
    std::vector<TileType> _forbiddenTileTypes;

    PresetCardPlays _presetCardPlayDictionary;
    GameFlowTransactionPtr _playCardsGameFlowTransaction;
    TransactionPtr _playCardsVisualizationCompleteTransaction;
    bool _hasProcessedKingsDecNightEffect = false;
    bool _hasDeclared = false;

    SAVED_CLASS(King)
};

}  // namespace Veskaran::QuorvelEngine
