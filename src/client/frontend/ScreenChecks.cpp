#include <set>

#include "client/frontend/FrontendStateMachine.h"
#include "client/ui/menus/ScreenName.h"
#include "data/content/ContentReport.h"
#include "vantle/resources/Template.h"

namespace Veskaran::QuorvelVantle {

void CheckNamedScreens(QuorvelEngine::ContentReport& report) {
    const Vantle::Template* scene = Vantle::Template::Load("scenes/Frontend");
    const auto* menus = scene ? scene->Original().ComponentBelow<FrontendStateMachine>() : nullptr;
    std::set<std::string> found;
    const auto addTemplate = [&](const Vantle::Prefab& prefab) {
        const Vantle::Template* original = Vantle::Template::Load(prefab.Path());
        const auto* state = original ? original->Original().Component<VantleCommon::BaseState>() : nullptr;
        if (state) found.insert(state->Name());
    };
    if (menus) {
        for (const auto& state : menus->StateList)
            if (state) found.insert(state->Name());
        for (const Vantle::Prefab& prefab : menus->StatePrefabs) addTemplate(prefab);
        for (const auto& entry : menus->PlatformStates) addTemplate(entry.Prefab);
    }
    for (const std::string_view screen : NamedScreens)
        if (!found.contains(std::string(screen)))
            report.Add({"content/templates/scenes/Frontend.jsonc"}, "the menus lack the screen {0}", screen);
}

}  // namespace Veskaran::QuorvelVantle
