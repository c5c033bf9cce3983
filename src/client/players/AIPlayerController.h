#pragma once

#include <vector>
#include "client/players/PlayerController.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelEngine {
class BotPlayer;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::QuorvelVantle {

// Makes a computer player's turns watchable: the rules decide at once, and this holds each step back for a
// moment of gameplay time. A bot stands in for a person, and so takes its rumour and plays its cards at any
// moment.
class AIPlayerController : public PlayerController {
public:
    static constexpr float DelayBeforeActionQuick = 0;
    static constexpr float DelayBeforeAction = 2;
    static constexpr float TileEffectExtraDelayBeforeAction = 0.25f;
    static constexpr float DelayStartTurn = 0.75f;
    static constexpr float DelayStartTurnPerCard = 0.325f;
    static constexpr float DelayQuest = 1;
    static constexpr float DelayAfterQuest = 0.5f;
    static constexpr float DelayBurnCardPerCardInteractive = .8f;
    static constexpr float MinDelayCombatRollDice = 2;
    static constexpr float DelayPerilRollDice = 2;
    static constexpr float KingsDeclarationChooseDelay = 2;
    static constexpr float SargonMinimumCardDrawDelay = 4;
    static constexpr float MaxWaitForBusyCreatures = 5;
    static constexpr float DelayAfterBusyCreatures = 2;

    static constexpr float MaxWaitForCardPlayAttempt = 15;  // in real seconds

    // Held by a screen while it shows a combat or peril. Without one, the presenter rolls at once and waits
    // for no burnt card.
    inline static Vantle::HoldCounter ShownEncounters{nullptr};

    void Init(const QuorvelEngine::Player& player) override;

protected:
    void OnWake() override;

private:
    using AIPlayer = QuorvelEngine::AIPlayer;
    using Routine = Vantle::Routine;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    bool IsOwn(const AIPlayer* player) const;
    bool IsCreatureReady() const;
    static Routine Delay(float seconds, TransactionPtr transaction);

    // The turn.
    void OnStartTurn(QuorvelEngine::Player* player, TransactionPtr transaction);
    void OnFinishedDrawingCards(AIPlayer* player, int cardCount, TransactionPtr transaction);
    void OnTakeAction(AIPlayer* player, TransactionPtr transaction);
    Routine ResolveTakeAction(TransactionPtr transaction);
    void OnWaitForBusyCreature(AIPlayer* player, QuorvelEngine::Pos, TransactionPtr transaction);
    Routine ResolveWaitForBusyCreature(TransactionPtr transaction);
    void OnCompleteQuest(AIPlayer* player, TransactionPtr transaction);
    void OnStartTileEncounter(QuorvelEngine::TileEncounter* encounter);
    void OnChangeHealth(const QuorvelEngine::CreatureStatsChange& change);
    void HandleOnAnnounce(QuorvelEngine::KingsDeclaration* declaration, TransactionPtr transaction);

    // Combat and perils.
    void OnCreatureStartCardBurning(QuorvelEngine::Creature* creature,
                                    QuorvelEngine::CardBurnContext context);
    void OnPrepareToBurnCard(AIPlayer* player, TransactionPtr transaction);  // in either
    void OnPrepareToRollDiceEarly(AIPlayer* player, TransactionPtr transaction);
    Routine DelayWithinRoll(float seconds, bool waitsForOpponent, TransactionPtr transaction);
    bool IsOpponentStillToRoll() const;

    // Bots.
    QuorvelEngine::BotPlayer* Bot() const;
    void OnOthersTurnStart();
    Routine SelectQuestAtAnyTime();
    Routine PlayCardsAtAnyTime();
    void AttemptCardPlay();
    Routine WaitForCardPlayAttemptFinished();
    void OnCardPlayAttemptFinished(QuorvelEngine::ITurnTaker*, QuorvelEngine::Card* card) {
        std::erase(_waitingForCardPlayAttempts, card);
    }
    void OnGameEnd();

    double _combatCardBurningStartTime = 0;
    bool _lastTileEncounterCausedTileEffect = false, _lastTileEncounterHadQuest = false;
    Vantle::RoutineHandle _playCardsAtAnyTimeLoop, _selectQuestAtAnyTimeLoop;
    std::vector<QuorvelEngine::Card*> _waitingForCardPlayAttempts;
};

}  // namespace Veskaran::QuorvelVantle
