#pragma once

#include <string_view>
#include <vector>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/PlaceableIndex.h"

namespace Veskaran::QuorvelEngine {

// The match's registry of creatures: who there is, what stands where, and what they start with.
class CreatureManager : public Common::SavedObject {
public:
    struct Message {
        struct AddHero : Common::IMessage<AddHero, void(Hero* hero)> {};
        struct RemoveHero : Common::IMessage<RemoveHero, void(Hero* hero)> {};
        struct AddNPC : Common::IMessage<AddNPC, void(NPC* npc)> {};
        struct RemoveNPC : Common::IMessage<RemoveNPC, void(NPC* npc)> {};
    };

    void Init(int placeableBufferAmount);
    // Removes the creatures that no player controls.
    void Reset();

    // Each list is in the order of joining.
    const std::vector<Creature*>& Creatures() const { return _creatures; }
    const std::vector<Hero*>& Heroes() const { return _heroes; }
    const std::vector<NPC*>& NPCs() const { return _npcs; }
    const std::vector<KingsGuard*>& KingsGuards() const { return _kingsGuards; }
    const std::vector<Bane*>& Banes() const { return _banes; }
    // Null before he has come and after he has fallen.
    QuorvelEngine::King* King() const { return _king; }
    Creature* GetCreatureByInstanceId(InstanceId creatureInstanceId) const;
    Hero* GetHeroByCreatureId(InstanceId creatureInstanceId) const;

    void AddHero(Creature* creature);
    void RemoveHero(Hero* hero);
    void AddNPC(NPC* npc);
    void ResetAndRemoveNPC(NPC* npc);

    // For placeables, which report every change of place.
    void AddPlaceableAtPos(Placeable* placeable, Pos pos) { _placeables.Add(placeable, pos); }
    bool RemovePlaceableAtPos(Placeable* placeable, Pos pos) { return _placeables.Remove(placeable, pos); }
    void UpdatePlaceablePos(Placeable* placeable, Pos fromPos, Pos toPos);
    // The one with the lowest instance id, or null.
    template <class T>
    T* FindFirstPlaceable(Pos pos, const Placeable* placeableToIgnore = nullptr) const {
        for (Placeable* placeable : _placeables.At(pos))
            if (placeable != placeableToIgnore)
                if (T* found = dynamic_cast<T*>(placeable)) return found;
        return nullptr;
    }

    std::vector<const LoadoutItem*> GetInitialLoadoutItemsForCreature(const Creature* creature) const;
    std::vector<GameDatabaseAssetId> GetInitialEquippedTemporaryCardsForCreature(
        const Creature* creature) const;
    // On the authority only.
    void ChooseAndExcludeRandomInitialEquippedDeckCardsForHero(Hero* hero);

    // For developers: the first creature of that kind or with that instance id. False when there is none.
    bool KillCreature(std::string_view name);

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    void OnCreatureEquipTemporaryCard(InstanceId creatureInstanceId, GameDatabaseAssetId cardAssetId,
                                      std::vector<PrecalculatedEffect> precalculatedEffects,
                                      InstanceId cardInstanceId);
    void OnCreatureEquipExcludedCard(InstanceId creatureInstanceId, InstanceId cardInstanceId,
                                     std::vector<PrecalculatedEffect> precalculatedEffects);
    void OnCreatureKill(InstanceId creatureInstanceId, CreatureHealthChangeSource healthChangeSource,
                        TransactionPtr networkEventProcessedTransaction);

    std::vector<Creature*> _creatures;
    std::vector<Hero*> _heroes;
    std::vector<NPC*> _npcs;
    std::vector<KingsGuard*> _kingsGuards;
    std::vector<Bane*> _banes;
    QuorvelEngine::King* _king = nullptr;
    PlaceableIndex _placeables;

    SAVED_CLASS(CreatureManager)
};

}  // namespace Veskaran::QuorvelEngine
