/*
 * Walks the creatures, heroes and cards of a database and reports the names in them that lead
 * nowhere. For the animations it follows a chain: a table row gives a parameter and a notice,
 * StatesFor finds the states that the parameter leads to, and Sends looks for the notice in the
 * clip of each. Problems are only reported, and the checks go on after one, except that a missing
 * graph ends the notice check of that creature.
 */
#include "client/creatures/CreatureChecks.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/check/ContentChecks.h"
#include "client/creatures/effects/GameplayEffectConfig.h"
#include "stage/animation/AnimatorGraph.h"
#include "stage/render/models/ModelData.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

using Vantle::AnimatorGraph;
using Vantle::AnimatorTransition;

struct AwaitedNotice {
    std::string_view Parameter, Notice;
    std::string_view Only = {};  // the beginning of the names of the creatures that wait for it
};

// A parameter has one row for each notice that is awaited from it, and each row is checked by
// itself: the state for "Battle Strike" must send both of its notices, or the missing one is
// reported.
constexpr AwaitedNotice AwaitedNotices[] = {
    {"Battle Charge", "OnBattleChargeEndAnimation"},
    {"Battle Defense", "OnBattleDefenseEndAnimation"},
    {"Battle Strike", "OnStrikeAnimation"},
    {"Battle Strike", "OnStrikeAnimationComplete"},
    {"Battle Hit", "OnBattleHitAnimation"},
    {"Battle Defeat", "OnDeathAnimation"},
    {"Taunt", "OnTauntStart"},
    {"Taunt", "OnTauntComplete"},
    {"Bamfing", "OnBamfFadeOut"},
    {"Hero Power", "OnHeroPowerStart"},
    {"Hero Power", "OnHeroPowerEnd"},
    {"Hero Power Brew", "OnHeroPowerBrewEnd"},
    {"Hero Power Active", "OnHunkerEnd"},
    {"Dawn", "OnKingDawnFinished", "King0"},
    {"Rot Death", "OnRotBurst", "King0"},
    {"Rot Death", "OnDeathAnimation", "King0"},
    {"Prestige Death", "OnDeathAnimation", "King0"},
    {"Banish Death", "OnDeathAnimation", "King0"},
    {"Spawn", "OnSpawnAnimation", "Bane"},
    {"Terrorise", "OnTerroriseAnimation", "Bane"},
};

// The states that the parameter leads to, from anywhere or from the first.
std::vector<std::string> StatesFor(const AnimatorGraph& graph, std::string_view parameter) {
    std::vector<std::string> states;
    // The first state is taken without a test, so the graph needs at least one. A condition that
    // holds for 0 is passed over, because it asks for the parameter to be unset and so isn't a way
    // that setting it opens.
    for (const auto* transitions : {&graph.AnyState, &graph.States.begin()->second.Transitions})
        for (const AnimatorTransition& transition : *transitions)
            for (const auto& condition : transition.If.All)
                if (condition.Parameter == parameter && !condition.HoldsFor(0))
                    states.push_back(transition.To);
    // A state that two transitions lead to stands in the list twice.
    return states;
}

bool Sends(const AnimatorGraph& graph, const std::string& stateName, const Vantle::ModelData& model,
           std::string_view notice) {
    const Vantle::AnimatorState* state = graph.States.Find(stateName);
    // A state that names no clip uses the clip with its own name. An unknown state or a missing
    // clip counts as not sending, so the caller reports all three cases with the same words.
    const Vantle::ModelClip* clip =
        state ? model.FindClip(state->Clip.empty() ? stateName : state->Clip) : nullptr;
    return clip && std::ranges::count(clip->Events, notice, &Vantle::ModelClip::Event::Name) > 0;
}

void CheckNotices(const ContentChecks& checks, const CreatureAsset* creature) {
    const AnimatorGraph* graph = AnimatorGraph::Find("creature");
    const auto model = Vantle::ModelData::Load(creature->ModelPrefabPath);
    if (!graph) return checks.Report(creature, "there is no graph for creatures");
    for (const auto& [parameter, notice, only] : AwaitedNotices) {
        // Without a model there are no clips to search, so each row is skipped. Rows that name no
        // creatures apply to all of them.
        if (!model || !creature->AssetName().starts_with(only)) continue;
        const std::vector<std::string> states = StatesFor(*graph, parameter);
        if (states.empty()) checks.Report(creature, "{0} leads to no state", parameter);
        for (const std::string& state : states)
            if (!Sends(*graph, state, *model, notice))
                checks.Report(creature, "its clip for the state {0} doesn't send {1}", state, notice);
    }
    // The two sides must differ, so equality is the error: either the clip shoots and no
    // ProjectileModel is named (true == true), or a model is named and the clip never shoots
    // (false == false).
    if (model &&
        Sends(*graph, "Power", *model, "OnBowStrikeShootProjectile") == creature->ProjectileModel.empty())
        checks.Report(creature, "it shoots only with both a ProjectileModel and the clips Archer or Gunner");
}

void ExpectTemplates(const ContentChecks& checks, const CreatureAsset* creature,
                     std::initializer_list<std::string> paths) {
    // An empty path means that nothing is wanted there and is no error. This is why CheckCreatures
    // tests for a missing view by itself.
    for (const std::string& path : paths)
        if (!path.empty() && !Vantle::Template::Load(path))
            checks.Report(creature, "there is no template {0}", path);
}

}  // namespace

void CheckCreatures(const GameDatabase& database, ContentReport& report) {
    const ContentChecks checks(database, report);
    for (const CreatureAsset* creature : database.GetDerivedAssets<CreatureAsset>()) {
        if (creature->CreatureControllerPrefab.empty()) checks.Report(creature, "it names no view");
        ExpectTemplates(checks, creature, {creature->CreatureControllerPrefab, creature->FootstepParticles});
        CheckNotices(checks, creature);
        // Any distance within 0.01 of zero counts as not set: 0.005 is reported, while -0.5
        // passes. Creatures whose names begin with King0 may leave it out.
        if (!creature->AssetName().starts_with("King0") && std::abs(creature->BattleChargeDistance) <= 0.01f)
            checks.Report(creature, "Creature {0} does not have a battle charge distance set up!",
                          creature->AssetName());
    }
    for (const HeroAsset* hero : database.GetAssets<HeroAsset>())
        ExpectTemplates(
            checks, hero,
            {hero->HeroLightConfig, hero->ArrowHitParticlesPrefab, hero->HeroPowerEffect.ParticleEffectPrefab,
             hero->HeroPowerEffect.DisableParticleEffectPrefab});

    // The effect records are checked in their own right first; after that it is enough to ask
    // whether the name on a card finds one. A card may name none.
    GameplayEffectConfig::Records().Check(report);
    for (const CardAsset* card : database.GetDerivedAssets<CardAsset>())
        if (!card->EffectConfig.empty() && !GameplayEffectConfig::Records().Find(card->EffectConfig))
            checks.Report(card, "there is no effect {0}", card->EffectConfig);
}

}  // namespace Veskaran::QuorvelVantle
