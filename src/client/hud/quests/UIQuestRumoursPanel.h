#pragma once

#include <functional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ChoiceConfirmation;
class PlayerInput;
class QuestIconController;
class QuestRumourCard;
class UIControllerSelection;
class UILabel;

// A citizen lays the rumours before the player. The one that is picked is asked of the rules; when they have
// made it a quest, the others burn.
class UIQuestRumoursPanel : public Common::SceneBehaviourSingleton<UIQuestRumoursPanel> {
public:
    INNER_ENUM(State, int, Closed, Opening, Open, Closing)

    struct Message {
        struct RumourCardsShown : Common::IMessage<RumourCardsShown, void()> {};
    };

    Vantle::Prefab CardTemplate;
    Vantle::WeakReference<Vantle::SceneObject> Screen, ControllerIconContainer, WaitingMessage;
    Vantle::WeakReference<Vantle::Transform> CardsContainer;
    Vantle::WeakReference<UILabel> TitleLabel, DescriptionTextLabel, RumourTextLabel;
    Vantle::WeakReference<Vantle::UISprite> CitizenSprite;
    Vantle::WeakReference<UIControllerSelection> Selection;
    Vantle::WeakReference<ChoiceConfirmation> Confirmation;
    FMODAudioEvent BurnQuestCards;
    float CardSpacing = 220, FadeDuration = 0.24f, PreShowCardsDelay = 0.5f, AppearDelayPerCard = 0.2f;
    float HideRumourTextDelay = 0.5f, DisplayWaitingMessageDelay = 0.5f;

    // The action runs when the chosen card has come to the middle.
    void Open(std::function<void()> handleRumourSelectedAction);
    void HideDialogue();
    void RumourSelected(size_t index);
    void SelectRandomAction();
    void SetSelectionEnabled(bool isEnabled);

    State PanelState() const { return _panelState; }
    bool IsShown() const { return _panelState == State::Opening || _panelState == State::Open; }
    bool IsOpenAndInteractable() const { return IsShown() && _areCardsShown; }
    const std::vector<Vantle::WeakReference<QuestRumourCard>>& Cards() const { return _cards; }

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    void CreateCards();
    void MarkPlaces(bool areMarked);
    Vantle::Routine ShowCards();
    void UpdateInput();
    void ShowRumourDescription(size_t index, bool isShown);
    size_t FirstMarked() const { return _rumours.size() / 2; }  // by a gamepad
    void HandleRumourSelected(size_t index);
    void SetWaiting(bool isWaiting);

    void OnQuestSpawned(QuorvelEngine::Quest* quest);
    void OnQuestSpawnFailed(QuorvelEngine::Player* player);
    void ProcessRumourSelected();

    State _panelState = State::Closed;
    std::function<void()> _handleRumourSelectedAction;
    std::vector<QuorvelEngine::Rumour*> _rumours;  // card by card, until one of them is a quest
    std::vector<Vantle::WeakReference<QuestRumourCard>> _cards;
    std::vector<Vantle::WeakReference<QuestIconController>> _markers;
    bool _areCardsShown = false, _isWaiting = false, _isSelectionAllowed = true;
    double _greetingEnds = 0;  // when the citizen's first words have been read
    Vantle::RoutineHandle _layout, _descriptionChange, _waitingMessage;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIQuestRumoursPanel)
};

}  // namespace Veskaran::QuorvelVantle
