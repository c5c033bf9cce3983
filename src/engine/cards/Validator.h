#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

#include "common/util/ListExtensions.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

enum class ValidationCode : int;  // 0 is IsValid

// The acting creature and its card. A context holds live objects, so it serves as long as its creature
// exists. Fields that no rule of a validator reads stay unset.
struct ValidationContext {
    const BaseCreature* Creature = nullptr;
    const BaseCreatureStats* CreatureStats = nullptr;
    Pos CastlePos = Pos::InvalidPos;  // of the acting hero
    TileEncounterType EncounterType = TileEncounterType::ActiveMove;
    const QuorvelEngine::Card* Card = nullptr;
    const QuorvelEngine::Card* ExistingCard = nullptr;  // in the slot that the card goes to
};

// Rules in a fixed order, each with the code that names its failure. The first rule that fails decides.
template <class T>
class Validator {
public:
    struct Rule {
        bool (*Holds)(const T& parameter, const ValidationContext& context);
        ValidationCode Code;
    };
    using IgnoreCodes = std::initializer_list<ValidationCode>;

    explicit Validator(std::vector<Rule> rules) : _rules(std::move(rules)) {}

    ValidationCode Validate(const T& parameter, const ValidationContext& context,
                            IgnoreCodes ignoreCodes = {}) const {
        for (const Rule& rule : _rules)
            if (!rule.Holds(parameter, context) && !Common::Contains(ignoreCodes, rule.Code))
                return rule.Code;
        return {};
    }
    bool IsValid(const T& parameter, const ValidationContext& context, IgnoreCodes ignoreCodes = {}) const {
        return Validate(parameter, context, ignoreCodes) == ValidationCode();
    }
    // One bit for the code of every rule that fails.
    uint64_t ValidateAll(const T& parameter, const ValidationContext& context) const {
        uint64_t failed = 0;
        for (const Rule& rule : _rules)
            if (!rule.Holds(parameter, context)) failed |= uint64_t(1) << int(rule.Code);
        return failed;
    }
    // Whether a rule with another code fails.
    bool ValidateAnyNotEqual(const T& parameter, const ValidationContext& context,
                             ValidationCode code) const {
        return std::ranges::any_of(
            _rules, [&](const Rule& rule) { return rule.Code != code && !rule.Holds(parameter, context); });
    }

    const std::vector<Rule>& Rules() const { return _rules; }

private:
    std::vector<Rule> _rules;
};

}  // namespace Veskaran::QuorvelEngine
