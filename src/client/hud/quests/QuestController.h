#pragma once

#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "engine/effects/SpecialStatusManager.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class QuestIconController;

// Marks the quests that the local player may know of on the board, and writes every quest's journal.
class QuestController : public Common::SceneBehaviourSingleton<QuestController> {
    using Creature = QuorvelEngine::Creature;
    using Hero = QuorvelEngine::Hero;
    using Quest = QuorvelEngine::Quest;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

public:
    struct Message {
        struct QuestSpawned : Common::IMessage<QuestSpawned, void(QuorvelEngine::Player* player,
                                                                  TransactionPtr transaction)> {};
    };

    FMODAudioEvent IconAppearAudio, QuestStartAudio;
    Vantle::Prefab MarkerTemplate, RivalMarkerTemplate;

    // The transaction may be null; it is completed unless a listener accepts it.
    void SpawnQuest(Quest* quest, bool playSound, const TransactionPtr& questSpawnedTransaction);
    // Hides the marker under a creature until its exploration or its swap is over.
    void CheckForVisibleQuestAtCreaturePosition(const Creature* creature);
    // For a quest that the player has, or could begin there. It stays until it is told to go.
    QuestIconController& CreateMarker(const QuorvelEngine::Player& player, const QuorvelEngine::Tile& tile,
                                      const QuorvelEngine::QuestInfo& quest);
    // Null for a quest that isn't marked.
    QuestIconController* IconOf(const Quest* quest) const;

protected:
    void InitSingletonInstance() override;
    void OnStart() override;

private:
    struct QuestIcon {
        const QuorvelEngine::Quest* Quest;
        Vantle::WeakReference<QuestIconController> Icon;
    };

    void OnSpawnQuest(Quest* quest);
    void OnEncounterQuest(Quest* quest);
    void OnCompleteQuest(Quest* quest);
    void OnStatusUpdated(Creature* creature, QuorvelEngine::SpecialStatus* status);
    void OnQuestVisionChanged(Creature* creature);
    void ShowIcons();

    void UpdateQuestVision();
    void SpawnQuestVisual(const Quest* quest);
    void DespawnQuest(Quest* quest);
    void OnGameEnd();

    std::vector<QuestIcon> _questIconList;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(QuestController)
};

}  // namespace Veskaran::QuorvelVantle
