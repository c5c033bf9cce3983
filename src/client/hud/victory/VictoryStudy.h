#pragma once

#include <map>

#include "client/session/economy/VictoryServices.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class Game;
}

namespace Veskaran::QuorvelVantle {

// Ends the running match in the local player's favour, so that the victory screen can be tried and judged
// (studies/Victory). As a public match, it plays the room: the others commend the winner, and rank, amulet
// and ring advance.
class VictoryStudy : public Vantle::SceneBehaviour, public VictoryServices {
public:
    bool IsPublic = false;
    bool HasRoom = true;
    bool IsLost = false;  // a rival wins instead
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
    void Decide(QuorvelEngine::Game& game) const;
    void GiveRewards();
    void Commend(const Player* sender, const Player* target);

    std::map<const Player*, const Player*> _commendations;  // by sender

    SAVED_RECORD(VictoryStudy)
};

}  // namespace Veskaran::QuorvelVantle
