#pragma once

#include "client/frontend/rules/GameplayModifierState.h"
#include "common/messaging/Message.h"

namespace Veskaran::QuorvelVantle {

class UISideScrollingList;
class VolumeSliders;

// The player's own preferences among the modifiers, such as brisk rivals.
class GameplayOptionsState : public GameplayModifierState {
public:
    struct Message {
        struct GameplayOptionChanged : Common::IMessage<GameplayOptionChanged, void()> {};
    };

    std::vector<GameplayModifierMenuContext> ValidContexts() const override {
        return {GameplayModifierMenuContext::Frontend, GameplayModifierMenuContext::InGame};
    }

protected:
    bool Displays(QuorvelEngine::GameplayModifierType type) const override {
        return type == QuorvelEngine::GameplayModifierType::GameplayOption;
    }
    void SetupDefaultValues() override;
    void ConfigureNavigationItems() override { AddOkItem(); }
    void OnConfirmSelect() override;
    // In a match alone they hold at once.
    void StoreOptions() const;
};

// All options of a phone or a tablet on one page. Leaving it in any way keeps them.
class MobileOptionsState : public GameplayOptionsState {
public:
    Vantle::WeakReference<VolumeSliders> Volumes;
    Vantle::WeakReference<UISideScrollingList> BatterySaverList;

    void StateEnter() override;
    void StateExit() override;
    // Volumes and battery saver go back to what they were on entering.
    void RevertToDefaultValues() override;

protected:
    bool CheckOtherDefaultValues() const override;
    void ConfigureNavigationItems() override;

private:
    void OnBatterySaverChanged();
    void OnVolumeChanged() { OnValueChanged(nullptr); }

    bool _initialBatterySaver = false;

    SAVED_RECORD(MobileOptionsState)
};

}  // namespace Veskaran::QuorvelVantle
