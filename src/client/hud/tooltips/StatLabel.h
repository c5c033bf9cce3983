#pragma once

#include <optional>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"
#include "vantle/math/Color.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Writes a stat's value into a label: green while something raises it, red while something lowers it. On
// paper both colours are darker.
void SetStatLabel(const QuorvelEngine::CreatureStats& stats, UILabel& label,
                  QuorvelEngine::CreatureStatsType statType, const Vantle::Color& plainColor,
                  bool isOnPaper = false);

// The health that a fight leaves a creature, from when its screen has told it: the blows reach the board only
// later. None for whoever wasn't wounded, and of a fight that nobody has watched here.
std::optional<int> HealthToldBy(const QuorvelEngine::CombatResult& result,
                                const QuorvelEngine::Creature* creature);

// Keeps the label of its object at a creature's stat. The label's own colour is the plain one.
class StatLabel : public Vantle::SceneBehaviour {
public:
    QuorvelEngine::CreatureStatsType Stat = QuorvelEngine::CreatureStatsType::None;
    bool IsOnPaper = false;

    // With null it stays as it is.
    void Follow(const QuorvelEngine::Creature* creature);
    // For all on and below an object.
    static void FollowAll(const Vantle::SceneObject& root, const QuorvelEngine::Creature* creature);

private:
    void Refresh();
    void OnChangeStats(const QuorvelEngine::CreatureStatsChange& change);
    void OnCombatResult(QuorvelEngine::CombatResult* result);

    const QuorvelEngine::Creature* _creature = nullptr;
    bool _isAheadOfBlow = false;
    Vantle::WeakReference<UILabel> _label;
    Vantle::Color _plainColor;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(StatLabel)
};

}  // namespace Veskaran::QuorvelVantle
