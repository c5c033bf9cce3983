#include "client/hud/encounters/EncounterStats.h"

#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/perils/PerilsManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

SAVED_MEMBERS_OF(UICombatantStats, UICreatureStats, CombatantType)

namespace {

void ShowUnlessLocal(UICreatureStats& panel, QuorvelEngine::Creature& creature) {
    const bool isLocal = &creature == Game::Instance()->LocalPlayer()->Creature();
    panel.SceneObject().SetActive(!isLocal);
    if (!isLocal) panel.SetCreatureStats(creature.CreatureStats());
}

}  // namespace

void UICombatantStats::OnWake() {
    UICreatureStats::OnWake();
    MessageRegister.Add<CombatManager::Message::InteractiveCombatStart>(
        this, &UICombatantStats::OnInteractiveCombatStart);
}

void UICombatantStats::OnInteractiveCombatStart() {
    ShowUnlessLocal(*this, *Game::Instance()->Combat()->GetCombatant(CombatantType)->RealCreature());
}

void UIPerilHeroStats::OnWake() {
    UICreatureStats::OnWake();
    MessageRegister.Add<PerilsManager::Message::InteractivePerilChallengeStart>(
        this, &UIPerilHeroStats::OnInteractivePerilChallengeStart);
}

void UIPerilHeroStats::OnInteractivePerilChallengeStart() {
    ShowUnlessLocal(*this, *Game::Instance()->ActivePerilChallenge()->Player()->Creature());
}

}  // namespace Veskaran::QuorvelVantle
