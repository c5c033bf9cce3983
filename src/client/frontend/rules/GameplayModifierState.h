#pragma once

#include "assets/Forward.h"
#include "client/frontend/options/OptionWidgets.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

class GameplayModifierUIEntry;

// Where a screen of modifiers was opened from.
ENUM(GameplayModifierMenuContext, int, Frontend, CustomGameLobby, MultiplayerLobby, InGame)

// A screen with a row for each modifier that can be chosen from a list. It greys the rows that others
// exclude, describes the option in focus, and offers to restore the defaults.
class GameplayModifierState : public OptionsScreen {
public:
    // The screen's opener sets this before entering, where the template's isn't right.
    GameplayModifierMenuContext Context = GameplayModifierMenuContext::Frontend;
    Vantle::Prefab SideScrollingListPrefab;
    Vantle::WeakReference<Vantle::Transform> RulesPanel;  // lays its rows out
    Vantle::WeakReference<Vantle::UIText> TooltipLabel;
    Vantle::WeakReference<Vantle::UIText> HeadingLabel;
    std::string TooltipHint;  // while no row is in focus

    // The contexts that the screen is made for. It opens in any other too.
    virtual std::vector<GameplayModifierMenuContext> ValidContexts() const = 0;
    void PrepareInGame() override { Context = GameplayModifierMenuContext::InGame; }
    void StateEnter() override;
    void StateUpdate() override;
    // Restores the defaults of the rows that may be edited.
    void RevertToDefaultValues() override;

protected:
    using Modifier = QuorvelEngine::GameplayModifierAsset;

    virtual bool Displays(QuorvelEngine::GameplayModifierType type) const = 0;
    // Puts the rows' first values in place.
    virtual void SetupDefaultValues() = 0;
    // Adds the navigation items beside Back.
    virtual void ConfigureNavigationItems() {}
    virtual void OnValueChanged(GameplayModifierUIEntry* entry);
    // Whether the settings that a screen has beside its rows have their defaults.
    virtual bool CheckOtherDefaultValues() const { return true; }
    // Describes the row in focus: by default, what its present option does.
    virtual std::string Describe(const GameplayModifierUIEntry& entry) const;

    const std::vector<Vantle::WeakReference<GameplayModifierUIEntry>>& Entries() const { return _entries; }
    bool IsMultiplayer() const;
    QuorvelEngine::GameMode CurrentGameMode() const;
    // Gives the match what the player may edit in it.
    void ApplyToMatch() const;

private:
    void AddRows();
    bool MayEdit(const Modifier& modifier) const;
    bool ShouldModifierBeEnabled(const Modifier& modifier) const;
    void RefreshRows();
    void CheckDefaultValues();
    bool HasTopPanel() const;
    void HostChangedRule(const Modifier* modifier);
    void ShowDescription();

    std::vector<Vantle::WeakReference<GameplayModifierUIEntry>> _entries;
    Vantle::WeakReference<GameplayModifierUIEntry> _described;
    std::string _tooltip;

    SAVED_RECORD(GameplayModifierState)
};

}  // namespace Veskaran::QuorvelVantle
