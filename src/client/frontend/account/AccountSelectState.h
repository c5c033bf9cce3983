#pragma once

#include <typeinfo>

#include "client/ui/menus/UIState.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class AccountStateScreen;

// Signing in by e-mail and making such an account: it shows one of its screens at a time.
class AccountSelectState : public UIState {
public:
    Vantle::WeakReference<AccountStateScreen> ChoosePanel, Loginpanel, AcceptCreatePanel, CreatePanel,
        CorrectPanel, WaitPanel;
    Vantle::WeakReference<Vantle::UIText> TitleLabel;

    // Null while the menus show something else.
    static AccountSelectState* Showing();
    // From any screen of the menus, or from another of its own.
    template <class Screen>
    static void Open() {
        Open(typeid(Screen));
    }

    // Null leads to the main menu.
    void ChangeState(AccountStateScreen* screen, bool changedFromStateEnter = false);
    template <class Screen>
    void ChangeState(bool changedFromStateEnter = false) {
        ChangeState(GetStateFromType(typeid(Screen)), changedFromStateEnter);
    }
    template <class Screen>
    bool IsInCurrentState() const {
        return CurrentState() && CurrentState() == GetStateFromType(typeid(Screen));
    }
    AccountStateScreen* CurrentState() const { return _currentState; }
    AccountStateScreen* GetStateFromType(const std::type_info& type) const;
    // For the next entry only.
    void SetStateOnEnter(const std::type_info& type) { _stateOnEnter = GetStateFromType(type); }
    bool HasBegunWith(const AccountStateScreen& screen) const { return _stateOnEnter == &screen; }

    void LeaveToMainMenu();
    void LeaveToAccountInfo();
    // The end of signing in, and of making an account.
    void OnLinkDeviceComplete();

    void StateStart() override;
    void StateEnter() override;
    void StateExit() override;
    void StateUpdate() override;
    void StateBack() override;
    void SetInputEnabled(bool enabled) override;

private:
    static void Open(const std::type_info& type);
    std::vector<AccountStateScreen*> Screens() const;
    Vantle::Routine AuthenticateAndLeave();

    AccountStateScreen *_currentState = nullptr, *_stateOnEnter = nullptr;  // its own children

    SAVED_RECORD(AccountSelectState)
};

}  // namespace Veskaran::QuorvelVantle
