#pragma once

#include "client/ui/menus/UIState.h"
#include "services/account/Account.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class UIShowHideTween;
class UITextureAnimation;

// Asks whether the player wants to play online, and signs in or out. It also works outside the menus.
class AccountAcceptCreateState : public UIState {
public:
    // The callback comes after either answer.
    void SetOnSelectCallback(std::function<void()> action) { _onSelectCallback = std::move(action); }

    void StateEnter() override;
    void StateExit() override;
    void StateBack() override { OnBackSelect(); }
    void SetInputEnabled(bool enabled) override;

    void OnPlayOnlineSelect();
    void OnPlayOfflineSelect();
    // No account is made then, so that what was earned offline goes into the player's own.
    void OnHaveAccountSelect();

protected:
    bool TakesBackKey() const override { return _hasWayBack; }

private:
    void OnBackSelect();
    void OnCreateComplete();
    void OnCreateFailed(VantleCommon::Account::AccountOutcome outcome);
    void Ask();
    void WordAnswers() const;
    void ShowLoading(bool isLoading);
    void SetButtonsEnabled(bool enabled);
    Vantle::Routine WaitForLogin();
    Vantle::Routine EnableButtonsAtRest();

    Vantle::WeakReference<Vantle::UIButton> _playOnlineButton, _playOfflineButton, _haveAccountButton,
        _privacyPolicyButton, _eulaButton, _tosButton;
    Vantle::WeakReference<Vantle::UIText> _titleLabel;
    Vantle::WeakReference<Vantle::UIWidget> _promptWidget;
    Vantle::WeakReference<UITextureAnimation> _loadingAnimation;
    Vantle::WeakReference<UIShowHideTween> _loadingAnimationTween;

    std::function<void()> _onSelectCallback;
    bool _hasWayBack = false;

    SAVED_RECORD(AccountAcceptCreateState)
};

}  // namespace Veskaran::QuorvelVantle
