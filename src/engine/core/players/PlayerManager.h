#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/core/players/PlayerInfo.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

class LocalPlayer;
class PreGameConfig;
class RemotePlayer;

// The seats of the match, and the receiver of every match event that concerns a player. A request is verified
// alike on every peer, and its completion applies it.
class PlayerManager : public Common::SavedObject {
public:
    struct Message {
        struct SetupPlayerList
            : Common::IMessage<SetupPlayerList, void(const std::vector<Player*>& players)> {};
        struct HumanPlayerLeft
            : Common::IMessage<HumanPlayerLeft, void(const std::string& name, PlayerId playerId)> {};
        struct ConvertPlayerToAI : Common::IMessage<ConvertPlayerToAI, void(PlayerId playerId)> {};
    };

    void Init();
    void InitGameplayMessageRegisters();
    void CompleteSetup();
    void Reset();
    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

    // Making and dropping seats.
    // Invalid when all are taken.
    PlayerId FirstFreeSeat() const;
    Player* InitLocalPlayer(PlayerConfig config);
    Player* InitRemotePlayer(PlayerConfig config);
    AIPlayer* InitAIPlayer(PlayerId playerId);
    // Makes a computer player that plans paths, or one that doesn't, whatever the match is set to.
    AIPlayer* InitAIPlayer(PlayerId playerId, bool plansPaths);
    // Computer players make their copies of whoever has joined the match.
    void InitSimTargets();
    void AddPlayer(Player* player);
    void ResetAndRemovePlayer(Player* player);

    // In the order of addition, which the set-up of a multiplayer match shuffles.
    std::vector<Player*>& Players() { return _players; }
    const std::vector<Player*>& Players() const { return _players; }
    // The human at this device, or null.
    Player* LocalPlayer() const { return _localPlayer; }
    const std::vector<RemotePlayer*>& RemotePlayers() const { return _remotePlayers; }
    const std::vector<AIPlayer*>& AIPlayers() const { return _aiPlayers; }
    // Humans whose departure is being processed.
    const std::vector<RemotePlayer*>& DisconnectingPlayers() const { return _disconnectingPlayers; }
    std::vector<Player*> NetworkPlayers() const;
    int NetworkPlayerCount() const { return int(NetworkPlayers().size()); }
    Player* GetPlayer(PlayerId playerId) const;
    Player* GetPlayerByNetworkId(VantleCommon::NetworkPlayerId id) const;
    std::vector<Player*> GetPlayersInTurnOrder() const;

    // While a turn passes on to the next, and while the King acts, no card is played on a creature, on a tile
    // or as a peril.
    bool BlockAllCardPlay() const;

    // Prestige.
    void SetupInitialPlayerPrestigePositions();
    std::vector<Player*> GetPlayersInPrestigeOrder() const;
    std::vector<Player*> GetPlayersInReversePrestigeOrder() const;

    // Departures. The first takes a seat away before play and announces the departure afterwards; the second
    // reports it to every peer, which hands the seat to a computer player.
    void HandlePlayerLeft(Player* player);
    void DisconnectPlayer(PlayerId playerId);

    // An attempt to use a card, with what it names. The objects that were found are there for a failed one
    // too.
    struct CardAttempt {
        bool IsValid = false;
        QuorvelEngine::Player* Player = nullptr;
        QuorvelEngine::Card* Card = nullptr;
        Tile* TargetTile = nullptr;
        Creature* TargetCreature = nullptr;
        // Why it failed: a hidden creature, which is shown to the player for a while.
        bool BlockedByStealth = false;
    };
    CardAttempt VerifyPlayCardAttempt(PlayerId playerId, InstanceId cardInstanceId) const;
    CardAttempt VerifyEquipCardAttempt(PlayerId playerId, InstanceId cardInstanceId, int slotIndex) const;
    CardAttempt VerifyPlayCardAsPerilAttempt(PlayerId playerId, InstanceId cardInstanceId, Pos pos) const;
    CardAttempt VerifyPlayCardOnTileAttempt(PlayerId playerId, InstanceId cardInstanceId, Pos pos) const;
    CardAttempt VerifyPlayCardOnCreatureAttempt(PlayerId playerId, InstanceId cardInstanceId,
                                                InstanceId targetCreatureId) const;
    CardAttempt VerifyDevourCardAttempt(PlayerId playerId, InstanceId cardInstanceId) const;

private:
    using Effects = std::vector<PrecalculatedEffect>;

    void RegisterSetupEvents();
    void RegisterCardRequests();
    void RegisterDepartures();
    void RegisterPrestigeEvents();
    void RegisterRelayedEvents();

    // Setting up the seats.
    void OnSetPlayerTurnPriority(PlayerId playerId, int turnPriority);
    void OnSetupPlayer(PlayerId playerId, const PreGameConfig& config);
    void OnSetupPlayerHero(PlayerId playerId, InstanceId heroInstanceId, Pos clanCastlePos, Pos startPos,
                           Pos palaceQuestPos);
    // Null when the seat's hero isn't in the game database.
    Hero* MakeHero(Player* player, InstanceId heroInstanceId, Pos clanCastlePos, Pos startPos,
                   Pos palaceQuestPos) const;
    void GivePrologueCards(Player* player) const;

    // Card requests and their completions.
    static bool IsSlot(int slotIndex);
    static ValidationCode ValidateEquip(const Player* player, const Card* card, int slotIndex);
    // Reserves the card of a valid attempt.
    static CardAttempt Claim(CardAttempt attempt);
    static bool TryBurnCard(Player* player, InstanceId cardInstanceId);
    static void ReportMissingCard(std::string_view handler, InstanceId cardInstanceId);
    void OnPlayerPlayCardOnCreatureRequest(PlayerId playerId, InstanceId cardInstanceId,
                                           InstanceId targetCreatureId);
    void OnPlayerPlayCardOnTileRequest(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos);
    void OnPlayerPlayCardAsPerilRequest(PlayerId playerId, InstanceId cardInstanceId, Pos perilPos);
    void OnPlayerEquipCardRequest(PlayerId playerId, InstanceId cardInstanceId, int slotIndex);
    void OnPlayerDevourCardRequest(PlayerId playerId, InstanceId cardInstanceId);
    void OnPlayerBurnCardAttempt(PlayerId playerId, InstanceId cardInstanceId);
    void OnPlayerPlayCardOnCreatureComplete(PlayerId playerId, InstanceId cardInstanceId,
                                            InstanceId targetCreatureId, const Effects& precalculatedEffects,
                                            bool success, bool blockedByStealthedCurrentTurnTaker,
                                            TransactionPtr transaction);
    void OnPlayerPlayCardOnTileComplete(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos,
                                        const Effects& precalculatedEffects, bool success,
                                        bool blockedByStealthedCreature, TransactionPtr transaction);
    void OnPlayerPlayCardAsPerilComplete(PlayerId playerId, InstanceId cardInstanceId, Pos perilPos,
                                         InstanceId perilInstanceId, bool success);
    void OnPlayerEquipCardComplete(PlayerId playerId, InstanceId cardInstanceId,
                                   const Effects& precalculatedEffects, int slotIndex, bool success);
    void OnPlayerCardUseComplete();

    // Departures.
    void OnDisconnectPlayer(PlayerId fromPlayerId, PlayerId leftPlayerId);
    void OnDisconnectPlayerRecover(PlayerId newAuthorityId, PlayerId leftPlayerId,
                                   TransactionPtr transaction);
    void AnnounceDeparture(RemotePlayer* player, PlayerId reporterId);
    bool IsFlowLostWith(const RemotePlayer* player) const;
    void DisconnectConvertPlayerToAI(RemotePlayer* disconnectedPlayer);
    RemotePlayer* GetRemotePlayer(PlayerId playerId) const;

    // Prestige.
    void OnPrestigeChanged(const CreatureStatsChange& statsChange);
    void OnRecalculatePlayerPrestige(PlayerId playerId);
    void OnConfirmPlayerPrestigePosition();
    int FindPrestigePosition(const Player* player) const;  // -1 before the ranking is made
    void UpdatePlayerPrestigePosition(PlayerId playerId, int newPlayerRanking);

    // Changes that one peer decides and every peer applies.
    void OnPlayerDrawCardsFromDecksComplete();
    void OnPlayerDrawNextCard(PlayerId playerId, CardType deckCardType, CardSource cardSource,
                              CardDisplayState displayState);
    void OnPlayerDrawCard(PlayerId playerId, InstanceId cardInstanceId, CardSource cardSource,
                          CardDisplayState displayState);
    void OnPlayerDrawTemporaryCard(PlayerId playerId, GameDatabaseAssetId cardAssetId,
                                   InstanceId cardInstanceId, CardSource cardSource,
                                   CardDisplayState displayState);
    void OnPlayerStealCardFromPlayer(PlayerId stealingPlayerId, InstanceId cardInstanceId,
                                     PlayerId targetPlayerId);
    void OnOffTurnPlayersChooseFirstRumour();
    void OnPlayerForceChooseRumourComplete(PlayerId playerId);
    void OnPlayerProcessMoveConfirmation(PlayerId playerId, bool confirmed);
    void OnPlayerForcedEquipCard(PlayerId playerId, InstanceId cardInstanceId,
                                 const Effects& precalculatedEffects, int slotIndex, bool equippingOver,
                                 ForceEquipCardSource source, TransactionPtr transaction);
    void OnPlayerForcedUnequipCard(PlayerId playerId, InstanceId cardInstanceId,
                                   UnequippedCardDestination destination, TransactionPtr transaction);
    void OnPlayerTakePerilEffect(PlayerId playerId, InstanceId cardInstanceId, InstanceId creatureInstanceId,
                                 InstanceId tileEncounterInstanceId, int failAmount,
                                 const Effects& precalculatedEffects, TransactionPtr transaction);
    void OnAIPlayerRollDiceEarly(PlayerId playerId);
    void OnBeginFickleSwap(InstanceId heroInstanceId, InstanceId fickleCardInstanceId,
                           const std::vector<InstanceId>& shuffleHeroInstanceIds, TransactionPtr transaction);

    std::vector<Player*> _players;
    Player* _localPlayer = nullptr;
    std::vector<RemotePlayer*> _remotePlayers;
    std::vector<AIPlayer*> _aiPlayers;
    std::vector<RemotePlayer*> _disconnectingPlayers;
    Common::MessageRegister _messageRegister;

    SAVED_CLASS(PlayerManager)
};

}  // namespace Veskaran::QuorvelEngine
