/*
 * Connects a player's record to the match, follows the player's turns, settles the final result
 * and saves the numbers. Init subscribes handlers for turns, combat, cards and the board in one
 * register; they raise the counts inherited from GameplayStatistics and announce achievements
 * through SetAchievement. ConfigurePostGameResults judges those counts, so it belongs after the
 * last event that can change them. A loaded record has no player until OnSaveGameDeserialized has
 * looked it up, and nearly everything here relies on that pointer.
 */
#include "engine/records/PlayerGameplayRecord.h"

#include <algorithm>

#include "common/core/Random.h"
#include "common/util/ListExtensions.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/StatusEffect.h"
#include "engine/records/Achievements.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Inclusive: a prestige win at day index 8 is already late.
constexpr int LateDayIndex = 8;

}  // namespace

void PlayerGameplayRecord::Init() {
    // Only the results of a finished match are cleared. The counts stay, because a loaded record
    // brings its own.
    Accolades.clear();
    SignetsChanged.Clear();
    AmuletsChanged.Clear();
    _messageRegister.Add<Player::Message::StartTurn>(this, &PlayerGameplayRecord::OnStartTurn);
    _messageRegister.Add<Player::Message::EndTurn>(this, &PlayerGameplayRecord::OnEndTurn);
    InitCombatMessages();
    InitCardMessages();
    InitBoardMessages();
}

Creature* PlayerGameplayRecord::OwnCreature() const { return _player->Creature(); }

Hero* PlayerGameplayRecord::OwnHero() const { return _player->Hero(); }

GameDatabaseAssetId PlayerGameplayRecord::ClanAssetId() const { return OwnHero()->ClanAssetId(); }

int PlayerGameplayRecord::NumberOfHeroKills() const {
    int kills = 0;
    // Two kills of one hero and one of another give 3. Kills outside combat are included, unlike
    // in HeroesKilledInCombat.
    for (const auto& [hero, count] : HeroesKilled) kills += count;
    return kills;
}

void PlayerGameplayRecord::SyncRecordDetails(const PlayerGameplayRecord& record) {
    // Assigns the statistics part only. The player, the subscriptions, HeroesKilled and the titles
    // remain this record's own.
    static_cast<GameplayStatistics&>(*this) = record;
}

void PlayerGameplayRecord::SetAchievement(GameDatabaseAssetId achievementAssetId) const {
    Message::AchievementSet::Send(_player, achievementAssetId);
}

// Turns.

void PlayerGameplayRecord::OnStartTurn(QuorvelEngine::Player* player) {
    if (player != _player) return;
    _checkMachiavellianAchievement = true;
    // Without this, a settlement taken last turn and a kill in this one would add up to a
    // betrayal.
    _machiavellianAchievementData.Clear();
    _cryUsARiverAchievementCount = 0;
    // Hero powers are looked at once per turn; one gained later in the turn doesn't start the
    // watch.
    _checkCryUsARiverAchievement =
        std::ranges::any_of(OwnHero()->HeroPowerStatusEffectList(), [](const StatusEffect* effect) {
            return effect->Type() == PersistentEffectType::PreCombatOpponentEffect &&
                   effect->PreCombatOpponentEffectDelegateType() ==
                       StatusEffectPreCombatOpponentEffectDelegateType::RiverHeroPower;
        });
}

void PlayerGameplayRecord::OnEndTurn(QuorvelEngine::Player* player) {
    if (player != _player) return;
    // From here on AddMachiavellianFlag and OnBowStrike note nothing until the player's next turn
    // starts.
    _checkMachiavellianAchievement = false;
    _checkCryUsARiverAchievement = false;
}

// The end of the match.

void PlayerGameplayRecord::ConfigurePostGameResults(bool isWinner, VictoryType winType) {
    IsWinner = isWinner;
    GameWinType = winType;
    // Stands before the return below, so a loser can earn it too.
    if (NumberOfStealthRevealsAtNight == 0 && OwnCreature()->AssetId() == Known::Prowler)
        SetAchievement(Achievement::NeverSeenAtNight);
    if (!isWinner) return;

    switch (winType) {
        case VictoryType::DefeatKing: SetAchievement(Achievement::WonByKillingKing); break;
        case VictoryType::BanishKing: SetAchievement(Achievement::WonByBanishingKing); break;
        case VictoryType::Rot: SetAchievement(Achievement::WonByRot); break;
        case VictoryType::Prestige:
            SetAchievement(Achievement::WonByPrestige);
            // A late prestige win announces both achievements.
            if (BaseGame::Instance()->DayIndex() >= LateDayIndex)
                SetAchievement(Achievement::WonByPrestigeLate);
            break;
        default: break;
    }
    if (NumberOfDeaths == 0) SetAchievement(Achievement::WonWithoutDying);
    if (NumberOfHeroKills() == 0) SetAchievement(Achievement::WonWithoutKillingHeroes);
}

std::vector<AccoladeType> PlayerGameplayRecord::AccoladesListForDisplay() const {
    if (Accolades.size() <= MaxAccoladesBeforeTruncation) return Accolades;
    // Seeded afresh on each call, so showing the list again doesn't change the choice.
    Random chance(BaseGame::Instance()->Seed());  // the same on every peer
    std::vector<AccoladeType> chosen;
    // Draws again whenever a title comes up twice, so it ends only if the list holds at least four
    // different ones. That is so after one run of ConfigurePlayerAccolades, which gives a record
    // each title at most once.
    while (chosen.size() < MaxAccoladesBeforeTruncation) {
        const AccoladeType accolade = chance.Pick(Accolades);
        if (!Common::Contains(chosen, accolade)) chosen.push_back(accolade);
    }
    return chosen;
}

// The pointer itself can't be saved, so the id stands in for it and is taken just before writing.
void PlayerGameplayRecord::OnSaveGamePreSerialize() { _serializedPlayerId = _player->Info().Id; }

void PlayerGameplayRecord::OnSaveGameDeserialized() {
    _player = BaseGame::Instance()->GetPlayer(_serializedPlayerId);
}

// A new count in GameplayStatistics must be added here as well, or it is lost on loading;
// SyncRecordDetails picks it up by itself. Titles and the match result are not saved.
SAVED_MEMBERS(PlayerGameplayRecord, _serializedPlayerId, CardAssetIdsUnlocked, CardAssetIdsStolen,
              HeroesKilled, HeroesKilledInCombat, BanesKilledInCombat, QuestsCompleted, AllQuestsCompleted,
              NumberOfFollowersEquipped, NumberOfTreasuresEquipped, NumberOfItemsEquipped,
              TreasuresEquippedFromExploring, KingsGuardsKilledInCombat, NumberOfSpellKills,
              NumberOfTrickeryKills, NumberOfSpellPerilsPlayed, NumberOfTrickeryPerilsPlayed, GoldEarned,
              NumberOfSettlementsCaptured, ConcurrentSettlementsCaptured, NumberOfTilesWalkedAcross,
              NumberOfWoundsHealed, TotalAmountOfRotGained, AmountOfRotGainedFromSpells,
              AmountOfRotGivenToOthers, NumberOfAPSpentInStealth, NumberOfDeaths, GoldSpent,
              NumberOfDiplomaticCardsPlayed, NumberOfSpellCardsPlayed, NumberOfTrickeryCardsPlayed,
              NumberOfPerilsWon, NumberOfKingsGuardsKilled, NumberOfKingsGuardKillsWithRoyalPardonEquipped,
              NumberOfLightningStrikesPlayedToHeroesInPalace, GoldEarnedFromExploring,
              NumberOfStealthRevealsAtNight, NumberOfTimesCorrupted, PortalsFoundExploring,
              PrestigeLostToKing)

}  // namespace Veskaran::QuorvelEngine
