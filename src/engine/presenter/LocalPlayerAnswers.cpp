/*
 * Stands in for the local human player when the rules ask for a decision. The constructor
 * subscribes only the handlers that its duties ask for. Turn actions, draws, rumours and quests
 * are queued in the pump and run when it reaches them, while declarations and the action count are
 * dealt with inside the message. A draw or rumour whose transaction is already accepted is left to
 * whoever took it; otherwise it is accepted at once, to claim it, and completed from the pump.
 */
#include "engine/presenter/LocalPlayerAnswers.h"

#include "common/core/Random.h"
#include "engine/board/Tile.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/MoveValidators.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Works on a copy, so taking out the empty decks and those whose card type doesn't fill hands
// leaves the deck manager's own list whole.
std::vector<Deck*> DecksOnOffer() {
    const DeckManager& decks = *BaseGame::Instance()->DeckManager();
    std::vector<Deck*> onOffer = decks.AllDecks();
    std::erase_if(onOffer, [](const Deck* deck) {
        return deck->CardCount() == 0 || !DeckManager::FillsHands(deck->CardType());
    });
    return onOffer;
}

// Each try gets a transaction of its own. The caller's transaction is completed only by a try that
// reports true, so the caller never hears of the failed ones.
void ChooseRumour(const ResultTransactionPtr<bool>& transaction) {
    // A quest that can't be spawned gives way to the next choice.
    BaseGame::Instance()->LocalPlayer()->ChooseRandomRumour(
        Transaction<bool>::Create([transaction](bool isChosen) {
            if (isChosen)
                transaction->Complete(true);
            else
                ChooseRumour(transaction);
        }));
}

}  // namespace

LocalPlayerAnswers::LocalPlayerAnswers(Pump& pump, Action action, Duties duties)
    : _pump(pump), _action(action) {
    using Self = LocalPlayerAnswers;
    // A null action leaves this message unsubscribed, so OnTakeAction has something to queue
    // whenever it is called.
    if (action) _messages.Add<LocalPlayer::Message::TakeAction>(this, &Self::OnTakeAction);
    if (duties.Draws)
        _messages.Add<LocalPlayer::Message::DrawCardsFromDecks>(this, &Self::OnDrawCardsFromDecks);
    if (duties.Rumours)
        _messages.Add<LocalPlayer::Message::ForceChooseRumour>(this, &Self::OnForceChooseRumour);
    if (duties.Quests) _messages.Add<QuestManager::Message::EncounterQuest>(this, &Self::OnEncounterQuest);
    if (duties.Declarations) _messages.Add<KingsDeclaration::Message::Begin>(this, &Self::OnBeginDeclaration);
    if (duties.CountsActions) _messages.Add<Player::Message::TakeAction>(this, &Self::OnPlayerAction);
}

void LocalPlayerAnswers::CompleteTurn() {
    const BaseGame& game = *BaseGame::Instance();
    if (game.GameplayState() != GameplayState::EndingTurn)
        NetworkGameEvents::PrepareToEndTurn::SendPeer(game.LocalPlayer()->Id(), false);
}

void LocalPlayerAnswers::Wander() {
    static const ActiveMoveValidator moveValidator;
    BaseGame& game = *BaseGame::Instance();
    Creature* creature = game.LocalPlayer()->Creature();
    std::vector<Tile*> tiles = creature->GetTile()->AdjacentTiles();
    // A tile drops out when the creature can't afford its entry cost, or when the move isn't valid
    // at its movement cost. With four neighbours, one failing each test, the pick is between the
    // other two.
    std::erase_if(tiles, [&](const Tile* tile) {
        const auto* entryCost = tile->TileStatusEffectManager()->GetEntryCost(creature);
        const int cost = tile->GetMovementCost(creature->CreatureStats());
        return (entryCost && !entryCost->CanAfford(*creature)) ||
               !moveValidator.IsValid({cost, tile->MapPos()},
                                      ActiveMoveValidator::MakeContext(game.LocalPlayer()));
    });
    if (tiles.empty())
        CompleteTurn();
    else
        creature->StartTileEncounterAction(game.GameplayRandom().Pick(tiles));
}

void LocalPlayerAnswers::OnTakeAction() { _pump.Add(_action); }

void LocalPlayerAnswers::OnDrawCardsFromDecks(int cardCapacity, TransactionPtr transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    _pump.Add([cardCapacity, transaction] {
        BaseGame& game = *BaseGame::Instance();
        // The hand is counted when the pump runs this, not when the message came. With a capacity
        // of 5 and 3 cards in hand, held goes through 3 and 4, so two cards are drawn; a full hand
        // draws none.
        for (int held = int(game.LocalPlayer()->Cards().size()); held < cardCapacity; ++held) {
            // Asked anew for each card, since the last draw may have emptied a deck. When none is
            // left the hand stays short, but the transaction still completes.
            const std::vector<Deck*> decks = DecksOnOffer();
            if (decks.empty()) break;
            const int index = game.GameplayRandom().Next(0, int(decks.size()));
            game.LocalPlayer()->DrawNextCardFromDeckAsAuthority(decks[size_t(index)]->CardType(),
                                                                CardSource::Draw, CardDisplayState::Idle);
        }
        transaction->Complete();
    });
}

void LocalPlayerAnswers::OnForceChooseRumour(ResultTransactionPtr<bool> transaction) {
    if (transaction->Accepted()) return;
    transaction->Accept();
    _pump.Add([transaction] { ChooseRumour(transaction); });
}

void LocalPlayerAnswers::OnEncounterQuest(Quest* quest) {
    if (!quest->Player() || !quest->Player()->IsLocalHumanPlayer()) return;
    _pump.Add([quest] {
        const auto& actions = quest->PotentialActionList();
        // A quest without potential actions is resolved with a null selection.
        quest->SetSelectedAction(actions.empty() ? nullptr : actions.front());
        quest->ResolveQuestOutcome(
            SimpleTransaction::Create([] { BaseGame::Instance()->QuestManager()->CompleteActiveQuest(); }));
    });
}

void LocalPlayerAnswers::OnBeginDeclaration(KingsDeclaration* declaration) {
    const Player* chooser = declaration->KingsDecChooser();
    if (chooser && chooser->IsLocalHumanPlayer()) MatchPresenter::ChooseDeclaration(*declaration);
}

// Ending the turn is left out: any other action of the local human player turns a count of 2 into
// 3.
void LocalPlayerAnswers::OnPlayerAction(Player* player, PlayerActionType action) {
    if (player->IsLocalHumanPlayer() && action != PlayerActionType::EndTurn)
        player->SetActionCount(player->ActionCount() + 1);
}

}  // namespace Veskaran::QuorvelEngine
