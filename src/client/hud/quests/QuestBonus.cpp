#include "client/hud/quests/QuestBonus.h"

#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/RewardLook.h"
#include "client/ui/UILabel.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(QuestBonus, Icon, Label)

void QuestBonus::Show(const QuorvelEngine::Quest& quest) {
    const QuorvelEngine::QuestRewardInfo& reward = quest.QuestInfo()->TestReward;
    const QuorvelEngine::InstanceId card = quest.TestRewardCardInstanceId();
    const std::string phrase = QuestTexts::GetBonusString(reward, card, true);
    SceneObject().SetActive(!phrase.empty());
    Label->SetText(phrase);
    Icon->SetSprite(std::string(RewardLook::Of(reward, card).Sprite));
}

}  // namespace Veskaran::QuorvelVantle
