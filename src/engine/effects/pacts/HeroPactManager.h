#pragma once

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/effects/PersistentEffectList.h"
#include "engine/effects/pacts/PactEffect.h"

namespace Veskaran::QuorvelEngine {

// The pacts in which a hero is the target, and what all pacts of the match do to that hero.
class BaseHeroPactManager : public Common::SavedObject {
public:
    EffectView<PactEffect> PactEffects() const { return _list.PersistentEffects(); }
    // The pacts in which the hero is the target, then those that it began.
    virtual std::vector<PactEffect*> PactsOfHero() const;

    // Null when the pact is refused.
    virtual PactEffect* AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                                const PactEffectOptionalData* optionalData);
    virtual void RemovePact(PactEffect* pact);
    // Applies a broken pact to who broke it.
    virtual void ApplyPact(PactEffect* pact, BaseHero* triggeringHero);
    // Applies the pacts of that time, this hero's own and those it began, to this hero or to its partners.
    void ApplyPactEffects(PactEffectTime effectTime, bool toPartners);

    // Whether a pact between the two grants the flag to this hero.
    bool DoesGrantSimplePactEffectWithHero(const BaseHero* otherHero, SimplePersistentEffectType type) const;
    bool DoesGrantSimplePactEffectWithAnyHero(SimplePersistentEffectType type) const;
    int GetTemporaryStatChange(CreatureStatsType type) const;

    // To be called when this hero attacks: its pacts with the defender may break.
    void PreCombat(const QuorvelEngine::BaseCreature* defender);
    // To be called when this hero dies: its pacts may break.
    void DeathBegin();

protected:
    BaseHeroPactManager();  // for a saved match
    explicit BaseHeroPactManager(BaseHero* hero);

    // The manager that applies and removes one of the pacts of this hero.
    virtual BaseHeroPactManager* HolderOf(const PactEffect* pact);

    BaseHero* _baseHero = nullptr;
    PersistentEffectList<PactEffect> _list;

private:
    // Ends the pact if it has a condition of that type. A break strikes this hero, who brought it about; an
    // expiry strikes nobody.
    void EndPactBy(StatusEffectExpiryType type, PactEffect* pact);

    SAVED_CLASS(BaseHeroPactManager)
};

// The pacts of a hero in play.
class HeroPactManager : public BaseHeroPactManager {
public:
    struct Message {
        struct GainPact
            : Common::IMessage<GainPact, void(Hero* initiator, Hero* target, PactEffect* pactEffect)> {};
        struct LosePact
            : Common::IMessage<LosePact, void(Hero* initiator, Hero* target, PactEffect* pactEffect)> {};
        // A broken pact has struck the hero who broke it.
        struct ApplyEffect
            : Common::IMessage<ApplyEffect, void(Hero* initiator, Hero* target, Hero* triggeringHero,
                                                 PactEffect* pactEffect)> {};
    };

    explicit HeroPactManager(QuorvelEngine::Hero* hero);

    PactEffect* AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                        const PactEffectOptionalData* optionalData) override;
    void RemovePact(PactEffect* pact) override;
    void ApplyPact(PactEffect* pact, BaseHero* triggeringHero) override;

    // Forgets this hero's pacts without a word; those it began stay with its partners.
    void Reset();

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    HeroPactManager();  // for a saved match

    QuorvelEngine::Hero* Hero() const;
    void InitMessageRegister();
    void EndOfRound(PhaseType phase, bool applyGameplayEffects);
    void StartOfTurn(ITurnTaker* turnTaker);
    void HandleCreatureCombatEnd(Creature* creature, CombatResult* result);

    InstanceId _serializedHeroInstanceId;
    Common::MessageRegister _messageRegister;

    SAVED_CLASS(HeroPactManager)
};

}  // namespace Veskaran::QuorvelEngine
