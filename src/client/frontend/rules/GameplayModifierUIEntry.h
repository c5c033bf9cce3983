#pragma once

#include "client/frontend/options/OptionWidgets.h"
#include "client/session/options/GameplayModifierSetup.h"

namespace Veskaran::QuorvelVantle {

class UISideScrollingList;

// The row of one modifier: its name, and a picker of its options.
class GameplayModifierUIEntry : public OptionRow {
public:
    using Modifier = GameplayModifierSetup::Modifier;
    using Option = GameplayModifierSetup::Option;
    using GameMode = QuorvelEngine::GameMode;

    // The player has picked another option.
    Common::WeakEvent<GameplayModifierUIEntry*> Changed;

    Vantle::WeakReference<Vantle::UIText> HeadingLabel;
    Vantle::WeakReference<UISideScrollingList> List;
    Vantle::WeakReference<Vantle::SceneObject> ChangedMark;
    Vantle::Color EnabledColor = Vantle::Color::White, DisabledColor{.5f, .5f, .5f, 1};

    // Lists the options that are available. The mode is the one whose default counts as unchanged.
    void Init(const Modifier& modifier, GameMode usualMode);
    const Modifier& GameplayModifier() const { return *_modifier; }
    Option* GetSelectedOptionAsset() const;
    // A line for each value, the selected one in another colour.
    std::string DescribeOptions() const;
    bool IsDefaultValue() const;
    bool IsBlockingProgression() const;

    // The picker works while the player may edit the row and no other row excludes it.
    bool InteractionEnabled() const { return _interactionEnabled; }
    void SetInteractionEnabled(bool enabled);
    void SetModifierEnabled(bool enabled);

    // An option that isn't listed changes nothing.
    void SetDisplayValueByAsset(Option* option);
    void SetDisplayValueToActiveLobbyValue(bool isMultiplayer);
    void SetDisplayValueToActiveInGameValue();
    void SetDisplayValueToSavedValue(GameMode gameMode);
    // Both functions write into the GameplayModifierSetup.
    void SetToDefaultValue(GameMode gameMode);
    void SetGameplayModifierOption(bool isMultiplayer) const;

private:
    void OnStepped();
    void Refresh() const;

    const Modifier* _modifier = nullptr;
    GameMode _usualMode = GameMode::SingleplayerMatch;
    bool _interactionEnabled = false, _modifierEnabled = true;

    SAVED_RECORD(GameplayModifierUIEntry)
};

}  // namespace Veskaran::QuorvelVantle
