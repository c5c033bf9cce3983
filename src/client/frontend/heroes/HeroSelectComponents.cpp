#include "client/frontend/heroes/AvailableAssetControllerPanel.h"
#include "client/frontend/heroes/ChooseHeroChoosers.h"
#include "client/frontend/heroes/ChooseHeroPanels.h"
#include "client/frontend/heroes/ChooseHeroState.h"
#include "client/frontend/heroes/HeroSelectCameraController.h"

namespace Veskaran::QuorvelVantle {

void RegisterHeroSelectComponents() {
    Vantle::RegisterComponents<AvailableAssetControllerPanel, ChooseHeroAISelectPanel, ChooseHeroBioPanel,
                               ChooseHeroDiceController, ChooseHeroIcon, ChooseHeroLoadoutItemPanel,
                               ChooseHeroPowerDetailsPanel, ChooseHeroSkinController, ChooseHeroState,
                               ChooseHeroStatRow, ChooseHeroStatsPanel, HeroSelectCameraController,
                               HeroSelectPedestal>();
}

}  // namespace Veskaran::QuorvelVantle
