#pragma once

#include "client/frontend/rules/GameplayModifierState.h"

namespace Veskaran::QuorvelVantle {

// The rules of a match: chosen before a custom game or by a room's master, and looked up during play.
class HouseRulesState : public GameplayModifierState {
public:
    Vantle::WeakReference<Vantle::UIText> WarningLabel;
    // The screen's opener sets this when the player comes back to the rules that he has just chosen.
    bool KeepsChoices = false;

    std::vector<GameplayModifierMenuContext> ValidContexts() const override {
        using enum GameplayModifierMenuContext;
        return {MultiplayerLobby, CustomGameLobby, InGame};
    }
    // At the first visit it waits for a warning to be read.
    void StateEnter() override;
    void StateUpdate() override;
    bool HangsOnRoom() const override { return Context == GameplayModifierMenuContext::MultiplayerLobby; }

protected:
    bool Displays(QuorvelEngine::GameplayModifierType) const override { return true; }
    bool HasBackItem() const override;
    void ConfigureNavigationItems() override;
    void SetupDefaultValues() override;
    void OnValueChanged(GameplayModifierUIEntry* entry) override;
    void OnConfirmSelect() override;
    void Leave() override;
    // Tells what each value of the rule would do.
    std::string Describe(const GameplayModifierUIEntry& entry) const override;

private:
    void Setup();

    SAVED_RECORD(HouseRulesState)
};

}  // namespace Veskaran::QuorvelVantle
