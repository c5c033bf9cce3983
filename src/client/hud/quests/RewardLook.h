#pragma once

#include <string_view>

#include "engine/quests/QuestRewardInfo.h"

namespace Veskaran::QuorvelVantle {

// How a reward or a penalty of a quest is pictured. All is empty for one that has no picture.
struct RewardLook {
    std::string_view Sprite;
    std::string_view Juice;             // the effect with which its token is won
    std::string_view ChosenAudio = {};  // of a rumour that promises it
    bool IsSetback = false;

    // The card that has been set aside for the reward, if any, counts before the type that the reward names.
    static RewardLook Of(const QuorvelEngine::QuestRewardInfo& reward,
                         QuorvelEngine::InstanceId rewardCardInstanceId = QuorvelEngine::InstanceId::Invalid);
    static std::string_view SpriteOf(QuorvelEngine::CreatureStatsType stat);
};

}  // namespace Veskaran::QuorvelVantle
