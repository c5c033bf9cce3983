#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "common/core/Random.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class UICardController;
class UIDeck;
class UILabel;

// The decks from which the player refills the hand. The widget on top of a deck is the one that comes into
// the hand: the menu keeps it from the request until the rules have added its card.
class CardDrawMenu : public Common::SceneBehaviourSingleton<CardDrawMenu> {
public:
    float DeckSpacing = 170;
    Vantle::Vector2 DeckDirection{0, -1};
    float BackgroundFadeAlpha = 0.5f;
    float InstructionPulseScale = 1.25f;
    float EndTransitionOutDelay = 2;  // from the last card's arrival
    TweenConfig TweenBackgroundFadeConfig, TweenInstructionFadeConfig, TweenInstructionPulseConfig;
    FMODAudioEvent DeckSlideInEndAudio;

    // Also false in a scene without the menu.
    static bool IsDrawing() { return HasInstance() && Instance()->Active(); }
    // The click that has just put a card away takes the next one, if it was meant for a deck.
    static void ClickDeck();

    bool Active() const { return _decks != Decks::Away; }
    // For how long the news of the last fight can be seen before the decks cover it.
    float SecondsOfNews() const;
    void StartCardDrawMenu(int handCapacity);
    // Every card that was asked for has come, and no more can be drawn.
    bool IsComplete() const;
    void EndCardDrawMenu();
    bool IsOnScreen() const;

    // May be 0 or less.
    int CardsRemainingToDraw() const;
    // Counts a card's arrival. Null unless the widget that was taken for it shows that card.
    UICardController* TakeDrawnCard(QuorvelEngine::InstanceId cardInstanceId);
    void DrawRemainingCardsAtRandom();
    void SetSelectionEnabled(bool isEnabled) { _isSelectionEnabled = isEnabled; }

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    // A lesson may withhold the decks once they have come.
    enum class Decks { Away, Coming, Withheld, Ready };

    struct Request {
        QuorvelEngine::InstanceId Card;
        Vantle::WeakReference<UICardController> Widget;
    };

    void ChooseDecks();
    // One of the decks on offer that have cards; null for none.
    UIDeck* GetRandomDeck();
    Vantle::Routine SlideIn();
    Vantle::Routine SlideOut();
    void CreateTopCard(UIDeck& deck) const;
    void DrawCard(UIDeck& deck, UICardController* uiCard, QuorvelEngine::CardDisplayState displayState);
    void UpdateInstructionText();
    void OnEndCombat();
    void OnFocusCard() { ++_focusedCards; }
    void OnUnfocusCard() { --_focusedCards; }
    void DrawFromEarlyClick();

    Vantle::WeakReference<Vantle::SceneObject> _content;
    Vantle::WeakReference<Vantle::UIWidget> _fadeBackground, _instruction;
    Vantle::WeakReference<UILabel> _instructionLabel;

    std::vector<UIDeck*> _decksOnOffer;  // below it
    std::vector<Request> _drawnCards;
    int _handCapacity = 0, _focusedCards = 0;
    Decks _decks = Decks::Away;
    bool _forceDrawingCards = false, _isSelectionEnabled = true;
    double _newsEnd = 0;   // in Time::ScaledTime
    double _seenFrom = 0;  // in Clock::UnscaledTime
    Random _random;        // the choice is this player's own, so it takes nothing from the match's generators
    Vantle::Hold _blur;
    Vantle::Tween _pulse;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(CardDrawMenu)
};

}  // namespace Veskaran::QuorvelVantle
