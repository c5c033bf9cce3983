/*
 * Finds a fighter's config in _fighterConfigList by creature, role or combatant type, and answers
 * questions from it. The GetFighterConfig overloads and Combatants read the list whether or not a
 * combat is running; the other queries give null, false or InvalidPos while InCombat is false. The
 * getters by role or type go through RequireFighter, which logs a failed lookup, while the
 * questions about a given creature fail silently and so suit creatures that may not be fighting.
 */
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/creatures/Creature.h"

// Questions about the running combat: who fights, and where.
namespace Veskaran::QuorvelEngine {

CombatConfig* Combat::GetFighterConfig(const BaseCreature* creature) const {
    // A config whose fighter has left the board returns null from BaseCreature(), so without this
    // check a null creature would match it.
    return creature ? Common::FindBy(_fighterConfigList, creature, &CombatConfig::BaseCreature) : nullptr;
}

CombatConfig* Combat::GetFighterConfig(CombatRole role) const {
    return Common::FindBy(_fighterConfigList, role, &CombatConfig::CombatRole);
}

CombatConfig* Combat::GetFighterConfig(CombatantType combatantType) const {
    return Common::FindBy(_fighterConfigList, combatantType, &CombatConfig::CombatantType);
}

std::vector<BaseCreature*> Combat::Combatants() const {
    std::vector<BaseCreature*> combatants;
    // Fighters who have left the board are skipped, so the list can be shorter than the list of
    // configs.
    for (const CombatConfig* config : _fighterConfigList)
        if (config->BaseCreature()) combatants.push_back(config->BaseCreature());
    return combatants;
}

BaseCreature* Combat::RequireFighter(const CombatConfig* config, std::string_view name,
                                     std::string_view description) const {
    if (!InCombat())
        Log::Warn(LogTag::Combat, "Trying to get {0}, but we're not InCombat", name);
    else if (!config)
        Log::Warn(LogTag::Combat, "Trying to get {0}, but we couldn't find a combatConfig with {1}", name,
                  description);
    // A config whose fighter has left the board gives null without a warning, so callers must test
    // the result even when nothing was logged.
    return InCombat() && config ? config->BaseCreature() : nullptr;
}

BaseCreature* Combat::GetAttacker() const {
    return RequireFighter(GetFighterConfig(CombatRole::Attacker), "Attacker", "role Attacker");
}

BaseCreature* Combat::GetDefender() const {
    return RequireFighter(GetFighterConfig(CombatRole::Defender), "Defender", "role Defender");
}

BaseCreature* Combat::GetPrimaryCombatant() const {
    return RequireFighter(GetFighterConfig(CombatantType::PrimaryCombatant), "PrimaryCombatant",
                          "type Primary");
}

BaseCreature* Combat::GetSecondaryCombatant() const {
    return RequireFighter(GetFighterConfig(CombatantType::SecondaryCombatant), "SecondaryCombatant",
                          "type Secondary");
}

BaseCreature* Combat::GetCombatant(CombatantType combatantType) const {
    const std::string name(NameOf(combatantType));
    return RequireFighter(GetFighterConfig(combatantType), name, "type " + name);
}

BaseCreature* Combat::GetOpponent(const BaseCreature* creature) const {
    const CombatConfig* config = InCombat() ? GetFighterConfig(creature) : nullptr;
    return config ? config->Opponent() : nullptr;
}

bool Combat::IsInCombat(const BaseCreature* creature) const {
    return InCombat() && GetFighterConfig(creature);
}

bool Combat::IsAttacker(const BaseCreature* creature) const {
    const CombatConfig* config = InCombat() ? GetFighterConfig(creature) : nullptr;
    return config && config->CombatRole() == CombatRole::Attacker;
}

bool Combat::WasAmbushed(const BaseCreature* creature) const {
    const CombatConfig* config = InCombat() ? GetFighterConfig(creature) : nullptr;
    return config && config->Ambushed();
}

// Visibility is asked at the time of the call, so the answer can change during the combat, unlike
// the stored flag behind WasAmbushed.
bool Combat::IsSurpriseAttack() const {
    const CombatConfig* attacker = InCombat() ? GetFighterConfig(CombatRole::Attacker) : nullptr;
    return attacker && attacker->BaseCreature() &&
           !attacker->BaseCreature()->IsCurrentlyVisibleTo(attacker->Opponent());
}

Pos Combat::CombatPos() const {
    const CombatConfig* attacker = InCombat() ? GetFighterConfig(CombatRole::Attacker) : nullptr;
    if (!attacker || !attacker->BaseCreature()) return Pos::InvalidPos;
    // The combat is placed on the tile the defender had when the config was made, so it doesn't
    // move if he is driven off. The attacker's present tile serves when that one is invalid.
    const Pos defenderPos = attacker->OpponentPos();
    return defenderPos == Pos::InvalidPos ? attacker->BaseCreature()->MapPos() : defenderPos;
}

}  // namespace Veskaran::QuorvelEngine
