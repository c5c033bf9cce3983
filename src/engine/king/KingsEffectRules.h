#pragma once

#include <functional>
#include <map>
#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/creatures/stats/StatsConfig.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

class KingsEffects;

// The rules of one effect of a declaration. Steps run on every peer alike and draw nothing: whatever is left
// to chance is precalculated on the peer that chooses the declaration.
struct KingsEffectRules {
    using Step = std::function<void(KingsEffects& effects, const KingsDeclarationInfo& declaration)>;

    // A lasting answer to a message of the rules.
    struct MessageTrigger {
        Common::Message* Message = nullptr;
        Common::RawCallback Callback;
    };
    template <class TMessage>
    static MessageTrigger On(typename TMessage::Callback callback) {
        return {&TMessage::Instance(), callback};
    }

    Step DayApply{};    // when it comes into force
    Step NightApply{};  // in every night turn of the King
    Step Remove{};      // when the next declaration comes
    MessageTrigger Trigger{};
    PrecalculatedEffect (*Precalculate)(const KingsDeclarationInfo& declaration) = nullptr;

    bool IsLasting() const { return NightApply || Remove || Trigger.Message; }
    static const KingsEffectRules& Of(KingsDeclarationEffect effect);
};

using KingsEffectTable = std::map<KingsDeclarationEffect, KingsEffectRules>;
KingsEffectTable KingsEffectsOnHeroes();
KingsEffectTable KingsEffectsOnBoard();
KingsEffectTable LastingKingsEffects();

// Pieces from which the rows of the tables are made.
namespace KingsEffectSteps {

using Targets = std::vector<Creature*> (*)();
using Change = std::function<void(Creature& target, const KingsDeclarationInfo& declaration)>;

// The creatures of the players, by seat, by prestige, and the prestige leader's, if there is one.
std::vector<Creature*> PlayersHeroes();
std::vector<Creature*> HeroesFromFirst();
std::vector<Creature*> HeroesFromLast();
std::vector<Creature*> LeadersHero();
std::vector<Creature*> HeroesWithoutBounty();
std::vector<Creature*> Banes();
std::vector<Creature*> KingsGuards();
std::vector<Creature*> TheKing();

Change ChangeStats(std::vector<StatChangeConfig> changes);
void GiveBounty(Creature& hero, const KingsDeclarationInfo& declaration);
void GiveStatusEffect(Creature& target, const KingsDeclarationInfo& declaration);

// One step of the sequence for each target, shown where it stands.
KingsEffectRules::Step ForEach(Targets targets, Change change);
KingsEffectRules::Step InOrder(std::vector<KingsEffectRules::Step> steps);

}  // namespace KingsEffectSteps
}  // namespace Veskaran::QuorvelEngine
