#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {
class Creature;
class PactEffect;
struct KingsDeclarationInfo;
struct LoadoutItem;
}

namespace Veskaran::QuorvelVantle {

// What the panels around the board ask again and again.
namespace Hud {

// Null without a match.
QuorvelEngine::Creature* LocalCreature();
// Those that it began and those that it was offered, by the seats of who began them.
std::vector<QuorvelEngine::PactEffect*> PactsOf(const QuorvelEngine::Creature& creature);
// What the pact means to one of its members, with the other named.
std::string PactText(const QuorvelEngine::PactEffect& pact, bool isForInitiator);
// The King's last declaration, unless it was over at once.
const QuorvelEngine::KingsDeclarationInfo* LawInForce();
std::string LawText(const QuorvelEngine::KingsDeclarationInfo& law);
// Empty for a stat without an icon.
std::string_view GetStatSprite(QuorvelEngine::CreatureStatsType statType);
bool UsesGamepad();
// Whether a power only makes cards cheaper.
bool IsDiscount(const QuorvelEngine::LoadoutItem* power);
// By the hero shelf, or by a page over the blurred board.
bool IsBoardCovered();
// In the left corner, until the player takes the card that he has drawn.
bool IsDrawnCardShown();
// A decree, or a card that acts on the player, is being read.
bool IsCardShown();
// Those that the King chooses from.
bool AreEdictsShown();
// Or by a fight, a peril or the King's declarations, so that news of the board has to wait.
bool IsNewsCovered();
// Though the board may still have to show it; or the match has ended otherwise. From here on nobody needs
// advice or news.
bool HasKingFallen();
// The local player's quest was lost in the middle of the turn, which can't end before another is chosen. The
// prologue leaves the choice to the next turn.
bool MustReplaceQuest();
// Among several players, whoever hasn't chosen by his turn gets a rumour by lot.
bool IsRumourLeftToChance();

}  // namespace Hud

}  // namespace Veskaran::QuorvelVantle
