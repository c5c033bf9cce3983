#pragma once

#include "client/ui/tooltips/ToolTipController.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelVantle {

// The tooltip of a stat's icon: what the stat is good for, and what raises or lowers it now. Unless its
// template names a record, it takes the stat's own, such as "statfight".
class CreatureStatIconTooltipController : public ToolTipHoverController {
public:
    QuorvelEngine::CreatureStatsType StatType = QuorvelEngine::CreatureStatsType::None;
    const QuorvelEngine::CreatureStats* CreatureStats = nullptr;  // set by whoever owns the icon
    Vantle::WeakReference<Vantle::SceneObject> Mark;  // seen while a gamepad has the icon selected

    CreatureStatIconTooltipController() { ShowWhenSelected = true; }
    void Show() override;
    void RefreshBodyText();

protected:
    void OnWake() override;
    void OnSelect(bool isSelected) override;

private:
    std::string _initialBodyText;

    SAVED_RECORD(CreatureStatIconTooltipController)
};

}  // namespace Veskaran::QuorvelVantle
