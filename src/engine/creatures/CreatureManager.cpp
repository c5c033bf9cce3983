/*
 * Registers the creatures of a match and keeps the lists by kind in step with the full list.
 * Joining and leaving go through the Add and Remove methods, which also tell listeners and, for
 * NPCs, update the turn order. Init hooks up three network events, whose handlers look a creature
 * up by instance id and have it equip a card or die. After loading, the lists are built again from
 * the saved creatures by the same Add methods.
 */
#include "engine/creatures/CreatureManager.h"

#include <charconv>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SharedChance.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Hero.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

// Only the full list is saved; OnSaveGameDeserialized derives the hero and NPC lists and _king
// from it.
SAVED_MEMBERS(CreatureManager, _creatures)

void CreatureManager::Init(int placeableBufferAmount) {
    _placeables.Init(placeableBufferAmount, BaseGame::Instance()->Config()->NumXTiles);
    NetworkGameEvents::CreatureEquipTemporaryCard::RegisterCallback(
        this, &CreatureManager::OnCreatureEquipTemporaryCard);
    NetworkGameEvents::CreatureEquipExcludedCard::RegisterCallback(
        this, &CreatureManager::OnCreatureEquipExcludedCard);
    NetworkGameEvents::CreatureKill::RegisterCallback(this, &CreatureManager::OnCreatureKill);
}

// Takes the front each time, because ResetAndRemoveNPC erases it from _npcs, and an iterator over
// that list would not survive this. Heroes stay.
void CreatureManager::Reset() {
    while (!_npcs.empty()) ResetAndRemoveNPC(_npcs.front());
}

Creature* CreatureManager::GetCreatureByInstanceId(InstanceId creatureInstanceId) const {
    return Common::FindBy(_creatures, creatureInstanceId, &Creature::InstanceId);
}

Hero* CreatureManager::GetHeroByCreatureId(InstanceId creatureInstanceId) const {
    const Creature* creature = GetCreatureByInstanceId(creatureInstanceId);
    return creature ? creature->Hero() : nullptr;
}

// A creature that was removed while it moved doesn't come back with the end of the move.
void CreatureManager::UpdatePlaceablePos(Placeable* placeable, Pos fromPos, Pos toPos) {
    if (_placeables.Remove(placeable, fromPos)) _placeables.Add(placeable, toPos);
}

void CreatureManager::AddHero(Creature* creature) {
    _heroes.push_back(creature->Hero());
    _creatures.push_back(creature);
    Message::AddHero::Send(creature->Hero());
}

void CreatureManager::RemoveHero(Hero* hero) {
    Creature* creature = hero->Creature();
    creature->Reset();
    Message::RemoveHero::Send(hero);
    std::erase(_creatures, creature);
    _placeables.Remove(creature, creature->MapPos());
    std::erase(_heroes, hero);
}

void CreatureManager::AddNPC(NPC* npc) {
    // A hero has to join through AddHero; here its type is a fatal error.
    switch (npc->Type()) {
        case CreatureType::King: _king = static_cast<QuorvelEngine::King*>(npc); break;
        case CreatureType::KingsGuard: _kingsGuards.push_back(static_cast<KingsGuard*>(npc)); break;
        case CreatureType::Bane: _banes.push_back(static_cast<Bane*>(npc)); break;
        case CreatureType::Hero: Log::FatalError("Unhandled NPC type");
    }
    _creatures.push_back(npc);
    _npcs.push_back(npc);
    BaseGame::Instance()->TurnManager()->AddTurnTaker(npc);
    Message::AddNPC::Send(npc);
}

void CreatureManager::ResetAndRemoveNPC(NPC* npc) {
    // A death may end in more than one way at once.
    if (!Common::Contains(_npcs, npc)) return;
    // Reset and the message come before the erasing, so listeners can still find the NPC in the
    // lists.
    npc->Reset();
    Message::RemoveNPC::Send(npc);
    BaseGame::Instance()->TurnManager()->RemoveTurnTaker(npc, true);
    std::erase(_npcs, npc);
    std::erase(_creatures, npc);
    _placeables.Remove(npc, npc->MapPos());
    std::erase(_kingsGuards, npc);
    std::erase(_banes, npc);
    if (_king == npc) _king = nullptr;
}

// Tries the asset id first and then a number, so "42" can find instance id 42. Text that doesn't
// start with a number leaves the id at 0, and that id is looked up. A creature already Dying isn't
// killed again, but the result is still true.
bool CreatureManager::KillCreature(std::string_view name) {
    Creature* creature = Common::FindBy(_creatures, name, &Creature::AssetIdString);
    if (!creature) {
        int32_t id = 0;
        std::from_chars(name.data(), name.data() + name.size(), id);
        creature = GetCreatureByInstanceId(InstanceId(id));
    }
    if (creature && creature->CreatureState() != CreatureState::Dying)
        creature->Kill(CreatureHealthChangeSource::None);
    return creature != nullptr;
}

void CreatureManager::OnCreatureEquipTemporaryCard(InstanceId creatureInstanceId,
                                                   GameDatabaseAssetId cardAssetId,
                                                   std::vector<PrecalculatedEffect> precalculatedEffects,
                                                   InstanceId cardInstanceId) {
    Creature* creature = GetCreatureByInstanceId(creatureInstanceId);
    Card* card = creature && cardAssetId != GameDatabaseAssetId::Invalid
                     ? BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
                           cardAssetId, GenerateInstanceIdInPlaceOf(cardInstanceId))
                     : nullptr;
    // Slot -1 leaves the choice of slot to the creature. The effects come with the event, so
    // nothing is rolled here.
    if (card) creature->EquipCard(card, {}, OwnEffectsOf(card, std::move(precalculatedEffects)), -1, nullptr);
}

// Only a hero can take an excluded card, because the card is fetched by player id, which is read
// from the hero's turn taker id.
void CreatureManager::OnCreatureEquipExcludedCard(InstanceId creatureInstanceId, InstanceId cardInstanceId,
                                                  std::vector<PrecalculatedEffect> precalculatedEffects) {
    Creature* creature = GetCreatureByInstanceId(creatureInstanceId);
    if (creature && creature->Hero()) {
        const auto playerId = PlayerId(int32_t(creature->Hero()->TurnTakerId()));
        if (Card* card = BaseGame::Instance()->DeckManager()->TakeExcludedCard(cardInstanceId, playerId))
            creature->EquipCard(card, {}, OwnEffectsOf(card, std::move(precalculatedEffects)), -1, nullptr);
    }
}

void CreatureManager::OnCreatureKill(InstanceId creatureInstanceId,
                                     CreatureHealthChangeSource healthChangeSource,
                                     TransactionPtr networkEventProcessedTransaction) {
    if (Creature* creature = GetCreatureByInstanceId(creatureInstanceId))
        creature->OnCreatureKill(networkEventProcessedTransaction, healthChangeSource);
    // A creature that was found has accepted the transaction and completes it when its death ends.
    // For an unknown id nobody accepts, and the event is closed here instead of waiting on.
    CompleteUnlessAccepted(networkEventProcessedTransaction);
}

void CreatureManager::OnSaveGamePreSerialize() {
    for (Creature* creature : _creatures) creature->OnSaveGamePreSerialize();
}

void CreatureManager::OnSaveGameDeserialized() {
    // Set aside first, because AddHero and AddNPC append to _creatures again; without this each
    // creature would be listed twice.
    const std::vector<Creature*> saved = std::move(_creatures);
    // A moved-from vector has no guaranteed content, so it is emptied explicitly.
    _creatures.clear();
    for (Creature* creature : saved) {
        if (Hero* hero = creature->Hero()) {
            hero->RestoreCreature(creature);
            AddHero(creature);
        } else if (auto* npc = dynamic_cast<NPC*>(creature)) {
            AddNPC(npc);
        }
    }
    // Waits until all are registered, so that a creature can look up the others while it restores
    // itself.
    for (Creature* creature : saved) creature->OnSaveGameDeserialized();
}

}  // namespace Veskaran::QuorvelEngine
