#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ai/AIEnums.h"
#include "engine/cards/Card.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/events/MatchNetwork.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/presenter/LocalPlayerAnswers.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"
#include "engine/quests/QuestInfo.h"

namespace Veskaran::QuorvelEngine {

// The network of a match whose other peers are silent.
class LonelyNetwork : public MatchNetwork {
public:
    void SendToAll(const NetworkGameEventPtr& networkGameEvent, Road) override;
    void SendToMaster(const NetworkGameEventPtr&) override {}
    void ChangeRelayHost(PlayerId) override {}
    std::optional<float> SecondsSinceRelayPing(PlayerId) const override { return 0; }
    std::optional<float> SecondsSincePing(PlayerId) const override { return 0; }
    std::vector<PlayerId> ConnectedSeats() const override { return {PlayerId::Player1}; }
    bool IsHeard(PlayerId) const override { return false; }
};

// A match of four seats on the full board, set up as in play. The first seat is the human's at this device,
// who only ends his turns; so do inactive computer players.
class WholeMatch {
public:
    // In a multiplayer match, another human has the second seat.
    explicit WholeMatch(int seed = 1, GameMode mode = GameMode::SingleplayerMatch,
                        AILevel level = AILevel::Inactive);
    // Goes on with a saved match.
    explicit WholeMatch(const std::string& savedGame);
    ~WholeMatch();

    // Sets the match up, if it isn't, and starts or continues it.
    void Play();
    // The human at this device is about to act.
    void RunToLocalTurn();
    // From here on he answers nothing by himself.
    void RestHuman() { _answers.reset(); }
    // Goes on until the condition holds; false when the match stands still before.
    template <class Condition>
    bool RunUntil(Condition isReached) {
        while (!isReached())
            if (!RunStep()) return false;
        return true;
    }

    BaseGame* operator->() const { return Game::Instance(); }

private:
    void AuthorData();
    void AuthorBoard();
    void AuthorQuests();
    void Attend();
    bool RunStep();

    GameConfig _config;
    CreatureConfig _npcConfig;
    std::vector<CreatureConfig> _creatureConfigs;
    std::vector<HeroConfig> _heroConfigs;
    std::vector<std::unique_ptr<Card>> _cards;
    std::vector<KingsDeclarationInfo> _declarations;
    std::vector<QuestInfo> _quests;

    int _seed = 0;
    LonelyNetwork _network;
    Pump _pump;
    std::unique_ptr<MatchPresenter> _presenter;
    std::unique_ptr<LocalPlayerAnswers> _answers;
};

}  // namespace Veskaran::QuorvelEngine
