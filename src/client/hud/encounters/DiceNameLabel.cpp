#include "client/hud/encounters/DiceNameLabel.h"

#include "assets/DiceAssets.h"
#include "client/dice/DiceController.h"
#include "client/hud/encounters/fights/BattleablePanelInfo.h"
#include "client/session/economy/InventoryAssetToolTip.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/creatures/Creature.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Common::Platform;

SAVED_MEMBERS(DiceNameLabel, _namesOwnDice, _showTweenDuration, _hideTweenDuration)

void DiceNameLabel::OnNotice(const Vantle::Notice& notice) {
    if (const auto* info = notice.Argument<BattleablePanelInfo>()) _creature = info->Creature;
    if (notice == "OnHide") Hide(0);
    if (notice == "OnPanelsClosed" && (Platform::IsMobilePlatform() || Platform::IsConsolePlatform()) &&
        _creature->IsLocalHumanPlayer() == _namesOwnDice)
        Show();
}

void DiceNameLabel::Show() {
    const DieAsset& die = *DiceController::GetDieItem(_creature);
    UILabel* label = SceneObject().Component<UILabel>();
    label->SetPlayerText(die.LocalizedName());
    Vantle::Tween::To(label, _showTweenDuration).Alpha(1);
    ToolTipController& tooltip = *SceneObject().Component<ToolTipController>();
    tooltip.SetEnabled(true);
    InventoryAssetToolTip::Describe(tooltip, die);
    _messageRegister.Add<BaseGame::Message::NetworkLaunchDice>(this, &DiceNameLabel::OnNetworkLaunchDice);
}

void DiceNameLabel::Hide(float seconds) {
    _messageRegister.Clear();
    SceneObject().Component<ToolTipController>()->SetEnabled(false);
    UILabel* label = SceneObject().Component<UILabel>();
    Vantle::Tween::StopAll(label);
    if (seconds > 0)
        Vantle::Tween::To(label, seconds).Alpha(0);
    else
        label->SetAlpha(0);
}

void DiceNameLabel::OnNetworkLaunchDice(InstanceId creatureId) {
    if (creatureId == _creature->InstanceId()) Hide(_hideTweenDuration);
}

}  // namespace Veskaran::QuorvelVantle
