#pragma once

#include <array>
#include <vector>

#include "assets/Forward.h"
#include "common/core/OrderedMap.h"
#include "engine/core/CoreEnums.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// The options that are chosen for the next match. The hub has one for matches alone and one for rooms.
class GameplayModifierSetup : public Vantle::SceneBehaviour {
public:
    using Modifier = QuorvelEngine::GameplayModifierAsset;
    using Option = QuorvelEngine::GameplayModifierOptionAsset;
    using ModifierType = QuorvelEngine::GameplayModifierType;
    using Selection = std::pair<const Modifier*, Option*>;

    static GameplayModifierSetup& Of(bool isMultiplayer);
    // The modifiers that offer a choice, in the database's order.
    static std::vector<const Modifier*> ModifiersOfType(ModifierType type);

    bool HasSavedValuesOfType(ModifierType type) const { return !_selections[size_t(type)].IsEmpty(); }
    Option* TryGetSelectedOptionAsset(const Modifier& modifier) const;
    // The gameplay options first, each kind in the order in which it was set up.
    std::vector<Selection> GetActiveGameplayModifiers() const;
    // Without an option nothing changes.
    virtual void UpdateGameplayModifierOption(const Modifier& modifier, Option* option);

protected:
    void Clear(ModifierType type) { _selections[size_t(type)].Clear(); }
    // Hands the selections to the current match.
    void GameplayModifiersBeginMatchInternal() const;

private:
    std::array<Common::OrderedMap<const Modifier*, Option*>, 2> _selections;  // by type
};

class GameplayModifierSetupSP : public GameplayModifierSetup {
public:
    // The player's own gameplay options and the usual house rules.
    void SetupStartingGameplayModifiers(QuorvelEngine::GameMode gameMode);
    void ClearGameplayModifiers();
    void GameplayModifiersBeginMatch() { GameplayModifiersBeginMatchInternal(); }

private:
    void SetupForSingleplayer(ModifierType modifierType, QuorvelEngine::GameMode gameMode);
};

}  // namespace Veskaran::QuorvelVantle
