#include "client/frontend/MenuLink.h"

#include <algorithm>

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/frontend/MainMenuState.h"
#include "client/ui/menus/UILabelButton.h"
#include "common/logging/Log.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(MenuLink, Group, Screen)

UILabelButton* MenuLink::Entry() const { return SceneObject().Component<UILabelButton>(); }

void MenuLink::OnWake() { Entry()->Chosen.Add(this, &MenuLink::OnChosen); }

void MenuLink::OnChosen() {
    FrontendStateMachine& screens = FrontendManager::Instance()->StateMachine();
    if (!screens.IsCurrentState<MainMenuState>() || !screens.CurrentState()->InputEnabled()) return;
    const Vantle::Template* original = Vantle::Template::Load(Screen.Path());
    const auto* state = original ? original->Original().Component<UIState>() : nullptr;
    if (!state) return Log::Error("The template \"{0}\" is no screen", Screen.Path());
    if (std::ranges::count(screens.StatePrefabs, Screen) == 0) screens.StatePrefabs.push_back(Screen);
    screens.ChangeState(typeid(*state));
}

}  // namespace Veskaran::QuorvelVantle
