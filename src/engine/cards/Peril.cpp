#include "engine/cards/Peril.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(Peril, _instanceId, _serializedCardInstanceId, _serializedTileInstanceId, _ownerTurnTakerId,
              _statPaidInfo, _perilSymbols, _symbolBuffLevel)

Peril::Peril(QuorvelEngine::Card* card, QuorvelEngine::Tile* tile, const ITurnTaker*,
             QuorvelEngine::InstanceId instanceId, const StatChangeInfo& statPaidInfo)
    : _instanceId(instanceId), _card(card), _tile(tile), _statPaidInfo(statPaidInfo) {}

ITurnTaker* Peril::Owner() const { return nullptr; }
CreatureStatsType Peril::CharacterStatsType() const { return CreatureStatsType::None; }
bool Peril::IsBeingEncountered() const { return false; }
void Peril::AddPerilSymbol(DiceSymbol) {}
void Peril::RemovePerilSymbol() {}
QuorvelEngine::PerilStatusEffectManager* Peril::PerilStatusEffectManager() const { return nullptr; }
bool Peril::HasStatusEffect() const { return false; }
void Peril::AddStatusEffect(const StatusEffectConfig&, PlayedCardData*, const StatusEffectOptionalData*) {}
void Peril::Reset() {}
void Peril::OnSaveGamePreSerialize() {}
void Peril::OnSaveGameDeserialized() {}
std::string Peril::ToString() const { return {}; }

}  // namespace Veskaran::QuorvelEngine
