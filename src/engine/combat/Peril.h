#pragma once

#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/stats/StatChangeInfo.h"

namespace Veskaran::QuorvelEngine {

class PerilStatusEffectManager;

// A card that lies face down on a tile until a hero enters it.
class Peril : public Common::SavedObject {
public:
    struct Message {
        struct SymbolBuffLevelChanged
            : Common::IMessage<SymbolBuffLevelChanged, void(Peril* peril, int symbolBuffLevel)> {};
        struct StatusEffectAdded : Common::IMessage<StatusEffectAdded, void(Peril* peril)> {};
    };

    Peril() = default;
    Peril(QuorvelEngine::Card* card, QuorvelEngine::Tile* tile, const ITurnTaker* owner,
          QuorvelEngine::InstanceId instanceId, const StatChangeInfo& statPaidInfo);

    QuorvelEngine::InstanceId InstanceId() const { return _instanceId; }
    QuorvelEngine::Card* Card() const { return _card; }
    QuorvelEngine::Tile* Tile() const { return _tile; }
    // The player who laid the peril, or the King.
    ITurnTaker* Owner() const;
    TurnTakerId OwnerTurnTakerId() const { return _ownerTurnTakerId; }
    const StatChangeInfo& StatPaidInfo() const { return _statPaidInfo; }
    // The stat whose dice the challenger rolls.
    CreatureStatsType CharacterStatsType() const;
    bool IsBeingEncountered() const;

    // The symbols that the challenger must match, in order.
    const std::vector<DiceSymbol>& PerilSymbols() const { return _perilSymbols; }
    // Symbols added since it was laid, less those removed.
    int SymbolBuffLevel() const { return _symbolBuffLevel; }
    void AddPerilSymbol(DiceSymbol symbol);
    // Takes the last one. A peril without symbols leaves the board.
    void RemovePerilSymbol();

    QuorvelEngine::StatusEffectManager* StatusEffectManager() const { return _statusEffectManager; }
    QuorvelEngine::PerilStatusEffectManager* PerilStatusEffectManager() const;
    bool HasStatusEffect() const;
    void AddStatusEffect(const StatusEffectConfig& effectConfig, PlayedCardData* playedCardData,
                         const StatusEffectOptionalData* effectOptionalData = nullptr);

    void Reset();
    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

    std::string ToString() const;

private:
    QuorvelEngine::InstanceId _instanceId;
    QuorvelEngine::InstanceId _serializedCardInstanceId;
    QuorvelEngine::Card* _card = nullptr;
    QuorvelEngine::InstanceId _serializedTileInstanceId;
    QuorvelEngine::Tile* _tile = nullptr;
    TurnTakerId _ownerTurnTakerId;
    StatChangeInfo _statPaidInfo;
    std::vector<DiceSymbol> _perilSymbols;
    int _symbolBuffLevel = 0;
    QuorvelEngine::StatusEffectManager* _statusEffectManager = nullptr;

    SAVED_CLASS(Peril)
};

}  // namespace Veskaran::QuorvelEngine
