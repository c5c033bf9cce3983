#pragma once

#include <memory>

#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelEngine {
class ITurnTaker;
class LocalPlayerAnswers;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::QuorvelVantle {

// Plays the match in a board's scene that has no match controller: it starts or continues the rules, saves
// where the rules may be saved, and decides for the local player.
class UnattendedMatch : public Vantle::SceneBehaviour {
public:
    UnattendedMatch();
    ~UnattendedMatch() override;

    // Each duty can be left to another component of the scene.
    bool StartsTheRules = true;
    bool Saves = true;
    bool AnswersForLocalPlayer = true;

protected:
    void OnWake() override;
    void OnDestroy() override;

private:
    Vantle::Routine StartTheRules();
    void OnActivateNewTurnTaker(QuorvelEngine::ITurnTaker* turnTaker,
                                QuorvelEngine::TransactionPtr transaction);
    void Save(QuorvelEngine::TransactionPtr transaction);
    void LetGo();

    std::unique_ptr<QuorvelEngine::LocalPlayerAnswers> _answers;
    Common::MessageRegister _messages;

    SAVED_RECORD(UnattendedMatch)
};

}  // namespace Veskaran::QuorvelVantle
