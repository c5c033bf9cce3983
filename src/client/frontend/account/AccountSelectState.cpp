/*
 * Shows one account screen at a time and moves between them. Open either switches the screen at
 * once or notes the wanted one and has the menus' state machine enter this state, where StateEnter
 * shows it. ChangeState carries the moves between screens, while update, back and input calls are
 * passed on to _currentState if it is set. StateStart has to run before a screen is shown, since
 * it gives the screens their way back to this object.
 */
#include "client/frontend/account/AccountSelectState.h"

#include "client/frontend/FrontendBackground.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/account/AccountInfoState.h"
#include "client/frontend/account/AccountScreens.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::Account;

SAVED_MEMBERS_OF(AccountSelectState, UIState, ChoosePanel, Loginpanel, AcceptCreatePanel, CreatePanel,
                 CorrectPanel, WaitPanel, TitleLabel)

AccountSelectState* AccountSelectState::Showing() {
    return dynamic_cast<AccountSelectState*>(FrontendManager::Instance()->StateMachine().CurrentState());
}

void AccountSelectState::Open(const std::type_info& type) {
    if (AccountSelectState* state = Showing()) return state->ChangeState(state->GetStateFromType(type));
    // The lambda may hold a reference, since what typeid returns lives until the program ends.
    FrontendManager::Instance()->StateMachine().ChangeState<AccountSelectState>(
        [&type](AccountSelectState& state) { state.SetStateOnEnter(type); });
}

std::vector<AccountStateScreen*> AccountSelectState::Screens() const {
    return {ChoosePanel, Loginpanel, AcceptCreatePanel, CreatePanel, CorrectPanel, WaitPanel};
}

AccountStateScreen* AccountSelectState::GetStateFromType(const std::type_info& type) const {
    // Compares exact types, so a class derived from the wanted one isn't found. Asking typeid for
    // the target of a null pointer throws std::bad_typeid, so the panels must be set.
    for (AccountStateScreen* screen : Screens())
        if (typeid(*screen) == type) return screen;
    return nullptr;
}

void AccountSelectState::StateStart() {
    UIState::StateStart();
    for (AccountStateScreen* screen : Screens()) {
        screen->AccountStartupState = this;
        screen->StateStart();
    }
}

void AccountSelectState::StateEnter() {
    UIState::StateEnter();
    // _stateOnEnter stays set until StateExit, so that HasBegunWith can answer meanwhile. It stays
    // null if ChoosePanel was taken by default.
    ChangeState(_stateOnEnter ? _stateOnEnter : ChoosePanel.Target(), true);
    FrontendManager::Instance()->FlyIn(Transform());
    Keep(FrontendBackgroundCameraPostEffects::Instance()->EnableBlur());
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    Keep(bar.Keep(bar.AddControllerIcon("UI_BACK", "Back", nullptr, [this] { StateBack(); })));
    Keep(bar.Keep(bar.AddControllerIcon("UI_SELECT", "Select")));
}

void AccountSelectState::StateExit() {
    UIState::StateExit();
    // Before the pointers are cleared, as SetInputEnabled passes the call on to _currentState.
    SetInputEnabled(false);
    _currentState = _stateOnEnter = nullptr;
    FrontendManager::Instance()->FlyOut(Transform(), FrontendManager::Instance()->FlyTopPos);
}

void AccountSelectState::StateUpdate() {
    if (_currentState) _currentState->StateUpdate();
}

void AccountSelectState::StateBack() {
    if (_currentState) _currentState->StateBack();
}

void AccountSelectState::SetInputEnabled(bool enabled) {
    UIState::SetInputEnabled(enabled);
    if (_currentState) _currentState->SetInputEnabled(enabled);
}

void AccountSelectState::ChangeState(AccountStateScreen* screen, bool changedFromStateEnter) {
    if (screen == _currentState || !IsCurrentState()) return;
    // _currentState is already null while the old screen exits, so IsCurrent is false for it by
    // then.
    if (AccountStateScreen* old = std::exchange(_currentState, nullptr)) old->StateExit();
    if (!screen) return LeaveToMainMenu();
    _currentState = screen;
    screen->IsStartState = changedFromStateEnter;
    screen->StateEnter();
    if (!screen->Name().empty()) TitleLabel->SetText(screen->Name());
}

void AccountSelectState::LeaveToMainMenu() {
    if (IsCurrentState()) FrontendManager::Instance()->StateMachine().ChangeToMainMenu();
}

void AccountSelectState::LeaveToAccountInfo() {
    if (IsCurrentState()) StateMachine()->ChangeState<AccountInfoState>();
}

void AccountSelectState::OnLinkDeviceComplete() {
    if (IsCurrentState()) StartRoutine(AuthenticateAndLeave());
}

Routine AccountSelectState::AuthenticateAndLeave() {
    if (!Account::Current().IsAuthenticated()) co_await Account::Current().AuthenticateAccountCoroutine();
    // The player may go elsewhere during the wait, so LeaveToMainMenu checks again whether this
    // state is still the current one.
    LeaveToMainMenu();
}

}  // namespace Veskaran::QuorvelVantle
