/*
 * Takes a quest on a tile from the offer of actions to the result of the encounter.
 * SetupPotentialActions picks the actions and, on the authority, reserves the cards that their
 * outcomes give. ResolveQuestOutcome selects the outcome, gives back the cards not won, lets
 * listeners show the test, gathers the rewards in _resolution and sends it as an event.
 * ResolveAsTold starts from a _resolution that is already filled and keeps only what the quest's
 * own data accounts for. The steps between run only while QuestManager still names this quest as
 * the one encountered.
 */
#include "engine/quests/Quest.h"

#include <algorithm>
#include <array>

#include "common/core/Random.h"
#include "common/util/ListExtensions.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

Quest::Quest(const QuorvelEngine::QuestInfo* questInfo, QuorvelEngine::Player* player,
             QuorvelEngine::Tile* tile, InstanceId testRewardCardInstanceId)
    : _tile(tile), _questInfo(questInfo), _testRewardCardInstanceId(testRewardCardInstanceId) {
    SetPlayer(player);
}

QuorvelEngine::Player* Quest::Player() const { return BaseGame::Instance()->GetPlayer(_playerId); }

void Quest::SetPlayer(const QuorvelEngine::Player* player) {
    _playerId = player ? player->Info().Id : PlayerId::Invalid;
}

bool Quest::IsPermanentQuest() const { return _questInfo->IsPermanent(); }

bool Quest::ShouldShowRewardVisualisation() const { return _questInfo->Type != QuestType::Merchant; }

bool Quest::ShouldDisappearOn(EncounterDisappearCondition condition) const {
    // A permanent quest stays whatever conditions its info lists.
    return !IsPermanentQuest() && HasAny(_questInfo->EncounterDisappearConditions, condition);
}

bool Quest::HasBeenVisitedByPlayer(const QuorvelEngine::Player* player) const {
    return Common::Contains(_visitedByPlayers, player->Info().Id);
}

// The actions on offer.

void Quest::SetupPotentialActions(int actionSelectCount) {
    _potentialActionList.clear();
    _additionalRewardCards.Clear();
    std::array actionLists{_questInfo->ActionsOfType(QuestActionType::Default),
                           _questInfo->ActionsOfType(QuestActionType::Test),
                           _questInfo->ActionsOfType(QuestActionType::Unlockable)};
    // Only the last list, the unlockable actions, is filtered by what the hero may do and can
    // afford. The player must have a hero for these tests.
    std::erase_if(actionLists.back(), [hero = Player()->Hero()](const QuestAction* action) {
        return !action->IsAvailable(hero) || !action->CanAfford(hero);
    });

    // Holds every candidate, before any draw or reservation narrows the choice. ResolveAsTold
    // accepts an action only if it is in here.
    _openActions.clear();
    for (const auto& actions : actionLists)
        _openActions.insert(_openActions.end(), actions.begin(), actions.end());
    // A seed is drawn only when there are more candidates than places, so machines that share
    // SyncRandom must arrive at the same number of candidates to stay in step.
    const bool isRandom = _openActions.size() > size_t(actionSelectCount);
    // The authority may make more draws than the others, so all of them share no more than the seed.
    BaseGame* game = BaseGame::Instance();
    Random random(isRandom ? game->SyncRandom().Next() : 0);
    // The lists are used up in order. With 3 places, 2 default actions, 2 tests and 1 unlockable
    // action, both defaults get in, one test is drawn, and the unlockable action is left out.
    for (auto& actions : actionLists)
        while (!actions.empty() && int(_potentialActionList.size()) < actionSelectCount) {
            const QuestAction* action = isRandom ? random.Pick(actions) : actions.front();
            // Removed before the reservation is tried, so an action without a card isn't picked
            // again and the loop ends. It takes no place, and the next candidate gets its chance.
            Common::Remove(actions, action);
            if (!game->IsAuthority() || ReserveRewardCards(*action)) _potentialActionList.push_back(action);
        }
}

// Sets aside the cards that the action's outcomes give besides; false when there is none to give.
bool Quest::ReserveRewardCards(const QuestAction& action) {
    std::vector<const QuestOutcome*> outcomes{&action.DefaultOutcome};
    // Only a test can end in its success outcome, so only a test needs a card for that one too.
    if (action.Type == QuestActionType::Test) outcomes.push_back(&action.TestSuccessOutcome);
    for (const QuestOutcome* outcome : outcomes) {
        if (!outcome->AdditionalReward.IsCard()) continue;
        const InstanceId card = outcome->AdditionalReward.ChooseAndExcludeRewardCard();
        // A card already set aside for the default outcome stays in _additionalRewardCards and is
        // given back with the others later.
        if (card == InstanceId::Invalid) return false;
        _additionalRewardCards.Add(outcome, card);
    }
    return true;
}

void Quest::WithdrawPotentialActions() {
    // Only the authority has reserved cards, so only it has any to give back. This must happen
    // before the map is cleared, which holds the only list of them.
    if (BaseGame::Instance()->IsAuthority())
        for (const auto& [outcome, card] : _additionalRewardCards)
            QuestRewardInfo::IncludeReservedCard(card, _playerId);
    _additionalRewardCards.Clear();
    _potentialActionList.clear();
}

// The outcome and its rewards.

bool Quest::IsBeingEncountered() const {
    return BaseGame::Instance()->QuestManager()->EncounteringQuest() == this;
}

TransactionPtr Quest::CreateEncounterStep(std::function<void()> step) {
    // The test is made when the transaction completes, not when it is created: listeners may hold
    // it for a while, and the encounter may be over by then. The step is skipped in that case.
    return SimpleTransaction::Create([this, step = std::move(step)] {
        if (IsBeingEncountered()) step();
    });
}

void Quest::ResolveQuestOutcome(TransactionPtr questResolvedTransaction) {
    if (!IsBeingEncountered()) return;
    // The steps are built back to front, because the one that runs after the test needs the
    // transaction that ends the rewards.
    const TransactionPtr rewardsResolved = CreateEncounterStep([this, questResolvedTransaction] {
        NetworkGameEvents::ResolveQuest::SendAsAuthority(_resolution);
        questResolvedTransaction->AcceptAndComplete();
    });
    // Without a selected action the shared default outcome applies, so _outcome is never null for
    // the steps below.
    _outcome = _selectedAction
                   ? _selectedAction->SelectQuestOutcome(*_questInfo, Player()->Creature()->CreatureStats())
                   : &QuestOutcome::DefaultQuestOutcome;
    // Needs the new _outcome, which decides which of the reserved cards are kept.
    if (BaseGame::Instance()->IsAuthority()) ReturnCardsNotWon();
    _resolution = {};
    const TransactionPtr testShown =
        CreateEncounterStep([this, rewardsResolved] { ResolveRewards(rewardsResolved); });
    // A listener that shows the test accepts the transaction and completes it when done; if none
    // does, the rewards follow at once.
    if (IsTestSelected()) Message::ResolveTest::Send(this, testShown);
    CompleteUnlessAccepted(testShown);
}

void Quest::ReturnCardsNotWon() const {
    const InstanceId additionalCard = AdditionalRewardCardInstanceId(_outcome);
    const InstanceId testCard = IsTestRewardWon() ? _testRewardCardInstanceId : InstanceId::Invalid;
    const auto giveBack = [&](InstanceId card) {
        // If the outcome holds card A and the test is lost, A stays, while the other outcome's
        // card and the test reward go back. A test reward card that is Invalid equals testCard
        // whether the test is won or lost, so it is never given back.
        if (card != additionalCard && card != testCard) QuestRewardInfo::IncludeReservedCard(card, _playerId);
    };
    for (const auto& [outcome, card] : _additionalRewardCards) giveBack(card);
    giveBack(_testRewardCardInstanceId);
}

void Quest::ResolveRewards(TransactionPtr rewardsResolvedTransaction) {
    // Kept in a member because VisualizeReward sends the address of each reward; the addresses
    // hold until the list is next replaced.
    _defaultRewards = _questInfo->GetDefaultRewards(_selectedAction);
    // Default rewards have no reserved card, so among the card rewards only a RandomCard yields
    // one here.
    for (const QuestRewardInfo& reward : _defaultRewards) ResolveReward(reward, InstanceId::Invalid, false);
    if (IsTestRewardWon()) ResolveReward(_questInfo->TestReward, _testRewardCardInstanceId, true);
    ResolveReward(_outcome->AdditionalReward, AdditionalRewardCardInstanceId(_outcome), true);
    Message::ResolveAction::Send(this, rewardsResolvedTransaction);
    CompleteUnlessAccepted(rewardsResolvedTransaction);
}

void Quest::ResolveReward(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId, bool isOutcome) {
    if (reward.IsCard())
        AddRewardCard(reward, rewardCardInstanceId);
    else
        AddRewardBesidesCards(reward);
    if (ShouldVisualizeReward(reward))
        Message::VisualizeReward::Send(&reward, rewardCardInstanceId, isOutcome);
}

void Quest::AddRewardBesidesCards(const QuestRewardInfo& reward) {
    const CreatureStats* stats = Player()->Creature()->CreatureStats();
    switch (reward.Type) {
        case QuestRewardType::Stat:
            // Added up, so rewards of 2 and -1 for the same stat leave a change of 1.
            _resolution.StatChangeDictionary[reward.StatType] += reward.StatValue;
            break;
        case QuestRewardType::FullHeal:
            // With Body 5 and Health 2 this adds 3. It goes by the present stats and doesn't count
            // a change of Body from the same rewards.
            _resolution.StatChangeDictionary[CreatureStatsType::Health] += stats->Body() - stats->Health();
            break;
        case QuestRewardType::PalaceEntry:
            if (_tile->HasPeril()) _resolution.RemovePerilPosList.push_back(_tile->MapPos());
            break;
        default: break;
    }
}

void Quest::AddRewardCard(const QuestRewardInfo& reward, InstanceId rewardCardInstanceId) {
    // A reserved card exists already and is given by its instance id. A random one is chosen by
    // asset and gets a new instance id, which is why it goes into a separate list.
    if (rewardCardInstanceId != InstanceId::Invalid)
        return _resolution.CardRewardList.push_back(rewardCardInstanceId);
    if (reward.Type != QuestRewardType::RandomCard) return;
    BaseGame* game = BaseGame::Instance();
    const GameDatabaseAssetId assetId = game->DeckManager()->GetRandomCardAssetId(reward.CardType);
    if (assetId != GameDatabaseAssetId::Invalid)
        _resolution.TemporaryCardRewardList.Add(game->GenerateInstanceId(), assetId);
}

void Quest::ResolveAsTold(int actionIndex, QuestOutcomeTestResult testResult) {
    // The index is the action's position in the info's Actions. One that matches no open action,
    // such as -1, leaves the action null and leads to the default outcome.
    const QuestAction* action = Common::FindWhere(_openActions, [&](const QuestAction* open) {
        return open - _questInfo->Actions.data() == actionIndex;
    });
    _outcome = action ? action->OutcomeOf(testResult) : &QuestOutcome::DefaultQuestOutcome;

    std::vector<QuestRewardInfo> rewards = RewardsOf(action, *_outcome);
    // Only the cards are taken from what was told. Stat changes and perils to remove are worked
    // out anew from the rewards.
    const QuestResolution told = std::exchange(_resolution, {});
    for (const QuestRewardInfo& reward : rewards) AddRewardBesidesCards(reward);

    // Each reward pays for one card.
    const DeckManager* decks = BaseGame::Instance()->DeckManager();
    // With a SpecificCard reward for X and a RandomCard reward of the same type, X uses up the
    // first and another card Y of that type the second; a third card finds nothing left and is
    // dropped.
    const auto isPromised = [&](GameDatabaseAssetId card) {
        auto reward = std::ranges::find_if(rewards, [&](const QuestRewardInfo& each) {
            return each.Type == QuestRewardType::SpecificCard && each.CardAssetId == card;
        });
        // The specific reward is tried first, so that a random one isn't spent on a card that has
        // a reward of its own.
        if (reward == rewards.end())
            reward = std::ranges::find_if(rewards, [&](const QuestRewardInfo& each) {
                return each.Type == QuestRewardType::RandomCard && each.CardType == decks->GetCardType(card);
            });
        if (reward == rewards.end()) return false;
        rewards.erase(reward);
        return true;
    };
    // An id that the decks don't know is dropped. These cards draw on the same rewards as the
    // temporary ones below and come first.
    for (const InstanceId id : told.CardRewardList)
        if (const Card* card = decks->GetCardByInstanceId(id); card && isPromised(card->AssetId))
            _resolution.CardRewardList.push_back(id);
    for (const auto& [id, card] : told.TemporaryCardRewardList)
        if (isPromised(card)) _resolution.TemporaryCardRewardList.Add(id, card);
}

std::vector<QuestRewardInfo> Quest::RewardsOf(const QuestAction* action, const QuestOutcome& outcome) const {
    // Has to name the same rewards that ResolveRewards goes through, or ResolveAsTold would drop
    // cards that were won. Rewards of type None may be among them.
    std::vector<QuestRewardInfo> rewards = _questInfo->GetDefaultRewards(action);
    if (outcome.TestResult == QuestOutcomeTestResult::Success) rewards.push_back(_questInfo->TestReward);
    rewards.push_back(outcome.AdditionalReward);
    return rewards;
}

bool Quest::MayKillBy(const QuestAction& action) const {
    const Creature& hero = *Player()->Creature();
    // Health 3 with rewards of -2 Health and -1 Body comes to 0 and counts as death. A FullHeal
    // rules death out whatever the other rewards take.
    const auto kills = [&](const QuestOutcome& outcome) {
        int health = hero.CreatureStats()->Health();
        for (const QuestRewardInfo& reward : RewardsOf(&action, outcome)) {
            if (reward.Type == QuestRewardType::FullHeal) return false;
            if (reward.Type != QuestRewardType::Stat) continue;
            // Whoever gains Body gains as much Health.
            if (reward.StatType == CreatureStatsType::Health || reward.StatType == CreatureStatsType::Body)
                health += reward.StatValue;
            if (reward.StatType == CreatureStatsType::SpiritStones) health -= HealthForNextStone(hero);
        }
        return health <= 0;
    };
    // For a test, one deadly outcome is enough.
    return kills(action.DefaultOutcome) ||
           (action.Type == QuestActionType::Test && kills(action.TestSuccessOutcome));
}

// A reward that depends on the roll is shown with the roll.
bool Quest::ShouldVisualizeReward(const QuestRewardInfo& reward) const {
    if (!ShouldShowRewardVisualisation() || reward.Type == QuestRewardType::None) return false;
    // Rewards are told apart by address, so callers must pass the originals from the info and the
    // action; a copy would be shown at once.
    return !IsTestSelected() || (&reward != &_questInfo->TestReward &&
                                 &reward != &_selectedAction->DefaultOutcome.AdditionalReward);
}

bool Quest::IsTestSelected() const {
    return _selectedAction && _selectedAction->Type == QuestActionType::Test;
}

// Reads _outcome without a test for null, so an outcome must have been selected first.
bool Quest::IsTestRewardWon() const { return _outcome->TestResult == QuestOutcomeTestResult::Success; }

// The journal.

void Quest::SetRumourJournalText(std::string text) { SetJournalText(_rumourJournalText, std::move(text)); }

void Quest::SetEncounterJournalText(std::string text) {
    SetJournalText(_encounterJournalText, std::move(text));
}

void Quest::SetOutcomeJournalText(std::string text) { SetJournalText(_outcomeJournalText, std::move(text)); }

void Quest::SetJournalText(std::string& journalText, std::string text) {
    // Stored before the message goes out, so that listeners read the new text.
    journalText = std::move(text);
    Message::JournalTextUpdated::Send(this);
}

void Quest::OnSaveGamePreSerialize() {
    // The tile and the info are saved as instance ids, so both must be set by now.
    _serializedTileInstanceId = _tile->InstanceId();
    _serializedQuestInfoInstanceId = _questInfo->InstanceId;
}

void Quest::OnSaveGameDeserialized() {
    const BaseGame* game = BaseGame::Instance();
    // Tiles and quest infos must be loaded before the quests that look them up here.
    _tile = game->TileManager()->GetTileByInstanceId(_serializedTileInstanceId);
    _questInfo = game->QuestManager()->GetQuestInfoByInstanceId(_serializedQuestInfoInstanceId);
}

// The open and potential actions, the reserved cards, the outcome and the resolution aren't
// listed, so the save of a quest doesn't carry a running encounter.
SAVED_MEMBERS(Quest, _serializedTileInstanceId, _playerId, _serializedQuestInfoInstanceId,
              _testRewardCardInstanceId, _rumourJournalText, _encounterJournalText, _outcomeJournalText,
              _visitedByPlayers, _uniqueId)

}  // namespace Veskaran::QuorvelEngine
