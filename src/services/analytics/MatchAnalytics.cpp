/*
 * Follows a match through the messages the engine sends and records an event for what happens in
 * it: turns, cards, combats, deaths, quests, settlements and bounties. The constructor ties
 * messages to handlers; a handler reads the engine's state at that moment and passes it on through
 * Record or straight to the controller. The SessionAnalytics is shared with the events, and the
 * start, load, turn and end handlers keep it up to date. Milestones are a side product of several
 * handlers and go through RecordMilestone.
 */
#include "services/analytics/MatchAnalytics.h"

#include "common/text/TextHash.h"
#include "engine/board/Tile.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/Game.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/presenter/CombatOutcome.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "services/analytics/AnalyticsController.h"
#include "services/news/NewsImage.h"

namespace Veskaran::Analytics {

using namespace QuorvelEngine;
using Milestone = GameStateAchievedEventType;

namespace {

// The forest power is at work all the time; it counts as used when its hero casts a spell in a forest.
bool HasForestPower(const Hero& hero) {
    return hero.HeroPower() && hero.HeroPower()->AssetId == Known::TakesRoot;
}

// A quest without a player is never of the final tier, so callers may use Player() once this has
// returned true.
bool IsOfFinalTier(const Quest& quest) {
    return quest.Player() && quest.QuestInfo()->Tier == QuestManager::Config().QuestTierCount;
}

// In the form of a GUID. Every peer comes to the same one, and the match's state stays as it is.
std::string AnalyticsIdOf(const Quest& quest) {
    // The hash is taken over the ids of the match, the quest and its tile, so the quest must have
    // a tile when this is called.
    std::string id =
        VantleCommon::Md5(Common::Format("{0}/{1}/{2}", Game::Instance()->GameId(),
                                         quest.QuestInfo()->InstanceId, quest.Tile()->InstanceId()));
    // The places count the dashes already put in, so they must go in rising order: 13 is 8 digits,
    // a dash and 4 more. A hash of 32 digits ends up as 36 characters in groups of 8, 4, 4, 4 and
    // 12.
    for (const size_t place : {8, 13, 18, 23}) id.insert(place, "-");
    return id;
}

// The reward type is asked for only when there is a test reward; otherwise the field gets an empty
// optional.
std::optional<QuestTestRewardType> TestRewardOf(const QuestInfo& info) {
    return info.HasTestReward() ? std::optional(info.TestRewardType()) : std::nullopt;
}

}  // namespace

MatchAnalytics::MatchAnalytics(AnalyticsController& controller, SessionAnalytics& session)
    : _controller(controller), _session(session) {
    using Self = MatchAnalytics;
    _messages.Add<Game::Message::Start>(this, &Self::OnStart);
    _messages.Add<Game::Message::StartPrologue>(this, &Self::OnStartPrologue);
    _messages.Add<Game::Message::Continue>(this, &Self::OnContinue);
    _messages.Add<Game::Message::End>(this, &Self::OnEnd);
    _messages.Add<Game::Message::EndPrologue>(this, &Self::OnEndPrologue);
    _messages.Add<Player::Message::StartTurn>(this, &Self::OnStartTurn);
    _messages.Add<Player::Message::EndTurn>(this, &Self::OnEndTurn);
    _messages.Add<TurnManager::Message::PhaseEnd>(this, &Self::OnPhaseEnd);
    _messages.Add<NetworkGameEventManager::Message::DetectedNMA>(this, &Self::OnDetectedNMA);

    _messages.Add<Player::Message::AddCardToHand>(this, &Self::OnAddCardToHand);
    _messages.Add<Player::Message::BurnCard>(this, &Self::OnBurnCard);
    _messages.Add<Player::Message::EquipCard>(this, &Self::OnEquipCard);
    _messages.Add<Player::Message::PlayCardOnCreature>(this, &Self::OnPlayCardOnCreature);
    // Both messages share one template, which differs only in the card play type given here.
    _messages.Add<Player::Message::PlayCardAsPeril>(this, &Self::OnPlayCardOnTile<CardPlayedTypes::AsPeril>);
    _messages.Add<Player::Message::PlayCardOnTile>(this, &Self::OnPlayCardOnTile<CardPlayedTypes::ToTile>);

    _messages.Add<CombatOutcome::Message::Result>(this, &Self::OnCombatResult);
    _messages.Add<PerilChallenge::Message::End>(this, &Self::OnPerilEnd);
    _messages.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    _messages.Add<NPC::Message::Spawn>(this, &Self::OnSpawn);
    _messages.Add<QuestManager::Message::SpawnQuest>(this, &Self::OnSpawnQuest);
    _messages.Add<QuestManager::Message::ResolveQuest>(this, &Self::OnResolveQuest);

    _messages.Add<Creature::Message::MoveEnd>(this, &Self::OnMoveEnd);
    _messages.Add<Tile::Message::SettlementCaptured>(this, &Self::OnSettlementCaptured);
    _messages.Add<Tile::Message::SettlementReleased>(this, &Self::OnSettlementReleased);

    _messages.Add<SpecialStatusManager::Message::CorruptedActiveChanged>(this, &Self::OnCorruptedChanged);
    _messages.Add<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(this,
                                                                            &Self::OnSpiritWalkerChanged);
    _messages.Add<CreatureStats::Message::ChangePrestige>(this, &Self::OnChangePrestige);
    _messages.Add<Hero::Message::ApplyBounty>(this, &Self::OnApplyBounty);
    _messages.Add<Hero::Message::ClearBounty>(this, &Self::OnClearBounty);
    _messages.Add<Hero::Message::ClaimBounty>(this, &Self::OnClaimBounty);
}

// The event is handed to the controller before its fields are set, and callers go on filling it
// through the reference. That reference is good only while the controller holds the event, since
// the local pointer ends with this call.
template <class Subject>
CreatureEvent& MatchAnalytics::Record(EventType type, const Subject* subject) {
    const auto event = std::make_shared<CreatureEvent>(type, &_session, subject);
    _controller.Record(event);
    return *event;
}

template <class Subject>
void MatchAnalytics::RecordMilestone(const Subject* subject, Milestone milestone) {
    Record(EventType::GameStateAchieved, subject).Set("GameStateAchievedType", milestone);
}

// The course of the match.

void MatchAnalytics::OnStart(Transaction) {
    // The session must know the new match before the event is made, because the event is built
    // upon it.
    _session.OnGameStart(*Game::Instance());
    Record(EventType::SessionGameStart, Game::Instance()->LocalPlayer());
}

// A loaded match updates the session without recording another SessionGameStart.
void MatchAnalytics::OnContinue() { _session.OnGameLoad(*Game::Instance()); }

void MatchAnalytics::OnEnd() {
    const Game& game = *Game::Instance();
    // One milestone is recorded per player, before the session is told of the end. If there is no
    // winner, every player gets GameLost.
    for (const Player* player : game.Players())
        RecordMilestone(player, player == game.Winner() ? Milestone::GameWon : Milestone::GameLost);
    _session.OnGameEnd(game);
}

void MatchAnalytics::OnStartTurn(Player* player, Transaction) { _session.OnStartTurn(*player); }
void MatchAnalytics::OnEndTurn(Player* player) { _session.OnEndTurn(_controller.Provider(), *player); }

void MatchAnalytics::OnPhaseEnd() {
    using Stat = CreatureStatsType;
    for (const Player* player : Game::Instance()->Players()) {
        // A player without a creature has no stats to read and is left out of this round.
        if (!player->Creature()) continue;
        CreatureEvent& event = Record(EventType::StatRoundEnd, player);
        // The stat's own name is the field's name, so renaming one of these enum values renames a
        // reported field.
        for (const Stat stat : {Stat::Gold, Stat::Magic, Stat::Rot, Stat::Prestige, Stat::SpiritStones})
            event.Set(NameOf(stat), player->Creature()->CreatureStats()->GetStat(stat));
        event.Set("Settlements", player->Hero()->OwnedSettlementCount());
    }
}

// The hash and the message are both made from the reason; eventName goes into NMAMessageType. This
// event is recorded without the session, with the system and match data included by hand.
void MatchAnalytics::OnDetectedNMA(NMAType type, std::string eventName, std::string reason) {
    _controller.Record(EventType::NMA)
        .Set("ErrorMessageHash", Common::GetStableHashCode(reason))
        .Set("ErrorMessage", reason)
        .Set("NMAMessageType", eventName)
        .Set("NMAType", type)
        .Include(AppSystemData::Now())
        .Include(GameData::Now());
}

// Cards.

void MatchAnalytics::OnAddCardToHand(Player* player, Card* card, CardDisplayState, CardSource source) {
    // Cards dealt by debugging would distort the figures.
    if (source == CardSource::Debug) return;
    Record(EventType::CardObtained, player)
        .Set("CardSource", source)
        .Set("CardType", card->AssetIdString())
        .Set("CardCategory", card->Type());
}

// Returns the event so that RecordPlay can add the target to it.
AnalyticsEvent& MatchAnalytics::RecordCard(const Player* player, const Card& card, CardPlayedTypes how) {
    return Record(EventType::CardPlayed, player)
        .Set("CardPlayedType", how)
        .Set("CardType", card.AssetIdString())
        .Set("CardCategory", card.Type());
}

void MatchAnalytics::OnEquipCard(Player* player, Card* card) {
    // Equipping does not go through RecordPlay, so this event has no TargetCreatureType and cannot
    // count as a use of the forest power.
    RecordCard(player, *card, CardPlayedTypes::Equipped);
    const Creature* creature = player->Creature();
    if (creature->EquippedItems().size() == 3)
        RecordMilestone(creature, Milestone::ThreeItems);
    else if (creature->EquippedFollowers().size() == 3)
        RecordMilestone(creature, Milestone::ThreeFollowers);
}

void MatchAnalytics::OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target) {
    using enum CardPlayedTypes;
    // The player's own creature is tested first, since it would otherwise be reported as ToHero
    // when it is a hero.
    const CardPlayedTypes how = target == cardPlayer->Creature() ? ToSelf
                                : target->IsHero()               ? ToHero
                                                                 : ToCreature;
    RecordPlay(*cardPlayer, *card, how, target);
}

void MatchAnalytics::RecordPlay(ITurnTaker& cardPlayer, const Card& card, CardPlayedTypes how,
                                const Creature* target) {
    const Player* player = cardPlayer.AsPlayer();
    // Turn takers that are not players, for whom AsPlayer gives null, leave no trace here.
    if (!player) return;
    RecordCard(player, card, how).Set("TargetCreatureType", CreatureEvent::GetCreatureType(target));
    const Tile* tile = player->Creature()->GetTile();
    // A spell cast by the forest hero in a forest gives two events: CardPlayed above and
    // HeroPowerActivation here. OnHeroPowerActivated skips this hero, so the power is not counted
    // a second time there.
    if (HasForestPower(*player->Hero()) && tile && tile->Type() == TileType::Forest &&
        card.Type() == CardType::Spell)
        Record(EventType::HeroPowerActivation, player);
}

// Encounters.

void MatchAnalytics::OnCombatResult(CombatResult* result) {
    // A combat has two fighters and no single subject, so this is a plain game event rather than a
    // CreatureEvent.
    AnalyticsEvent& event =
        _controller.Record(std::make_unique<AnalyticsGameEvent>(EventType::CombatResult, &_session));
    // The totals are told from the attacker's side. If the defender took 3 and the attacker 1,
    // DamageInflicted is 3 and DamageReceived is 1.
    event.Set("DamageInflicted", result->GetDamageTaken(CombatRole::Defender))
        .Set("DamageReceived", result->GetDamageTaken(CombatRole::Attacker))
        .Set("Ambush", Game::Instance()->Combat()->WasAmbushed(result->Defender()));
    // Each side's fields start with the name of its role. Its DamageInflicted is what its opponent
    // took, so in the example above the attacker's is 3 and the defender's is 1.
    for (const CombatRole role : {CombatRole::Attacker, CombatRole::Defender}) {
        const BaseCreature* fighter = role == CombatRole::Attacker ? result->Attacker() : result->Defender();
        const std::string side = NameOf(role);
        const CombatRollResult& roll = result->GetRollResult(role);
        event.Set(side + "Hits", roll.Hits)
            .Set(side + "Pierces", roll.Pierces)
            .Set(side + "Shields", roll.Shields)
            .Set(side + "Reflects", roll.Reflects)
            .Set(side + "Poisons", roll.Poisons)
            .Set(side + "DamageInflicted", result->GetDamageTaken(result->Opponent(fighter)))
            .Set(side + "Outcome", result->GetResult(role))
            .Set(side + "CreatureType", fighter->AssetIdString());
    }
}

// A peril gives an Encountered event and, when the result is a win, a loss or a death, a second
// event for that. Counting all Peril events would therefore count such a challenge twice. Any
// other result leaves the first event alone.
void MatchAnalytics::OnPerilEnd(PerilChallenge* challenge) {
    const auto record = [&](PerilTypes type) {
        Record(EventType::Peril, challenge->Player())
            .Set("PerilType", type)
            .Set("CardType", challenge->Peril()->Card()->AssetIdString());
    };
    record(PerilTypes::Encountered);
    if (challenge->Result() == PerilChallengeResult::Win) record(PerilTypes::Passed);
    if (challenge->Result() == PerilChallengeResult::Lose) record(PerilTypes::Failed);
    if (challenge->Result() == PerilChallengeResult::Death) record(PerilTypes::KilledBy);
}

// Reads the cause, killer and card from the dying creature's stats, so these must be set before
// DeathBegin is sent. A creature off the board gets TileType::None, and a death without a card
// gets an empty SourceCard.
void MatchAnalytics::OnDeathBegin(Creature* creature) {
    const CreatureStats& stats = *creature->CreatureStats();
    const Tile* tile = creature->GetTile();
    Record(EventType::Death, creature)
        .Set("DeathCause", stats.HealthChangeSource())
        .Set("Tile", tile ? tile->Type() : TileType::None)
        .Set("OtherCreatureType", CreatureEvent::GetCreatureType(stats.Killer()))
        .Set("SourceCard", stats.KillingCard() ? stats.KillingCard()->AssetIdString() : "")
        .Set("Suicide", stats.Killer() == creature);
}

void MatchAnalytics::OnSpawn(NPC* npc) { Record(EventType::CreatureSpawned, npc); }

void MatchAnalytics::OnSpawnQuest(Quest* quest) {
    const auto event = std::make_shared<AnalyticsGameEvent>(EventType::QuestSpawned, &_session);
    // OnResolveQuest builds its SubjectId in the same way, so a quest's spawning and its
    // resolution can be matched as long as its tile is the same.
    event->SubjectId = AnalyticsIdOf(*quest);
    _controller.Record(event)
        .Set("QueryTestStatType", quest->QuestInfo()->TestStat)
        .Set("QuestTestRewardType", TestRewardOf(*quest->QuestInfo()));
    if (IsOfFinalTier(*quest)) RecordMilestone(quest->Player()->Creature(), Milestone::FinalQuestReached);
}

void MatchAnalytics::OnResolveQuest(Quest* quest) {
    // The milestone is recorded before the QuestResolved event.
    if (IsOfFinalTier(*quest)) RecordMilestone(quest->Player()->Creature(), Milestone::FinalQuestComplete);
    const QuestInfo& info = *quest->QuestInfo();
    CreatureEvent& event = Record(EventType::QuestResolved, quest->Player());
    event.SubjectId = AnalyticsIdOf(*quest);
    event.Set("QuestType", info.Type);
    // A quest may be resolved without an outcome or a chosen action; the field is then absent
    // rather than empty.
    if (quest->Outcome()) event.Set("QuestOutcome", quest->Outcome()->TestResult);
    if (quest->SelectedAction()) event.Set("QuestAction", quest->SelectedAction()->Type);
    event.Set("QueryTestStatType", info.TestStat).Set("QueryTestRewardType", TestRewardOf(info));
}

// Settlements.

void MatchAnalytics::OnMoveEnd(Creature* creature) {
    const Tile* tile = creature->GetTile();
    if (!tile || tile->Type() != TileType::Settlement) return;
    using Visit = SettlementVisitEventTypes;
    const Hero* owner = tile->SettlementOwner();
    // The first case that fits wins. A terrorised settlement is told as Terrorised even when the
    // visitor owns it, and the test for no owner must come before the owner's creature is read.
    const Visit visit = tile->IsSettlementTerrorised()  ? Visit::Terrorised
                        : !owner                        ? Visit::Unclaimed
                        : owner->Creature() == creature ? Visit::ClaimedBySelf
                                                        : Visit::ClaimedByOtherHero;
    Record(EventType::SettlementVisit, creature).Set("SettlementVisitEventType", visit);
}

void MatchAnalytics::OnSettlementCaptured(Tile*, SettlementStateData* state, OwnerChange source) {
    RecordOwnership(state->Owner, SettlementOwnershipEventTypes::Captured, source);
}

// The loss is put down to the owner that the state names when the message arrives. If it names
// none, RecordOwnership drops it.
void MatchAnalytics::OnSettlementReleased(Tile*, SettlementStateData* state, OwnerChange source) {
    RecordOwnership(state->Owner, SettlementOwnershipEventTypes::Lost, source);
}

void MatchAnalytics::RecordOwnership(const Hero* hero, SettlementOwnershipEventTypes change,
                                     OwnerChange source) {
    // Ownership is reported per player, so a settlement with no owner, or whose hero has no
    // player, gives no event.
    if (!hero || !hero->Player()) return;
    Record(EventType::SettlementOwnership, hero->Player())
        .Set("SettlementOwnershipEventType", change)
        .Set("SettlementOwnerChangeSource", source);
}

// The fates of the heroes.

void MatchAnalytics::OnHeroPowerActivated(const Hero& hero) {
    // The forest power is left out because RecordPlay reports its use.
    if (hero.Player() && !HasForestPower(hero)) Record(EventType::HeroPowerActivation, hero.Player());
}

// The message tells of a change either way, so the status is asked for again and only its
// beginning is a milestone.
void MatchAnalytics::OnCorruptedChanged(Creature* creature) {
    if (creature->HasActiveStatus(SpecialStatusType::Corrupted))
        RecordMilestone(creature, Milestone::Corrupted);
}

void MatchAnalytics::OnSpiritWalkerChanged(Creature* creature) {
    RecordMilestone(creature, Milestone::SpiritWalker);
}

void MatchAnalytics::OnChangePrestige(const CreatureStatsChange& change) {
    // Whole division gives the number of full fives, capped at 4. A prestige of 12 gives 2 and so
    // the value after Prestige5; 25 gives 5, cut to 4, and so the third value after it. Below 5
    // nothing is recorded. The four prestige milestones must therefore stay next to each other and
    // in order in the enum.
    const int fives = std::min(change.AffectedBaseStats()->Prestige() / 5, 4);
    if (fives > 0)
        RecordMilestone(change.AffectedCreature(), Milestone(int(Milestone::Prestige5) + fives - 1));
}

// The event belongs to the claimer, and the holder is named as the one it was claimed from.
// Without a claimer nothing is recorded.
void MatchAnalytics::OnClaimBounty(Hero* holder, Hero* claimer) {
    if (claimer) RecordBounty(*claimer, BountyTypes::Claimed, holder);
}

void MatchAnalytics::RecordBounty(const Hero& hero, BountyTypes type, const Hero* holder) {
    if (!hero.Player()) return;
    CreatureEvent& event = Record(EventType::Bounty, hero.Player());
    event.Set("BountyType", type);
    // Without a holder the field is left out.
    if (holder) event.Set("ClaimedFromCreatureType", holder->Creature()->AssetIdString());
}

}  // namespace Veskaran::Analytics
