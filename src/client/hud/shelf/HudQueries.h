#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelVantle {

// Questions that several panels around the board ask.
namespace Hud {

// Null without a match.
QuorvelEngine::Creature* LocalCreature();
// The pacts that the creature began or was offered, by the seats of who began them.
std::vector<QuorvelEngine::PactEffect*> PactsOf(const QuorvelEngine::Creature& creature);
// What the pact means to one of its members, with the other named.
std::string PactText(const QuorvelEngine::PactEffect& pact, bool isForInitiator);
// The hunter who killed a Wanted hero and fell as well: only the living claim a bounty. Null without one.
QuorvelEngine::Creature* UnpaidHunter(const QuorvelEngine::Creature& wanted);
// The King's last declaration, unless it was over at once.
const QuorvelEngine::KingsDeclarationInfo* LawInForce();
std::string LawText(const QuorvelEngine::KingsDeclarationInfo& law);
// Empty for a stat without an icon.
std::string_view GetStatSprite(QuorvelEngine::CreatureStatsType statType);
bool UsesGamepad();
bool HasEffect(const QuorvelEngine::LoadoutItem& power, QuorvelEngine::PersistentEffectType type);
// The local player's quest was lost in the middle of the turn, which can't end before another is chosen. The
// prologue leaves the choice to the next turn.
bool MustReplaceQuest();
// Among several players, whoever hasn't chosen by his turn gets a rumour by lot.
bool IsRumourLeftToChance();

}  // namespace Hud

}  // namespace Veskaran::QuorvelVantle
