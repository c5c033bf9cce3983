#pragma once

#include <memory>

#include "common/messaging/MessageRegister.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class LocalPlayerAnswers;
}

namespace Veskaran::QuorvelVantle {

// Decides for the local player where a test's scene has no screen that asks.
class StandInAnswers : public Vantle::SceneBehaviour {
public:
    StandInAnswers();
    ~StandInAnswers() override;

    bool Moves = false;
    bool Draws = false;
    bool Rumours = false;
    bool Quests = false;
    bool Declarations = false;

protected:
    void OnWake() override;
    void OnDestroy() override { LetGo(); }

private:
    void LetGo();

    std::unique_ptr<QuorvelEngine::LocalPlayerAnswers> _answers;
    Common::MessageRegister _messages;

    SAVED_RECORD(StandInAnswers)
};

}  // namespace Veskaran::QuorvelVantle
