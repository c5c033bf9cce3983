/*
 * Binds a seat to its hero's creature and carries it through setup, saving, loading, takeover and
 * reset. Setup and loading follow the same order: the creature is found, Init runs, the gameplay
 * record is made ready, and the message listeners are registered last. From then on changes to the
 * creature's stats or settlements refresh the card costs. A null _creature marks a seat that leads
 * no hero.
 */
#include "engine/core/players/Player.h"

#include "common/text/Format.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

// The creature and the hand are saved as ids, which the two save hooks translate from and back to
// pointers. The open transactions and _forcedToEndTurn are not carried through a save.
SAVED_MEMBERS(Player, _preGameConfig, _gameplayRecord, _turnPriority, _activePhases, _info,
              _serializedCardInstanceIds, _cardDrawEnabled, _turnState, _selfTurnCount, _actionCount,
              _serializedHeroId)

Player::Player() = default;

// Fields are initialised in the order of their declaration, so the record is given a seat whose
// _info is set but whose _activePhases is still empty.
Player::Player(PlayerType type, const PlayerConfig& config)
    : _info(type, config),
      _gameplayRecord(BaseGame::Instance()->Objects().New<PlayerGameplayRecord>(this)),
      _activePhases{PhaseType::Day, PhaseType::Night} {}

std::string Player::ToString() const {
    const QuorvelEngine::Hero* hero = Hero();
    return Common::Format("[Player {0} ({1}): Hero={2} State={3}, Type={4}]", _info.Name, _info.Id,
                          hero ? hero->Creature() : nullptr, _info.State, _info.Type);
}

QuorvelEngine::BaseCreature* Player::BaseCreature() const { return _creature; }

QuorvelEngine::Hero* Player::Hero() const { return _creature ? _creature->Hero() : nullptr; }

void Player::SetPlayerGameState(QuorvelEngine::PlayerGameState value) {
    _playerGameState = value;
    Message::PlayerGameStateChanged::Send(this, value, LogTag::Player);
}

// The state is stored before the message goes out, as listeners get only the seat and have to read
// the new state from it.
void Player::SetTurnState(QuorvelEngine::TurnState value) {
    _turnState = value;
    TurnManager::Message::TurnTakerChangeTurnState::Send(this, LogTag::Gameplay);
}

void Player::SetForcedToEndTurn(bool value) {
    if (BaseGame::Instance()->IsAuthority()) _forcedToEndTurn = value;
}

void Player::Setup(QuorvelEngine::Hero* hero) {
    _creature = hero->Creature();
    Init();
    _gameplayRecord->Init();
    InitMessageRegister();
}

// Listeners go first, so nothing below can call back into the seat. The pacts must be reset while
// _creature is still set, because Hero() finds the hero through it.
void Player::Reset() {
    ClearMessageRegister();
    _preGameConfig.Reset();
    if (QuorvelEngine::Hero* hero = Hero()) hero->HeroPactManager()->Reset();
    _creature = nullptr;
}

void Player::ClearMessageRegister() {
    _messageRegister.Clear();
    if (_gameplayRecord) _gameplayRecord->ClearMessageRegister();
}

// The fields are copied directly, without AddCard or SetTurnState, so no message announces the
// hand or turn state again and clingy cards are not equipped anew. Both seats then list the same
// cards. SetForcedToEndTurn keeps its own rule and takes the value over only on the authority.
void Player::SetupFromRemotePlayer(Player* disconnectedPlayer) {
    Setup(disconnectedPlayer->Hero());
    _turnPriority = disconnectedPlayer->_turnPriority;
    _cards = disconnectedPlayer->_cards;
    _preGameConfig = disconnectedPlayer->_preGameConfig;
    SetForcedToEndTurn(disconnectedPlayer->_forcedToEndTurn);
    _turnState = disconnectedPlayer->_turnState;
    // The seat's last quest was completed in a turn by this count, and the next one comes after it.
    _selfTurnCount = disconnectedPlayer->_selfTurnCount;
}

void Player::OnSaveGamePreSerialize() {
    _serializedHeroId = IdOf(_creature);
    // Starts a fresh list, so that a second save does not append to the ids of the first.
    _serializedCardInstanceIds.emplace();
    for (const Card* card : _cards) _serializedCardInstanceIds->push_back(card->InstanceId());
    _gameplayRecord->OnSaveGamePreSerialize();
}

// Init runs once the creature is known but before the hand is back, so it cannot rely on the
// cards. Ids that the deck manager does not find are dropped, and the others keep their order in
// the hand.
void Player::OnSaveGameDeserialized() {
    const BaseGame* game = BaseGame::Instance();
    _creature = game->GetCreatureByInstanceId(_serializedHeroId);
    Init();
    for (InstanceId cardId : _serializedCardInstanceIds.value_or(std::vector<InstanceId>()))
        if (Card* card = game->DeckManager()->GetCardByInstanceId(cardId)) _cards.push_back(card);
    _gameplayRecord->OnSaveGameDeserialized();
    _gameplayRecord->Init();
    InitMessageRegister();
}

void Player::InitMessageRegister() {
    _messageRegister.Add<QuorvelEngine::Creature::Message::DeathEnd>(this, &Player::OnDeathEnd);
    _messageRegister.Add<CreatureStats::Message::ChangeStats>(this, &Player::OnStatsChanged);
    _messageRegister.Add<QuorvelEngine::Hero::Message::SettlementCountChanged>(
        this, &Player::OnSettlementCountChanged);
}

// The message arrives for every creature, so the others are filtered out. The null check keeps a
// seat without a hero from matching a change that names no creature.
void Player::OnStatsChanged(const CreatureStatsChange& change) {
    if (_creature && change.AffectedCreature() == _creature) UpdateCardCosts();
}

void Player::OnSettlementCountChanged(QuorvelEngine::Hero* hero) {
    if (_creature && hero->Creature() == _creature) UpdateCardCosts();
}

}  // namespace Veskaran::QuorvelEngine
