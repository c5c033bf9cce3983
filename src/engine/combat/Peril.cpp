/*
 * Holds the symbols, owner and status effects of a laid peril, and reports changes to them by
 * message. In play the card and the tile are pointers, but a save holds only their ids: one hook
 * writes the ids before saving, the other looks the pointers up again after loading. The owner is
 * kept as an id throughout and looked up on each call.
 */
#include "engine/combat/Peril.h"

#include "common/text/Format.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/effects/PerilStatusEffectManager.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(Peril, _instanceId, _serializedCardInstanceId, _serializedTileInstanceId, _ownerTurnTakerId,
              _statPaidInfo, _perilSymbols, _symbolBuffLevel, _statusEffectManager)

Peril::Peril(QuorvelEngine::Card* card, QuorvelEngine::Tile* tile, const ITurnTaker* owner,
             QuorvelEngine::InstanceId instanceId, const StatChangeInfo& statPaidInfo)
    : _instanceId(instanceId),
      _card(card),
      _tile(tile),
      _ownerTurnTakerId(owner->Id()),
      _statPaidInfo(statPaidInfo),
      _perilSymbols(card->PerilSymbols()) {
    // The specific manager comes first because the general one is built around it;
    // PerilStatusEffectManager() relies on that type for its cast.
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    auto* specificManager = objects.New<QuorvelEngine::PerilStatusEffectManager>(this);
    _statusEffectManager = objects.New<QuorvelEngine::StatusEffectManager>(specificManager);
}

ITurnTaker* Peril::Owner() const { return BaseGame::Instance()->GetTurnTaker(_ownerTurnTakerId); }

CreatureStatsType Peril::CharacterStatsType() const { return _card->PerilStat(); }

// Compares addresses, so a copy of the faced peril doesn't count as encountered.
bool Peril::IsBeingEncountered() const {
    const PerilChallenge* challenge = BaseGame::Instance()->ActivePerilChallenge();
    return challenge && challenge->Peril() == this;
}

// Added at the end, so earlier symbols keep their index, which PerilChallenge uses to pair them
// with its slots.
void Peril::AddPerilSymbol(DiceSymbol symbol) {
    _perilSymbols.push_back(symbol);
    Message::SymbolBuffLevelChanged::Send(this, ++_symbolBuffLevel, LogTag::Gameplay);
}

// The level may go below zero: a peril laid with two symbols that loses one is at -1. An empty
// peril returns early, so it is neither counted down nor removed from the board again.
void Peril::RemovePerilSymbol() {
    if (_perilSymbols.empty()) return;
    _perilSymbols.pop_back();
    Message::SymbolBuffLevelChanged::Send(this, --_symbolBuffLevel, LogTag::Gameplay);
    if (_perilSymbols.empty()) BaseGame::Instance()->TileManager()->RemovePeril(this);
}

QuorvelEngine::PerilStatusEffectManager* Peril::PerilStatusEffectManager() const {
    return static_cast<QuorvelEngine::PerilStatusEffectManager*>(_statusEffectManager->SpecificManager());
}

bool Peril::HasStatusEffect() const { return !_statusEffectManager->StatusEffects().empty(); }

void Peril::AddStatusEffect(const StatusEffectConfig& effectConfig, PlayedCardData* playedCardData,
                            const StatusEffectOptionalData* effectOptionalData) {
    _statusEffectManager->AddEffect(effectConfig, playedCardData, effectOptionalData);
    Message::StatusEffectAdded::Send(this, LogTag::Gameplay);
}

void Peril::Reset() { _statusEffectManager->Reset(); }

void Peril::OnSaveGamePreSerialize() {
    _serializedCardInstanceId = _card->InstanceId();
    _serializedTileInstanceId = _tile->InstanceId();
    _statusEffectManager->OnSaveGamePreSerialize();
}

// Until this has run, a loaded peril has a null card and tile, so CharacterStatsType() can't be
// called.
void Peril::OnSaveGameDeserialized() {
    const BaseGame* game = BaseGame::Instance();
    _card = game->DeckManager()->GetCardByInstanceId(_serializedCardInstanceId);
    _tile = game->TileManager()->GetTileByInstanceId(_serializedTileInstanceId);
    _statusEffectManager->OnSaveGameDeserialized();
}

std::string Peril::ToString() const {
    return Common::Format("[Peril ({0}): Card={1}, OwnerId={2}]", _instanceId, _card, _ownerTurnTakerId);
}

}  // namespace Veskaran::QuorvelEngine
