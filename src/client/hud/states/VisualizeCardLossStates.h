#pragma once

#include <vector>

#include "client/fx/TweenConfig.h"
#include "client/hud/states/VisualizeCardEffectState.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"

// The states in which the local player's cards are taken away. Each collects the widgets while the rules
// apply the played card, and then shows where they go.
namespace Veskaran::QuorvelVantle {

class UICardController;

class VisualizeCardLossState : public VisualizeCardEffectState {
public:
    float WaitForCards = 1;  // after which it finishes if none has come
    int StolenCardDepth = 1050;
    float StolenCardScale = 0.4f;  // at the thief's portrait
    TweenConfig Flight{0.5f, Vantle::EaseType::QuintIn};

protected:
    void OnStart() override { StartRoutine(Run()); }
    virtual Vantle::Routine Show() = 0;
    // The card stays there until the played card is consumed.
    void FlyToThief(size_t index);

    std::vector<Vantle::WeakReference<UICardController>> _cards;

private:
    Vantle::Routine Run();

    SAVED_RECORD(VisualizeCardLossState)
};

class VisualizeCardsStolenFromHandState : public VisualizeCardLossState {
public:
    float DelayPerCard = 0.25f;

    GameStateModes Modes() const override { return {.HeroShelfMode = Disable, .ChatMode = Disable}; }
    void FinishState() override;

protected:
    void OnWake() override;
    Vantle::Routine Show() override;

private:
    void AddStolenCardToQueue(QuorvelEngine::Player* player, QuorvelEngine::Card* card);

    SAVED_RECORD(VisualizeCardsStolenFromHandState)
};

// Opens the shelf, and takes the stolen cards out of their slots. Discarded ones the shelf clears itself.
class VisualizeShelfLossState : public VisualizeCardLossState {
public:
    void FinishState() override;

protected:
    // The deed tells the log what happens to the cards.
    explicit VisualizeShelfLossState(std::string_view deed) : _deed(deed) {}

    void OnWake() override;
    Vantle::Routine Show() final;
    // Once the shelf has begun to open.
    virtual Vantle::Routine ShowOnShelf() = 0;
    static void CloseShelf();

private:
    void AddCardToQueue(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card,
                        QuorvelEngine::UnequippedCardDestination destination, int slotIndex);

    std::string_view _deed;
};

class VisualizeCardsLostFromShelfState : public VisualizeShelfLossState {
public:
    VisualizeCardsLostFromShelfState() : VisualizeShelfLossState("destroy") {}

protected:
    Vantle::Routine ShowOnShelf() override;
};

class VisualizeCardsStolenFromShelfState : public VisualizeShelfLossState {
public:
    VisualizeCardsStolenFromShelfState() : VisualizeShelfLossState("steal") {}

    float PopScale = 1.2f;
    float FlightDelay = 0.2f;

protected:
    Vantle::Routine ShowOnShelf() override;

    SAVED_RECORD(VisualizeCardsStolenFromShelfState)
};

}  // namespace Veskaran::QuorvelVantle
