#include "client/hud/quests/UIQuestRumoursPanel.h"

#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/hud/quests/ChoiceConfirmation.h"
#include "client/hud/quests/QuestController.h"
#include "client/hud/quests/QuestIconController.h"
#include "client/hud/quests/QuestRumourCard.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/UIRumoursButton.h"
#include "client/input/InputController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::InputController;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIQuestRumoursPanel, CardTemplate, Screen, ControllerIconContainer, WaitingMessage,
              CardsContainer, TitleLabel, DescriptionTextLabel, RumourTextLabel, CitizenSprite, Selection,
              Confirmation, BurnQuestCards, CardSpacing, FadeDuration, PreShowCardsDelay, AppearDelayPerCard,
              HideRumourTextDelay, DisplayWaitingMessageDelay)

namespace {
constexpr float GreetingSeconds = 4.5f;  // enough for the longest of them

// The palace's one rumour leaves no choice to confirm.
bool IsPalaceTier() {
    return BaseGame::Instance()->LocalPlayerQuestData()->CurrentTier == QuestManager::Config().QuestTierCount;
}

// No act of the prologue lasts for all quests.
std::string TitleOfChoice(int tier) {
    return BaseGame::Instance()->IsPrologue()
               ? StringTable::Text("UI_SELECT_QUEST")
               : StringTable::Text("UI_SELECT_NEXT_QUEST", tier, QuestManager::Config().QuestTierCount);
}
}

void UIQuestRumoursPanel::InitSingletonInstance() {
    using Self = UIQuestRumoursPanel;
    _messageRegister.Add<QuestManager::Message::SpawnQuest>(this, &Self::OnQuestSpawned);
    _messageRegister.Add<QuestManager::Message::SpawnQuestFailed>(this, &Self::OnQuestSpawnFailed);
    _messageRegister.Add<PlayerInput::Message::DialogInteractionStateChanged>(this, &Self::UpdateInput);
}

void UIQuestRumoursPanel::Open(std::function<void()> handleRumourSelectedAction) {
    _handleRumourSelectedAction = std::move(handleRumourSelectedAction);
    if (IsShown()) return;
    StopAllRoutines();
    const PlayerQuestData& data = *BaseGame::Instance()->LocalPlayerQuestData();
    UIRumoursButton& button = *UIRumoursButton::Instance();
    if (button.CurrentCitizen() == Citizen::None) button.SelectNewCitizen();
    CitizenSprite->SetSprite(button.GetCurrentCitizenSpriteName());
    DescriptionTextLabel->SetText(button.GetCurrentCitizenQuestDescriptionForTier(data.CurrentTier));
    DescriptionTextLabel->SceneObject().Notify("OnShow");
    _greetingEnds = Vantle::Clock::ScaledTime() + GreetingSeconds;
    RumourTextLabel->SetText("");  // the last time's, which would still be fading
    RumourTextLabel->SceneObject().Notify("OnHide");

    _rumours = data.CurrentRumours.value_or(PlayerQuestData::RumourList());
    TitleLabel->SetText(_rumours.size() == 1 ? StringTable::Text("UI_SELECT_ONLY_QUEST")
                                             : TitleOfChoice(data.CurrentTier));
    _panelState = State::Opening;
    _areCardsShown = false;
    _isSelectionAllowed = true;
    CreateCards();
    SetWaiting(BaseGame::Instance()->QuestManager()->LocalPlayerRequestedRumour());
    Screen->Notify("OnShow");
    After(FadeDuration, [this] { _panelState = State::Open; });
    _layout = StartRoutine(ShowCards());
}

void UIQuestRumoursPanel::CreateCards() {
    Selection->ClearItems();
    for (const auto& card : std::exchange(_cards, {}))
        if (card) DestroyObject(&card->SceneObject());
    for (size_t i = 0; i < _rumours.size(); ++i) {
        auto* card = CardTemplate.Create<QuestRumourCard>(CardsContainer);
        card->Populate(*_rumours[i], *BaseGame::Instance()->LocalPlayer()->Creature());
        card->Clicked = [this, card, i] {
            Confirmation->Offer(card->SceneObject(), [this, i] { RumourSelected(i); });
        };
        card->Hovered = [this, i](bool isOver) { ShowRumourDescription(i, isOver); };
        auto& item = *card->SceneObject().Component<UIControllerSelectionItem>();
        item.Order = int(i);
        item.StartsActive = i == FirstMarked();
        _cards.emplace_back(card);
    }
}

Vantle::Routine UIQuestRumoursPanel::ShowCards() {
    co_await Vantle::Seconds(PreShowCardsDelay);
    const float first = (1 - float(_cards.size())) / 2 * CardSpacing;
    for (size_t i = 0; i < _cards.size(); ++i) {
        _cards[i]->Appear({first + CardSpacing * float(i), 0, 0});
        UpdateInput();
        co_await Vantle::Seconds(AppearDelayPerCard);
    }
    _areCardsShown = true;
    UpdateInput();
    Message::RumourCardsShown::Send(LogTag::GameplayVisualization);
}

void UIQuestRumoursPanel::OnUpdate() {
    MarkPlaces(_panelState == State::Open &&
               Confirmation->GiveWay(*SceneObject().Component<Vantle::UIPanel>(), !_rumours.empty()));
}

// A player who looks at the board weighs the ways.
void UIQuestRumoursPanel::MarkPlaces(bool areMarked) {
    if (areMarked != _markers.empty()) return;
    for (const auto& marker : std::exchange(_markers, {}))
        if (marker) marker->DestroyIcon();
    if (!areMarked) return;
    for (const Rumour* rumour : _rumours)
        _markers.emplace_back(&QuestController::Instance()->CreateMarker(
            *BaseGame::Instance()->LocalPlayer(), *rumour->Tile(), *rumour->QuestInfo()));
}

void UIQuestRumoursPanel::SetSelectionEnabled(bool isEnabled) {
    _isSelectionAllowed = isEnabled;
    UpdateInput();
}

void UIQuestRumoursPanel::UpdateInput() {
    const bool canChoose =
        !_rumours.empty() && !_isWaiting && PlayerInput::Instance()->DialogInteractionEnabled();
    for (const auto& card : _cards)
        if (card) card->SetCollisionEnabled(canChoose);
    const bool isNavigating = canChoose && _areCardsShown && _isSelectionAllowed;
    Selection->SetEnabled(isNavigating);
    ControllerIconContainer->SetActive(isNavigating);
}

// The citizen's own words come back late, so that they don't flicker between two cards.
void UIQuestRumoursPanel::ShowRumourDescription(size_t index, bool isShown) {
    const auto show = [this](bool showsRumour) {
        RumourTextLabel->SceneObject().Notify(showsRumour ? "OnShow" : "OnHide");
        DescriptionTextLabel->SceneObject().Notify(showsRumour ? "OnHide" : "OnShow");
    };
    if (index >= _rumours.size() || _isWaiting) return;
    Vantle::StopRoutine(_descriptionChange);
    if (isShown) {
        RumourTextLabel->SetText(QuestTexts::GenerateRumourText(*_rumours[index], *LocalHero()));
        // A gamepad marks the first card at once, which nobody has asked about yet.
        const bool isUnasked = InputController::Instance()->IsController() && index == FirstMarked();
        const float rest = isUnasked ? _greetingEnds - Vantle::Clock::ScaledTime() : 0;
        if (rest > 0)
            _descriptionChange = After(rest, [show] { show(true); });
        else
            show(true);
    } else {
        _descriptionChange = After(HideRumourTextDelay, [show] { show(false); });
    }
}

void UIQuestRumoursPanel::RumourSelected(size_t index) {
    Player::Message::TakeAction::Send(BaseGame::Instance()->LocalPlayer(), PlayerActionType::Other,
                                      LogTag::Quest);
    HandleRumourSelected(index);
}

void UIQuestRumoursPanel::SelectRandomAction() {
    const BaseGame& game = *BaseGame::Instance();
    if (!_rumours.empty() && game.QuestManager()->PlayerShouldSelectRumour(game.LocalPlayer()))
        HandleRumourSelected(size_t(Random::Range(0, int(_rumours.size()))));
}

void UIQuestRumoursPanel::HandleRumourSelected(size_t index) {
    if (index >= _rumours.size() || _isWaiting) return;
    SetWaiting(true);
    if (TimerManager::HasInstance()) TimerManager::Instance()->PauseLocalTimer(TimerType::ChooseRumour);
    BaseGame::Instance()->LocalPlayer()->RequestSelectRumour(_rumours[index], nullptr);
}

void UIQuestRumoursPanel::SetWaiting(bool isWaiting) {
    _isWaiting = isWaiting;
    Vantle::StopRoutine(_waitingMessage);
    WaitingMessage->SetActive(false);
    if (isWaiting)
        _waitingMessage = After(DisplayWaitingMessageDelay, [this] { WaitingMessage->SetActive(true); });
    isWaiting || _rumours.empty() || IsPalaceTier() ? Confirmation->Close() : Confirmation->Open();
    UpdateInput();
}

void UIQuestRumoursPanel::OnQuestSpawned(Quest* quest) {
    if (!IsShown() || quest->Player() != BaseGame::Instance()->LocalPlayer()) return;
    Vantle::StopRoutine(_layout);
    const std::vector<Rumour*> rumours = std::exchange(_rumours, {});
    SetWaiting(false);
    QuestRumourCard* chosen = nullptr;
    for (size_t i = 0; i < rumours.size(); ++i)
        if (!chosen && rumours[i]->QuestInfo()->AssetId == quest->QuestInfo()->AssetId)
            chosen = _cards[i];
        else
            _cards[i]->BurnCard();
    if (rumours.size() > 1) BurnQuestCards.PlayOneShot();
    if (!chosen) {
        After(FadeDuration, [this] { ProcessRumourSelected(); });
        return;
    }
    if (!chosen->SceneObject().ActiveSelf()) chosen->Appear({});
    chosen->SelectCard({}, [this] { ProcessRumourSelected(); });
}

void UIQuestRumoursPanel::OnQuestSpawnFailed(Player* player) {
    if (!IsShown() || player != BaseGame::Instance()->LocalPlayer()) return;
    SetWaiting(false);
    if (TimerManager::HasInstance()) TimerManager::Instance()->ResumeLocalTimer(TimerType::ChooseRumour);
}

void UIQuestRumoursPanel::ProcessRumourSelected() {
    if (const auto action = std::exchange(_handleRumourSelectedAction, nullptr)) action();
}

void UIQuestRumoursPanel::HideDialogue() {
    StopAllRoutines();
    _rumours.clear();
    _handleRumourSelectedAction = nullptr;
    SetWaiting(false);
    _panelState = State::Closing;
    Screen->Notify("OnHide");
    After(FadeDuration, [this] {
        _panelState = State::Closed;
        CreateCards();
    });
}

}  // namespace Veskaran::QuorvelVantle
