#pragma once

#include <vector>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
struct QuestRewardInfo;
}

namespace Veskaran::QuorvelVantle {

class CreatureController;
struct GameplayEffectConfig;

// Shows cards and rewards taking effect, anywhere on the board. A card with an effect object takes effect
// when that has done its work.
class GameplayEffectAdapter : public Vantle::SceneBehaviour {
public:
    // All but the configuration may be null; what has no place then isn't shown.
    void PlayEffect(const GameplayEffectConfig& config, const QuorvelEngine::Tile* tile,
                    const QuorvelEngine::Creature* affected, const QuorvelEngine::Creature* source,
                    QuorvelEngine::TransactionPtr transaction);

protected:
    void OnWake() override;

private:
    void PreApplyEffectVisualization(QuorvelEngine::PlayedCardData* card,
                                     QuorvelEngine::TransactionPtr transaction);
    void ApplyEffect(QuorvelEngine::PlayedCardData* card) { PreApplyEffectVisualization(card, nullptr); }
    void ApplyEffectToMultipleTargets(QuorvelEngine::PlayedCardData* card,
                                      const std::vector<QuorvelEngine::Creature*>& targets,
                                      QuorvelEngine::Creature* source);
    void OnQuestRewardLoadoutItemApplied(const QuorvelEngine::QuestRewardInfo* reward,
                                         QuorvelEngine::Creature* creature);
    void ActivateEffect(const GameplayEffectConfig& config, Vantle::Transform& attachPoint,
                        CreatureController* thrower, QuorvelEngine::TransactionPtr transaction);

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
