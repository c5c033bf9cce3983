#pragma once

#include <string_view>
#include <vector>

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/quests/QuestEnums.h"
#include "engine/records/GameplayStatistics.h"

namespace Veskaran::QuorvelEngine {

// Listens to the match, counts what its player does and announces the achievements that this reaches. It
// never changes the match.
class PlayerGameplayRecord : public Common::SavedObject, public GameplayStatistics {
public:
    using AssetCounts = Common::OrderedMap<GameDatabaseAssetId, int>;

    // What the player did to another hero during the current turn.
    INNER_ENUM(MachiavellianFlags, int, None = 0, CapturedSettlement = 1, KilledWithAlliesPact = 2,
               Requirement = 3)

    struct Message {
        // Sent again whenever the condition is met again.
        struct AchievementSet
            : Common::IMessage<AchievementSet,
                               void(QuorvelEngine::Player* player, GameDatabaseAssetId achievementAssetId)> {
        };
    };

    static constexpr int MaxAccoladesBeforeTruncation = 4;

    explicit PlayerGameplayRecord(QuorvelEngine::Player* player) : _player(player) {}

    // Subscribes; called once for a new player and once for a loaded one.
    void Init();
    void ClearMessageRegister() { _messageRegister.Clear(); }

    QuorvelEngine::Player* Player() const { return _player; }
    GameDatabaseAssetId ClanAssetId() const;
    int NumberOfHeroKills() const;
    // Takes over the numbers of the player whose seat this one takes.
    void SyncRecordDetails(const PlayerGameplayRecord& record);

    void ConfigurePostGameResults(bool isWinner, VictoryType winType);
    // At most four. Where there are more, every peer draws the same.
    std::vector<AccoladeType> AccoladesListForDisplay() const;

    AssetCounts HeroesKilled;
    std::vector<AccoladeType> Accolades;
    bool IsWinner = false;
    VictoryType GameWinType = VictoryType::DefeatKing;
    // Rings and amulets that this match unlocked, with how often they had been before.
    AssetCounts SignetsChanged;
    AssetCounts AmuletsChanged;

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    PlayerGameplayRecord() = default;

    Creature* OwnCreature() const;
    Hero* OwnHero() const;
    void SetAchievement(GameDatabaseAssetId achievementAssetId) const;
    void SetAchievement(std::string_view name) const { SetAchievement(GameDatabaseAssetId(name)); }

    // Turns.
    void OnStartTurn(QuorvelEngine::Player* player);
    void OnEndTurn(QuorvelEngine::Player* player);

    // Combat and death.
    void InitCombatMessages();
    void OnPreCombat(Creature* attacker, Creature* defender);
    void OnCombatStart();
    void OnCombatEnd(CombatResult* result);
    void CountCombatKill(const BaseCreature* victim);
    void CheckHeroKilledInCombat(const CombatResult& result, const BaseCreature* victim) const;
    void OnItemCopied(Creature* copier, Card* card);
    void OnStatusEffectCombatStatChanged(Creature* creature, const std::vector<StatusEffect*>& effects);
    void OnResolveBurnDie(Creature* creature, const SymbolResolutionData& resolution);
    void OnResolveExtraLockedDice(DiceRollConfig* config, DiceSource source,
                                  const std::vector<SymbolResolutionData>& resolutions);
    void OnBowStrike(Creature* striker, Creature* target);
    void OnCreatureStartDeath(Creature* creature);
    void CountHeroKill(const Creature* hero);
    void CountKingsGuardKill();
    void OnCreatureEndDeath(Creature* creature);
    void OnCreatureLosePactEffect(Hero* initiator, Hero* target, PactEffect* pact);
    void AddMachiavellianFlag(const Hero* victim, MachiavellianFlags flag);

    // Cards and equipment.
    void InitCardMessages();
    int* EquippedCountOf(CardType cardType);
    void OnEquipCard(Creature* creature, Card* card);
    void OnUnequipCard(Creature* creature, Card* card, UnequippedCardDestination destination);
    void CheckForArmedAndDangerousAchievement() const;
    void OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* creature);
    void OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card);
    void CountCardPlay(const Card* card);
    void OnCardAddedToHand(QuorvelEngine::Player* player, Card* card);

    // The board, quests and stats.
    void InitBoardMessages();
    void OnQuestComplete(Quest* quest);
    void OnSecretQuestEncountered(Quest* quest);
    void OnMoveStart(Creature* creature);
    void OnTileEncounterEnd(TileEncounter* tileEncounter);
    void OnSettlementCaptured(Tile* tile, SettlementStateData* state);
    void OnExploreEnd(Hero* hero, const ExploreResolution& resolution);
    void OnPerilChallengeResolve(PerilChallenge* challenge, PerilChallengeResult result);
    void OnChangeHealth(const CreatureStatsChange& change);
    void OnChangeGold(const CreatureStatsChange& change);
    void OnChangeRot(const CreatureStatsChange& change);
    void OnChangePrestige(const CreatureStatsChange& change);
    void OnStealStatViaLoadoutItem(Creature* stealer, const CreatureStatsChange& change, Creature* victim,
                                   const LoadoutItem* loadoutItem);
    void OnStealthChanged(Creature* creature);
    void OnCorruptedChanged(Creature* creature);

    PlayerId _serializedPlayerId = PlayerId::Invalid;
    QuorvelEngine::Player* _player = nullptr;
    Common::MessageRegister _messageRegister;

    // Some achievements watch one combat or one own turn, and count for as long. No save keeps that.
    bool _checkHeroPowerAlphaAchievement = false;
    int _alphaAchievementBurnPierceCount = 0;
    bool _checkForceOfNatureAchievement = false;
    bool _checkAncientsWrathAchievement = false;
    bool _checkUnbreakableAchievement = false;
    int _unbreakableAchievementCount = 0;
    bool _checkCryUsARiverAchievement = false;
    int _cryUsARiverAchievementCount = 0;
    bool _checkMachiavellianAchievement = false;
    Common::OrderedMap<InstanceId, MachiavellianFlags> _machiavellianAchievementData;  // by victim

    SAVED_CLASS(PlayerGameplayRecord)
};

ENUM_FLAGS(PlayerGameplayRecord::MachiavellianFlags)

}  // namespace Veskaran::QuorvelEngine
