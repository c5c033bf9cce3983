// What a player's record notes of quests, of moves and finds on the board, and of changing stats.

#include "engine/board/ExploreManager.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/SecretQuestEncounterManager.h"
#include "engine/records/Achievements.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int PerilGoal = 10;
constexpr int PortalGoal = 2;
constexpr int FoundGoldGoal = 11;
constexpr int RotGoal = 13;
constexpr int EarlyDayIndex = 3;

}  // namespace

void PlayerGameplayRecord::InitBoardMessages() {
    using Self = PlayerGameplayRecord;
    _messageRegister.Add<QuestManager::Message::CompleteQuest>(this, &Self::OnQuestComplete);
    _messageRegister.Add<SecretQuestEncounterManager::Message::SecretQuestEncountered>(
        this, &Self::OnSecretQuestEncountered);
    _messageRegister.Add<Creature::Message::MoveStart>(this, &Self::OnMoveStart);
    _messageRegister.Add<TileEncounter::Message::End>(this, &Self::OnTileEncounterEnd);
    _messageRegister.Add<Tile::Message::SettlementCaptured>(this, &Self::OnSettlementCaptured);
    _messageRegister.Add<ExploreManager::Message::End>(this, &Self::OnExploreEnd);
    _messageRegister.Add<PerilChallenge::Message::Resolve>(this, &Self::OnPerilChallengeResolve);
    _messageRegister.Add<CreatureStats::Message::ChangeHealth>(this, &Self::OnChangeHealth);
    _messageRegister.Add<CreatureStats::Message::ChangeGold>(this, &Self::OnChangeGold);
    _messageRegister.Add<CreatureStats::Message::ChangeRot>(this, &Self::OnChangeRot);
    _messageRegister.Add<CreatureStats::Message::ChangePrestige>(this, &Self::OnChangePrestige);
    _messageRegister.Add<CreatureStats::Message::StealStatViaLoadoutItem>(this,
                                                                          &Self::OnStealStatViaLoadoutItem);
    _messageRegister.Add<SpecialStatusManager::Message::StealthActiveChanged>(this, &Self::OnStealthChanged);
    _messageRegister.Add<SpecialStatusManager::Message::CorruptedActiveChanged>(this,
                                                                                &Self::OnCorruptedChanged);
}

// Quests.

void PlayerGameplayRecord::OnQuestComplete(Quest* quest) {
    if (quest->Player() != _player) return;
    ++QuestsCompleted;
    if (quest->QuestInfo()->Tier == QuestManager::Config().QuestTierCount) AllQuestsCompleted = true;
}

void PlayerGameplayRecord::OnSecretQuestEncountered(Quest* quest) {
    if (quest->Player() == _player) SetAchievement(quest->QuestInfo()->EncounterAchievementAssetId);
}

// The board.

void PlayerGameplayRecord::OnMoveStart(Creature* creature) {
    if (creature != OwnCreature()) return;
    ++NumberOfTilesWalkedAcross;
    if (creature->HasActiveStatus(SpecialStatusType::Stealth)) ++NumberOfAPSpentInStealth;
}

void PlayerGameplayRecord::OnTileEncounterEnd(TileEncounter* tileEncounter) {
    const BaseGame* game = BaseGame::Instance();
    if (tileEncounter->BaseCreature() == OwnCreature() && game->DayIndex() <= EarlyDayIndex &&
        tileEncounter->Result() == TileEncounterResult::Success &&
        game->TileManager()->IsInPalace(tileEncounter->EndPos(), false))
        SetAchievement(Achievement::EarlyInPalace);
}

void PlayerGameplayRecord::OnSettlementCaptured(Tile*, SettlementStateData* state) {
    if (state->Owner != OwnHero()) return;
    ++NumberOfSettlementsCaptured;
    ConcurrentSettlementsCaptured =
        std::max(ConcurrentSettlementsCaptured, OwnHero()->OwnedSettlementCount());
    if (state->PreviousOwner)
        AddMachiavellianFlag(state->PreviousOwner, MachiavellianFlags::CapturedSettlement);
}

void PlayerGameplayRecord::OnExploreEnd(Hero* hero, const ExploreResolution& resolution) {
    if (hero != OwnHero()) return;
    if (resolution.ResolutionType == ExploreResolutionType::Portal && ++PortalsFoundExploring >= PortalGoal)
        SetAchievement(Achievement::PortalsFound);
    if (resolution.ResolutionType != ExploreResolutionType::Resource ||
        resolution.StatType != CreatureStatsType::Gold)
        return;
    GoldEarnedFromExploring += resolution.StatValue;
    if (GoldEarnedFromExploring >= FoundGoldGoal) SetAchievement(Achievement::GoldFound);
}

void PlayerGameplayRecord::OnPerilChallengeResolve(PerilChallenge* challenge, PerilChallengeResult result) {
    if (result != PerilChallengeResult::Win || challenge->BasePlayer() != _player) return;
    const Card* card = challenge->Peril()->Card();
    if (card->Type() == CardType::PalacePeril) CardAssetIdsUnlocked.push_back(card->AssetId);
    if (++NumberOfPerilsWon >= PerilGoal) SetAchievement(Achievement::PerilsWon);
}

// Stats.

void PlayerGameplayRecord::OnChangeHealth(const CreatureStatsChange& change) {
    if (change.EffecterCreature() != OwnCreature() || change.Change() <= 0) return;
    NumberOfWoundsHealed += change.Change();
    if (change.AffectedCreature()->IsBane()) SetAchievement(Achievement::BaneHealed);
}

void PlayerGameplayRecord::OnChangeGold(const CreatureStatsChange& change) {
    if (change.AffectedCreature() != OwnCreature()) return;
    if (change.Change() >= 0)
        GoldEarned += change.Change();
    else if (!change.Card() || change.ResourceChangeSource() == CreatureResourceChangeSource::Spent)
        GoldSpent -= change.Change();
}

void PlayerGameplayRecord::OnChangeRot(const CreatureStatsChange& change) {
    const int gain = std::max(0, change.Change());
    if (change.AffectedCreature() != OwnCreature()) {
        if (change.EffecterCreature() == OwnCreature()) AmountOfRotGivenToOthers += gain;
        return;
    }
    TotalAmountOfRotGained += gain;
    if (change.Card() && change.Card()->Type() == CardType::Spell) AmountOfRotGainedFromSpells += gain;
    const int rot = OwnCreature()->CreatureStats()->Rot();
    if (rot >= RotGoal) SetAchievement(Achievement::FullOfRot);
    if (rot == 0 && NumberOfTimesCorrupted > 0) SetAchievement(Achievement::PurgedAfterCorruption);
}

void PlayerGameplayRecord::OnChangePrestige(const CreatureStatsChange& change) {
    const bool isPaidForAttack = change.ResourceChangeSource() == CreatureResourceChangeSource::AttackingKing;
    if (isPaidForAttack && change.AffectedCreature() == OwnCreature()) PrestigeLostToKing -= change.Change();
}

void PlayerGameplayRecord::OnStealStatViaLoadoutItem(Creature* stealer, const CreatureStatsChange& change,
                                                     Creature* victim, const LoadoutItem* loadoutItem) {
    if (stealer == OwnCreature() && loadoutItem && loadoutItem->Type == LoadoutItemType::HeroPower &&
        change.Type() == CreatureStatsType::Gold && change.Change() != 0 &&
        victim->CreatureStats()->Gold() == 0)
        SetAchievement(Achievement::RobbedOfAllGold);
}

void PlayerGameplayRecord::OnStealthChanged(Creature* creature) {
    if (creature == OwnCreature() &&
        BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Night &&
        !creature->HasActiveStatus(SpecialStatusType::Stealth))
        ++NumberOfStealthRevealsAtNight;
}

void PlayerGameplayRecord::OnCorruptedChanged(Creature* creature) {
    if (creature == OwnCreature() && creature->HasActiveStatus(SpecialStatusType::Corrupted))
        ++NumberOfTimesCorrupted;
}

}  // namespace Veskaran::QuorvelEngine
