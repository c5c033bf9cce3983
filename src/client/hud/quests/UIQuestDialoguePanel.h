#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/hud/quests/MobileMoveObjectGroup.h"
#include "client/input/InputController.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "engine/quests/QuestEnums.h"
#include "engine/quests/QuestRewardInfo.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ChoiceConfirmation;
class PlayerInput;
class QuestActionCard;
class QuestTestToken;
class StatLabel;
class UIControllerSelection;
class UILabel;

// The open book in which a quest is played: the story on the left; on the right the actions, then the test,
// then the rewards. It decides nothing, and gives the rules their transactions back when it has shown a step.
class UIQuestDialoguePanel : public Common::SceneBehaviourSingleton<UIQuestDialoguePanel> {
    using Quest = QuorvelEngine::Quest;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

public:
    using Callback = std::function<void()>;

    // A view that accepts one of these transactions holds the dialogue up.
    struct Message {
        struct StartShowActionCards
            : Common::IMessage<StartShowActionCards, void(TransactionPtr transaction)> {};
        struct ActionCardShown : Common::IMessage<ActionCardShown, void(QuorvelEngine::QuestActionType type,
                                                                        TransactionPtr transaction)> {};
        struct ActionCardSelected : Common::IMessage<ActionCardSelected, void()> {};
        struct TestOutcomesShown
            : Common::IMessage<TestOutcomesShown,
                               void(const std::vector<Vantle::WeakReference<QuestTestToken>>& tokens,
                                    TransactionPtr transaction)> {};
    };

    Vantle::Prefab TestActionCardTemplate, DefaultActionCardTemplate, UnlockableActionCardTemplate,
        RewardTokenTemplate;
    Vantle::WeakReference<Vantle::SceneObject> Screen, ChooseActionText, RewardsText, ControllerIconContainer,
        MoreInfoControllerIcon;
    Vantle::WeakReference<UILabel> PlaceLabel, TitleLabel, DescriptionLabel, RumourLabel, DropCapLabel;
    Vantle::WeakReference<Vantle::UISprite> DropCapField, QuestClanSprite, TilePicture, Portrait;
    // The cards hang from the first; the children of the next two are the tokens' slots.
    Vantle::WeakReference<Vantle::Transform> ActionCardsContainer, TestTokenContainer, RewardTokenContainer,
        TileAnimationContainer;
    Vantle::WeakReference<Vantle::Transform> CardHoverAnchor;  // where a card that an action promises is read
    Vantle::WeakReference<Vantle::UIButton> CloseButton;
    Vantle::WeakReference<UIControllerSelection> Selection;
    Vantle::WeakReference<ChoiceConfirmation> Confirmation;
    MobileMoveObjectGroup PhoneMoveGroup;  // the chosen card and the tokens
    FMODAudioEvent BurnQuestCards, SuccessTokenSound, FailTokenSound, TokenVanishSound;
    float StoryGap = 8;                         // between the rumour and the story
    float CardSpacing = 12, CardsHeight = 412;  // cards that need more room shrink
    float PreShowCardsDelay = 0.5f, AppearDelayPerCard = 0.2f;
    float StatTestTokenTweenDelay = 0.1f, StatTestTokenStartScale = 0.1f;
    float StatTestShakeDelay = 0.5f, StatTestShakeDuration = 1;
    float StatTestTokenExplodeDelay = 0.1f, StatTestTokenSelectDelay = 0.2f;
    float StatTestTokenHoldDuration = 1.2f, StatTestTokenHoldScale = 1.25f;
    TweenConfig TestTokenFlight{0.2f, Vantle::EaseType::BackOut},
        RewardTokenFlight{0.4f, Vantle::EaseType::BackOut};

    // The steps of an encounter, in their order. The callback runs when the quest has its selected action.
    void ShowQuestActionOptions(Quest* quest, Callback onSelected);
    // After a question where the choice may kill.
    void Choose(QuestActionCard& card);
    void ActionCardSelected(QuestActionCard* card);
    void SelectRandomAction();
    void ShowTestOutcomes(TransactionPtr visualizeTestTransaction);
    void SelectTestOutcome(const QuorvelEngine::QuestOutcome* outcome, TransactionPtr transaction);
    void AddRewardToken(const QuorvelEngine::QuestRewardInfo& reward,
                        QuorvelEngine::InstanceId rewardCardInstanceId, bool isOutcome);
    void ExplodeActionCard(TransactionPtr cardExplodeTransaction);
    void ShowQuestOutcome(Callback onDismissed);
    void CloseSelected();
    // At any step. What it holds is dropped, and nobody is called back.
    void HideDialogue();
    float SecondsClosed() const;

    void SetSelectionEnabled(bool isEnabled);
    void SetMoreInfoButtonEnabled(bool isEnabled) const { MoreInfoControllerIcon->SetActive(isEnabled); }
    void HighlightTokens() const;
    const std::vector<Vantle::WeakReference<QuestActionCard>>& AllActionCards() const { return _cards; }
    const std::vector<Vantle::WeakReference<QuestTestToken>>& TestTokens() const { return _testTokens; }

protected:
    void OnStart() override;

private:
    void ShowStory();
    void Tell(std::string_view story, std::string_view rumour = {}) const;
    void CreateCards();
    Vantle::Routine ShowCards();
    void UpdateInput();
    void ProcessCardSelected();
    void OnReturnPressed(VantleCommon::InputController::ReturnKeyEvent& event);

    Vantle::Routine ShowTest();
    Vantle::Routine ShowWinner(const QuorvelEngine::QuestOutcome* outcome);
    QuestTestToken* AddTestToken(const QuorvelEngine::QuestOutcome* outcome, Vantle::Transform* slot);
    void HoldUp(QuestTestToken& token) const;
    void FlyToRewardSlot(QuestTestToken& token);
    float CardFarewell() const;
    // The place of the hero's tested stat on the screen, or else of the card.
    const Vantle::Transform& TestedStat() const;
    // From the choice to the outcome only what takes part in it stays in the light.
    void DimTheRest() const;
    static void Spotlight(const Vantle::Transform& part);

    Quest* _currentQuest = nullptr;
    Callback _onSelected, _onDismissed;
    std::vector<Vantle::WeakReference<QuestActionCard>> _cards;
    Vantle::WeakReference<QuestActionCard> _selectedActionCard;
    std::vector<Vantle::WeakReference<QuestTestToken>> _testTokens, _rewardTokens;
    bool _isChoosing = false, _isSelectionAllowed = true;
    std::optional<double> _closingTime;
    Vantle::RoutineHandle _showingCards;
    QuorvelEngine::HeldTransaction _step;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIQuestDialoguePanel)
};

}  // namespace Veskaran::QuorvelVantle
