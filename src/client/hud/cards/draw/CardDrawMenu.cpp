/*
 * Lets the player fill their hand by choosing decks. _decks leads through one draw: Coming while
 * the decks slide in, Withheld until listeners let go, Ready for clicks, Away once closed.
 * DrawCard notes a request in _drawnCards and then has the player draw the card; TakeDrawnCard
 * later hands over the widget and strikes the request off. The menu is complete when no request is
 * open and the hand is full or the decks are empty. CardDrawGameState opens and closes it, and
 * puts off the opening for a moment after a combat.
 */
#include "client/hud/cards/draw/CardDrawMenu.h"

#include <algorithm>

#include "client/hud/cards/CardSurroundings.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/draw/CardDrawGameState.h"
#include "client/hud/cards/draw/UIDeck.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/match/GameController.h"
#include "client/match/PauseManager.h"
#include "client/match/PlayerInput.h"
#include "client/match/timer/TimerManager.h"
#include "client/match/timer/TimerPanel.h"
#include "client/ui/UILabel.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/Deck.h"
#include "engine/combat/Combat.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/StatusEffectManager.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(CardDrawMenu, DeckSpacing, DeckDirection, BackgroundFadeAlpha, InstructionPulseScale,
              EndTransitionOutDelay, TweenBackgroundFadeConfig, TweenInstructionFadeConfig,
              TweenInstructionPulseConfig, DeckSlideInEndAudio, _content, _fadeBackground, _instruction,
              _instructionLabel)

namespace {

// The clock of a decision has its place where a drawn card is read.
void KeepClockAside(bool isAside) {
    constexpr float ClockWidth = 164, Drop = 220;  // with the gaps to both edges; down to the corner's panel
    const TimerPanel* clock =
        TimerManager::HasInstance() ? TimerManager::Instance()->EncounterTimerPanel.Target() : nullptr;
    if (!clock) return;
    // With a visible width of 1000 the clock's holder goes to 836, -220.
    const Vantle::Vector3 corner{Vantle::UIRoot::VisibleSize().x - ClockWidth, -Drop, 0};
    clock->Transform().Parent()->SetLocalPosition(isAside ? corner : Vantle::Vector3::Zero);
}

}  // namespace

void CardDrawMenu::InitSingletonInstance() {
    _messageRegister.Add<PlayerInput::Message::FocusCard>(this, &CardDrawMenu::OnFocusCard);
    _messageRegister.Add<PlayerInput::Message::UnfocusCard>(this, &CardDrawMenu::OnUnfocusCard);
    _messageRegister.Add<Combat::Message::End>(this, &CardDrawMenu::OnEndCombat);
    for (UIDeck* deck : SceneObject().ComponentsBelow<UIDeck>())
        deck->DrawCardAction = std::bind_front(&CardDrawMenu::DrawCard, this);
}

void CardDrawMenu::OnEndCombat() {
    constexpr float ReadingSeconds = 1.6f;
    _newsEnd = Time::ScaledTime() + ReadingSeconds;
}

// Falls below zero once the time is over: 1 second after a combat it gives 0.6, after 2 seconds
// -0.4, so callers test for more than zero.
float CardDrawMenu::SecondsOfNews() const { return _newsEnd - Time::ScaledTime(); }

// Opening and closing.

void CardDrawMenu::StartCardDrawMenu(int handCapacity) {
    constexpr float SecondsToSeeIt = .35f;
    // A SlideOut still running would switch the content off again under the new draw.
    StopAllRoutines();
    _seenFrom = Vantle::Clock::UnscaledTime() + SecondsToSeeIt;
    _handCapacity = handCapacity;
    _decks = Decks::Coming;
    _forceDrawingCards = false;
    _content->SetActive(true);
    if (GameController::HasInstance()) GameController::Instance()->States().ClosePanels();
    _blur = PauseManager::Instance()->Blur();
    Tween::StopAll(_fadeBackground);
    TweenBackgroundFadeConfig.Play(_fadeBackground).Alpha(BackgroundFadeAlpha);
    SceneObject().Notify("OnShow", Vantle::Reach::Below);
    ChooseDecks();
    KeepClockAside(true);
    StartRoutine(SlideIn());
}

// With the deck builder the player draws from a deck of their own, if the match has one.
void CardDrawMenu::ChooseDecks() {
    _decksOnOffer = SceneObject().ComponentsBelow<UIDeck>();
    for (UIDeck* deck : _decksOnOffer) deck->SceneObject().SetActive(false);
    std::erase_if(_decksOnOffer, [](const UIDeck* deck) { return !deck->HasCards(); });
    const auto isOwn = [](const UIDeck* deck) { return deck->DeckCardType == CardType::PlayerDeck; };
    const bool offersOwn =
        BaseGame::Instance()->DeckBuilderEnabled() && std::ranges::any_of(_decksOnOffer, isOwn);
    // Keeps one kind: the player's own decks if they are offered, otherwise the others.
    std::erase_if(_decksOnOffer, [&](const UIDeck* deck) { return isOwn(deck) != offersOwn; });
}

Vantle::Routine CardDrawMenu::SlideIn() {
    std::vector<Tween> slides;
    // Centres the row: three decks take places -1, 0 and 1, two take -0.5 and 0.5. The slides have
    // all started before the first is awaited, so they run together.
    for (float place = -float(_decksOnOffer.size() - 1) / 2; UIDeck * deck : _decksOnOffer)
        slides.push_back(deck->StartSlideIn((DeckDirection * (DeckSpacing * place++)).AddZ(0)));
    for (const Tween& slide : slides) co_await slide.Wait();

    for (UIDeck* deck : _decksOnOffer) CreateTopCard(*deck);
    DeckSlideInEndAudio.PlayOneShot();
    UpdateInstructionText();
    // Set before the message, because the transaction may be completed while that is being sent;
    // set afterwards, it would undo Ready.
    _decks = Decks::Withheld;
    // The transaction can outlast the menu, hence the weak reference and the test for Active.
    const TransactionPtr slidIn =
        SimpleTransaction::Create([self = Vantle::WeakReference<CardDrawMenu>(this)] {
            if (self && self->Active()) self->_decks = Decks::Ready;
        });
    CardDrawGameState::Message::SlideInComplete::Send(slidIn, LogTag::GameplayVisualization);
    CompleteUnlessAccepted(slidIn);
}

void CardDrawMenu::EndCardDrawMenu() {
    // A second call returns here, so the closing steps run once per opening.
    if (std::exchange(_decks, Decks::Away) == Decks::Away) return;
    StopAllRoutines();
    for (const Request& request : std::exchange(_drawnCards, {}))
        if (request.Widget) request.Widget->Destroy();
    UpdateInstructionText();
    Tween::StopAll(_fadeBackground);
    TweenBackgroundFadeConfig.Play(_fadeBackground).Alpha(0);
    SceneObject().Notify("OnHide", Vantle::Reach::Below);
    StartRoutine(SlideOut());
}

Vantle::Routine CardDrawMenu::SlideOut() {
    std::vector<Tween> slides;
    for (UIDeck* deck : _decksOnOffer) slides.push_back(deck->OnEndCardDrawMenu());
    for (const Tween& slide : slides) co_await slide.Wait();
    // Blur and content stay until the last deck has left; IsOnScreen is true for as long, and the
    // game state waits for that.
    _blur.Release();
    _content->SetActive(false);
    KeepClockAside(false);
}

bool CardDrawMenu::IsOnScreen() const { return _content->ActiveSelf(); }

// Drawing.

void CardDrawMenu::OnUpdate() {
    if (!BaseGame::HasInstance()) return;
    // Coming counts as choosable so that an early click is kept, though the decks are enabled only
    // when Ready. Withheld doesn't count, so a listener that holds on to the transaction makes the
    // click lapse.
    const bool mayChoose = (_decks == Decks::Coming || _decks == Decks::Ready) && _focusedCards == 0 &&
                           CardsRemainingToDraw() > 0 &&
                           PlayerInput::Instance()->DialogInteractionEnabled() &&
                           Vantle::Clock::UnscaledTime() >= _seenFrom;
    for (UIDeck* deck : _decksOnOffer) deck->SetEnabled(mayChoose && _decks == Decks::Ready);
    // If no choice is allowed, the decks have just been disabled, so the call only clears their
    // clicks.
    if (_decks == Decks::Ready || !mayChoose) DrawFromEarlyClick();

    auto& selection = *SceneObject().Component<UIControllerSelection>();
    // Past this line the selection has to switch. When it comes on without a usable current item,
    // it starts at the first deck.
    if (selection.Enabled() == (mayChoose && _isSelectionEnabled)) return;
    selection.SetEnabled(!selection.Enabled());
    const UIControllerSelectionItem* current = selection.CurrentItem();
    if (selection.Enabled() && !_decksOnOffer.empty() && !(current && current->IsActiveAndEnabled()))
        selection.SetSelection(_decksOnOffer.front()->SceneObject().Component<UIControllerSelectionItem>());
}

void CardDrawMenu::ClickDeck() {
    Vantle::SceneObject* clicked = Vantle::UIEventCamera::Pick(Vantle::UIEvents::LastPosition()).Object;
    if (clicked && clicked->Component<UIDeck>()) VantleCommon::InputController::Click(*clicked);
}

// A deck that was chosen while it still came in gives its card now. The click is forgotten if a lesson or a
// card in hand has kept the deck from being a choice, or if it was meant for what the decks have covered.
void CardDrawMenu::DrawFromEarlyClick() {
    UIDeck* chosen = nullptr;
    // Goes through the whole list, and asks for the click before Enabled, so that a disabled deck
    // gives up its click too.
    for (UIDeck* deck : _decksOnOffer)
        if (deck->TakeEarlyClick() && deck->Enabled()) chosen = deck;
    if (chosen) chosen->DrawCardSlowly();
}

// Requested cards count as if in hand: with a capacity of 7, 4 in hand and 1 under way, 2 remain.
// A hand over capacity gives a negative number.
int CardDrawMenu::CardsRemainingToDraw() const {
    return _handCapacity - int(CardSurroundings::LocalPlayer().Cards().size() + _drawnCards.size());
}

UIDeck* CardDrawMenu::GetRandomDeck() {
    std::vector<UIDeck*> decks;
    std::ranges::copy_if(_decksOnOffer, std::back_inserter(decks), &UIDeck::HasCards);
    return decks.empty() ? nullptr : _random.Pick(decks);
}

bool CardDrawMenu::IsComplete() const {
    return _drawnCards.empty() &&
           (CardsRemainingToDraw() < 1 || std::ranges::none_of(_decksOnOffer, &UIDeck::HasCards));
}

void CardDrawMenu::CreateTopCard(UIDeck& deck) const {
    deck.CreateTopCard();
    const StatusEffectManager& effects = *CardSurroundings::LocalPlayer().Creature()->StatusEffectManager();
    if (!_forceDrawingCards &&
        effects.DoesGrantSimplePersistentEffect(SimplePersistentEffectType::FaceUpCardDrawCards))
        deck.FlipTopCardUp();
}

void CardDrawMenu::DrawCard(UIDeck& deck, UICardController* uiCard, CardDisplayState displayState) {
    // The widget is the menu's from here on, so a refused draw has to destroy it.
    if (!Active() || !deck.HasCards() || CardsRemainingToDraw() < 1) {
        if (uiCard) uiCard->Destroy();
        return;
    }
    // Noted before the draw, which changes the next card, and so that a TakeDrawnCard during the
    // call finds the request.
    _drawnCards.push_back({deck.Deck()->PeekNextCard()->InstanceId(), uiCard});
    CardSurroundings::LocalPlayer().DrawNextCardFromDeckAsAuthority(deck.DeckCardType, CardSource::Draw,
                                                                    displayState);
    if (CardsRemainingToDraw() > 0) CreateTopCard(deck);
}

UICardController* CardDrawMenu::TakeDrawnCard(InstanceId cardInstanceId) {
    if (_drawnCards.empty()) return nullptr;
    auto request = std::ranges::find(_drawnCards, cardInstanceId, &Request::Card);
    // An unknown card uses up the oldest request, or that one would keep the menu from being
    // complete. With 5 and 8 open, card 9 strikes off 5, destroys its widget and returns null.
    if (request == _drawnCards.end()) request = _drawnCards.begin();
    UICardController* widget = request->Widget;
    _drawnCards.erase(request);
    UpdateInstructionText();
    if (!widget || widget->Card()->InstanceId() == cardInstanceId) return widget;
    widget->Destroy();
    return nullptr;
}

void CardDrawMenu::DrawRemainingCardsAtRandom() {
    _forceDrawingCards = true;
    // Relies on ForceDrawCard to lower what remains or use up the decks before it returns;
    // otherwise the loop would not end.
    while (Active() && CardsRemainingToDraw() > 0) {
        UIDeck* deck = GetRandomDeck();
        if (!deck) return;
        deck->ForceDrawCard();
    }
}

void CardDrawMenu::UpdateInstructionText() {
    const int remaining = Active() ? CardsRemainingToDraw() : 0;
    Tween::StopAll(_instruction);
    TweenInstructionFadeConfig.Play(_instruction).Alpha(remaining > 0 ? 1 : 0);
    // The old text stays in place while it fades out.
    if (remaining < 1) return;

    _instructionLabel->SetText(StringTable::Text(remaining > 1 ? "UI_CARD_DRAW_MANY" : "UI_CARD_DRAW_ONE",
                                                 remaining, _handCapacity));
    // Brings the last pulse to its end, so the new one doesn't start from a swollen label.
    _pulse.Complete();
    _pulse =
        TweenInstructionPulseConfig.Play(_instruction->Transform()).Scale(InstructionPulseScale).PingPong(2);
}

}  // namespace Veskaran::QuorvelVantle
