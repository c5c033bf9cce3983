/*
 * Registers the concrete classes behind the rules' polymorphic links, so that reading a save can
 * create the right one from its name.
 */
#include "engine/core/SavedRules.h"

#include "engine/ai/BotPlayer.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/board/TileStateData.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/core/players/RemotePlayer.h"
#include "engine/creatures/Bane.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/PerilStatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/DiceStatuses.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"

namespace Veskaran::QuorvelEngine {

// Only classes that stand behind a link to one of their bases are named.
void RegisterSavedRules() {
    // The groups follow the base that the links point to: players here, then creatures, tile
    // state, effect managers and single effects. A new class that a saved match can hold through a
    // link to its base has to join one of these calls, or a document can't create it.
    Common::RegisterSavedClasses<LocalPlayer, RemotePlayer, OldAIPlayer, NewAIPlayer, BotPlayer>();
    Common::RegisterSavedClasses<King, KingsGuard, Bane>();
    Common::RegisterSavedClasses<SettlementStateData, StoneCircleStateData>();
    Common::RegisterSavedClasses<CreatureStatusEffectManager, TileStatusEffectManager,
                                 PerilStatusEffectManager>();
    // Effects have to be listed one by one, as the managers above are registered for themselves
    // and don't bring in what they hold.
    Common::RegisterSavedClasses<Bounty, Cannoneer, CauldronCrone, Corrupted, Evade, HigherGround, Infected,
                                 Intimidated, Poisoned, QuestVision, Scarcasting, Scout, SpiritWalker,
                                 Stealth, StreetQueen>();
}

}  // namespace Veskaran::QuorvelEngine
