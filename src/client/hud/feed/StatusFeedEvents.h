#pragma once

#include <utility>
#include <vector>

#include "common/messaging/MessageRegister.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "net/NetworkErrorCode.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {
class Card;
class CombatResult;
class Creature;
class CreatureStatsChange;
class Hero;
class PerilChallenge;
class Player;
class Tile;
struct KingsDeclarationInfo;
struct LoadoutItem;
}

namespace Veskaran::QuorvelVantle {

class StatusFeed;

// The feed's vocabulary: which message of the match makes which line. It only listens, and accepts no
// transaction.
class StatusFeedEvents : public Vantle::Trackable {
public:
    explicit StatusFeedEvents(StatusFeed& feed);

private:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Hero = QuorvelEngine::Hero;
    using Player = QuorvelEngine::Player;
    using Tile = QuorvelEngine::Tile;
    using PerilChallenge = QuorvelEngine::PerilChallenge;
    using ResourceSource = QuorvelEngine::CreatureResourceChangeSource;
    using StatsChange = QuorvelEngine::CreatureStatsChange;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    template <class Message, class Handler>
    void On(Handler handler) {
        _messageRegister.Add<Message>(this, handler);
    }
    void ListenToCards();
    void ListenToQuests();
    void ListenToFights();
    void ListenToBoard();
    void ListenToCreatures();
    void ListenToKing();
    void ListenToSpeech();

    // A line about one hero, which is left out while the hero is hidden; and one that everybody sees.
    void Tell(Creature* subject, std::string_view key);
    void Announce(Creature* subject, std::string_view key);

    // The match and its cards.
    void TellLostCards();
    void OnHeroPowerActivated(Hero* hero);
    bool WasPowerTold(const Hero* hero);

    // Combat and perils.
    // At once, unless the fight's own line is yet to come.
    void TellAfterFight(Creature* subject, std::string_view key);
    void TellOutcome(const QuorvelEngine::CombatResult& result);
    void TellKingsPerils();
    void TellOfChallenge(const PerilChallenge& challenge, std::string_view key);

    // The board.
    void OnMoveEnd(Creature* mover, TransactionPtr);

    // Creatures.
    void OnHurtByRot(Creature* victim);
    void OnHurtByPower(Creature* culprit, Creature* victim);
    void OnCostByRing(const StatsChange& change);
    void OnStealStat(Creature* stealer, const StatsChange& change, Creature* victim, std::string_view key,
                     const QuorvelEngine::LoadoutItem* item = nullptr);
    bool TakePrestigeChange(const Creature* hero, ResourceSource source);

    // The King and his bounties.
    void TellOffence(Creature& hero, const QuorvelEngine::KingsDeclarationInfo& law);

    // What is said.
    void OnPlayerLeft(Player* leaver, VantleCommon::NetworkErrorCode error);

    struct LostCard {
        Creature* Loser;
        const Card* Lost;
        int SlotIndex;
    };

    StatusFeed& _feed;
    std::vector<LostCard> _lostCards;       // in this frame
    std::vector<std::string> _kingsPerils;  // the kinds of their tiles, until he has laid the last
    const Card* _fallenSquire = nullptr;
    const Card* _lastPlayed = nullptr;  // on a creature
    const Hero* _toldPowerOf = nullptr;
    bool _isRoutTold = false;
    std::vector<std::pair<Creature*, std::string_view>> _toldAfterFight;
    float _powerToldUntil = 0;                    // in Time::ScaledTime
    std::vector<const Creature*> _announceBanes;  // until their first turn
    std::vector<const Creature*> _claimed;        // whose bounty has been paid, until they are back
    std::vector<std::pair<const Creature*, ResourceSource>> _changedPrestige;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
