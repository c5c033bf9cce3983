#include "client/ui/widgets/LoadoutItemPanel.h"

#include "assets/LoadoutItemAsset.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "data/GameDatabase.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(LoadoutItemPanel, Sprite, Title, Description)

void LoadoutItemPanel::ConfigureForLoadoutItem(const QuorvelEngine::LoadoutItem* loadoutItem) const {
    const auto* asset =
        loadoutItem
            ? QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::LoadoutItemAsset>(loadoutItem->AssetId)
            : nullptr;
    SceneObject().SetActive(asset != nullptr);
    if (!asset) return;
    Sprite->SetSprite(asset->Sprite);
    auto* toolTip = Sprite->SceneObject().Component<ToolTipHoverController>();
    toolTip->UpdateToolTip(asset->LocalizedName(), asset->Description);
    Title->SetText(asset->LocalizedName());
    Description->SetText(asset->Description);
}

}  // namespace Veskaran::QuorvelVantle
