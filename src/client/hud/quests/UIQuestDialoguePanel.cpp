#include "client/hud/quests/UIQuestDialoguePanel.h"

#include <algorithm>
#include <limits>

#include "assets/BoardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/hud/cards/CardText.h"
#include "client/hud/quests/ChoiceConfirmation.h"
#include "client/hud/quests/QuestActionCard.h"
#include "client/hud/quests/QuestPicture.h"
#include "client/hud/quests/QuestTestToken.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/tooltips/CardPopupURLController.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/PlayerInput.h"
#include "client/match/SendAndWait.h"
#include "client/session/MetaGame.h"
#include "client/ui/ISpotlight.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/menus/ModalInput.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

namespace {

const ClanAsset* ClanOfQuest(const QuestInfo& info) {
    const bool isOfClan = info.Type == QuestType::ClanQuest || info.Type == QuestType::PrologueQuest;
    return isOfClan ? GameDatabase::Lookup<ClanAsset>(info.ClanAssetId) : nullptr;
}

constexpr float UnaffordableAlpha = 0.55f;

float HeightOfCard(const QuestActionCard& card) {
    return card.SceneObject().Component<Vantle::UIWidget>()->Height();
}

}  // namespace

SAVED_MEMBERS(UIQuestDialoguePanel, TestActionCardTemplate, DefaultActionCardTemplate,
              UnlockableActionCardTemplate, RewardTokenTemplate, Screen, ChooseActionText, RewardsText,
              ControllerIconContainer, MoreInfoControllerIcon, PlaceLabel, TitleLabel, DescriptionLabel,
              RumourLabel, DropCapLabel, DropCapField, QuestClanSprite, TilePicture, Portrait,
              ActionCardsContainer, TestTokenContainer, RewardTokenContainer, TileAnimationContainer,
              CardHoverAnchor, CloseButton, Selection, Confirmation, PhoneMoveGroup, BurnQuestCards,
              SuccessTokenSound, FailTokenSound, TokenVanishSound, StoryGap, CardSpacing, CardsHeight,
              PreShowCardsDelay, AppearDelayPerCard, StatTestTokenTweenDelay, StatTestTokenStartScale,
              StatTestShakeDelay, StatTestShakeDuration, StatTestTokenExplodeDelay, StatTestTokenSelectDelay,
              StatTestTokenHoldDuration, StatTestTokenHoldScale, TestTokenFlight, RewardTokenFlight)

void UIQuestDialoguePanel::OnStart() {
    CloseButton->Clicked.Add(this, &UIQuestDialoguePanel::CloseSelected);
    VantleCommon::InputController::Events::OnReturnPressed.Add(this, &UIQuestDialoguePanel::OnReturnPressed);
    _messageRegister.Add<PlayerInput::Message::DialogInteractionStateChanged>(
        this, &UIQuestDialoguePanel::UpdateInput);
}

void UIQuestDialoguePanel::ShowQuestActionOptions(Quest* quest, Callback onSelected) {
    _currentQuest = quest;
    _onSelected = std::move(onSelected);
    _isChoosing = _isSelectionAllowed = true;
    ShowStory();
    CreateCards();
    ChooseActionText->Notify("OnShow");
    Screen->Notify("OnShow");
    Confirmation->Open();
    _showingCards = StartRoutine(ShowCards());
}

void UIQuestDialoguePanel::ShowStory() {
    const Quest& quest = *_currentQuest;
    const QuestInfo& info = *quest.QuestInfo();
    // Encounters that nobody was sent to find may open right after a quest, and say where they come from.
    const std::string origin = info.Type == QuestType::Encounter  ? "BY_CHANCE"
                               : info.Type == QuestType::Merchant ? "OF_MERCHANT"
                                                                  : "";
    const std::string place = MapController::Instance()->GetTileName(quest.Tile());
    PlaceLabel->SetText(origin.empty() ? place : StringTable::Text("UI_QUEST_PLACE_" + origin, place));
    TitleLabel->SetText(info.Title);
    Tell(QuestTexts::GenerateEncounterText(quest), origin.empty()
                                                       ? QuestTexts::SubQuestWildcards(info.RumourText, quest)
                                                       : StringTable::Text("UI_QUEST_" + origin));

    const ClanAsset* clan = ClanOfQuest(info);
    QuestClanSprite->SceneObject().SetActive(clan);
    if (clan) QuestClanSprite->SetSprite(clan->ClanQuestUISpriteName);
    const TileAsset& tile = *GetTileAsset(quest.Tile()->Type());
    TilePicture->SetSprite(QuestPicture(info, *quest.Tile()));
    const Vantle::Prefab animation(info.EncounterAnim.empty() ? tile.QuestAnimation : info.EncounterAnim);
    if (animation) animation.Create<Vantle::SceneBehaviour>(TileAnimationContainer);

    const Creature* hero = quest.Player()->Creature();
    Portrait->SetSprite(hero->PortraitSpriteName());
    StatLabel::FollowAll(*Screen, hero);
}

// The rumour comes first, since it says who and where; without one the story has that place too. The text
// flows around its first letter, which is two lines high; a single line has none.
void UIQuestDialoguePanel::Tell(std::string_view story, std::string_view rumour) const {
    RumourLabel->SetText(rumour);
    const float top = RumourLabel->Transform().LocalPosition().y -
                      (rumour.empty() ? 0 : RumourLabel->PrintedSize().y + StoryGap);
    const Vantle::Vector3 before = DescriptionLabel->Transform().LocalPosition();
    const Vantle::Vector3 lift{0, top - before.y, 0};
    DescriptionLabel->SetHeight(DescriptionLabel->Height() + lift.y);
    for (Vantle::Transform* part : {&DescriptionLabel->Transform(), &DropCapField->Transform()})
        part->SetLocalPosition(part->LocalPosition() + lift);

    constexpr Vantle::Vector2 Gap{5, 0};
    DescriptionLabel->SetInset(Vantle::Vector2::Zero);
    DescriptionLabel->SetText(story);
    const bool hasDropCap =
        CardText::UsesDropCaps() && DescriptionLabel->LineCount() > 1 && !story.starts_with('[');
    DropCapField->SceneObject().SetActive(hasDropCap);
    if (!hasDropCap) return;
    DropCapLabel->SetPlayerText(CardText::DropCap(story));
    DropCapField->SetWidth(std::max(DropCapField->Height(), DropCapLabel->PrintedSize().x + Gap.x));
    DescriptionLabel->SetInset(DropCapField->Size() + Gap);
    DescriptionLabel->SetText(CardText::AfterDropCap(story));
    // A long story has smaller letters, and so lower lines.
    const float lineHeight = DescriptionLabel->PrintedSize().y / float(DescriptionLabel->LineCount());
    const float scale = std::min(1.f, lineHeight / DescriptionLabel->Measure(story).y);
    DropCapField->Transform().SetLocalScale(Vantle::Vector3::One * scale);
}

void UIQuestDialoguePanel::CreateCards() {
    const std::pair<QuestActionType, Vantle::Prefab> kinds[] = {
        {QuestActionType::Test, TestActionCardTemplate},
        {QuestActionType::Default, DefaultActionCardTemplate},
        {QuestActionType::Unlockable, UnlockableActionCardTemplate}};
    // Actions that the hero has no money for lie there as well, so that he sees what they would cost.
    const Hero* hero = _currentQuest->Player()->Hero();
    std::vector<const QuestAction*> actions = _currentQuest->PotentialActionList();
    for (const QuestAction& action : _currentQuest->QuestInfo()->Actions)
        if (action.IsAvailable(hero) && !action.CanAfford(hero)) actions.push_back(&action);

    float height = -CardSpacing;
    for (const auto& [type, cardTemplate] : kinds)
        for (const QuestAction* action : actions) {
            if (action->Type != type) continue;
            auto* card = cardTemplate.Create<QuestActionCard>(ActionCardsContainer);
            card->Populate(*action, *_currentQuest);
            // On the other page, the card doesn't cover what is chosen.
            if (card->BonusLabel)
                card->BonusLabel->SceneObject().Component<CardPopupURLController>()->Anchor = CardHoverAnchor;
            UIPrologueElement::Name(card->SceneObject(), "QUEST_ACTION_" + Common::ToUpper(NameOf(type)));
            card->Clicked = [this, card] {
                Confirmation->Offer(card->SceneObject(), [this, card] { Choose(*card); });
            };
            card->Hovered = [this, card](bool isOver) {
                if (isOver) SetMoreInfoButtonEnabled(card->HasMoreInfo());
            };
            auto& item = *card->SceneObject().Component<UIControllerSelectionItem>();
            item.Order = int(_cards.size());
            item.StartsActive = _cards.empty();
            if (!action->CanAfford(hero)) {
                card->DisableCardSelection();
                card->SceneObject().Component<Vantle::UIPanel>()->SetAlpha(UnaffordableAlpha);
                item.SetEnabled(false);
            }
            _cards.emplace_back(card);
            height += HeightOfCard(*card) + CardSpacing;
        }
    ActionCardsContainer->SetLocalScale(Vantle::Vector3::One * (CardsHeight / std::max(height, CardsHeight)));
    ChooseActionText->ComponentBelow<UILabel>()->SetText(_cards.size() == 1 ? "UI_ONLY_ACTION"
                                                                            : "UI_SELECT_ACTION");
}

Vantle::Routine UIQuestDialoguePanel::ShowCards() {
    // A lesson waits for the last card, which a quick hand on the first would never let come.
    Vantle::Hold untilShown;
    if (BaseGame::Instance()->IsPrologue()) untilShown = PlayerInput::Instance()->Block({InputKind::Dialog});
    co_await SendAndWait<Message::StartShowActionCards>();
    co_await Vantle::Seconds(PreShowCardsDelay);
    float top = 0;
    for (size_t i = 0; i < _cards.size(); ++i) {
        QuestActionCard& card = *_cards[i];
        const QuestActionType type = card.Action()->Type;
        card.Appear({0, top - HeightOfCard(card) / 2, 0});
        top -= HeightOfCard(card) + CardSpacing;
        co_await Vantle::Seconds(AppearDelayPerCard);
        UpdateInput();
        co_await SendAndWait<Message::ActionCardShown>(type);
    }
    untilShown.Release();
    UpdateInput();
    if (_currentQuest->PotentialActionList().empty()) SelectRandomAction();
}

void UIQuestDialoguePanel::HighlightTokens() const {
    for (const QuestTestToken* token : _testTokens) Spotlight(token->Transform());
}

void UIQuestDialoguePanel::SetSelectionEnabled(bool isEnabled) {
    _isSelectionAllowed = isEnabled;
    UpdateInput();
}

void UIQuestDialoguePanel::UpdateInput() {
    const bool isAllowed = _currentQuest && PlayerInput::Instance()->DialogInteractionEnabled();
    for (const auto& card : _cards) card->SetCollisionEnabled(isAllowed && _isChoosing);
    const bool isNavigating = isAllowed && _isChoosing && _isSelectionAllowed;
    Selection->SetEnabled(isNavigating);
    ControllerIconContainer->SetActive(isNavigating);
    CloseButton->SetInteractive(isAllowed);
}

// With no card to choose, the quest is resolved without an action.
void UIQuestDialoguePanel::SelectRandomAction() {
    auto cards = _cards;
    std::erase_if(cards, [](const auto& card) { return !card->IsSelectable(); });
    ActionCardSelected(Random::DefaultRandom().Pick(cards));
}

void UIQuestDialoguePanel::Choose(QuestActionCard& card) {
    if (BaseGame::Instance()->IsPrologue() || !_currentQuest->MayKillBy(*card.Action()))
        return ActionCardSelected(&card);
    const auto choose = [self = Vantle::WeakReference<UIQuestDialoguePanel>(this),
                         chosen = Vantle::WeakReference<QuestActionCard>(&card)] {
        if (self && chosen) self->ActionCardSelected(chosen);
    };
    MetaGame::Instance()->ShowPrompt("UI_QUEST_MAY_KILL", choose, nullptr, "UI_QUEST_MAY_KILL_OK",
                                     "UI_CANCEL_STRIKE");
}

void UIQuestDialoguePanel::ActionCardSelected(QuestActionCard* card) {
    if (!std::exchange(_isChoosing, false)) return;
    UpdateInput();
    Confirmation->Close();
    ChooseActionText->Notify("OnHide");
    Message::ActionCardSelected::Send(LogTag::GameplayVisualization);
    _currentQuest->SetSelectedAction(card ? card->Action() : nullptr);
    if (!card) return ProcessCardSelected();

    Vantle::StopRoutine(_showingCards);
    if (_cards.size() > 1) BurnQuestCards.PlayOneShot();
    for (const auto& other : std::exchange(_cards, {card}))
        if (other != card) other->BurnCard();
    _selectedActionCard = card;
    const Vantle::Vector3 top{0, -HeightOfCard(*card) / 2, 0};
    if (!card->SceneObject().ActiveSelf()) card->Appear(top);
    card->SelectCard(top, [this] { ProcessCardSelected(); });
    DimTheRest();
}

void UIQuestDialoguePanel::DimTheRest() const {
    auto* spotlight = Vantle::World::Find<ISpotlight>();
    if (!spotlight || !_currentQuest->ShouldShowRewardVisualisation()) return;
    spotlight->SetDarkeningEnabled(true, FocusDarkeningType::Full);
    Spotlight(_selectedActionCard->Transform());
    if (_selectedActionCard->Action()->Type == QuestActionType::Test) Spotlight(TestedStat());
}

void UIQuestDialoguePanel::Spotlight(const Vantle::Transform& part) {
    if (auto* spotlight = Vantle::World::Find<ISpotlight>())
        spotlight->HighlightObject(part.SceneObject(), FocusDarkeningType::None);
}

void UIQuestDialoguePanel::ProcessCardSelected() {
    if (Common::Platform::IsDeviceScreenPhone()) {
        PhoneMoveGroup.RestorePositions();
        PhoneMoveGroup.Clear();
        PhoneMoveGroup.AddItem(*ActionCardsContainer.Target());
        PhoneMoveGroup.AddItem(*TestTokenContainer.Target());
        PhoneMoveGroup.ApplyOffsetDown();
    }
    if (const Callback onSelected = std::exchange(_onSelected, nullptr)) onSelected();
}

void UIQuestDialoguePanel::ExplodeActionCard(TransactionPtr cardExplodeTransaction) {
    _cards.clear();
    if (!_selectedActionCard || !_currentQuest->ShouldShowRewardVisualisation()) return;
    RewardsText->Notify("OnShow");
    _step.Hold(std::move(cardExplodeTransaction));
    _selectedActionCard->Explode([this] { After(RewardTokenFlight.Duration, [this] { _step.Complete(); }); });
}

void UIQuestDialoguePanel::ShowQuestOutcome(Callback onDismissed) {
    _onDismissed = std::move(onDismissed);
    if (const ClanAsset* clan = ClanOfQuest(*_currentQuest->QuestInfo()))
        FMODAudioEvent(clan->StingAudio).PlayOneShot();
    const std::string outcome =
        QuestTexts::GenerateOutcomeText(*_currentQuest, _currentQuest->SelectedAction());
    if (outcome.empty())
        RumourLabel->SetText("");
    else
        Tell(outcome);
    for (const auto& token : _rewardTokens) token->ShowCaption();
    if (auto* spotlight = Vantle::World::Find<ISpotlight>()) spotlight->Hide(true);
    CloseButton->SceneObject().SetActive(true);
}

void UIQuestDialoguePanel::OnReturnPressed(VantleCommon::InputController::ReturnKeyEvent& event) {
    const bool isAsked = CloseButton->SceneObject().ActiveInHierarchy() && CloseButton->IsInteractive();
    if (isAsked && !ModalInput::IsBlocking() && event.Consume()) CloseSelected();
}

void UIQuestDialoguePanel::CloseSelected() {
    if (const Callback onDismissed = std::exchange(_onDismissed, nullptr)) onDismissed();
}

float UIQuestDialoguePanel::SecondsClosed() const {
    return _closingTime ? Vantle::Clock::UnscaledTime() - *_closingTime
                        : std::numeric_limits<float>::infinity();
}

void UIQuestDialoguePanel::HideDialogue() {
    StopAllRoutines();
    _step.Release();
    if (std::exchange(_currentQuest, nullptr)) _closingTime = Vantle::Clock::UnscaledTime();
    _onSelected = _onDismissed = nullptr;
    _isChoosing = false;
    _cards.clear();
    UpdateInput();
    PhoneMoveGroup.RestorePositions();
    Selection->ClearItems();
    Confirmation->Close();
    CloseButton->SceneObject().SetActive(false);
    RewardsText->Notify("OnHide");
    Screen->Notify("OnHide");

    if (auto* spotlight = Vantle::World::Find<ISpotlight>()) spotlight->Hide(true);
    _selectedActionCard = nullptr;
    _testTokens.clear();
    _rewardTokens.clear();
    for (QuestTestToken* token : Screen->ComponentsBelow<QuestTestToken>())
        DestroyObject(&token->SceneObject());
    for (const Vantle::Transform* container :
         {ActionCardsContainer.Target(), TileAnimationContainer.Target()})
        for (Vantle::Transform* child : std::vector(container->Children()))
            DestroyObject(&child->SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
