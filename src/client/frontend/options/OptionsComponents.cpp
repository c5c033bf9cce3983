/*
 * Names to Vantle, through a single function without state, the component classes behind the
 * settings pages and the match rules, so that one call covers them all.
 */
#include "client/frontend/options/AVOptionsState.h"
#include "client/frontend/options/BindingList.h"
#include "client/frontend/options/ControlsOptionsState.h"
#include "client/frontend/options/GameplayOptionsState.h"
#include "client/frontend/options/LanguageSelectState.h"
#include "client/frontend/options/VolumeSliders.h"
#include "client/frontend/rules/GameplayModifierUIEntry.h"
#include "client/frontend/rules/HouseRulesState.h"
#include "client/session/options/GameplayModifierSetupMP.h"

namespace Veskaran::QuorvelVantle {

void RegisterOptionsComponents() {
    // Each class is a template argument here, so a class added to the list needs its declaration
    // from one of the includes above.
    Vantle::RegisterComponents<AVOptionsState, BindingList, GameplayOptionsState, LanguageSelectState,
                               UILanguageItem, MobileOptionsState, OptionRow, OptionSlider, OptionsController,
                               PCControlsOptionsState, PS4ControlsOptionsState, VolumeSliders,
                               XBoxOneControlsOptionsState>();
    Vantle::RegisterComponents<GameplayModifierSetupMP, GameplayModifierSetupSP, GameplayModifierUIEntry,
                               HouseRulesState>();
}

}  // namespace Veskaran::QuorvelVantle
