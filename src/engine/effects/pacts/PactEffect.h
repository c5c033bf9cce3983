#pragma once

#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/effects/PersistentEffect.h"
#include "engine/effects/pacts/PactEffectConfig.h"

namespace Veskaran::QuorvelEngine {

// A pact between two heroes: the initiator, who played the card, and the target, whose list holds the pact.
// It lasts until one of them dies or attacks the other, as its conditions say.
class PactEffect : public PersistentEffect {
public:
    PactEffect(const PactEffectConfig& config, QuorvelEngine::Card* card, BaseHero* initiatingHero,
               BaseHero* targetHero, const PactEffectOptionalData* optionalData);

    // The pact as it stands, with a copy in the place of the member that it is a copy of.
    PactEffect(const PactEffect& real, BaseCreature* simCreature);

    // To a computer player one pact is as good as another.
    float GetScore(const NewAIConfig&) const { return 5; }

    PactEffectTime ActivationTime() const { return _activationTime; }
    bool AffectsInitiatingHero() const { return _affectsInitiatingHero; }
    bool AffectsTargetHero() const { return _affectsTargetHero; }
    const std::vector<StatChangeConfig>& StatChanges() const { return _statChanges; }

    BaseHero* InitiatingBaseHero() const;
    BaseHero* TargetBaseHero() const;
    Hero* InitiatingHero() const;
    Hero* TargetHero() const;
    // The partner, or null for who is no member.
    BaseHero* OtherHero(const BaseHero* us) const;
    bool IsMember(const BaseHero* hero) const { return OtherHero(hero) != nullptr; }

    QuorvelEngine::DiceSource DiceSource() const override;
    CreatureHealthChangeSource HealthChangeSource() const override {
        return CreatureHealthChangeSource::Pact;
    }
    CreatureResourceChangeSource ResourceChangeSource() const override {
        return CreatureResourceChangeSource::Pact;
    }
    QuorvelEngine::CardSource CardSource() const override;

    bool CheckForBreakType(StatusEffectExpiryType type) const;
    // Does to a member what the pact does at its time. Nothing for who is no member.
    void ApplyPactEffect(BaseHero* hero);
    // Whether that member has the flag by the pact.
    bool DoesGrantSimplePactEffectTo(const BaseHero* member, SimplePersistentEffectType type) const;
    // The change of a lent stat: one member gains what the other gives.
    int GetStatChangeForMember(const BaseHero* hero, CreatureStatsType type) const;

    // Keys of the texts that the members read; each names the partner.
    const std::string& InitiatorTooltip() const { return _initiatorTooltip; }
    const std::string& TargetTooltip() const { return _targetTooltip; }

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    PactEffect() = default;  // for a saved match

    void ApplyStatChanges(BaseHero* hero);
    void StealStats(BaseHero* hero);
    void ApplyBreakStatusEffect(BaseHero* hero);

    PactEffectTime _activationTime = PactEffectTime::None;
    std::vector<StatusEffectExpiry> _breakConditions;
    bool _affectsInitiatingHero = false;
    bool _affectsTargetHero = false;
    std::vector<StatChangeConfig> _statChanges;
    BountyLevel _pactBountyLevel = BountyLevel::None;
    std::optional<StatusEffectConfig> _breakEffectConfig;
    std::string _initiatorTooltip;
    std::string _targetTooltip;

    InstanceId _serializedTargetHeroInstanceId;
    InstanceId _serializedInitiatingHeroInstanceId;
    InstanceId _serializedCardInstanceId;

    SAVED_CLASS(PactEffect)
};

}  // namespace Veskaran::QuorvelEngine
