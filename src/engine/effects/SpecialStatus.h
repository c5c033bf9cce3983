#pragma once

#include <array>
#include <variant>

#include "common/core/ObjectRegion.h"
#include "common/saving/Saved.h"
#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {

class BaseSpecialStatusManager;

// Whether a special status matters in combats, and in perils.
struct SpecialStatusConfig : EngineData {
    SpecialStatusType Type = SpecialStatusType::None;
    bool IsRelevantInCombat = false;
    bool IsRelevantInPerils = false;

    SAVED_RECORD(SpecialStatusConfig)
};

// Data that a status sends with its update: a board position (Scout), a transaction that may be held
// (Cannoneer), or nothing.
using SpecialStatusPayload = std::variant<std::monostate, Pos, TransactionPtr>;

// The counters of a status, for the copies that planning makes; or how much they have changed. Most statuses
// have none.
using SpecialStatusCounts = std::array<int, 2>;

// A named condition that a creature is in or not, such as being concealed, wanted or corrupted. The object
// lasts as long as its creature; whether it is in force is worked out anew whenever something happens that
// could change it. Unless a status has a rule of its own, it is in force while a status effect grants it.
class SpecialStatus : public Common::SavedObject {
public:
    SpecialStatusType Type() const { return _type; }
    QuorvelEngine::BaseCreature* BaseCreature() const { return _baseCreature; }
    BaseSpecialStatusManager* Manager() const { return _manager; }
    void SetManager(BaseSpecialStatusManager* manager) { _manager = manager; }

    bool IsActive() const { return _isActive; }
    // Announces a change.
    void SetIsActive(bool isActive);
    bool IsRelevantInCombat() const { return _isRelevantInCombat; }
    bool IsRelevantInPerils() const { return _isRelevantInPerils; }

    // Whether the status would be in force in that phase on that tile.
    virtual bool IsAvailable(PhaseType phase, Tile* tile) const;
    // On the tile that counts now, which for an attacker is the defender's.
    bool IsAvailable() const;
    // Works out anew whether it is in force, on the creature's own tile.
    void UpdateActive();

    virtual int GetTemporaryStatChange(CreatureStatsType) const { return 0; }
    // Amends a change of a stat that is about to be made.
    virtual void ChangeStatChange(CreatureStatsType, int&) {}
    virtual void BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant);

    // Events of the status's own creature.

    virtual void OnPhaseStart(PhaseType phase);
    virtual void OnPhaseEnd(PhaseType) {}
    virtual void OnTurnStart() {}
    virtual void OnTurnEnd() {}
    virtual void ApplyEndTurnEffects(bool, const TransactionPtr&) {}
    virtual void BeginMove() {}
    virtual void EndMove() { UpdateActive(); }
    virtual void BeginDeath() {}
    virtual void EndDeath() {}
    virtual void EndCombat() {}
    virtual void ChangeRot() {}
    virtual void ChangeSpiritStones() {}
    virtual void GainPact(PactEffect*) {}
    virtual void LosePact(PactEffect*) {}
    // Whether the status grows when its creature plays the card, whatever the card does.
    virtual bool GrowsBy(const Card&) const { return false; }
    virtual void Grow() {}
    virtual void SettlementFortifiedChanged() {}
    // The tile under the creature was replaced by another, without a move.
    virtual void TileSwitched() { UpdateActive(); }
    // One of its status effects has become active or inactive.
    virtual void CheckStatus(StatusEffect* effect);

    // Events of any creature.

    virtual void OnCreatureBeginMove(Creature*) {}
    virtual void OnCreatureEndMove(Creature*) {}
    virtual void OnCreatureDeathBegin(Creature*) {}

    // For the copies that computer players plan with.
    virtual SpecialStatus* SimClone(QuorvelEngine::BaseCreature* simCreature,
                                    Common::ObjectRegion& objects) const = 0;
    virtual SpecialStatusCounts SimCounts() const { return {}; }
    // Adds to the counts, and is then in force as it would be on the tile.
    void ApplySimSpecialStatusChange(const SpecialStatusCounts& payload, Tile* tile);
    virtual void RevertSimSpecialStatusChange(const SpecialStatusCounts& countsBefore, bool wasActive);
    virtual float GetScore(const NewAIConfig& aiConfig) const;

    virtual void OnSaveGamePreSerialize();
    virtual void OnSaveGameDeserialized();

    std::string ToString() const { return NameOf(_type); }

protected:
    SpecialStatus() = default;  // for a saved match
    SpecialStatus(SpecialStatusType type, QuorvelEngine::BaseCreature* creature);

    static SpecialStatus* Find(const QuorvelEngine::BaseCreature* creature, SpecialStatusType type);
    virtual void HandleActiveChanged();
    virtual void SetSimCounts(const SpecialStatusCounts&) {}
    void SetBaseCreature(QuorvelEngine::BaseCreature* creature) { _baseCreature = creature; }
    // Whether a status effect grants it, whatever else the status asks for.
    bool IsGranted(PhaseType phase, Tile* tile) const;
    bool IsGrantedNow() const;
    // Works out anew whether it is in force, and returns whether it has just come into force.
    bool HasJustBegun();
    void ReportUpdate(const SpecialStatusPayload& payload = {});
    static PhaseType CurrentPhase();
    Tile* CreatureTile() const;

private:
    SpecialStatusType _type = SpecialStatusType::None;
    QuorvelEngine::BaseCreature* _baseCreature = nullptr;
    BaseSpecialStatusManager* _manager = nullptr;
    InstanceId _serializedCreatureInstanceId;
    bool _isActive = false;
    bool _isRelevantInCombat = false;
    bool _isRelevantInPerils = false;

    SAVED_CLASS(SpecialStatus)
};

// The base class of every kind of status. It knows the kind's type, finds a creature's status of the kind,
// and copies it.
template <class Kind, SpecialStatusType KindType>
class SpecialStatusKind : public SpecialStatus {
public:
    explicit SpecialStatusKind(QuorvelEngine::BaseCreature* creature) : SpecialStatus(KindType, creature) {}

    // Null without a creature, and for one that has no such status.
    static Kind* Of(const QuorvelEngine::BaseCreature* creature) {
        return static_cast<Kind*>(Find(creature, KindType));
    }

    SpecialStatus* SimClone(QuorvelEngine::BaseCreature* simCreature,
                            Common::ObjectRegion& objects) const override {
        Kind* clone = objects.New<Kind>(static_cast<const Kind&>(*this));
        clone->SetBaseCreature(simCreature);
        return clone;
    }

protected:
    SpecialStatusKind() = default;  // for a saved match
};

}  // namespace Veskaran::QuorvelEngine
