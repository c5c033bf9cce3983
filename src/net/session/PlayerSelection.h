#pragma once

#include <optional>
#include <string>
#include <vector>

#include "assets/Forward.h"
#include "common/messaging/Message.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/PreGameConfig.h"
#include "engine/creatures/CreatureEnums.h"
#include "net/messages/SpeakingAllowance.h"
#include "net/session/MultiplayerService.h"
#include "net/session/OwnChoice.h"

namespace Veskaran::QuorvelVantle {

class SessionHost;

// The choices of the current match's seats before it is set up. A seat proposes, and the master accepts
// unless another seat has that hero; the master also chooses for those who don't.
class PlayerSelection : public MultiplayerService {
public:
    using AssetId = QuorvelEngine::GameDatabaseAssetId;
    using Heroes = std::vector<const QuorvelEngine::HeroAsset*>;
    using HeroFilter = std::optional<std::vector<std::string>>;  // asset id strings
    using Player = QuorvelEngine::Player;
    using PlayerId = QuorvelEngine::PlayerId;
    using PreGameConfig = QuorvelEngine::PreGameConfig;

    // A proposer marks its change with a step id, which the answer repeats. This one belongs to no step.
    static constexpr int NoStep = -1;
    static constexpr size_t CardsInBuiltDeck = 30;

    struct PlayerSelectionChoice {
        QuorvelEngine::PlayerId PlayerId;
        AssetId ChosenHeroAssetId;
        float TimeToChoice;  // in real seconds
        int ChoiceOrder;     // counted over both lists
    };

    // The first hero that each seat got, and the first that it was refused.
    class PlayerSelectionChoiceMetrics {
    public:
        using Choices = std::vector<PlayerSelectionChoice>;

        PlayerSelectionChoiceMetrics();

        Choices Succeeded, Failed;

        void OnSuccess(PlayerId playerId, AssetId hero) {
            UpdateListIfPlayerNotPresent(playerId, hero, Succeeded);
        }
        void OnFailure(PlayerId playerId, AssetId hero) {
            UpdateListIfPlayerNotPresent(playerId, hero, Failed);
        }

    private:
        void UpdateListIfPlayerNotPresent(PlayerId playerId, AssetId chosenHeroAssetId, Choices& list);

        double _playerSelectionStartTime;
        int _sequence = 0;
    };

    struct Message {
        struct SelectionChanged
            : Common::IMessage<SelectionChanged, void(Player* player, bool forceLocalUpdate, int stateId)> {};
        struct ChangeAccepted : Common::IMessage<ChangeAccepted, void(Player* player, int stateId)> {};
        struct ChangeRejected : Common::IMessage<ChangeRejected, void(Player* player, int stateId)> {};
    };
    struct NetworkMessages;
    struct Events {
        inline static Common::WeakEvent<> PlayerSelectionBegin;
        inline static Common::WeakEvent<const PlayerSelectionChoiceMetrics&> PlayerSelectionFinalized;
    };

    bool IsPlayerSelectionLocked = false;

    void OnPlayerSelectionBegin();
    // The choices of all seats, by the seats' ids.
    std::vector<PreGameConfig> Choices() const;
    // Takes the master's last word on them, whatever came before it, so that all make the same match. False,
    // for all alike, if no match can be made of it. Whoever has chosen otherwise leaves the master.
    bool Conclude(const NetworkPlayerPtr& master, const std::vector<PreGameConfig>& choices);
    // Whether the master doesn't answer what this device proposes.
    bool IsIgnored() const { return _ownChoice.IsIgnored(); }
    void OnLaunchGame();
    void DestroyGame() override;

    // Proposes what has been written into the seat's own PreGameConfig. In a match alone the answer comes
    // within the call.
    void SendPreGameConfig(Player& player, int stateId);
    void SendMasterChanged(Player& player, bool forceLocalUpdate, int stateId);

    void OnRequestChange(PlayerId changingPlayerId, const PreGameConfig& config, int stateId);
    void OnChangeAccepted(PlayerId playerId, const PreGameConfig& config, int stateId);
    void OnChangeRejected(PlayerId playerId, const PreGameConfig& config, int stateId);
    void OnMasterSelectionChanged(PlayerId playerId, const PreGameConfig& config, int stateId);

    // Seats.

    // Invalid when all seats are taken.
    PlayerId GetNextAvailablePlayerId() const;
    void FillInDefaultAIPlayers();
    bool HasAllNetworkPlayersChosenHeroes() const;

    // The choices on offer, in the database's order.

    Heroes GetAvailableHeros() const;
    Heroes GetAvailableHerosNotSelected(bool onlyAvailableInGame, const HeroFilter& filter = {}) const;
    std::vector<const QuorvelEngine::LoadoutItemAsset*> GetAvailableLoadoutItems(
        QuorvelEngine::LoadoutItemType loadoutItemType, AssetId clanAssetId) const;
    // The die that every player has.
    static QuorvelEngine::ChosenInventoryItem ClassicDie() { return {.AssetId = "DiceClassic", .Amount = 1}; }

    // Choosing in a player's place.

    // Gives a player this hero with a drawn signet and amulet. An id that names no hero changes nothing.
    void ChooseHero(Player& player, AssetId heroAssetId);
    // Computer players come back with what they had, unless somebody else has chosen their hero.
    void InviteRivals(std::vector<PreGameConfig> rivals) { _invitedRivals = std::move(rivals); }
    // Every seat without a hero gets an invited rival or a drawn one.
    void MakeAISelections();
    void ClearAISelection();
    // When the time is up: fills in whatever any seat lacks.
    void ForcePlayerSelection(const HeroFilter& heroFilter = {});

    // Decks are made only under the rule that players build them.
    void MakeAIDecks();
    void MakeLocalPlayerDeck();

protected:
    void OnWake() override;

private:
    using Receiver = void (PlayerSelection::*)(PlayerId, const PreGameConfig&, int);

    // A request counts from its own seat, all else from the master; and only with assets that exist.
    void ReceiveRequest(const NetworkPlayerPtr& sender, PlayerId playerId, const PreGameConfig& config,
                        int stateId);
    template <Receiver Apply, bool (OwnChoice::*IsHonest)(const PreGameConfig&, const OwnChoice::Situation&)>
    void ReceiveAnswer(const NetworkPlayerPtr& sender, PlayerId playerId, const PreGameConfig& config,
                       int stateId);

    OwnChoice::Situation Situation() const;
    void LeaveMaster(const NetworkPlayerPtr& master) const;

    const SessionHost& Host() const;
    // The seat keeps all but its hero.
    void Reject(Player& player, int stateId);
    void SendChangeAccepted(Player& player, const PreGameConfig& config, int stateId);
    void SendChangeRejected(PlayerId playerId, const PreGameConfig& config, int stateId);
    // False when no candidate is left for the seat.
    bool ForceHero(Player& player, Heroes& candidates) const;

    std::optional<PlayerSelectionChoiceMetrics> _playerSelectionChoices;
    void SeatInvitedRivals(std::vector<Player*>& seated) const;

    std::vector<PreGameConfig> _invitedRivals;
    OwnChoice _ownChoice;  // where another peer decides
    VantleCommon::SpeakingAllowance _requests{10, 100};
};

}  // namespace Veskaran::QuorvelVantle
