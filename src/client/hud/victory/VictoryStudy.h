#pragma once

#include <map>

#include "client/session/economy/VictoryServices.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Ends the running match in the local player's favour, so that the victory screen can be tried and judged
// (studies/Victory). As a public match, it plays the room: the others commend the winner, and rank, amulet
// and ring advance.
class VictoryStudy : public Vantle::SceneBehaviour, public VictoryServices {
public:
    bool IsPublic = false;
    bool HasRoom = true;
    bool IsLost = false;  // a rival wins instead
    // The winner goes up to the King in his next turn, and the rules do the rest. A fight of one's own needs
    // its dice rolled.
    bool IsPlayedOut = false;
    bool AreBothToFall = false;  // in a fight
    bool IsFromAfar = false;     // by a card
    QuorvelEngine::VictoryType By = QuorvelEngine::VictoryType::DefeatKing;

    bool CommendationsEnabled() const override { return IsPublic; }
    bool IsInRoom() const override { return IsPublic && HasRoom; }
    void StartCommendations() override;
    void EndCommendations() override;
    void SendCommendation(const Player& target) override;
    std::optional<int> CommendationCount(const Player& player) const override;
    bool CommendationSent(const Player& player) const override { return _commendations.contains(&player); }
    bool IsConnected(const Player&) const override { return true; }

protected:
    void OnStart() override;

private:
    Player* ChosenWinner() const;
    void Decide(QuorvelEngine::Game& game) const;
    void OnRivalActs(QuorvelEngine::AIPlayer* player);
    Vantle::Routine PlayOut();
    void ConfrontKing(QuorvelEngine::Creature& winner) const;
    void GiveRewards();
    void Commend(const Player* sender, const Player* target);

    std::map<const Player*, const Player*> _commendations;  // by sender
    Common::MessageRegister _messages;

    SAVED_RECORD(VictoryStudy)
};

}  // namespace Veskaran::QuorvelVantle
