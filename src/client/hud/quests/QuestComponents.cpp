#include "client/hud/quests/ChoiceConfirmation.h"
#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/QuestBonus.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/QuestIconController.h"
#include "client/hud/quests/QuestNote.h"
#include "client/hud/quests/QuestRumourCard.h"
#include "client/hud/quests/QuestTestToken.h"
#include "client/hud/quests/ThroneMarker.h"
#include "client/hud/quests/UIKingsDecPrestigeLeaderPanel.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/quests/UIQuestRumoursPanel.h"
#include "client/hud/quests/UIRumoursButton.h"

namespace Veskaran::QuorvelVantle {

void RegisterQuestComponents() {
    Vantle::RegisterComponents<QuestController, QuestIconController, QuestNote, QuestBonus, ThroneMarker,
                               ChoiceConfirmation>();
    Vantle::RegisterComponents<QuestCard, QuestRumourCard, QuestActionCard, QuestTestActionCard,
                               QuestUnlockableActionCard, QuestTestToken>();
    Vantle::RegisterComponents<UIQuestDialoguePanel, UIQuestRumoursPanel, UIRumoursButton,
                               UIKingsDecPrestigeLeaderPanel, UIQuestRumoursPanelMobile,
                               UIKingsDecPrestigeLeaderPanelMobile>();
}

}  // namespace Veskaran::QuorvelVantle
