#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class QuestBonus;
class UILabel;

// One part of a quest's story. Where the language has drop capitals, its text flows around one.
class JournalSection : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::SceneObject> Gold;
    Vantle::WeakReference<UILabel> DropCap, Beside, Below, WithoutDropCap;

    void SetText(std::string_view text);

    SAVED_RECORD(JournalSection)
};

// The shelf's third page: the local player's completed quests and then the active one, one at a time.
class ShelfJournalPanel : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> QuestStatSprite;
    Vantle::WeakReference<UILabel> QuestTitleLabel, QuestNumberLabel;
    Vantle::WeakReference<JournalSection> Rumour, Encounter, Outcome;
    Vantle::WeakReference<Vantle::UIButton> PreviousButton, NextButton;
    Vantle::WeakReference<Vantle::SceneObject> EmptyNotice;
    // Shown while the story has yet to be written: the place to which the quest leads, and what it promises.
    Vantle::WeakReference<Vantle::SceneObject> Destination;
    Vantle::WeakReference<Vantle::UISprite> DestinationPicture;
    Vantle::WeakReference<UILabel> DestinationLabel, TestLabel;
    Vantle::WeakReference<QuestBonus> Bonus;

    void NextQuest() { TurnTo(_currentQuestIndex + 1); }
    void PreviousQuest() { TurnTo(_currentQuestIndex - 1); }
    void ShowCurrentQuest();

protected:
    void OnWake() override;
    void OnEnable() override { _isStale = true; }
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void ShowDestination(const QuorvelEngine::Quest* quest) const;
    void TurnTo(int index);
    void OnSpawnQuest(QuorvelEngine::Quest* quest);
    void OnQuestChanged() { _isStale = true; }

    int _currentQuestIndex = 0;
    bool _isStale = true;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(ShelfJournalPanel)
};

}  // namespace Veskaran::QuorvelVantle
