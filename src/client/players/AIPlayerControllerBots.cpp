// What a bot does outside the steps of its turn.

#include "client/match/HudPanels.h"
#include "client/match/PlayerInput.h"
#include "client/players/AIPlayerController.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "engine/ai/BotPlayer.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/quests/QuestManager.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// The order counts: DrawSeconds uses the values as indices into the limits, so a new kind needs a
// matching limit and a wider range in DrawBotActionDelay.
enum class BotActionDelay { Instantly, Short, Medium, Long };

// In seconds, where each kind of delay ends and the next begins.
using BotDelayLimits = std::array<float, 4>;
// A medium delay lies between the second and third limit: 10 to 50 seconds for a rumour, 2 to 20
// for a card.
constexpr BotDelayLimits RumourDelays{0, 10, 50, 150}, CardDelays{0, 2, 20, 80};

// Relies on the integer range leaving out its upper end, since 4 would name no kind.
BotActionDelay DrawBotActionDelay() { return BotActionDelay(Random::Range(0, 4)); }

float DrawSeconds(BotActionDelay kind, const BotDelayLimits& limits) {
    // Instantly has to be handled apart, as it has no lower limit and its index less one would
    // fall outside the array.
    return kind == BotActionDelay::Instantly ? 0
                                             : Random::Range(limits[size_t(kind) - 1], limits[size_t(kind)]);
}

bool CanPersonChooseRumour() {
    const auto* button = Vantle::World::Find<IRumoursButton>();
    // A scene without the button does not hold the bot back; only a button that is hidden or
    // disabled does.
    return !button || button->RumoursButtonShownAndEnabled();
}

bool CanPersonPlayCard() { return PlayerInput::Instance()->PlayCardInputEnabled(); }

// The time passes only while a person could act too, and ends at such a moment.
Vantle::Routine Hesitate(float seconds, bool (*canPersonAct)()) {
    // At least one frame passes, even for 0 seconds. If a delay of 2 seconds is interrupted by 5
    // in which a person could not act, it takes about 7 in all. Once the time is used up, the loop
    // still runs on until acting is possible.
    do {
        co_await Vantle::NextFrame();
        if (canPersonAct()) seconds -= Time::DeltaTime();
    } while (seconds > 0 || !canPersonAct());
}

}  // namespace

// Null for a computer player that is not a bot, which is how the methods here tell the two apart.
BotPlayer* AIPlayerController::Bot() const { return dynamic_cast<BotPlayer*>(Player()); }

void AIPlayerController::Init(const QuorvelEngine::Player& player) {
    using Self = AIPlayerController;
    using Plays = PlayerMessages;
    // Comes first because Bot() goes by Player(). Ordinary computer players stop after it and get
    // neither the subscriptions nor the card loop.
    PlayerController::Init(player);
    if (!Bot()) return;
    Common::MessageRegister& on = _messageRegister;
    // Success, failure and the card's leaving the hand all end the wait for it in the same way.
    // Cards that are not being waited for, such as those of other players, are simply not found in
    // the list.
    on.Add<Plays::PlayCardOnCreature>(this, &Self::OnCardPlayAttemptFinished);
    on.Add<Plays::PlayCardOnTile>(this, &Self::OnCardPlayAttemptFinished);
    on.Add<Plays::PlayCardAsPeril>(this, &Self::OnCardPlayAttemptFinished);
    on.Add<Plays::PlayCardOnCreatureFailed>(this, &Self::OnCardPlayAttemptFinished);
    on.Add<Plays::PlayCardOnTileFailed>(this, &Self::OnCardPlayAttemptFinished);
    on.Add<Plays::PlayCardAsPerilFailed>(this, &Self::OnCardPlayAttemptFinished);
    on.Add<Plays::RemoveCardFromHand>(this, &Self::OnCardPlayAttemptFinished);
    _playCardsAtAnyTimeLoop = StartRoutine(PlayCardsAtAnyTime());
}

void AIPlayerController::OnGameEnd() {
    // PlayCardsAtAnyTime never returns by itself, so without this it would go on trying to play
    // cards after the game.
    Vantle::StopRoutine(_playCardsAtAnyTimeLoop);
    Vantle::StopRoutine(_selectQuestAtAnyTimeLoop);
}

// Rumours.

void AIPlayerController::OnOthersTurnStart() {
    // Several other players may start their turns while the bot still hesitates. A running wait is
    // kept, so its time is not drawn afresh at each of them.
    const bool isChoosing = _selectQuestAtAnyTimeLoop && !_selectQuestAtAnyTimeLoop->IsComplete();
    if (Bot() && !isChoosing && BaseGame::Instance()->QuestManager()->PlayerShouldSelectRumour(Player()))
        _selectQuestAtAnyTimeLoop = StartRoutine(SelectQuestAtAnyTime());
}

Vantle::Routine AIPlayerController::SelectQuestAtAnyTime() {
    constexpr float UntilItsOwnTurn = 9999;
    const BotActionDelay kind = DrawBotActionDelay();
    float seconds = DrawSeconds(kind, RumourDelays);
    // Half of the long delays become a wait that in practice outlasts the others' turns.
    // OnStartTurn stops it when the bot's own turn begins.
    if (kind == BotActionDelay::Long && Random::Range(0.f, 1.f) > 0.5f) seconds = UntilItsOwnTurn;
    co_await Hesitate(seconds, CanPersonChooseRumour);
    // Every peer waits, but only the bot's own host speaks for it.
    const bool isDue = Bot() && Bot()->IsLocalHosted() &&
                       BaseGame::Instance()->QuestManager()->PlayerShouldSelectRumour(Bot());
    // Whether a rumour is due was asked again after the wait, since that may have changed in the
    // meantime.
    if (isDue) Bot()->ChooseRumour();
}

// Cards.

Vantle::Routine AIPlayerController::PlayCardsAtAnyTime() {
    while (true) {
        const float seconds = DrawSeconds(DrawBotActionDelay(), CardDelays);
        // Ends at a moment when a person could play a card, and the attempt follows with no
        // further wait, so that still holds.
        co_await Hesitate(seconds, CanPersonPlayCard);
        AttemptCardPlay();
        co_await WaitForCardPlayAttemptFinished();
    }
}

// The first card that any pass of the planner asks for. Its request waits in the queue of events.
void AIPlayerController::AttemptCardPlay() {
    BotPlayer* bot = Bot();
    if (!bot || !bot->IsLocalHosted() || !bot->HasCards()) return;
    CardPlayPlanner planner(*bot);
    // The passes run in this order and the first card found ends the search, so at most one card
    // is added per attempt. If none finds a card, the list stays empty and the wait that follows
    // ends at once.
    for (const auto pass : {&CardPlayPlanner::RunForSelf, &CardPlayPlanner::RunForCreatures,
                            &CardPlayPlanner::RunForSettlements, &CardPlayPlanner::RunForIntercepts})
        if (Card* card = (planner.*pass)()) return _waitingForCardPlayAttempts.push_back(card);
}

Vantle::Routine AIPlayerController::WaitForCardPlayAttemptFinished() {
    // Measured in real time, so slowed or halted gameplay does not stretch the limit.
    const double deadline = Time::RealTimeSinceStart() + MaxWaitForCardPlayAttempt;
    while (!_waitingForCardPlayAttempts.empty() && Time::RealTimeSinceStart() <= deadline)
        co_await Vantle::NextFrame();
    std::string cards;
    // Emptying the list here keeps a card that was never answered from holding up the next attempt
    // too. After a normal end the list is already empty, and nothing is logged.
    for (const Card* card : std::exchange(_waitingForCardPlayAttempts, {}))
        cards += (cards.empty() ? "" : ", ") + card->AssetIdString();
    if (!cards.empty())
        Log::Error(LogTag::AI,
                   "AIPlayerController.WaitForCardPlayAttemptFinished not resolved after {1} seconds, "
                   "waiting on: {0}",
                   cards, MaxWaitForCardPlayAttempt);
}

}  // namespace Veskaran::QuorvelVantle
